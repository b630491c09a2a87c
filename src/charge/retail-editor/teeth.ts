import { userCenter } from "@/user-center/user-center";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";

const isForTeeth = (form: ChargeForm): boolean =>
  form.isTreatment ||
  form.isExamination ||
  form.isMaterial ||
  form.isPackage ||
  form.isNurseProductFee ||
  form.isGlasses ||
  form.isOthersFee;

/** Whether the lines of a form name teeth, which only dentists need. */
export const hasTeeth = (form: ChargeForm): boolean => !!userCenter.clinic?.isDentistryClinic && isForTeeth(form);

/** The teeth of the sheet's other lines, without repetition. */
export function canCopyToothList({ chargeForms = [] }: ChargeInvoiceDetailData = {} as never): number[][] {
  const lists = chargeForms
    .filter(isForTeeth)
    .flatMap(({ chargeFormItems = [] }) => chargeFormItems)
    .flatMap(({ toothNos }) => (toothNos?.length ? [toothNos.map(Number).sort((a, b) => a - b)] : []));
  return [...new Map(lists.map((list) => [list.join(), list])).values()];
}
