/*
 * Checks the rules by which `State` decides what may still be changed, using real `State` objects
 * whose sheets and settings hold only the members a case needs. The getters derive their answers
 * from those members on every read, so a test can change the sheet or a form and ask again.
 */
import { expect, test } from "vitest";
import { ChargeFormStatus } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PharmacyType } from "@/data/goods/goods-types";
import { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import { ClinicAirPharmacyConfig } from "@/user-center/pharmacy-settings";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientLimitType } from "../../data/outpatient-codes";
import {
  PrescriptionChineseForm,
  PrescriptionProductForm,
  PrescriptionWesternForm,
} from "../../data/prescription/prescription-forms";
import { State } from "./invoice-state";

/**
 * `members` are assigned last and replace the defaults of a new `State`.
 */
const stateOf = (sheet: object, members: Partial<State> = {}) =>
  Object.assign(new State(), { detailData: JsonMapper.deserialize(OutpatientInvoiceDetail, sheet) }, members);

const settings = (members: object): Partial<State> =>
  ({ clinicBasicSetting: { outpatient: { settings: members } } }) as Partial<State>;

// Covers a later reading (90 < 95), equal values, and a space that keeps the pattern from
// matching. The numbers must be compared as numbers: as text, "80" would sort after "120".
test.each([
  ["血压80/120mmHg", true],
  ["血压120/80mmHg，心率72次/分", false],
  ["血压120/80mmHg，复测血压90/95mmHg", true],
  ["血压100/100mmHg", false],
  ["血压 80/120mmHg", false],
])("%s is implausible: %s", (physicalExamination, isImplausible) => {
  expect(stateOf({ medicalRecord: { physicalExamination } }).isSystolicLowerThanDiastolic()).toBe(isImplausible);
});

test("a finished sheet can be changed for as many days as the clinic allows, by the service's clock", () => {
  const visit = (limit: OutpatientLimitType, currentTime: Date, switches = {}) => {
    const sheet = { status: 1, diagnosedDate: new Date(2026, 2, 1, 23, 50), currentTime };
    return stateOf(sheet, settings({ prescriptionUpdateLimit: limit, medicalRecordUpdateLimit: limit, ...switches }));
  };
  const { anyTime, withTheDay, withTheLastSevenDays } = OutpatientLimitType;
  // Only 15 minutes after the diagnosis but on the next date, so `withTheDay` is over: the date
  // counts, not 24 hours.
  const dayAfter = new Date(2026, 2, 2, 0, 5);
  expect(visit(withTheDay, dayAfter)).toMatchObject({ disableAddPrescription: true, disableUpdateMedicalRecord: true });
  expect(visit(withTheLastSevenDays, dayAfter).disableAddPrescription).toBe(false);
  expect(visit(anyTime, new Date(2030, 0)).disableAddPrescription).toBe(false);
  // A switch of `0` closes the sheet even where the limit is `anyTime`.
  const closed = visit(anyTime, dayAfter, { isOpenEditMedicalRecord: 0, isOpenEditPrescription: 0 });
  expect(closed).toMatchObject({ disableAddPrescription: true, disableUpdateMedicalRecord: true });
  // No `medicalRecordUpdateLimitTime` is set, so the check of the sheet's age passes, and that
  // alone makes `canBeModified` true.
  expect(closed).toMatchObject({ allowEditMedicalRecord: true, canBeModified: true });
  // what isn't paid can still be corrected
  const [prescription, products] = [new PrescriptionWesternForm(), new PrescriptionProductForm()];
  // Product forms are judged by the sheet's whole list, so the form must be in it for its payment
  // to count.
  closed.detailData!.productForms = [products];
  expect([prescription, products].map((form) => closed.isFormOpen(form))).toEqual([true, true]);
  prescription.chargeStatus = products.chargeStatus = ChargeFormStatus.charged;
  expect([prescription, products].map((form) => closed.isFormOpen(form))).toEqual([false, false]);
  // Without a diagnosis adding is still allowed, which keeps products open although paid; the paid
  // prescription stays closed.
  expect([prescription, products].map((form) => stateOf({}, {}).isFormOpen(form))).toEqual([false, true]);
  const limits = settings({ prescriptionUpdateLimit: withTheDay, isOpenEditPrescription: 0 });
  // Neither limit nor switch applies before there is a diagnosis date.
  expect(stateOf({}, limits).disableAddPrescription).toBe(false);
});

test("only pharmacies with which the clinic works go on with a copied prescription", () => {
  const partner = { no: 7, type: PharmacyType.coClinic, status: 1 };
  const pharmacyInfoConfig = JsonMapper.deserialize(InventoryClinicConfig, { pharmacyList: [partner] });
  const airPharmacyConfig = JsonMapper.deserialize(ClinicAirPharmacyConfig, { isSupportAirPharmacy: 1, openSwitch: 0 });
  const settings = { pharmacyInfoConfig, airPharmacyConfig, virtualPharmacyConfig: { isVirtualPharmacyOpen: 1 } };
  const openOn = (sheet: object) => {
    const places = [{}, { pharmacyType: PharmacyType.air }, { pharmacyType: PharmacyType.virtual }];
    // Only number 7 is in the clinic's list; 8 stands for a partner it doesn't have.
    const partners = [7, 8].map((pharmacyNo) => ({ pharmacyType: PharmacyType.coClinic, pharmacyNo }));
    return [...places, ...partners].map((place) =>
      stateOf(sheet, settings).isPharmacyOpen(Object.assign(new PrescriptionChineseForm(), place)),
    );
  };
  expect(openOn({})).toEqual([true, false, true, true, false]);
  // An online consultation empties the list of partners, so 7 is refused too, while the other
  // places keep their answers.
  expect(openOn({ isOnline: 1 })).toEqual([true, false, true, false, false]);
});
