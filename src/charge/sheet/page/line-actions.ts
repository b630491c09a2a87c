/*
 * Builds the actions of a line in a fixed order, where those that don't apply are spread as empty
 * arrays and leave no gap. Deleting comes last and is offered for every line.
 */
import type { ChargeFormItem } from "../../data/charge-records";
import { hasPharmacies } from "../../utils/line-questions";
import type { RowAction } from "../../view/charge-form-item-amount-input-view";
import type { ChargeInvoicePageBloc } from "../bloc/charge-invoice-page-bloc";

/** What the cashier can do with a line, beside typing its amount. */
export function lineActions(bloc: ChargeInvoicePageBloc, item: ChargeFormItem, withRemark = true): RowAction[] {
  // Either field counts as a remark, so a line with only a special requirement can have it removed
  // too.
  const hasRemark = !!(item.remark || item.specialRequirement);
  return [
    ...(withRemark ? [{ text: "备注", onClick: () => bloc.requestUpdateRemark(item) }] : []),
    ...(withRemark && hasRemark ? [{ text: "删除备注", onClick: () => bloc.requestDeleteRemark(item) }] : []),
    ...(hasPharmacies(item) ? [{ text: "药品来源", onClick: () => bloc.requestChangePharmacyType(item) }] : []),
    { text: "删除", isDanger: true, onClick: () => bloc.requestDeleteMedicine(item) },
  ];
}
