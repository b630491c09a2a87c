/*
 * Builds the insurance rows: the row for the code comes first, and the details follow only when
 * the goods has a national code.
 */
import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { lockedRow } from "@/base-ui/settings/form-rows";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { SheBaoPayModeEnum, sheBaoPayModeNames } from "@/data/goods/goods-codes";
import { type ArchiveFields, InfoButton } from "./archive-fields";

const payModes = [
  "统筹支付：结算时优先使用医保统筹基金进行支付",
  "个账支付：结算时优先使用个人账户进行支付",
  "不使用医保支付：仅对码，但收费时不使用医保进行支付",
];

const explainPayModes = () => void showConfirmDialog("", payModes.join("\n"), "确认", "", "left");

export function insuranceRows(fields: ArchiveFields): ReactNode[] {
  const { goods, state, bloc } = fields;
  const code = goods.shebao?.nationalCode;
  const codeRow = fields.choice("医保对码", code, () => bloc.requestUpdateMedicineSheBaoCode(), { hint: "未对码" });
  // An empty code counts as none, too.
  if (!code) return [codeRow];
  // The catalogue entry can be undefined even if there is a code. Both members are then undefined
  // and the limit has no row.
  const { priceLimit, restriction } = state.sheBaoCodeSearchGoodsSelectItem ?? {};
  // A limit of 0 still gets a row, since only null and undefined hide it. A goods without a pay
  // mode is shown with `OVERALL`.
  return [
    codeRow,
    lockedRow("医保类别", state.medicalFeeGradeStr),
    priceLimit != null && lockedRow("限价", KIVUtils.formatPriceWithRMB(priceLimit, false)),
    lockedRow("限制", restriction),
    fields.choice("支付方式", sheBaoPayModeNames[goods.shebaoPayMode ?? SheBaoPayModeEnum.OVERALL], "shebaoPayMode", {
      end: <InfoButton onClick={explainPayModes} />,
    }),
  ];
}
