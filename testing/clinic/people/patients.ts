import type { Hands } from "../walk";

/** Chooses a patient for the sheet on the screen, or another one in his place. */
export async function choosePatient({ phone, pick }: Hands): Promise<void> {
  await phone.tap("患者");
  if (phone.shows("更换患者")) await phone.tap("更换患者");
  await phone.type("选择患者", "139");
  await phone.tap(pick(phone.rows));
}
