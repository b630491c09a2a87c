import { expect } from "vitest";
import { Clinic } from "./clinic";
import type { Phone } from "./phone";

/** What the last phone shows after the story, or what `look` sees on it. `Clinic.tell` explains the lines. */
export async function after(story: string[], look = (phone: Phone) => phone.sheet): Promise<string[]> {
  const clinic = new Clinic();
  let phone: Phone | undefined;
  try {
    for (const line of story) phone = (await clinic.tell(line)) ?? phone;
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
