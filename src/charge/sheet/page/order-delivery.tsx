/*
 * Shows the delivery of a form and, while its order waits for payment, a button to pay. Changes to
 * the delivery are left to the bloc, while paying opens a page of its own from here and loads the
 * sheet again afterwards.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Sizes } from "@/theme/sizes";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { ChargeForm } from "../../data/charge-records";
import { Preparer, preparerOf } from "../../data/form-preparer";
import type { ChargeInvoicePageBloc } from "../bloc/charge-invoice-page-bloc";
import { sheetPages } from "../bloc/sheet-pages";
import { useSheetBloc } from "./sheet-context";

/**
 * Where an outside pharmacy sends the medicine of a form, and the payment that it still waits for. Nothing for a form that
 * the clinic prepares.
 */
export function OrderDelivery({ form }: { form: ChargeForm }): ReactNode {
  const bloc = useSheetBloc();
  if (preparerOf(form) !== Preparer.pharmacy) return null;
  const delivery = form.getDeliveryInfo();
  const destination = joinTexts([delivery?.deliveryCompany?.name, delivery?.displayAddress()], "，");
  // A form with any status other than 0 keeps its delivery. While it can change, the row is drawn
  // even without a destination, so that one can be entered.
  const canChange = bloc.currentState.canDeliver && !form.status;
  return (
    <>
      {(canChange || !!destination) && (
        <MedicalRecordItem
          title="快递"
          content={destination}
          onClick={canChange ? () => bloc.requestUpdateDeliveryInfo(form) : undefined}
        />
      )}
      {form.isAirPharmacyNeedPaid === 1 && !!form.airPharmacyOrderId && (
        <View style={{ alignItems: "flex-end", marginRight: -Sizes.dp12, paddingBottom: Sizes.dp12 }}>
          <AppBarButton text="支付" width={Sizes.dp80} height={Sizes.dp34} onClick={() => void payOrder(bloc, form)} />
        </View>
      )}
    </>
  );
}

async function payOrder(bloc: ChargeInvoicePageBloc, { airPharmacyOrderId }: ChargeForm) {
  // The id is certain here because the button is drawn only for a form that has one.
  const options = { orderIds: [airPharmacyOrderId!], shouldBackToChargeListPage: false };
  // The payment is made on another page, so the sheet must be loaded again to show it. Without a
  // truthy result nothing is loaded.
  if (await sheetPages.payAirPharmacy(options)) bloc.requestLoad();
}
