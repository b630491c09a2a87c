/*
 * Measures a list of 5,000 rows and a form of 200 lines on the sample page of the UI gallery. The
 * list comes first and is left again, because the form is opened from the same page. Both collect
 * their times inside the browser, so the way between script and browser isn't counted.
 */
import { URLProtocols } from "../../src/url-dispatcher/url-protocols";
import { type Measured, mostly } from "./figures";
import type { Phone } from "./phone";
import { tapUntil } from "./reactions";

const step = 120;
const frames = 200;

async function openSamples(phone: Phone): Promise<void> {
  await phone.open(URLProtocols.KIV_UI_COMPONENTS);
  await phone.tap("大量数据");
  await phone.text("长表单").waitFor();
  await phone.rest();
}

async function measureList(phone: Phone): Promise<Measured> {
  await phone.tap("长列表");
  await phone.text("载入5000行").waitFor();
  await phone.page.waitForTimeout(500);
  // The first picture inside a list is the sign that rows are shown.
  const firstRows = await tapUntil(phone, "载入5000行", ".host-list img");
  const times = await phone.page.evaluate(
    async ([step, frames]) => {
      const list = [...document.querySelectorAll(".host-list")].at(-1)!;
      // Resolves with the browser's own time of the frame, so the difference of two is the length
      // of a frame.
      const nextFrame = () => new Promise<number>(requestAnimationFrame);
      const times: number[] = [];
      let last = await nextFrame();
      for (let frame = 0; frame < frames!; frame++) {
        // Scrolls 120 pixels before each frame, up to 24,000 in all, so that new rows keep coming
        // into view.
        list.scrollTop += step!;
        const now = await nextFrame();
        times.push(now - last);
        last = now;
      }
      return times;
    },
    [step, frames],
  );
  await phone.back();
  return { firstRows, scrolling: mostly(times) };
}

async function measureForm(phone: Phone): Promise<Measured> {
  await phone.page.waitForTimeout(500);
  const formOpen = await tapUntil(phone, "长表单", "input[inputmode]");
  await phone.page.locator("input").nth(3).tap();
  await phone.page.waitForTimeout(500);
  await phone.page.evaluate(() => {
    // The last text that starts with ¥ and a digit is taken as the total.
    const total = [...document.querySelectorAll(".host-text")].findLast((e) => /^¥\d/.test(e.textContent))!;
    const times: number[] = [];
    let pressed = 0;
    // Listens in the capture phase, so the time is noted before the handlers of the input run.
    addEventListener("keydown", (event) => (pressed = event.timeStamp), true);
    // A time is recorded only when the total changes. The timeout inside the frame callback runs
    // after that frame's work, so drawing the new total is counted too.
    new MutationObserver(() =>
      requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - pressed))),
    ).observe(total, { subtree: true, characterData: true, childList: true });
    Object.assign(window, { typingTimes: times });
  });
  for (let round = 0; round < 15; round++) {
    // The second key takes back the first, so the number doesn't grow over the 15 rounds. Each key
    // gets 100 ms, because `pressed` holds only the latest one.
    for (const key of ["2", "Backspace"]) {
      await phone.page.keyboard.press(key);
      await phone.page.waitForTimeout(100);
    }
  }
  const times = await phone.page.evaluate(() => (window as unknown as { typingTimes: number[] }).typingTimes);
  await phone.tap("完成");
  return { formOpen, typing: mostly(times) };
}

/** Measures the pages of the UI gallery with more data than any real page. */
export async function measureSamples(phone: Phone): Promise<Measured> {
  await openSamples(phone);
  return { ...(await measureList(phone)), ...(await measureForm(phone)) };
}
