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
  "opens a sheet": openSheet,
  async "hands out"(hands) {
    await atSheet(hands);
    await hands.phone.tap("发药");
    await hands.phone.tap("发药");
  },
  async "takes back"(hands) {
    await atSheet(hands);
    await hands.phone.tap("退药");
    await hands.phone.tap("退药");
  },
};
