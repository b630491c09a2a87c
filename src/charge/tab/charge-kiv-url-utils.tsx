import type { ReactElement } from "react";
import { UniqueKey } from "@/base-ui/navigator/route";
import { latePage } from "@/base-ui/pages/late-page";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { ChargeInvoiceType, ChargeStatus } from "../data/charge-codes";
import type { SaleOptions } from "../retail/open-sale";

/** The members of a sheet that decide which page opens it. */
export interface SheetToOpen {
  id?: string | undefined;
  localDraftId?: string | undefined;
  status?: ChargeStatus | undefined;
  type?: ChargeInvoiceType | undefined;
  isClosed?: boolean | undefined;
}

const soldHere: (ChargeInvoiceType | undefined)[] = [ChargeInvoiceType.retail, ChargeInvoiceType.therapy];

const isOpen = ({ status, isClosed }: SheetToOpen): boolean =>
  (status === ChargeStatus.unCharged || status === ChargeStatus.draft) && !isClosed;

/** Whether a sheet belongs on the page for sales, where lines can be changed: unpaid sales and sheets of the nurse station. */
export const isOpenSale = (sheet: SheetToOpen): boolean => isOpen(sheet) && soldHere.includes(sheet.type);

/** The URL that opens a sheet on its page. */
export function chargeSheetUrl(sheet: SheetToOpen): string {
  const { id, localDraftId } = sheet;
  const address = (query: string) => `${URLProtocols.CHARGE_SHEET}?${query}`;
  // a sale that the service knows has no draft on this device any more
  if (isOpen(sheet) && !id && localDraftId) return address(`directCharge=true&localDraftId=${localDraftId}`);
  if (isOpenSale(sheet)) return address(`directCharge=true&networkDraftChargeId=${id}`);
  return address(`chargeId=${id}`);
}

export const loadSheetPage = () => import("../sheet/charge-invoice-page");

export const salePage = (sale: SaleOptions): ReactElement =>
  latePage(() => import("../retail/direct-charge-invoice-page"), "DirectChargeInvoicePage", sale, UniqueKey());

export class ChargeKivUrlUtils {
  /** The page for a charge sheet's URL. Without a sheet, it is a new sale. */
  static actionToPage(action: string): ReactElement {
    const params = UrlUtils.getUrlParams(action);
    const chargeId = params.get("chargeId");
    if (chargeId) {
      return latePage(loadSheetPage, "ChargeInvoicePage", { chargeId }, UniqueKey());
    }
    return salePage({
      localDraftId: params.get("localDraftId") || undefined,
      networkDraftChargeId: params.get("networkDraftChargeId") || undefined,
    });
  }
}
