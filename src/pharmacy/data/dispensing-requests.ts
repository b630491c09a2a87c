import { DispensingForm } from "./dispensing-form";
import { DispensingFormItem } from "./dispensing-form-item";

/** What is handed over. */
export interface DispensingDrugReq {
  dispensingForms: readonly DispensingForm[];
  deliveryCompanyId?: string | undefined;
  deliveryOrderNo?: string | undefined;
  /** nobody: whoever asks */
  dispensedByIds: string[];
  /** 1: what had come back */
  isReDispense?: number | undefined;
  /** 1: the herbs are processed */
  isDecoction?: number | undefined;
}

/** What is brought back. */
export interface RefundDrugReq {
  dispensingForms: readonly DispensingForm[];
}

/** Copies of the forms, with the counts and doses that go over the counter. */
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
