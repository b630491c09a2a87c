/*
 * Turns what a doctor has ordered in a consultation into forms for the bill. The registration fee
 * comes first, then each ordered form that has lines, and a herbal form may be followed by one for
 * its processing. Lines and forms are copied by lists of member names, so a member that isn't
 * listed or set explicitly doesn't reach the bill. Each form keeps the id and type of its source,
 * by which a fee already on a sheet can be recognized.
 */
import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import type { Json } from "../../http";
import { total } from "../../money";
import { isPrice } from "../charge/bargains";
import { identified, newLine } from "../charge/charge-prices";
import type { ChargeForm } from "../charge/charge-sheets";
import type { PatientOrder } from "../patients/patient-orders";
import type { Clinic, Member } from "../people/people";
import { goodsIdOf, isHerbal, type OrderedForm, orderedForms } from "./consultation-forms";
import { isOwn } from "./consultation-prices";
import type { Consultation } from "./consultations";

/**
 * Used for the lines of all forms and also for herbal forms as a whole, because herbs have a usage
 * for the entire prescription.
 */
const usageMembers = [
  ...["usage", "freq", "dosage", "dosageUnit", "days", "ivgtt", "ivgttUnit", "requirement"],
  ...["externalUnitCount", "dailyDosage", "usageLevel", "usageDays"],
];
/**
 * A new member of the doctor's lines must be added here to reach the bill. Bargained prices are
 * left out on purpose, since they are copied only when the line is marked as changed.
 */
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

/**
 * Only undefined members are dropped. Null, 0 and empty text are copied, so a price of 0 survives.
 */
const pick = (record: Json, names: readonly string[]): Json =>
  Object.fromEntries(names.filter((name) => record[name] !== undefined).map((name) => [name, record[name]]));

/** Converts a line of the doctor's sheet to a line of the bill, including bargained prices. */
function billLine(line: Json, doseCount: number): Json {
  // A changed unit price wins over a changed total: if both are marked, only expectedUnitPrice is
  // copied, so the bill never gets two competing wishes. If neither is marked, no expected price
  // is copied, even if the line has one.
  const wishes = line.isTotalPriceChanged ? ["expectedTotalPrice", "expectedTotalPriceRatio"] : [];
  return {
    ...pick(line, [...lineMembers, ...(line.isUnitPriceChanged ? ["expectedUnitPrice"] : wishes)]),
    sourceFormItemId: line.id,
    ordered: pick(line, ["unit", "unitCount"]),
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
  // Herbal lines are multiplied by the number of doses, and a missing or zero number counts as 1.
  // Lines of other forms always get 1, as do the parts of a composed item.
  const doseCount = isHerbal(ordered) ? form.doseCount || 1 : 1;
  // The order of the spreads matters: the reduced total must come after the picked members to
  // replace the one copied from the form. With an expected total of 100 and a processing price of
  // 15, this form keeps 85 and the 15 isn't charged twice. Without a valid expected total, nothing
  // is replaced.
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
function processingOrder({ form, lines }: OrderedForm): Json[] {
  // Without a kind of processing, or without herbs to process, there is nothing to charge.
  if (!form.usageType || !isOwn(form) || lines.length === 0) return [];
  const { usageType: type, usageSubType: subType, processBagUnitCount, totalProcessCount, processRemark } = form;
  const { processName: name, contactMobile } = form;
  return [
    {
      sourceFormId: form.id,
      sourceFormType: ChargeSourceFormType.decoction,
      processInfo: {
        ...{ checked: true, type, subType, processBagUnitCount, totalProcessCount, processRemark, name, contactMobile },
      },
      chargeFormItems: [newLine(GoodsType.decoctionFee, "加工费")],
    },
  ];
}

/**
 * Describes a visit just far enough to bill its fee, so the fee can be charged before a
 * consultation exists. Order, doctor and department may be missing; their members on the bill are
 * then undefined.
 */
export interface RegisteredVisit {
  /** the id of the registration, or of the consultation if the patient came without one */
  id: string;
  clinic: Clinic;
  order?: PatientOrder | undefined;
  doctor?: Member | undefined;
  departmentId?: string | undefined;
  departmentName?: string | undefined;
}

function feeOrder({ id, clinic, order, doctor, ...department }: RegisteredVisit, fee: number): Json {
  const { departmentId, departmentName } = department;
  const doctorOf = { doctorId: doctor?.employee.id, doctorName: doctor?.employee.name, departmentId, departmentName };
  const productInfo = {
    registrationFormId: id,
    clinicId: clinic.clinicId,
    patientOrderId: order?.id,
    ...doctorOf,
    fee,
  };
  // The fee is written both as the price of the line and in productInfo, and the doctor and
  // department are repeated in both places, so a change must reach both.
  const line = newLine(GoodsType.registration, "挂号费", { sourceUnitPrice: fee, productInfo, ...doctorOf });
  return { sourceFormId: id, sourceFormType: ChargeSourceFormType.registration, chargeFormItems: [line] };
}

/** The form with the registration fee. */
export const registrationForm = (visit: RegisteredVisit, fee: number): ChargeForm => identified(feeOrder(visit, fee));

/** Whether a sheet contains the fee of a registration. */
export const holdsFeeOf = ({ forms }: { forms: readonly ChargeForm[] }, registrationId: string): boolean =>
  forms.some(
    ({ sourceFormType, sourceFormId }) =>
      sourceFormType === ChargeSourceFormType.registration && sourceFormId === registrationId,
  );

/** What a consultation puts on the bill: its fee, its orders and their processing. */
export function ordersOf(consultation: Consultation): Json[] {
  const { clinic, order, doctor, sheet } = consultation;
  const { registrationFee, registration, departmentId, departmentName } = sheet;
  // This id becomes the sourceFormId of the fee. It must be the registration's id where there is
  // one, or holdsFeeOf wouldn't recognize the fee as that of the registration.
  const id = registration?.registrationSheetId ?? consultation.id;
  const fee = feeOrder({ id, clinic, order, doctor, departmentId, departmentName }, registrationFee);
  // Forms without lines are dropped before the conversion, so an empty prescription leaves no
  // trace on the bill.
  const ordered = orderedForms(sheet).filter(({ lines }) => lines.length > 0);
  // A fee of 0 or a missing fee adds no form. A processing form directly follows its herbs and has
  // the same sourceFormId, so only sourceFormType tells the two apart.
  return [
    ...(registrationFee ? [fee] : []),
    ...ordered.flatMap((one) => [billForm(one), ...(isHerbal(one) ? processingOrder(one) : [])]),
  ];
}
