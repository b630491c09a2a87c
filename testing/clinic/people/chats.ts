import type { Hands, Steps } from "../walk";

const banner = "患者发来新消息";

/** Taps the banner of the patient's answer, and tells if another chat opens. */
async function follow({ phone }: Hands, answer: string): Promise<string | undefined> {
  await phone.tap(banner);
  return phone.sheet.includes(answer) ? undefined : `${answer} isn't in ${phone.sheet.join(" ")}`;
}

/** A doctor who talks with several patients at once. Patients answer after two seconds. */
export const chats: Steps = {
  async "follows the banners from chat to chat"(hands) {
    const { phone } = hands;
    const write = async (text: string) => {
      await phone.type("输入消息", text);
      await phone.tap("发送");
    };
    await phone.home();
    for (const text of ["门诊", "网诊"]) await phone.tap(text);
    const [one, other] = phone.rows;
    await phone.tap(one);
    await write("发热吗");
    await phone.back();
    await phone.tap(other);
    await write("过敏吗");
    const wrong = await follow(hands, "刚量过，36.8℃，没有发烧");
    if (wrong) return wrong;
    await phone.tap("更多功能");
    return follow(hands, "对青霉素过敏，别的没有");
  },
};
