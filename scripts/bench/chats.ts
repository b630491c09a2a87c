/*
 * Measures how a chat reacts to typing and sending, in a very long conversation and in a usual
 * one. `prepareChats` has to run once before `measureChat`, because it brings both conversations
 * to their full length.
 */
import type { Service } from "../../service/app";
import { type Measured, median, mostly } from "./figures";
import { atBothSizes, fillChat, type Size } from "./large-records";
import type { Phone } from "./phone";
import { keyTimes, tapUntil } from "./reactions";

const answers = ["多喝水", "早点休息", "别熬夜", "下周复诊", "祝您早日康复"];

const input = (phone: Phone) => phone.page.getByPlaceholder("输入消息");

async function openChat(phone: Phone, { chat }: Size): Promise<void> {
  await phone.open();
  for (const text of ["患者沟通", chat]) await phone.tap(text);
  await input(phone).waitFor();
  await phone.rest();
}

/** Phones load a chat's history by page, but all new messages at once. */
export async function prepareChats(phone: Phone, service: Service): Promise<void> {
  await atBothSizes(async (size) => {
    // The first visit ends with the phone back on its home page. Only then are the messages added,
    // so they are new to it at the next visit.
    await openChat(phone, size);
    await phone.open();
    fillChat(service, size);
  });
}

export async function measureChat(phone: Phone): Promise<Measured> {
  const { large, everyday } = await atBothSizes(async (size) => {
    await openChat(phone, size);
    const keys = await keyTimes(phone, input(phone));
    const times: number[] = [];
    for (const answer of answers) {
      // Filling the input and the pause stay outside the measured time, which starts with the tap.
      await input(phone).fill(answer);
      await phone.page.waitForTimeout(500);
      times.push(await tapUntil(phone, "发送", ".host-text", answer));
    }
    return { keys, send: median(times) };
  });
  // A ratio of two times on the same machine: 65 ms against 50 ms gives 1.3.
  return { chatGrowth: large.send / everyday.send, chatKey: mostly(everyday.keys) };
}
