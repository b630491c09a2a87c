import { DispensingForm } from "./dispensing-form";
import { DispensingFormItem } from "./dispensing-form-item";

/** The request to dispense. */
export interface DispensingDrugReq {
  dispensingForms: readonly DispensingForm[];
  deliveryCompanyId?: string | undefined;
  deliveryOrderNo?: string | undefined;
  /** if empty, the signed-in employee */
  dispensedByIds: string[];
  /** 1: dispenses returned goods again */
  isReDispense?: number | undefined;
  /** 1: the herbs have been processed */
  isDecoction?: number | undefined;
}

/** The request to record returned goods. */
export interface RefundDrugReq {
  dispensingForms: readonly DispensingForm[];
}

/** Copies of the forms with the quantities and doses to dispense or return. */
export function formsToSend(
  forms: readonly DispensingForm[],
  countOf: (item: DispensingFormItem) => number | undefined = ({ unitCount }) => unitCount,
): DispensingForm[] {
  const itemToSend = (item: DispensingFormItem): DispensingFormItem =>
    Object.assign(new DispensingFormItem(), item, {
      unitCount: countOf(item),
      doseCount: item.doseCount,
      composeChildren: item.composeChildren?.map(itemToSend),
    });
  return forms.map((form) =>
    Object.assign(new DispensingForm(), form, { dispensingFormItems: form.dispensingFormItems?.map(itemToSend) }),
  );
}
