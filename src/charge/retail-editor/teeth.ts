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

/** Dentists name the teeth that a line is for. */
export const hasTeeth = (form: ChargeForm): boolean => !!userCenter.clinic?.isDentistryClinic && isForTeeth(form);

/** The teeth of the sheet's other lines, each group once. */
export function canCopyToothList({ chargeForms = [] }: ChargeInvoiceDetailData = {} as never): number[][] {
  const lists = chargeForms
    .filter(isForTeeth)
    .flatMap(({ chargeFormItems = [] }) => chargeFormItems)
    .flatMap(({ toothNos }) => (toothNos?.length ? [toothNos.map(Number).sort((a, b) => a - b)] : []));
  return [...new Map(lists.map((list) => [list.join(), list])).values()];
}
