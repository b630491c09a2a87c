import { filter, type Observable } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { readWithNews } from "@/bloc/page-news";
import { ChargeAgent } from "./charge-agent";
import type { SkinTest } from "./charge-form-item";

/**
 * The results of a visit's skin tests by the id of the goods, now and whenever a nurse notes another one. The
 * consultation itself doesn't tell them.
 */
export function skinTestsOf(patientOrderId: string): Observable<ReadonlyMap<string, SkinTest>> {
  const { chargeMsgObserver } = onlineMessageManager;
  const bills = chargeMsgObserver.pipe(filter((bill) => bill.patientOrderId === patientOrderId));
  return readWithNews(() => readSkinTests(patientOrderId), bills);
}

export async function readSkinTests(patientOrderId: string): Promise<Map<string, SkinTest>> {
  const rows = await ChargeAgent.queryChargeSheetsByPatientOrderId(patientOrderId);
  const bills = await Promise.all(rows.map(({ id }) => ChargeAgent.getChargeInvoiceDetail(id)));
  const lines = bills.flatMap(({ chargeForms = [] }) => chargeForms.flatMap((form) => form.chargeFormItems ?? []));
  return new Map(
    lines.flatMap(({ productId, astResult }) => (productId && astResult?.result ? [[productId, astResult]] : [])),
  );
}
