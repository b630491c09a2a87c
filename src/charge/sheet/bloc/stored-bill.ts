import { delivered } from "@/net/refusal";
import { ChargeAgent } from "../../data/charge-agent";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import type { OpenBill } from "./open-bill";
import { chargesTheSame } from "./sheet-rules";

/** The service's current version of the sheet, if it meets the condition. */
export async function findStored(
  { sheet }: OpenBill,
  isSo: (sheet: ChargeInvoiceDetailData) => boolean,
): Promise<ChargeInvoiceDetailData | undefined> {
  const stored = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
  return isSo(stored) ? stored : undefined;
}

/** Saves the changes. Answers whether that worked. */
export async function storeBill(
  bill: OpenBill,
  message: string,
  write: (sheet: ChargeInvoiceDetailData) => Promise<void>,
  failure: string,
): Promise<boolean> {
  const { sheet } = bill;
  const isKept = (now: ChargeInvoiceDetailData) =>
    now.dataSignature !== sheet.dataSignature && chargesTheSame(now, sheet);
  const isOnHold = async () => {
    const { result = [] } = (await ChargeAgent.getChargeInvoiceList()) ?? {};
    const id = result.find(({ localDraftId }) => localDraftId === sheet.localDraftId)?.id;
    // it may be an earlier try, with fewer lines
    return id && chargesTheSame(await ChargeAgent.getChargeInvoiceDetail(id), sheet) ? sheet : undefined;
  };
  const store = () => write(sheet).then(() => sheet);
  const kept = await bill.told.once(
    message,
    () => (sheet.id ? store() : delivered(store, isOnHold)),
    // a new sale can be sent again, because its draft id prevents a second one
    async () => (sheet.id ? findStored(bill, isKept) : undefined),
    failure,
  );
  return !!kept;
}
