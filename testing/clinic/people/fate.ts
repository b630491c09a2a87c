import type { Steps } from "../walk";

/** What happens to everybody. */
export const fate: Steps = {
  async "has a bad connection"({ phone, pick }) {
    const fault = pick(["lost", "refused", "late"] as const);
    phone.client.traffic.fault = fault;
    phone.done.push(`the next change is ${fault}`);
  },
  async "does something else meanwhile"({ phone }) {
    await phone.switchTo("Background");
    await phone.switchTo("Foreground");
    phone.done.push("another application and back");
  },
  async "tries something"({ phone, pick }) {
    for (let taps = pick([1, 2, 3]); taps > 0; taps--) {
      await phone.tap(pick(phone.offers.filter(({ text }) => text !== "退出登录")));
    }
  },
  /** What comes of a step whose page was left must neither open a page nor close one. */
  async "leaves before the answer comes"({ phone, pick }) {
    const { traffic } = phone.client;
    traffic.fault = "late";
    await phone.tap(pick(phone.offers.filter(({ text }) => text !== "退出登录")));
    const before = [...phone.done];
    await phone.home();
    traffic.fault = undefined;
    await phone.tap(pick(phone.offers));
    phone.done.unshift(...before, "leaves before the answer comes");
    const { depth, sheet } = phone;
    await phone.wait();
    return phone.depth === depth ? undefined : `${sheet.join(" ")} became ${phone.sheet.join(" ")}`;
  },
  /** An open page must show what a new one shows. */
  async "closes the sheet and opens it again"({ phone }) {
    // neither hints nor a clock that runs
    const said = (text: string) => !text.startsWith("请") && !/:\d\d:\d\d/.test(text);
    const before = phone.sheet.filter(said);
    await phone.close();
    await phone.tap(phone.rows.find(({ id }) => id === phone.lastRow));
    const after = phone.sheet.filter(said);
    // a colleague who has waited for the sheet gets it while it is closed
    const isTaken = after.some((text) => /正在.+，暂不能/.test(text));
    const wasUnfolded = before.includes("收起");
    if (after[0] !== before[0] || phone.isSpoilt || isTaken || wasUnfolded) return undefined;
    const [gone, come] = [
      before.filter((text) => !after.includes(text)),
      after.filter((text) => !before.includes(text)),
    ];
    return gone.length + come.length > 0 ? `${gone.join(" ")} became ${come.join(" ")}` : undefined;
  },
};
