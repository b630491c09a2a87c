import { checkStock } from "@/data/goods/goods-stock";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import { amountOf, dispensedOf } from "@/data/medicine/herb-amount";
import {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { withoutAmount } from "../../external-treatment/external-lines";
import { missingParts, nameOf } from "../../orders/line-texts";
import { isOpenLine } from "../../utils/expected-prices";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, linesOfForm, type SheetForm } from "../../utils/sheet-forms";
import type { RecordText } from "./record-texts";

/** Whether a field of the record must be filled in: the clinic asks for it, or a prescription has to say what it is for. */
export function isRequired(field: string, config: OutpatientConfig, sheet: OutpatientInvoiceDetail): boolean {
  const isPrescribed = formsOf(sheet).some((form) => !(form instanceof PrescriptionProductForm));
  return !!config.getCurrentOnlineMedicalRecordConfig(field)?.required || (field === "diagnosis" && isPrescribed);
}

/** The first required field that is empty. */
export function missingField(
  rows: readonly RecordText[],
  config: OutpatientConfig,
  sheet: OutpatientInvoiceDetail,
): RecordText | undefined {
  return rows.find(({ field, text }) => !text && isRequired(field, config, sheet));
}

/** Whether there is a prescription but no age of the patient, which it must have. */
export function lacksAge(sheet: OutpatientInvoiceDetail): boolean {
  const { age, birthday } = sheet.patient ?? {};
  const hasAge = !!birthday || !!age?.year || !!age?.month || !!age?.day;
  return OutpatientUtils.hasPrescription(sheet) && !hasAge;
}

/**
 * The first problem with the sheet's orders, as a text for the doctor. `canChange` excludes forms that the doctor can't
 * correct.
 */
export function problemOfOrders(
  sheet: OutpatientInvoiceDetail,
  canBeOutOfStock: boolean,
  canChange: (form: SheetForm) => boolean = () => true,
): string | undefined {
  if (lacksAge(sheet)) return "请填写患者年龄";
  for (const form of formsOf(sheet).filter(canChange)) {
    if (form instanceof PrescriptionChineseForm && !form.doseCount && !form.chargeStatus) return "请填写中药处方的剂数";
    for (const line of linesOfForm(form)) {
      // paid lines aren't checked, since they can't be changed
      const problem = isOpenLine(form, line) && problemOfLine(sheet, form, line, canBeOutOfStock);
      if (problem) return problem;
    }
  }
  return undefined;
}

function problemOfLine(
  sheet: OutpatientInvoiceDetail,
  form: SheetForm,
  line: PrescriptionFormItem,
  canBeOutOfStock: boolean,
): string | undefined {
  const name = nameOf(line);
  const isMedicine = sheet.prescriptionWesternForms?.some((one) => one === form);
  const part = line.goodsInfo?.children?.find(({ disableSell }) => disableSell);
  if (part) return `${name}中的${part.displayName}已停用，请移除后再提交`;
  if (line.goodsInfo?.disableSell) return `${name}已停用，请移除后再提交`;
  // only herbs, and what the patient brings, can be ordered by their names
  const isKnown = !!(line.goodsInfo?.id || line.goodsId) || form instanceof PrescriptionChineseForm;
  if (!isKnown && !line.isSelfProvided) return `${name}已不在商品目录中，请移除后再提交`;
  if (!(Number(amountOf(line)?.grams) > 0)) return `请填写${name}的数量`;
  const herb = form instanceof PrescriptionExternalForm && withoutAmount(form, line);
  if (herb) return `请填写${herb}的数量`;
  // a copied line has no unit if its goods isn't sold in the former unit any more
  const { packageUnit, pieceUnit } = line.goodsInfo ?? {};
  if (!line.unit && (packageUnit || pieceUnit)) return `请选择${name}的单位`;
  if (isMedicine && missingParts(line).length > 0) return `请完善${name}的${missingParts(line).join("、")}`;
  if (canBeOutOfStock || line.isSelfProvided) return undefined;
  const lacking = lackingGoods(form, line);
  return lacking === undefined ? undefined : `${lacking}库存不足`;
}

/** Whether the clinic has less of something that is still to be charged than the line says. */
export const isShortOfStock = (form: SheetForm, line: PrescriptionFormItem): boolean =>
  !line.isSelfProvided && isOpenLine(form, line) && lackingGoods(form, line) !== undefined;

/** The name of the goods, or of the part of a package deal, that isn't sufficiently in stock. */
function lackingGoods(form: SheetForm, line: PrescriptionFormItem): string | undefined {
  const { goodsInfo, unit } = line;
  const unitCount = dispensedOf(line);
  const herbal = form instanceof PrescriptionChineseForm ? form : undefined;
  const demand = { unit, unitCount, doseCount: herbal?.doseCount, pharmacyType: herbal?.pharmacyType };
  if (goodsInfo && !checkStock(goodsInfo, demand).stockEnough) return nameOf(line);
  return goodsInfo?.children?.find((part) => !part.stockInfoForPackageItem(unitCount).stockEnough)?.displayName;
}
