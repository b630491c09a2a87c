import type { ReactNode } from "react";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { ChargeForm } from "../../data/charge-records";
import { Preparer, preparerOf } from "../../data/form-preparer";
import { useSheetBloc } from "./sheet-context";

/** Where an outside pharmacy sends the medicine of a form. Nothing for a form that the clinic prepares. */
export function OrderDelivery({ form }: { form: ChargeForm }): ReactNode {
  const bloc = useSheetBloc();
  if (preparerOf(form) !== Preparer.pharmacy) return null;
  const delivery = form.getDeliveryInfo();
  const canChange = bloc.currentState.canDeliver && !form.status;
  return (
    <MedicalRecordItem
      title="快递"
      content={joinTexts([delivery?.deliveryCompany?.name, delivery?.displayAddress()], "，")}
      onClick={canChange ? () => bloc.requestUpdateDeliveryInfo(form) : undefined}
    />
  );
}
