/*
 * Builds the rows for classification, approval and storage, in the order in which they are shown.
 * Western and Chinese patent medicines get extra rows first, and goods for sale get approval rows
 * in the middle. Conditions that fail leave `false` in the array, while the two groups are spread
 * so that the list stays flat.
 */
import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { ArchiveFields } from "./archive-fields";
import { isArticle, isForSale } from "./archive-rules";

/** Rows for classification, approval and storage. */
export function classRows(fields: ArchiveFields): ReactNode[] {
  const { goods } = fields;
  const { pharmacologicName } = goods.displayPharmacologicSource();
  // With `||`, an empty `storage` also falls back to the text of the storage type. A missing
  // `smartDispense` is shown as "否".
  return [
    ...(goods.isMedicineWestAndChinesePatent ? medicineRows(fields) : []),
    !!pharmacologicName && fields.choice(pharmacologicName, goods.pharmacologicsName, "pharmacologic"),
    !isArticle(goods) && fields.choice("精麻毒放", goods._ingredientDisplay, "dangerIngredient"),
    goods.isMedicalMaterial && fields.choice("器械分类", goods._deviceTypeDisplay, "deviceType"),
    ...(isForSale(goods) ? approvalRows(fields) : []),
    fields.choice("养护分类", goods._maintainTypeDisplay, "maintainType"),
    fields.choice("存储条件", goods.storage || goods._storageTypeDisplay, "storage"),
    fields.number("保质期", "shelfLife", { unit: "个月" }),
    fields.text("柜号", "position", { maxLength: 20 }),
    goods.isChineseMedicine && fields.flag("智能发药", "smartDispense", !!goods.smartDispense, ["是", "否"]),
    fields.choice("标签", goods.goodsTagList?.map(({ name }) => name).join("、"), "tags"),
    fields.text("备注", "remark", { maxLength: 200, multiline: true }),
  ];
}

function medicineRows(fields: ArchiveFields): ReactNode[] {
  const { goods } = fields;
  // The DDD row depends on `antibiotic` being set, not on its value, so 0 shows the row too.
  return [
    fields.choice("剂型", goods.medicineDosageForm, "dosageForm"),
    fields.choice("处方/OTC", goods._otcTypeDisplay, "otcType"),
    fields.choice("基药", goods._baseMedicineTypeDisplay, "baseMedicineType"),
    goods.isWesternMedicine && fields.choice("抗菌药物", goods._antibioticDisplay, "antibiotic"),
    goods.antibiotic !== undefined &&
      fields.number("DDD值", "dddOfAntibiotic", {
        decimals: 4,
        placeholder: "限定日剂量",
        unit: goods.unitOfAntibiotic,
        unitChoice: "antibioticUnit",
      }),
  ];
}

function approvalRows(fields: ArchiveFields): ReactNode[] {
  const { goods } = fields;
  const days = [goods.medicineNmpnStartExpiryDate, goods.medicineNmpnEndExpiryDate];
  // Missing days become empty arrays, which `flatMap` drops. Two days are joined with " ~ ", one
  // day stands alone without it, and none gives an empty text.
  const validity = days.flatMap((day) => (day ? TimeUtils.formatDate(day) : [])).join(" ~ ");
  return [
    goods.isMedicalMaterial && fields.text("注册证名", "certificateName"),
    fields.text(goods.isMedicalMaterial ? "注册证号" : "批准文号", "medicineNmpn"),
    fields.choice("批文效期", validity, "npmnExpiryDate"),
    !goods.isGoods && fields.choice("持有人", goods.mha, "mha", { hint: "上市许可持有人" }),
    fields.choice("进口/国产", goods.origin, "origin"),
    fields.choice("经营范围", goods._businessScopeDisplayName, "businessScope"),
  ];
}
