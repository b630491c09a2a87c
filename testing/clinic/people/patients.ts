import type { Hands } from "../walk";

/** Chooses a patient for the sheet on the screen, or another one in his place. */
export async function choosePatient({ phone, pick }: Hands): Promise<void> {
  await phone.tap("患者");
  if (phone.shows("更换患者")) await phone.tap("更换患者");
  await phone.type("选择患者", "139");
  await phone.tap(pick(phone.rows));
}

/** Enters somebody as new who may have a file already. */
export async function enterPatient({ phone, pick }: Hands): Promise<void> {
  await phone.tap("患者");
  await phone.type("选择患者", pick(["李婉清", "季小舟"]));
  await phone.tap("新建患者");
  await phone.type("手机号", "13900000002");
  await phone.tap("保存");
}
