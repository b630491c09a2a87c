/*
 * Draws the head of a goods' detail page: name, type, spec and maker, followed by rows of price,
 * stock and sales figures. The goods and its figures come from the bloc's state and are turned
 * into a list of title, content and warning, which one function then renders row by row. Rows
 * depend on the user's rights and on whether the position is asked for, while a figure that isn't
 * known keeps its row and reads "-".
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { StatusTag } from "@/base-ui/views/status-mark";
import { NumberUtils } from "@/common-base-module/number-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { shortSpec } from "@/data/goods/goods-texts";
import { GoodsPurchaseInfo } from "@/data/goods/purchase-info";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { pricesText } from "../price/goods-price-utils";
import type { State } from "./inventory-medicine-invoice-bloc";

/**
 * Empty content is drawn as "-", and an empty or false warning isn't drawn at all, so rows can be
 * built from plain conditions.
 */
interface Statistic {
  title: string;
  content: string | undefined;
  /** the text of a warning */
  errorInfo?: string | false | undefined;
}

function statisticsOf(goods: GoodsInfo, state: State, isShowPosition: boolean): Statistic[] {
  // Until the purchase info is there, an empty one stands in, so the rows already appear. Without
  // rights the rows for cost and profit stay hidden.
  const { purchaseInfo: info = new GoodsPurchaseInfo(), rights } = state;
  const { packageCount, totalCost, recentAvgSell, turnoverDays, profRat } = info;
  const unit = goods.unitPreferPackage;
  // Only null and undefined count as unknown. Zero is a real figure: 0 turnover days read "0天",
  // not "-".
  const known = (value: number | undefined, text: (value: number) => string) => (value == null ? "" : text(value));
  // The stock falls back to zero with the unit if a count is known but its text is empty. Its two
  // warnings can apply together and are then joined as "库存不足，效期预警". Conditions in front of a row
  // leave false in the list when they fail.
  const rows: (Statistic | false)[] = [
    { title: "零售价", content: pricesText(goods, goods.packagePrice, goods.piecePrice) },
    {
      title: "当前库存",
      content: info.displayStockInfo || known(packageCount, () => `0${unit}`),
      errorInfo: [info.shortageWarnFlag && "库存不足", info.expiredWarnFlag && "效期预警"].filter(Boolean).join("，"),
    },
    !!rights?.isCanSeeGoodsCost && {
      title: "库存成本",
      content: known(totalCost, (price) => KIVUtils.inventoryPriceWithRMB({ price })),
    },
    !!rights?.isCanSeeGoodsProfit && {
      title: "毛利率",
      content: known(profRat, NumberUtils.percent),
      errorInfo: info.negativeProfitWarnFlag && "售价低于进价",
    },
    { title: "日均销量", content: known(recentAvgSell, (count) => count + unit) },
    {
      title: "周转天数",
      content: known(turnoverDays, (days) => `${days}天`),
      errorInfo: info.turnoverDaysWarnFlag && `少于${info.warnConfigTurnOverDays}天`,
    },
    isShowPosition && { title: "柜号", content: goods.position },
  ];
  // Drops the rows that were switched off and keeps the order of the others.
  return rows.filter((row) => !!row);
}

/**
 * The title doubles as the list key, so two rows must not share one.
 */
function _renderStatisticInfo({ title, content, errorInfo }: Statistic): ReactNode {
  return (
    <ListSettingItem
      key={title}
      title={title}
      minTitleWidth={pxToDp(100)}
      style={{ minHeight: Sizes.dp40 }}
      contentBuilder={() => (
        <View style={{ ...KIVStyles.rowAlignCenter, flexWrap: "wrap", gap: Sizes.dp6 }}>
          <KivText style={TextStyles.t16NT1}>{content || "-"}</KivText>
          {!!errorInfo && <KivText style={TextStyles.t12NY2}>{errorInfo}</KivText>}
        </View>
      )}
    />
  );
}

function renderHead(goods: GoodsInfo): ReactNode {
  // Chinese medicine is described by extendSpec; other goods use the short spec. An empty one is
  // filtered out of the line below together with its comma.
  const spec = goods.isChineseMedicine ? goods.extendSpec : shortSpec(goods);
  return (
    <View style={{ gap: Sizes.dp4, paddingVertical: Sizes.dp12 }}>
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp6 }}>
        <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]}>{goods.displayName}</KivText>
        {!!goods.v2DisableStatus && <StatusTag text="已停用" />}
      </View>
      <KivText style={TextStyles.t14NT2}>
        {[goods.displayTypeName, spec, goods.manufacturer].filter(Boolean).join("，")}
      </KivText>
    </View>
  );
}

interface Props {
  state: State;
  isShowPosition?: boolean | undefined;
}

/** The details of a goods and its sales figures. */
export function GoodsSummaryView({ state, isShowPosition = false }: Props): ReactNode {
  // Nothing is drawn until the goods is loaded, so the functions above can rely on having one.
  const goods = state.goodsDetail;
  if (!goods) return null;
  return (
    <View>
      <ListSettingItem contentBuilder={() => renderHead(goods)} contentStyle={{ paddingVertical: 0 }} bottomLine />
      <View style={{ paddingVertical: Sizes.dp4 }}>
        {statisticsOf(goods, state, isShowPosition).map(_renderStatisticInfo)}
      </View>
    </View>
  );
}
