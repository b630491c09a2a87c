import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { MissingPage } from "@/base-ui/pages/missing-page";
import type { ChargeForm, ChargeInvoiceDetailData } from "./data/charge-records";

export interface MedicineProcessResult {
  contactMobile?: string;
  /** all forms of the sheet */
  chargeForms?: ChargeForm[];
}

/** How the herbs of a sheet are processed, and what that costs. */
export class MedicineProcessCostPage {
  /** Answers nothing when the user goes back. */
  static show(
    _chargeData: ChargeInvoiceDetailData,
    _mutable = true,
    _isOpenTakeMedicine = false,
  ): Promise<MedicineProcessResult | undefined> {
    return KIVNavigator.navigateToPage(<MissingPage title="设置加工信息" />);
  }
}
