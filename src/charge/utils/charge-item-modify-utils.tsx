import { View } from "@host";
import type { ReactNode } from "react";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivText } from "@/base-ui/views/kiv-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ChargeFormItem } from "../data/charge-form-item";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { unpaidExecutions } from "./unpaid-executions";

/** Goods from a picker, with the chosen quantity. If one belongs to a line of the sheet, it has the line's key. */
export interface PickedGoods {
  keyId?: string;
  unitCount?: number;
}

/**
 * Asks for confirmation before something is taken off the bill that the nurse station has already carried out. Answers
 * whether to go on.
 */
export class ChargeItemModifyUtils {
  /** Call it before lines are removed. Pass either the lines, or their goods and the sheet. */
  static checkDeleteChargeItems(
    chargeFormItems: readonly ChargeFormItem[] = [],
    goodsList: readonly PickedGoods[] = [],
    detailData?: ChargeInvoiceDetailData,
    title = "是否确认删除",
  ): Promise<boolean> {
    const items = [...chargeFormItems, ...goodsList.flatMap((goods) => linesOf(goods, detailData))];
    return ask(
      title,
      items.flatMap((item) => unpaidExecutions(item, 0)),
    );
  }

  /**
   * Call it before quantities are saved. Pass either the lines with the new quantities, or their goods and the sheet.
   */
  static checkModifyChargeItemsUnitCount(
    chargeFormItems: readonly ChargeFormItem[] = [],
    goodsList: readonly PickedGoods[] = [],
    detailData?: ChargeInvoiceDetailData,
  ): Promise<boolean> {
    const check = (item: ChargeFormItem, count: number | undefined) =>
      count === undefined ? [] : unpaidExecutions(item, count);
    return ask("是否确认修改", [
      ...chargeFormItems.flatMap((item) => check(item, item.unitCount)),
      ...goodsList.flatMap((goods) => linesOf(goods, detailData).flatMap((item) => check(item, goods.unitCount))),
    ]);
  }
}

function linesOf({ keyId }: PickedGoods, sheet: ChargeInvoiceDetailData | undefined): ChargeFormItem[] {
  const items = sheet?.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
  return keyId ? items.filter((item) => item.compareKey() === keyId) : [];
}

async function ask(title: string, tips: string[]): Promise<boolean> {
  if (tips.length === 0) return true;
  const content = <View style={{ gap: Sizes.dp8 }}>{tips.map(_renderConfirmContent)}</View>;
  return (await showQueryDialog(title, content)) === DialogIndex.positive;
}

const _renderConfirmContent = (message: string, index: number): ReactNode => (
  <KivText key={index} style={{ ...TextStyles.t16NT2, textAlign: "left" }}>
    {message}
  </KivText>
);
