/*
 * Shows one line of a transfer with its quantity, cost, origin and, where the standpoint allows
 * it, the stock of both sides. Everything is worked out from the line and the sheet's state at
 * each rendering, and a press is passed on just while the lines can be edited.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { moneyText } from "@/inventory/orders/list/order-row-view";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { originFacts } from "@/inventory/orders/take-out/take-out-rules";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { awaitsIssuer } from "../data/transfer-codes";
import type { InventoryTransMedicineDetail } from "../data/transfer-orders";
import { isShort } from "./sheet-lines";
import type { TransferSheetState } from "./transfer-sheet-state";

interface Props {
  line: InventoryTransMedicineDetail;
  state: TransferSheetState;
  onClick: () => void;
}

/** A line of a transfer. */
export function InventoryTransListItemView({ line, state, onClick }: Props): ReactNode {
  const { detail, isCreate, canViewPrice, canEditLines, standpoint } = state;
  // An empty count is shown as "不调出", for lines that `putLine` keeps in a stored order although
  // nothing is sent. The requested quantity appears there only if it differs: with 5盒 asked and 3盒
  // sent, the facts begin with "申请5盒".
  const { displayCountDisplay: count, displayApplicationCountDisplay: asked } = line;
  // The shortage warning is limited to new orders and those still waiting for the issuer, who can
  // yet change the quantity.
  const isOpen = isCreate || awaitsIssuer(detail?.status);
  return (
    <OrderLineView
      goods={line.goods}
      scrollName={line.goodsId}
      count={count || "不调出"}
      amount={canViewPrice ? moneyText(line.outTotalCostPrice ?? 0) : undefined}
      facts={[!isCreate && !!asked && asked !== count && `申请${asked}`, ...originFacts(line.goods, line.batchs ?? [])]}
      problem={isOpen && isShort(line) ? `库存不足，可调出${line.__fromOrganGoodsInfo?.displayStockInfo()}` : undefined}
      footer={standpoint.showOrganStock && <StockRow line={line} />}
      isLast={line === detail?.list?.at(-1)}
      onClick={canEditLines ? onClick : undefined}
    />
  );
}

/**
 * Stock that isn't loaded leaves its label without a figure. The labels differ, so the texts are
 * unique as keys even if both stocks are equal.
 */
const StockRow = ({ line }: Pick<Props, "line">): ReactNode => (
  <View style={{ flexDirection: "row", justifyContent: "space-between", gap: Sizes.dp12, marginTop: Sizes.dp4 }}>
    {[
      `调入方库存：${line.__toOrganGoodsInfo?.displayStockInfo() ?? ""}`,
      `调出方库存：${line.__fromOrganGoodsInfo?.displayStockInfo() ?? ""}`,
    ].map((text) => (
      <KivText key={text} style={[TextStyles.t14NT2, { flexShrink: 1 }]} numberOfLines={1}>
        {text}
      </KivText>
    ))}
  </View>
);
