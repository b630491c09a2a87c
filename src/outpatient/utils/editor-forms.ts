/*
 * Turns the groups of medicines that an editor returns into prescription forms with keys of their
 * own. `linesOf` makes the lines for all three kinds of form; the functions differ in how they
 * treat several groups. External treatments are joined in one form, herbs come from a single
 * group, and products are split by their kind.
 */
import { AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { maxGroupId } from "@/charge/data/charge-codes";
import { sourceFormTypeOf } from "@/charge/data/source-form-type";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { assignPresent } from "@/common-base-module/merge";
import { UUIDGen } from "@/common-base-module/uuid";
import type { MedicineAddGroup } from "../data/medicine/medicine-add-group";
import type { MedicineUsageInput } from "../data/medicine/medicine-usage-params";
import {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionFormItem,
  PrescriptionProductForm,
  type VendorInfo,
} from "../data/prescription/prescription-forms";
import { fillPrescriptionFromItem } from "./line-conversion";

// Create new forms from what an editor returns. They return undefined if there is nothing.

export function createPrescriptionExternalForm(input?: MedicineUsageInput): PrescriptionExternalForm | undefined {
  // No input and no groups both end in undefined. A last group without medicines still makes a
  // form.
  const groups = input?.medicines ?? [];
  const last = groups.at(-1);
  if (!last) return undefined;
  // The form has room for one usage type, so the last group's applies to the lines of all groups.
  const { usageType, usageSubType, specification } = last;
  return Object.assign(new PrescriptionExternalForm(), {
    keyId: UUIDGen.generate(),
    prescriptionFormItems: groups.flatMap((group) => linesOf(group)).map(withExternalRemark),
    usageType,
    usageSubType,
    specification,
    psychotropicNarcoticType: input?.psychotropicNarcoticType,
  });
}

/** Moves the remark of an external treatment to the member that medicines use. */
function withExternalRemark(line: PrescriptionFormItem): PrescriptionFormItem {
  // A requirement that the line already has wins over the remark, and the remark is cleared in
  // both cases.
  line.specialRequirement ??= line.remark;
  line.remark = undefined;
  return line;
}

export function createPrescriptionChineseForm(input: MedicineUsageInput): PrescriptionChineseForm | undefined {
  // Takes the first group that has medicines; later groups don't get into the form.
  const group = input.medicines?.find(({ selectedMedicines }) => selectedMedicines.length > 0);
  if (!group) return undefined;
  const form = new PrescriptionChineseForm();
  form.keyId = UUIDGen.generate();
  form.prescriptionFormItems = linesOf(group);
  form.psychotropicNarcoticType = input.psychotropicNarcoticType;
  // The usage comes first, so that the chosen pharmacy can overwrite it: with pharmacy type 0 in
  // the usage and 1 in the vendor, the form gets 1. What the vendor leaves open, such as
  // `usageScopeId`, stays as the usage set it.
  group.chinesePrescriptionUsage?.fillPrescriptionChineseForm(form);
  return assignPresent(form, group.vendor && pharmacyOf(group.vendor));
}

function pharmacyOf(vendor: VendorInfo): Partial<PrescriptionChineseForm> {
  const { pharmacyType, pharmacyNo, pharmacyName, vendorId, vendorName, vendorUsageScopeId } = vendor;
  const { processPrice, processUsage, ingredientPrice, usageScopeId, medicineStateScopeId } = vendor;
  // Vendor members that aren't listed, such as `finishedRate`, reach the form just inside
  // `vendor`, and that is added only with a vendor id.
  return {
    pharmacyType,
    pharmacyNo,
    pharmacyName,
    vendorId,
    vendorName,
    vendorUsageScopeId,
    processPrice,
    processUsage,
    ingredientPrice,
    usageScopeId,
    medicineStateScopeId,
    ...(vendorId && { vendor: JsonMapper.deserialize(AirPharmacyVendor, vendor) }),
  };
}

/** Creates one form for each kind of goods. Lines among `known` keep what the editor doesn't show. */
export function createPrescriptionProductForm(
  input: MedicineUsageInput,
  known?: KnownLines,
): PrescriptionProductForm[] | undefined {
  const lines = (input.medicines ?? []).flatMap((group) => linesOf(group, known));
  // The set keeps the order in which the kinds first appear. A treatment, a material and another
  // treatment give two forms, with two lines and one.
  const kinds = [...new Set(lines.map(sourceFormTypeOf))];
  if (kinds.length === 0) return undefined;
  return kinds.map((sourceFormType) =>
    Object.assign(new PrescriptionProductForm(), {
      keyId: UUIDGen.generate(),
      sourceFormType,
      productFormItems: lines.filter((line) => sourceFormTypeOf(line) === sourceFormType),
    }),
  );
}

/** The lines with which an editor was opened, by their keys. */
export type KnownLines = ReadonlyMap<string | undefined, PrescriptionFormItem>;

export function linesOf(group: MedicineAddGroup, known?: KnownLines): PrescriptionFormItem[] {
  const { groupId, selectedMedicines, inputUsages } = group;
  return selectedMedicines.map((goods) => {
    const former = known?.get(goods.keyId);
    // Working on a copy leaves the known line as it was when the editor opened.
    const line = former ? JsonMapper.copy(former) : new PrescriptionFormItem();
    line.keyId = goods.keyId ?? UUIDGen.generate();
    // `maxGroupId` stands for lines without a group, which are stored with no group id.
    line.groupId = groupId === maxGroupId ? undefined : groupId;
    // Usages are keyed by the goods object itself, so an equal copy of the goods wouldn't find its
    // usage.
    return fillPrescriptionFromItem(line, goods, inputUsages.get(goods));
  });
}
