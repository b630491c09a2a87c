import { URLProtocols } from "../../src/url-dispatcher/url-protocols";
import type { Measured } from "./figures";
import type { Phone } from "./phone";

/** The milliseconds until the areas on the home page are visible and can be tapped. */
async function homeUsable(phone: Phone): Promise<number> {
  await phone.open();
  return phone.page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const look = () => {
          const isShown = document.getElementById("cover")?.hidden && document.body.textContent.includes("统计");
          if (!isShown) return requestAnimationFrame(look);
          // waits two frames, so that the page is visible and nothing blocks it
          return requestAnimationFrame(() => requestAnimationFrame(() => resolve(performance.now())));
        };
        look();
      }),
  );
}

export async function measureStart(phone: Phone): Promise<Measured> {
  await phone.limitNetwork("slow");
  await phone.forgetDownloads();
  const coldStart = await homeUsable(phone);
  await phone.rest();
  const firstScript = await phone.scriptSize();
  // Measured at the third start, because browsers store compiled scripts during the second one.
  await homeUsable(phone);
  await phone.rest();
  const warmStart = await homeUsable(phone);
  await phone.rest();
  await phone.limitNetwork("fast");
  return { coldStart, warmStart, firstScript };
}

const noAreas = /^kiv:\/\/(home|login|debug|demo|webview|jump-link)/;

export async function measureAreas(phone: Phone): Promise<Measured> {
  const sizes: number[] = [];
  for (const url of Object.values(URLProtocols)) {
    if (noAreas.test(url)) continue;
    await phone.open(url);
    await phone.rest();
    sizes.push(await phone.scriptSize());
  }
  return { areaScript: Math.max(...sizes) };
}
