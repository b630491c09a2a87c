import { sleep } from "../phone";
import type { Hands, Steps } from "../walk";

/** Something closes all pages while a prescription is being written. Answers what the doctor doesn't find again. */
async function interrupted({ phone, pick }: Hands, interrupt: () => Promise<void>): Promise<string | undefined> {
  // only waiting visits have drafts
  if (!phone.shows("完成接诊")) {
    await phone.home();
    await phone.tap("门诊");
    await phone.tap(pick(phone.rows.filter(({ text }) => /(待诊|草稿)$/.test(text))));
  }
  // without hints of what is missing
  const [before, visit] = [phone.sheet.filter((text) => !/^请|未更新$/.test(text)), phone.lastRow];
  for (const text of ["添加", "西药处方"]) await phone.tap(text);
  await phone.type("输入药品首字母", "blf");
  const medicine = phone.offers.at(-1)!;
  await phone.tap(medicine);
  await interrupt();
  const question = phone.texts.find((text) => text.endsWith("将丢失"));
  if (question) return question;
  await phone.home();
  await phone.tap("门诊");
  await phone.tap(phone.rows.find(({ id }) => id === visit));
  // a second prescription has a number behind its title
  const isLost = (text: string) => !phone.sheet.some((shown) => shown.startsWith(text));
  return [...before, medicine.text].find(isLost);
}

/** The night, with everybody's pages open. */
export const nights: Steps = {
  /** Nobody is shown yesterday as today. */
  async "sleeps over his list"({ phone, pick }) {
    await phone.home();
    const desk = pick(
      phone.offers.filter(({ text }) => ["门诊", "挂号", "收费", "药房", "护士站"].includes(text)),
    ).text;
    await phone.tap(desk);
    await sleep();
    const yesterday = phone.sheet;
    await phone.home();
    await phone.tap(desk);
    const today = phone.sheet;
    return phone.isSpoilt || `${yesterday}` === `${today}`
      ? undefined
      : `${yesterday.join(" ")} became ${today.join(" ")}`;
  },
};

/** What takes a doctor away from his work. */
export const interruptions: Steps = {
  "must sign in again": (hands) => interrupted(hands, () => hands.phone.renewSignIn()),
  "is called to another clinic": (hands) =>
    interrupted(hands, async () => {
      const { phone } = hands;
      const here = phone.client.userCenter.clinic!.clinicId!;
      for (const clinicId of [here === "clinic-lakeside" ? "clinic-riverside" : "clinic-lakeside", here]) {
        await phone.openLink(`kiv://outpatient/tab?clinicId=${clinicId}`);
        await phone.tap("确定");
      }
    }),
};
