import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import type { Json } from "../../http";
import { total } from "../../money";
import { isPrice } from "../charge/bargains";
import { identified, newForm, newLine } from "../charge/charge-prices";
import { type ChargeForm, isUncharged, keepingCharged } from "../charge/charge-sheets";
import type { PatientOrder } from "../patients/patient-orders";
import type { Clinic, Member } from "../people/people";
import { goodsIdOf, isHerbal, type OrderedForm, orderedForms } from "./consultation-forms";
import { isOwn } from "./consultation-prices";
import type { Consultation } from "./consultations";

const usageMembers = [
  ...["usage", "freq", "dosage", "dosageUnit", "days", "ivgtt", "ivgttUnit", "requirement"],
  ...["externalUnitCount", "dailyDosage", "usageLevel", "usageDays"],
];
const lineMembers = [
  ...["unit", "unitCount", "useDismounting", "eqUnitCount", "groupId", "manufacturer", "toothNos"],
  ...["acupoints", "externalGoodsItems"],
  ...["remark", "specialRequirement", "chargeType", "pharmacyType", "pharmacyNo", "unitPrice", "sourceUnitPrice"],
  ...["doctorId", "doctorName", "departmentId", "departmentName", "nurseId", "nurseName", "surgeryDetail"],
  // whether a skin test is needed
  "ast",
];
const formMembers = [
  ...["specification", "pharmacyType", "pharmacyNo", "pharmacyName", "expectedTotalPrice"],
  ...["vendorId", "usageScopeId", "medicineStateScopeId", "deliveryInfo"],
];

const pick = (record: Json, names: readonly string[]): Json =>
  Object.fromEntries(names.filter((name) => record[name] !== undefined).map((name) => [name, record[name]]));

/** Converts a line of the doctor's sheet to a line of the bill, including bargained prices. */
function billLine(line: Json, doseCount: number): Json {
  const wishes = line.isTotalPriceChanged ? ["expectedTotalPrice", "expectedTotalPriceRatio"] : [];
  return {
    ...pick(line, [...lineMembers, ...(line.isUnitPriceChanged ? ["expectedUnitPrice"] : wishes)]),
    sourceFormItemId: line.id,
    name: line.displayName,
    productId: goodsIdOf(line),
    productType: line.type,
    productSubType: line.subType,
    doseCount,
    usageInfo: pick(line, usageMembers),
    composeChildren: line.composeChildren?.map((child: Json) => billLine(child, 1)),
  };
}

function billForm(ordered: OrderedForm): Json {
  const { sourceFormType, form, lines } = ordered;
  const doseCount = isHerbal(ordered) ? form.doseCount || 1 : 1;
  return {
    ...pick(form, formMembers),
    // if the clinic processes the herbs itself, the processing has a form of its own
    ...(isPrice(form.expectedTotalPrice) &&
      isOwn(form) && { expectedTotalPrice: total([form.expectedTotalPrice, -(form.processPrice ?? 0)]) }),
    sourceFormId: form.id,
    sourceFormType,
    ...(isHerbal(ordered) && { usageInfo: pick(form, usageMembers) }),
    chargeFormItems: lines.map((line) => billLine(line, doseCount)),
  };
}

/** The form with the fee for processing herbs. Only the clinic's own pharmacy charges it separately. */
function processingForm({ form, lines }: OrderedForm, herbs: ChargeForm): ChargeForm | undefined {
  if (!form.usageType || !isOwn(form) || lines.length === 0) return undefined;
  const { usageType: type, usageSubType: subType, processBagUnitCount, totalProcessCount, processRemark } = form;
  return newForm(ChargeSourceFormType.decoction, [newLine(GoodsType.decoctionFee, "加工费")], {
    sourceFormId: form.id,
    processInfo: {
      chargeFormId: herbs.id,
      checked: true,
      type,
      subType,
      processBagUnitCount,
      totalProcessCount,
      processRemark,
      name: form.processName,
      contactMobile: form.contactMobile,
    },
  });
}

export interface RegisteredVisit {
  /** the id of the registration, or of the consultation if the patient came without one */
  id: string;
  clinic: Clinic;
  order?: PatientOrder | undefined;
  doctor?: Member | undefined;
  departmentId?: string | undefined;
  departmentName?: string | undefined;
}

/** The form with the registration fee. */
export function registrationForm({ id, clinic, order, doctor, ...department }: RegisteredVisit, fee: number) {
  const { departmentId, departmentName } = department;
  const doctorOf = { doctorId: doctor?.employee.id, doctorName: doctor?.employee.name, departmentId, departmentName };
  const productInfo = {
    registrationFormId: id,
    clinicId: clinic.clinicId,
    patientOrderId: order?.id,
    ...doctorOf,
    fee,
  };
  const line = newLine(GoodsType.registration, "挂号费", { sourceUnitPrice: fee, productInfo, ...doctorOf });
  return newForm(ChargeSourceFormType.registration, [line], { sourceFormId: id });
}

/** Whether a sheet contains the fee of a registration. */
export const holdsFeeOf = ({ forms }: { forms: readonly ChargeForm[] }, registrationId: string): boolean =>
  forms.some(
    ({ sourceFormType, sourceFormId }) =>
      sourceFormType === ChargeSourceFormType.registration && sourceFormId === registrationId,
  );

/** The forms of a consultation's bill. Charged lines and lines added by the cashier are kept. */
export function chargeFormsOf(consultation: Consultation, before: readonly ChargeForm[]): ChargeForm[] {
  const { clinic, order, doctor, sheet } = consultation;
  const { registrationFee, registration, departmentId, departmentName } = sheet;
  const id = registration?.registrationSheetId ?? consultation.id;
  const visit = { id, clinic, order, doctor, departmentId, departmentName };
  const fee = registrationFee ? [withKnownParts(registrationForm(visit, registrationFee), before)] : [];
  const ordered = orderedForms(sheet).filter(({ lines }) => lines.length > 0);
  const forms = ordered.flatMap((one) => {
    const form = withKnownParts(identified(billForm(one)), before);
    const processing = isHerbal(one) ? processingForm(one, form) : undefined;
    return processing ? [form, withKnownParts(processing, before)] : [form];
  });
  const added = before.filter(({ sourceFormId }) => !sourceFormId);
  return keepingCharged(before, [...fee, ...forms, ...added]);
}

function withKnownParts(form: ChargeForm, before: readonly ChargeForm[]): ChargeForm {
  const known = before.find(
    ({ sourceFormId, sourceFormType }) => sourceFormId === form.sourceFormId && sourceFormType === form.sourceFormType,
  );
  if (!known) return form;
  const { id, keyId, expectedTotalPrice, expectedPriceFlag } = known;
  const chargeFormItems = form.chargeFormItems.map((line) => {
    const same = known.chargeFormItems.find(({ sourceFormItemId }) => sourceFormItemId === line.sourceFormItemId);
    return { ...line, ...(same && { id: same.id, keyId: same.keyId }), chargeFormId: id };
  });
  const isCharged = !known.chargeFormItems.every(isUncharged);
  return { ...form, id, keyId, chargeFormItems, ...(isCharged && { expectedTotalPrice, expectedPriceFlag }) };
}
