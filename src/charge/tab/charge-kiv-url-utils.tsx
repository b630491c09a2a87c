import type { ReactElement } from "react";
import { UniqueKey } from "@/base-ui/navigator/route";
import { latePage } from "@/base-ui/pages/late-page";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { ChargeInvoiceType, ChargeStatus } from "../data/charge-codes";

/** What of a sheet tells on which page a cashier works on it. */
export interface SheetToOpen {
  id?: string | undefined;
  localDraftId?: string | undefined;
  status?: ChargeStatus | undefined;
  type?: ChargeInvoiceType | undefined;
  isClosed?: boolean | undefined;
}

const soldHere: (ChargeInvoiceType | undefined)[] = [ChargeInvoiceType.retail, ChargeInvoiceType.therapy];

/** Sales, and what the nurse station orders, can be changed as long as nothing of them is paid. */
export function chargeSheetUrl({ id, localDraftId, status, type, isClosed }: SheetToOpen): string {
  const isOpen = (status === ChargeStatus.unCharged || status === ChargeStatus.draft) && !isClosed;
  const address = (query: string) => `${URLProtocols.CHARGE_SHEET}?${query}`;
  // one that the service has is no longer on this device
  if (isOpen && !id && localDraftId) return address(`directCharge=true&localDraftId=${localDraftId}`);
  if (isOpen && soldHere.includes(type)) return address(`directCharge=true&networkDraftChargeId=${id}`);
  return address(`chargeId=${id}`);
}

export const loadSheetPage = () => import("../sheet/charge-invoice-page");

export class ChargeKivUrlUtils {
  /** The page that an address of a charge sheet names; a new sale when it names no sheet. */
  static actionToPage(action: string): ReactElement {
    const params = UrlUtils.getUrlParams(action);
    const chargeId = params.get("chargeId");
    if (chargeId) {
      return latePage(loadSheetPage, "ChargeInvoicePage", { chargeId }, UniqueKey());
    }
    const sale = {
      localDraftId: params.get("localDraftId") || undefined,
      networkDraftChargeId: params.get("networkDraftChargeId") || undefined,
    };
    const loadSale = () => import("../retail/direct-charge-invoice-page");
    return latePage(loadSale, "DirectChargeInvoicePage", sale, UniqueKey());
  }
}
