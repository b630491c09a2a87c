/*
 * Builds the rows for type, names, spec and units from the goods and state that an `ArchiveFields`
 * carries. The kind of goods decides which rows appear: herbs get their own spec rows, articles a
 * spec as text, and other medicines a dose or volume. A row that doesn't apply stays in the array
 * as `false`, which React renders as nothing. The functions only read the goods.
 */
import type { ReactNode } from "react";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { type ArchiveFields, ScanButton } from "./archive-fields";
import { isArticle, SpecType, specifications } from "./archive-rules";

/** Rows for the type. Without `chooseType` it can't be changed. */
export function typeRows(fields: ArchiveFields, chooseType?: () => Promise<void>): ReactNode[] {
  const { goods, state } = fields;
  // An existing goods ignores `chooseType`, even if one is passed.
  if (!state.isNew) return settledTypeRows(fields);
  const title = state.createGoodsTypeSettingItemTitleStr.goodsTypeTitle;
  // Without `chooseType` the first row passes "customType" in its place and is locked, so both
  // depend on the same condition.
  return [
    fields.choice(title, goods.displayTypeName, chooseType ?? "customType", { required: true, locked: !chooseType }),
    fields.choice("二级分类", goods.customTypeName, "customType", { hint: "请选择二级分类" }),
  ];
}

/** The type of an existing goods. Both rows are always shown, so that the user notices a missing subtype. */
function settledTypeRows({ goods, state, bloc }: ArchiveFields): ReactNode[] {
  const { canEdit } = state;
  const contentTextStyle = canEdit ? TextStyles.t16NT1 : TextStyles.t16NT3;
  // Spreading `false` adds no props, so without `canEdit` the subtype row has no hint, icon or
  // click handler.
  return [
    <ListSettingItem
      key="药品类型"
      title="药品类型"
      content={goods.displayTypeName}
      contentTextStyle={contentTextStyle}
    />,
    <ListSettingItem
      key="二级分类"
      title="二级分类"
      content={goods.customTypeName}
      contentTextStyle={contentTextStyle}
      {...(canEdit && {
        contentHint: "请选择二级分类",
        itemStyle: ListSettingItemStyle.expandIcon,
        onClick: () => void bloc.requestChoose("customType"),
      })}
    />,
  ];
}

/** Rows for the names and the manufacturer. */
export function nameRows(fields: ArchiveFields): ReactNode[] {
  const { goods, state, bloc } = fields;
  // "厂家" is used when `createDirectoryType` isn't set, because the titles then have no
  // `manufacturerFullTitle`.
  const { NameTitle, manufacturerFullTitle = "厂家" } = state.createGoodsTypeSettingItemTitleStr;
  const hint = "请输入";
  // Articles must have `name`. Medicines must have the generic name instead, while their trade
  // name is optional and herbs have no row for it.
  const names = isArticle(goods)
    ? [fields.text(NameTitle, "name", { required: true })]
    : [
        fields.choice("通用名", goods.medicineCadn, "cadn", { required: true, hint }),
        !goods.isChineseMedicine && fields.choice(NameTitle, goods.name, "tradename", { hint }),
      ];
  return [
    ...names,
    fields.choice(manufacturerFullTitle, goods.manufacturerFull ?? goods.manufacturer, "manufacturerFull", { hint }),
    fields.text("条形码", "barCode", { end: <ScanButton onClick={() => void bloc.requestScanQRCode()} /> }),
    fields.text("商品编码", "shortId", { maxLength: 20, placeholder: "不填则自动编号" }),
  ];
}

/** Rows for the spec and the units. */
export function specRows(fields: ArchiveFields): ReactNode[] {
  const { goods, state } = fields;
  // Herbs return here, so they get neither the quantity per package nor the package unit below.
  if (goods.isChineseMedicine) return herbRows(fields);
  const { materialSpecTitle = "规格" } = state.createGoodsTypeSettingItemTitleStr;
  return [
    ...(isArticle(goods) ? [fields.text(materialSpecTitle, "materialSpec")] : doseRows(fields)),
    fields.number(isArticle(goods) ? "包装数量" : "制剂数量", "pieceNum", {
      required: true,
      unit: goods.pieceUnit,
      unitChoice: "pieceUnit",
    }),
    fields.choice("包装单位", goods.packageUnit, "packageUnit", { required: true }),
  ];
}

function doseRows(fields: ArchiveFields): ReactNode[] {
  // A goods without `specType` counts as told by dose, so its first row shows "按剂量".
  const { specType = SpecType.dose, medicineDosageUnit: unit, componentContentUnit } = fields.goods;
  const isByVolume = specType === SpecType.volume;
  const decimals = 4;
  // Both variants edit `medicineDosageNum` and show the same unit. They differ in title and in the
  // units offered, and only the volume has a second row for the content.
  return [
    fields.choice("规格写法", specifications[specType], "specification"),
    isByVolume
      ? fields.number("容量", "medicineDosageNum", { decimals, unit, unitChoice: "volumeUnit" })
      : fields.number("剂量", "medicineDosageNum", { decimals, unit, unitChoice: "dosageUnit" }),
    isByVolume &&
      fields.number("成分含量", "componentContentNum", {
        decimals,
        unit: componentContentUnit,
        unitChoice: "componentUnit",
      }),
  ];
}

function herbRows(fields: ArchiveFields): ReactNode[] {
  const { pieceUnit = "", isMedicineChineseGranule } = fields.goods;
  // The equivalent needs the clinic's setting, a granule and gram as the unit. A granule priced
  // per "袋" has no such row, and neither has one without a unit, since "" isn't in the list.
  const hasEquivalent = userCenter.enableEqCoefficient && isMedicineChineseGranule && ["g", "克"].includes(pieceUnit);
  return [
    fields.text("规格", "extendSpec", { placeholder: "如选货、统货" }),
    fields.choice("计价单位", pieceUnit, "pieceUnit", { required: true }),
    hasEquivalent &&
      fields.number("换算当量", "eqCoefficient", { decimals: 3, unit: "g饮片", placeholder: "1g颗粒相当于" }),
  ];
}
