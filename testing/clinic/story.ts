import type { PersonKey } from "@service/world/people/example-people";
import { expect } from "vitest";
import { Clinic } from "./clinic";
import { sleep } from "./clock";
import type { Phone } from "./phone";
import { picks } from "./picks";
import { settings } from "./settings";

/** What happens to everybody, told in a line of its own. */
const events: Record<string, (clinic: Clinic) => unknown> = { ...settings, "the night passes": sleep };

/**
 * What the last phone shows after the story, or what `look` sees on it. Each line tells who does what: "cashier: 收费 →
 * 现金". He begins at his first page, unless his name is followed by "goes on". A number after the name means another phone of
 * his. Other lines name a setting, or the night.
 */
export async function after(story: string[], look = (phone: Phone) => phone.sheet): Promise<string[]> {
  const clinic = new Clinic(picks(1));
  let phone: Phone | undefined;
  try {
    for (const line of story) {
      const [, person, goesOn, taps] = /^(\w+)( goes on)?: (.*)$/.exec(line) ?? [];
      if (!person) {
        await events[line]!(clinic);
        continue;
      }
      phone = await clinic.phoneOf(person, person.replace(/\d$/, "") as PersonKey);
      if (!goesOn) await phone.home();
      // what a colleague did meanwhile may have ended this work
      await phone.follow(taps!).catch((error) => (goesOn ? undefined : Promise.reject(error)));
    }
    return look(phone!);
  } finally {
    clinic.close();
  }
}

/** For `test.each`: both stories must lead to the same sheet. */
export async function areTheSame(_: string, detour: string[], direct: string[]): Promise<void> {
  expect(await after(detour)).toEqual(await after(direct));
}

// what several stories tell
export const sale = "零售收费 → 添加收费项 → 治疗理疗 → 针刺治疗 → 完成";
export const chosen = (patient: string) => `患者 → 选择患者: ${patient} → ${patient}`;
export const exchanged = (patient: string) => `患者 → 更换患者 → 选择患者: ${patient} → ${patient}`;
export const points = "积分抵扣 → 使用积分抵扣 → 确定";
export const askedAnew = "退费 → 退费 → 现金 → 确认退费 → 重新收费 → 重新收费";
