import type { Phone } from "../phone";
import type { Steps } from "./steps";

/** Editors above the sheet, with a search in each. */
const editors = ["西药处方 → 输入药品首字母: blf", "诊疗项目 → 添加项目: zc"];

/** Something closes all pages while an order is being written. Answers what the doctor doesn't find again. */
async function interrupted(phone: Phone, interruption: string): Promise<string | undefined> {
  await phone.calm();
  // only waiting visits have drafts
  if (!phone.shows("完成接诊")) await phone.follow("home → 门诊 → row *待诊|*草稿");
  // without hints of what is missing, without sums, and without the visit's time, which a night puts into words anew
  const [before, visit] = [phone.sheet.filter((text) => !/^请|未更新$|重试$|^¥?[\d.]+$| ~ /.test(text)), phone.lastRow];
  await phone.follow(`添加 → ${phone.pick(editors)}`);
  const goods = phone.offers.at(-1)!;
  await phone.tap(goods);
  await phone.follow(interruption);
  const question = phone.texts.find((text) => text.endsWith("将丢失"));
  if (question) return question;
  await phone.follow("home → 门诊");
  await phone.tap(phone.rows.find(({ id }) => id === visit));
  // a second prescription has a number behind its title
  const isLost = (text: string) => !phone.sheet.some((shown) => shown.startsWith(text));
  return [...before, goods.text].find(isLost);
}

/** The night, with everybody's pages open. */
export const nights: Steps = {
  /** Nobody is shown yesterday as today. */
  async "sleeps over his list"(phone) {
    await phone.calm();
    const desks = "门诊|挂号|收费|药房|护士站";
    await phone.follow(`home → ${desks}`);
    const desk = phone.done.findLast((tap) => desks.split("|").includes(tap));
    await phone.follow("the night passes");
    const yesterday = phone.sheet;
    await phone.follow(`home → ${desk}`);
    const today = phone.sheet;
    return `${yesterday}` === `${today}` ? undefined : `${yesterday.join(" ")} became ${today.join(" ")}`;
  },
};

/** What takes a doctor away from his work. */
export const interruptions: Steps = {
  "must sign in again": (phone) => interrupted(phone, "the sign-in ends"),
  "is called to another clinic": (phone) => {
    const here = phone.clinicNow.clinicId;
    const elsewhere = here === "clinic-lakeside" ? "clinic-riverside" : "clinic-lakeside";
    const call = (clinicId: string) => `kiv://outpatient/tab?clinicId=${clinicId} → 确定`;
    return interrupted(phone, `${call(elsewhere)} → ${call(here)}`);
  },
};
