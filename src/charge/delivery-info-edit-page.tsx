import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { MissingPage } from "@/base-ui/pages/missing-page";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { Patient } from "@/data/patient/patient";
import type { ChargeForm, ChargeInvoiceDetailData } from "./data/charge-records";

export interface DeliveryInfoEditOptions {
  patient?: Patient;
  deliveryInfo?: DeliveryInfo;
  payTypeMutable?: boolean;
  addressMutable?: boolean;
  deliverFeeEnable?: boolean;
  chargeData?: ChargeInvoiceDetailData;
  /** an order from an outside pharmacy, which is sent by itself */
  chargeForm?: ChargeForm;
}

export interface DeliveryInfoEditResult {
  deliverInfo?: DeliveryInfo;
}

/** Where medicines are sent, and how. */
export class DeliveryInfoEditPage {
  /** Answers nothing when the user goes back. */
  static show(_options: DeliveryInfoEditOptions): Promise<DeliveryInfoEditResult | undefined> {
    return KIVNavigator.navigateToPage(<MissingPage title="快递信息" />);
  }
}
