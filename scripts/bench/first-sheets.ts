import { URLProtocols } from "../../src/url-dispatcher/url-protocols";
import type { Measured } from "./figures";
import type { Phone } from "./phone";
import { tapUntil } from "./reactions";

/** What an employee looks at before the first patient is tapped. */
const lookingAtQueue = 3000;

/** From a queue of which nothing was cached: milliseconds until the patient's sheet shows a text of its own. */
async function firstSheet(phone: Phone, queue: string, patient: string, text: string): Promise<number> {
  await phone.forgetDownloads();
  await phone.open(queue);
  await phone.text(patient).waitFor();
  await phone.page.waitForTimeout(lookingAtQueue);
  return tapUntil(phone, patient, ".host-text", text);
}

export async function measureFirstSheets(phone: Phone): Promise<Measured> {
  await phone.limitNetwork("slow");
  const firstConsultation = await firstSheet(phone, URLProtocols.OUTPATIENT_TAB, "徐静怡", "主诉");
  const firstBill = await firstSheet(phone, URLProtocols.CHARGE_TAB, "何美玲", "应收");
  const firstDispensing = await firstSheet(phone, URLProtocols.PHARMACY_TAB, "陈一诺", "发药");
  await phone.limitNetwork("fast");
  return { firstConsultation, firstBill, firstDispensing };
}
