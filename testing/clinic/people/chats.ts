/*
 * Asks two patients in turn and goes to each answer by its banner. The second question is sent
 * before the first banner is tapped, so each answer is looked for after a change of chat.
 */
import type { Steps } from "./steps";

const asked = (question: string) => `输入消息: ${question} → 发送`;
const banner = "患者发来新消息";
const answers = ["刚量过，36.8℃，没有发烧", "对青霉素过敏，别的没有"];

/** A doctor who talks with several patients at once. Patients answer after two seconds. */
export const chats: Steps = {
  async "follows the banners from chat to chat"(phone) {
    await phone.calm();
    await phone.follow("home → 门诊 → 网诊");
    // Two entries are needed: without a second one, `tap` throws `NotThere`.
    const [one, other] = phone.rows;
    await phone.tap(one);
    await phone.follow(asked("发热吗"));
    await phone.follow("back");
    await phone.tap(other);
    await phone.follow(`${asked("过敏吗")} → ${banner}`);
    const missing = (answer: string | undefined) =>
      phone.shows(answer!) ? undefined : `${answer} isn't in ${phone.sheet.join(" ")}`;
    const first = missing(answers[0]);
    if (first) return first;
    await phone.follow(`更多功能 → ${banner}`);
    return missing(answers[1]);
  },
};
