import { URLProtocols } from "../../src/url-dispatcher/url-protocols";
import type { Measured } from "./figures";
import type { Phone } from "./phone";
import { tapUntil } from "./reactions";

/** The time in which an employee looks at the queue before he opens the first patient. */
const lookingAtQueue = 3000;

/**
 * Opens a patient from the queue without any cached files. Returns the milliseconds until the sheet shows its content.
 */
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
