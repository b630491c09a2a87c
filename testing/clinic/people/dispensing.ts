import type { Hands, Steps } from "../walk";

async function openSheet({ phone, pick }: Hands): Promise<void> {
  await phone.home();
  await phone.tap("药房");
  await phone.tap(pick(phone.rows));
}

/** Goes on with the open sheet, or else with any. */
async function atSheet(hands: Hands): Promise<void> {
  if (hands.phone.page !== "发药单") await openSheet(hands);
}

export const dispensing: Steps = {
  /** Whatever is sold must be handed out, and may come back. */
  async "opens a sheet"(hands) {
    const { phone } = hands;
    await phone.home();
    if (!phone.shows("药房")) return `the way to the sheets is missing: ${phone.texts.join(" ")}`;
    await openSheet(hands);
    return undefined;
  },
  async "hands out"(hands) {
    await atSheet(hands);
    await hands.phone.tap("发药");
    await hands.phone.tap("发药");
  },
  async "hands out a part"(hands) {
    const { phone, pick } = hands;
    await atSheet(hands);
    // an amount that isn't handed out is forgotten with the page
    if (!phone.shows("发药")) return;
    await phone.tap(pick(phone.offers.filter(({ text }) => text.startsWith("修改"))));
    const [question = ""] = phone.texts;
    await phone.type(question, "1");
    await phone.tap("确定");
    await phone.tap("发药");
    await phone.tap("发药");
  },
  async "takes back"(hands) {
    const { phone } = hands;
    await atSheet(hands);
    await phone.tap(phone.shows("退药") ? "退药" : "更多");
    for (let taps = 0; taps < 3; taps++) await phone.tap("退药");
  },
  async "goes on with the next step"(hands) {
    const { phone, pick } = hands;
    await atSheet(hands);
    await phone.tap(
      pick(phone.offers.filter(({ text }) => ["审方", "调配", "加工", "发货", "重新发药"].includes(text))),
    );
    await phone.tap(phone.offers.at(-1));
  },
};
