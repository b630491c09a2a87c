/*
 * Builds the rows for selling, prices, fee type and tax. How the goods is priced decides most of
 * them: a fixed price is typed into `priceRow`, while a price by markup is shown as a range that
 * follows from the cost and the percentage. Input goes to the bloc as changes, and the rows
 * themselves keep no state. Whether a row is locked comes from the rights in the state, combined
 * with the chain's rules for the price mode.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { lockedRow, textRow } from "@/base-ui/settings/form-rows";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import {
  LengthLimitingTextInputFormatter,
  NumberOnlyFormatter,
  PrecisionLimitFormatter,
} from "@/base-ui/text-input/formatters";
import { KivText } from "@/base-ui/views/kiv-text";
import { MemberPriceDiscountType } from "@/data/goods/goods-codes";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { GoodsPriceUtils, isPricedByMarkup } from "../../price/goods-price-utils";
import { KivFlexInputPrice } from "../../price/kiv-flex-input-price";
import { type ArchiveFields, InfoButton } from "./archive-fields";
import { isArticle } from "./archive-rules";

const allowed: [string, string] = ["允许", "不允许"];

export function priceRows(fields: ArchiveFields): ReactNode[] {
  const { goods, state } = fields;
  const locked = !state.canEditPrice;
  // Only 0 means not for sale. A goods without a value counts as sold and shows its sale rows.
  const isSold = goods.isSell !== 0;
  return [
    fields.flag("对外销售", "isSell", isSold, allowed, { locked }),
    ...(isSold ? saleRows(fields) : []),
    fields.choice("费用类型", goods.feeTypeName, "feeType"),
    fields.choice("利润分类", goods._profitCategoryTypeDisplay, "profitCategoryType"),
    ...(state.priceRules.showTax ? taxRows(fields) : []),
  ];
}

function saleRows(fields: ArchiveFields): ReactNode[] {
  const { goods, state } = fields;
  const { priceRules, canEditPrice } = state;
  const isByMarkup = isPricedByMarkup(goods);
  // A goods that is already priced by markup keeps the row for the mode, even if the clinic's
  // settings don't support that mode.
  const hasModes = isByMarkup || state.pharmacyInfoConfig?.chainReview?.isSupportPriceMakeUpMode;
  // only the chain decides how prices are calculated
  const locked = !canEditPrice || !!userCenter.clinic?.isChainSubClinic;
  const isHerb = goods.isChineseMedicine;

  // Herbs are sold by `piecePrice`, other goods by `packagePrice`. With a markup neither can be
  // typed, as the price is calculated.
  const retailPrice = isByMarkup
    ? rangeRow(fields, "零售价", goods.retailPriceRangeStr)
    : priceRow(
        fields,
        "零售价",
        isHerb ? "piecePrice" : "packagePrice",
        isHerb ? priceRules.piecePriceHint : priceRules.packagePriceHint,
      );
  // This row is built in any case, but the list below uses it only for goods other than herbs that
  // can be dismounted. Its hint is empty while the price is missing or 0.
  const piecePrice = isByMarkup
    ? pieceRangeRow(fields)
    : priceRow(
        fields,
        "拆零价",
        "piecePrice",
        priceRules.showSubSetPrice && goods.piecePrice ? priceRules.piecePriceHint : "",
      );
  // The member prices have a row only with a fixed price. The markup row is locked by the right to
  // edit prices alone, so a chain's sub-clinic that has this right can set the percentage but not
  // the mode.
  return [
    hasModes && fields.choice("定价模式", goods._priceTypeDisplay || "固定售价", "priceType", { locked }),
    isByMarkup && markupRow(fields, !canEditPrice),
    retailPrice,
    !isHerb && fields.flag("拆零销售", "dismounting", goods.canDismounting, allowed, { locked: !canEditPrice }),
    !isHerb && goods.canDismounting && piecePrice,
    !isByMarkup && memberPriceRow(fields),
  ];
}

function priceRow(
  fields: ArchiveFields,
  title: string,
  member: "packagePrice" | "piecePrice",
  hint: string,
): ReactNode {
  const { goods, state, bloc } = fields;
  // a missing price is shown as 0 until the user changes it; some herbs have theirs in `packagePrice`
  const missing = state.hasNewPrices ? undefined : (goods.isChineseMedicine && goods.packagePrice) || 0;
  // For example, a herb with a `packagePrice` of 12 and no `piecePrice` shows 12 while
  // `hasNewPrices` is false, and an empty field once it is true.
  const price = goods[member] ?? missing;
  const error = fields.errorOf(title);
  const text =
    price == null ? "" : GoodsPriceUtils.inventoryMedicineBaseInfoPriceWithRMB({ price, showSymbols: false });
  // The title is both the React key and the name to scroll to, so it must be unique among the
  // rows. With an error the input is lower, which leaves room for the message below it.
  return (
    <ListSettingItem
      key={title}
      title={title}
      scrollName={title}
      starTitle={state.canEditPrice}
      showErrorBorder={!!error}
      contentStyle={{ paddingVertical: error ? Sizes.dp4 : 0 }}
      contentBuilder={() => (
        <>
          <View style={{ flexDirection: "row", alignItems: "center", justifyContent: "space-between" }}>
            <KivFlexInputPrice
              value={text}
              syncTextOnBlur
              unit={member === "piecePrice" ? goods.pieceUnit : goods.packageUnit}
              editable={state.canEditPrice}
              formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(4)]}
              style={{ height: error ? Sizes.dp22 : Sizes.dp48 }}
              onChangeText={(typed) => void bloc.requestEdit({ [member]: GoodsPriceUtils.readPrice(typed) })}
            />
            <KivText style={[TextStyles.t12NT3, { flexShrink: 1, textAlign: "right" }]}>{hint}</KivText>
          </View>
          {error && <KivText style={TextStyles.t12NR2}>{error}</KivText>}
        </>
      )}
    />
  );
}

/** A calculated price, which depends on the cost of the batches in stock. */
function rangeRow({ goods }: ArchiveFields, title: string, range: string): ReactNode {
  // Without a highest purchase price, or with one of 0, there is no range to show, so the text
  // says that the price follows once goods are in stock.
  return lockedRow(title, goods.purchasePriceRange().maxPackagePrice ? range : "入库后按进价计算");
}

function pieceRangeRow(fields: ArchiveFields): ReactNode {
  const { goods, state } = fields;
  if (state.isNew) return rangeRow(fields, "拆零价", goods.dismountPriceRangeStr);
  // For an existing goods the row is left out unless the clinic is a normal one or the rules ask
  // for it. A new goods has returned above and always has the row.
  const isShown = userCenter.clinic?.isNormalClinic || state.priceRules.showSubSetPrice;
  return isShown && rangeRow(fields, "拆零价", `${isArticle(goods) ? "范围 " : ""}${goods.dismountPriceRangeStr}`);
}

function markupRow(fields: ArchiveFields, locked: boolean): ReactNode {
  const { goods, bloc } = fields;
  const percent = goods.priceMakeupPercent?.toString();
  if (locked) return lockedRow("加成率", `${percent ?? 0}%`);
  // Empty text becomes 0, and "15" becomes 15.
  return textRow("加成率", percent, (text) => void bloc.requestSelectMarkupRate(Number(text) || 0), {
    placeholder: "0",
    keyboardType: "numeric",
    formatter: [NumberOnlyFormatter(), LengthLimitingTextInputFormatter(5)],
    error: fields.errorOf("加成率"),
    // The range is checked on leaving the field, because typing "15" passes through "1", which may
    // lie outside it.
    onBlur: () => void bloc.requestCheckPriceModeRange(),
    end: <KivText style={TextStyles.t16NT2}>%</KivText>,
  });
}

function memberPriceRow(fields: ArchiveFields): ReactNode {
  const { goods, state } = fields;
  // Entries without a discount aren't counted. Of three entries with one `NoDiscount`, the row
  // says "2种会员单独设置".
  const own = goods.multiPriceList?.filter(({ discountType }) => discountType !== MemberPriceDiscountType.NoDiscount);
  const value = own?.length ? `${own.length}种会员单独设置` : "跟随分类折扣";
  // `maySetPrices` leaves out `canAdjustPrice`, so a price change that is still waiting doesn't
  // lock the member prices.
  const locked = !state.maySetPrices;
  // Member prices need a retail price. If it is missing or 0, the row opens an explanation instead
  // of the choice.
  if (goods.isChineseMedicine ? goods.piecePrice : goods.packagePrice)
    return fields.choice("会员价", value, "memberPrice", { locked });
  const explain = () => showConfirmDialog("", state.isNew ? "请先设置零售价" : "会员价基于零售价生效，请先填写零售价");
  return fields.choice("会员价", value, explain, { locked, end: <InfoButton onClick={() => void explain()} /> });
}

function taxRows(fields: ArchiveFields): ReactNode[] {
  // With 1 the rates are those of the goods' type, so they can't be typed. The flag shows the same
  // condition as "默认".
  const locked = fields.goods.defaultInOutTax === 1;
  return [
    fields.flag("税率", "defaultInOutTax", locked, ["默认", "自定义"]),
    fields.number("进项税率", "inTaxRat", { decimals: 2, unit: "%", locked }),
    fields.number("销项税率", "outTaxRat", { decimals: 2, unit: "%", locked }),
  ];
}
