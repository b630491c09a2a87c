/*
 * Measures typing in a prescription of 80 herbs against one of 10, starting anew from the queue
 * each time.
 */
import { URLProtocols } from "../../src/url-dispatcher/url-protocols";
import { type Measured, median, mostly } from "./figures";
import { atBothSizes } from "./large-records";
import type { Phone } from "./phone";
import { keyTimes } from "./reactions";

/** Measures how quickly the inputs for herbs react. */
export async function measureHerbs(phone: Phone): Promise<Measured> {
  const { large, everyday } = await atBothSizes(async ({ patient }) => {
    await phone.open(URLProtocols.OUTPATIENT_TAB);
    // Both prescriptions begin with the same herb, so 草药1 can be tapped in either.
    for (const text of [patient, "修改", "草药1"]) await phone.tap(text);
    await phone.text("单排展示").waitFor();
    await phone.rest();
    return keyTimes(phone, phone.page.locator("input[inputmode]").first());
  });
  // Medians are compared for the growth, so that one slow key doesn't distort it.
  return { herbsGrowth: median(large) / median(everyday), herbsKey: mostly(everyday) };
}
