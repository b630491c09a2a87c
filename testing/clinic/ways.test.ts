import type { PersonKey } from "@service/world/people/example-people";
import { expect, test } from "vitest";
import { Clinic } from "./clinic";
import { picks } from "./picks";

/** What the last person's phone shows after the story, in which each line tells who does what. */
async function after(story: string[]): Promise<string[]> {
  const clinic = new Clinic(picks(1));
  let shown: string[] = [];
  try {
    for (const line of story) {
      const [person, taps] = line.split(": ", 2) as [PersonKey, string];
      const phone = await clinic.phoneOf(person, person);
      await phone.home();
      await phone.follow(line.slice(person.length + 2) || taps);
      shown = phone.sheet;
    }
    return shown;
  } finally {
    clinic.close();
  }
}

const sale = "零售收费 → 添加收费项 → 布洛芬缓释胶囊(舒宁) → 治疗理疗 → 针刺治疗 → 完成";
const chosen = (patient: string) => `患者 → 选择患者: ${patient} → ${patient}`;
const exchanged = (patient: string) => `患者 → 更换患者 → 选择患者: ${patient} → ${patient}`;

const saved = "更多 → 保存修改";
const advice = "doctor: 门诊 → 孙国强 → 修改 → 医嘱 → 医嘱: 多喝水 → 确定 → 保存";
const fewer = "cashier: 收费 → 孙国强 → 阿托伐他汀钙片的数量和价格 → 阿托伐他汀钙片: 1 → 收起";

// Both ways must lead to the same sheet.
test.each<[name: string, detour: string[], direct: string[]]>([
  [
    "a sale keeps nothing of the former buyer",
    [`cashier: ${sale} → ${chosen("何美玲")} → 积分抵扣 → 使用积分抵扣 → 确定 → ${exchanged("孙国强")}`],
    [`cashier: ${sale} → ${chosen("孙国强")}`],
  ],
  [
    "a registration keeps nothing of the former patient",
    [`cashier: 挂号 → 新建 → ${chosen("何美玲")} → ${exchanged("孙国强")}`],
    [`cashier: 挂号 → 新建 → ${chosen("孙国强")}`],
  ],
  [
    "a visit keeps nothing of the former patient",
    [`doctor: 快速接诊 → ${chosen("何美玲")} → ${exchanged("孙国强")}`],
    [`doctor: 快速接诊 → ${chosen("孙国强")}`],
  ],
  [
    "a changed record leaves the cashier's bill alone",
    [`${fewer} → ${saved}`, advice, "cashier: 收费 → 孙国强"],
    [`${fewer} → ${saved}`, "cashier: 收费 → 孙国强"],
  ],
])("%s", async (_, detour, direct) => {
  expect(await after(detour)).toEqual(await after(direct));
});
