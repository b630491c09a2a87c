import type { DispenseBatchItem } from "./dispense-batches";
import type { DispensingForm } from "./dispensing-form";
import type { DispensingFormItem } from "./dispensing-form-item";

interface SentItem {
  id: string | undefined;
  unit: string | undefined;
  unitCount: number | undefined;
  doseCount: number | undefined;
  dispenseBatches: DispenseBatchItem[] | undefined;
  composeChildren: SentItem[] | undefined;
}

export interface SentForm {
  id: string | undefined;
  dispensingFormItems: SentItem[];
}

/** What is handed over. */
export interface DispensingDrugReq {
  dispensingForms: SentForm[];
  deliveryCompanyId?: string | undefined;
  deliveryOrderNo?: string | undefined;
  dispensedByIds?: string[];
  /** 1: what had come back */
  isReDispense?: number | undefined;
  /** 1: the herbs are processed */
  isDecoction?: number | undefined;
}

/** What is brought back. */
export interface RefundDrugReq {
  dispensingForms: SentForm[];
}

/** Lines with their amounts. All else the service knows. */
export function formsToSend(
  forms: readonly DispensingForm[],
  countOf: (item: DispensingFormItem) => number | undefined = ({ unitCount }) => unitCount,
): SentForm[] {
  const itemToSend = (item: DispensingFormItem): SentItem => ({
    id: item.id,
    unit: item.unit,
    unitCount: countOf(item),
    doseCount: item.doseCount,
    dispenseBatches: item.dispenseBatches,
    composeChildren: item.composeChildren?.map(itemToSend),
  });
  return forms.map(({ id, dispensingFormItems = [] }) => ({
    id,
    dispensingFormItems: dispensingFormItems.map(itemToSend),
  }));
}
