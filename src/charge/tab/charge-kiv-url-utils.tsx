import type { ReactElement } from "react";
import { UniqueKey } from "@/base-ui/navigator/route";
import { latePage } from "@/base-ui/pages/late-page";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { ChargeInvoiceType, ChargeStatus } from "../data/charge-codes";

/** The members of a sheet that decide which page opens it. */
export interface SheetToOpen {
  id?: string | undefined;
  localDraftId?: string | undefined;
  status?: ChargeStatus | undefined;
  type?: ChargeInvoiceType | undefined;
  isClosed?: boolean | undefined;
}

const soldHere: (ChargeInvoiceType | undefined)[] = [ChargeInvoiceType.retail, ChargeInvoiceType.therapy];

/**
 * The URL that opens a sheet. Unpaid sales and sheets of the nurse station open on the page for sales, where lines can
 * be changed.
 */
export function chargeSheetUrl({ id, localDraftId, status, type, isClosed }: SheetToOpen): string {
  const isOpen = (status === ChargeStatus.unCharged || status === ChargeStatus.draft) && !isClosed;
  const address = (query: string) => `${URLProtocols.CHARGE_SHEET}?${query}`;
  // a sale that the service knows has no draft on this device any more
  if (isOpen && !id && localDraftId) return address(`directCharge=true&localDraftId=${localDraftId}`);
  if (isOpen && soldHere.includes(type)) return address(`directCharge=true&networkDraftChargeId=${id}`);
  return address(`chargeId=${id}`);
}

export const loadSheetPage = () => import("../sheet/charge-invoice-page");

export class ChargeKivUrlUtils {
  /** The page for a charge sheet's URL. Without a sheet, it is a new sale. */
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
