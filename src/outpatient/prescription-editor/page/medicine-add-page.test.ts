/*
 * Checks how `MedicineAddPage` translates between groups of goods and the form that the editor
 * works on, in both directions. The editor is replaced by a mock, which gets the opened form,
 * changes it as the test wants and returns it. What is compared is therefore only the conversion
 * before and after, for granules, infusions and the terms of an outside pharmacy.
 */
import { expect, test, vi } from "vitest";
import { AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import {
  ChinesePrescriptionUsage,
  InfusionPrescriptionUsage,
  type PrescriptionChineseForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { userCenter } from "@/user-center/user-center";
import { MedicineAddType } from "../../data/outpatient-constants";
import { createPrescriptionChineseForm } from "../../utils/editor-forms";
import { recount } from "../bloc/herbal-form";
import { MedicineAddPage } from "./medicine-add-page";

/**
 * `vi.mock` is moved above the imports, so the mock it refers to has to be created by
 * `vi.hoisted`, or it would not exist yet.
 */
const editor = vi.hoisted(() => ({ show: vi.fn() }));
vi.mock("./base-medicine-add-page", () => ({ BaseMedicineAddPage: editor }));

/**
 * Shared by the tests that go through `edited`, so a test should change the form it is given and
 * not this object.
 */
const granules = Object.assign(new ChinesePrescriptionUsage(), {
  specificationType: ChineseMedicineSpecType.chineseGranule,
  count: 5,
});

/** Three grams of granules, as they come back from the editor. */
async function edited(edit: (form: PrescriptionChineseForm) => void): Promise<PrescriptionChineseForm> {
  // The `eqCoefficient` of 4 means that one gram of these granules stands for four grams of herbs.
  const goods = JsonMapper.deserialize(GoodsInfo, {
    id: "herb",
    keyId: "line",
    type: GoodsType.medicine,
    subType: GoodsSubType.medicineChinese,
    medicineCadn: "黄芪",
    cMSpec: "中药颗粒",
    pieceUnit: "g",
    eqCoefficient: 4,
  });
  // The goods object itself is the key of `inputUsages`, so the same instance has to be in both
  // the list and the map.
  const group = Object.assign(new MedicineAddGroup(), { chinesePrescriptionUsage: granules });
  group.selectedMedicines.push(goods);
  group.inputUsages.set(goods, Object.assign(new MedicineUsage(), { unit: "g", unitCount: 3 }));
  // Applies to one call only. The edit works on the form in place, and the same object is handed
  // back as the editor's answer.
  editor.show.mockImplementationOnce(async ({ formDetail }: { formDetail: PrescriptionChineseForm }) => {
    edit(formDetail);
    return formDetail;
  });
  // No `type` is given, so the editor is opened for herbs.
  const medicineUsageParams = new MedicineUsageParams({ medicines: [group] });
  // The answer consists of groups again. Turning it into a form lets a test compare it with what
  // the editor had open.
  return createPrescriptionChineseForm((await MedicineAddPage.show({ medicineUsageParams }))!)!;
}

test("the editor returns the same amount of granules, even if it counted them as herbs", async () => {
  // The conversion to the weight of herbs depends on this setting of the clinic.
  vi.spyOn(userCenter, "enableEqCoefficient", "get").mockReturnValue(true);
  const form = await edited((open) => {
    expect(open).toMatchObject({ doseCount: 5, prescriptionFormItems: [{ keyId: "line", unitCount: 3 }] });
    // Counts the granules as herbs while the editor is open: 3 g × 4 = 12 g in `eqUnitCount`, and
    // `unitCount` is emptied.
    recount(open, ChineseMedicineSpecType.chinesePiece);
    expect(open.prescriptionFormItems).toMatchObject([{ eqUnitCount: 12, unitCount: undefined }]);
  });
  // The way back divides again, 12 / 4 = 3, and the line keeps its `keyId`.
  expect(form).toMatchObject({ doseCount: 5, prescriptionFormItems: [{ keyId: "line", unitCount: 3 }] });
});

test("infusions come back in their groups, with the type of the prescription", async () => {
  // Both groups hold the same goods and differ in `keyId`, `groupId` and drip rate, 20 and 40.
  // Mixed up groups would show in the rates.
  const medicines = [1, 2].map((groupId) => {
    const goods = JsonMapper.deserialize(GoodsInfo, {
      id: "saline",
      keyId: `line${groupId}`,
      type: GoodsType.medicine,
    });
    const infusionPrescriptionUsage = Object.assign(new InfusionPrescriptionUsage(), {
      freq: "qd",
      ivgtt: groupId * 20,
    });
    return Object.assign(new MedicineAddGroup(), { groupId, selectedMedicines: [goods], infusionPrescriptionUsage });
  });
  const { ERKE } = PsychotropicNarcoticTypeEnum;
  // Sets the type on the form as a doctor would in the editor, since the answer has to take it
  // from there and not from the parameters.
  editor.show.mockImplementationOnce(async ({ formDetail }) =>
    Object.assign(formDetail, { psychotropicNarcoticType: ERKE }),
  );
  const medicineUsageParams = new MedicineUsageParams({ type: MedicineAddType.infusion, medicines });
  expect(await MedicineAddPage.show({ medicineUsageParams })).toMatchObject({
    psychotropicNarcoticType: ERKE,
    medicines: [
      { groupId: 1, infusionPrescriptionUsage: { freq: "qd", ivgtt: 20 } },
      { groupId: 2, infusionPrescriptionUsage: { freq: "qd", ivgtt: 40 } },
    ],
  });
});

test("an outside pharmacy comes back with its terms", async () => {
  const vendor = Object.assign(new AirPharmacyVendor(), { vendorId: "vendor", finishedRate: 0.85 });
  // Put on the open form by the edit, as if the pharmacy had been chosen in the editor.
  const place = { pharmacyType: PharmacyType.air, vendorId: "vendor", pharmacyName: "康仁药房", vendor };
  expect(await edited((open) => Object.assign(open, place))).toMatchObject({
    ...place,
    vendor: { vendorId: "vendor", finishedRate: 0.85 },
  });
});
