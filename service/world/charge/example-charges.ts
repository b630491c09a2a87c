/*
 * Fills a world with demonstration bills by running them through the same `Charges` and `Payments`
 * methods that hold the real rules. Three passes follow one another: sheets from before today are
 * settled according to `outcomes`, some of today's are paid but not handed out, and then the
 * `sales` are created and brought into their states. The list of existing sheets is read before
 * the sales are added, so the first two passes don't touch those. Each step commits the sheet and
 * thereby changes its signature, so every payment and refund reads the current one just before it
 * is sent.
 */
import { addHours, addMinutes, startOfDay, subDays } from "date-fns";
import { ChargeInvoiceType, ChargeSourceFormType, PayMethod } from "../../../src/charge/data/charge-codes";
import { sourceFormTypeOf } from "../../../src/charge/data/source-form-type";
import { PharmacyType } from "../../../src/data/goods/goods-types";
import { MedicineScopeId, UsageScopeId } from "../../../src/data/medicine/air-pharmacy-codes";
import { DeliveryPayType } from "../../../src/data/patient/patient-codes";
import type { Json } from "../../http";
import { type GoodsKey, goodsId } from "../goods/example-goods";
import { Catalogue, isStocked, nameOf } from "../goods/goods";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { type Patient, Patients } from "../patients/patients";
import { type ClinicKey, exampleClinics, examplePeople } from "../people/example-people";
import { type Employee, People } from "../people/people";
import { moveExampleMedicines } from "../pharmacy/example-dispensings";
import type { World } from "../world";
import type { Payments } from "./charge-payments";
import { type ChargeSheet, linesOf, needPay } from "./charge-sheets";
import type { Charges } from "./charges";
import { couriersTo } from "./couriers";

/**
 * A sheet that is created here, in contrast to the bills in `outcomes`, which must already exist.
 */
interface ExampleSale {
  clinic: ClinicKey;
  patient?: PatientKey;
  /** undefined means today */
  daysAgo?: number;
  type?: ChargeInvoiceType;
  /**
   * Each good with its quantity. Normally every good gets a form of its own; with `orderedDoses`
   * all of them become lines of one form.
   */
  goods: [GoodsKey, number][];
  /** An outside pharmacy prepares this number of doses. `goods` are the herbs of one dose. */
  orderedDoses?: number;
  /** The pharmacy sends pills to the patient, or it boils the herbs and the clinic hands them out. */
  orderedAs?: "pills" | "decoction";
  /**
   * "on hold" sets `isNetworkDraft`, "owed" books the whole amount as a debt, and "waiting" is
   * paid without handing anything out. "unpaid" needs no step after the first commit.
   */
  state: "on hold" | "unpaid" | "closed" | "paid" | "waiting" | "owed" | "stranded payment";
}

const sales: ExampleSale[] = [
  {
    clinic: "riverside",
    patient: "visitor",
    goods: [
      ["pearSyrup", 2],
      ["mask", 1],
    ],
    state: "on hold",
  },
  {
    clinic: "riverside",
    goods: [
      ["isatis", 1],
      ["swabs", 2],
    ],
    state: "paid",
  },
  {
    clinic: "riverside",
    patient: "pregnant",
    daysAgo: 5,
    goods: [
      ["footBath", 2],
      ["vitaminTablets", 1],
    ],
    state: "owed",
  },
  { clinic: "riverside", patient: "namesake", daysAgo: 2, goods: [["eyeDrops", 1]], state: "paid" },
  { clinic: "riverside", patient: "asthmatic", daysAgo: 2, goods: [["mask", 3]], state: "closed" },
  { clinic: "riverside", patient: "asthmatic", daysAgo: 1, goods: [["vitaminTablets", 1]], state: "stranded payment" },
  {
    clinic: "riverside",
    patient: "worker",
    type: ChargeInvoiceType.therapy,
    goods: [
      ["massage", 2],
      ["electrotherapy", 2],
    ],
    state: "unpaid",
  },
  {
    clinic: "riverside",
    patient: "elder",
    daysAgo: 20,
    type: ChargeInvoiceType.therapy,
    goods: [["massage", 4]],
    state: "paid",
  },
  { clinic: "lakeside", patient: "lakeside", goods: [["pearSyrup", 1]], state: "on hold" },
  { clinic: "lakeside", patient: "lakeside", daysAgo: 1, goods: [["footBath", 1]], state: "paid" },
  {
    clinic: "lakeside",
    patient: "lakeside",
    daysAgo: 2,
    goods: [["astragalus", 150]],
    orderedDoses: 7,
    orderedAs: "pills",
    state: "unpaid",
  },
  {
    clinic: "lakeside",
    patient: "asthmatic",
    goods: [
      ["astragalus", 15],
      ["notoginseng", 3],
    ],
    orderedDoses: 5,
    orderedAs: "decoction",
    state: "waiting",
  },
  {
    clinic: "single",
    patient: "single",
    goods: [
      ["ambroxol", 1],
      ["ibuprofen", 1],
    ],
    state: "unpaid",
  },
  { clinic: "single", patient: "single", daysAgo: 9, goods: [["vitaminTablets", 2]], state: "owed" },
  { clinic: "dental", patient: "dental", daysAgo: 2, goods: [["mask", 1]], state: "paid" },
  { clinic: "drugstore", patient: "customer", goods: [["vitaminTablets", 2]], state: "on hold" },
  { clinic: "drugstore", goods: [["ibuprofen", 1]], state: "paid" },
  { clinic: "drugstore", patient: "customer", daysAgo: 1, goods: [["pearSyrup", 2]], state: "paid" },
];

/** Patients who have paid for today's visit and are waiting for their medicine. */
const waiting: PatientKey[] = ["elder", "visitor", "baby", "lakeside"];

/** The state of the bills of earlier consultations. Bills that aren't listed were paid in cash. */
const outcomes: {
  patient: PatientKey;
  /**
   * Must be the exact calendar day on which the patient's sheet was created. An entry that meets
   * no sheet has no effect, and the bill is paid in cash.
   */
  daysAgo: number;
  state: "paid by bank card" | "paid in part" | "refunded" | "refunded in part";
}[] = [
  { patient: "elder", daysAgo: 3, state: "paid in part" },
  { patient: "worker", daysAgo: 12, state: "refunded in part" },
  { patient: "member", daysAgo: 15, state: "refunded" },
  { patient: "hypertensive", daysAgo: 28, state: "paid by bank card" },
];

/** Pays, refunds and closes example sheets, so that every state of a sheet occurs. */
export function moveExampleMoney(world: World, charges: Charges, payments: Payments): void {
  const people = world.store(People);
  const today = startOfDay(world.now());
  // Prefers the example cashier. Clinics where that person doesn't work use their first staff
  // member, so every clinic with sheets needs at least one.
  const cashierOf = ({ clinic }: ChargeSheet): Employee =>
    people.member(examplePeople.cashier.id, clinic.clinicId)?.employee ?? people.staffOf(clinic.clinicId)[0]!.employee;
  // The default amount is worked out at the time of the call, so it includes earlier changes to
  // the sheet. If nothing is due, an empty list of payments is sent instead of one of 0.
  const pay = (sheet: ChargeSheet, payMode = PayMethod.payCash, amount = needPay(sheet), at?: Date) => {
    const combinedPayItems = amount > 0 ? [{ payMode, amount }] : [];
    payments.pay(sheet, { combinedPayItems, dataSignature: sheet.signature }, cashierOf(sheet), { at });
  };
  const handOut = (sheet: ChargeSheet) => {
    const goods = linesOf(sheet).filter(({ productType }) => isStocked({ type: productType }));
    // Lines with several doses are counted in doses, others in units: 15 g in 5 doses give 5, and
    // 2 packs give 2. Lines that aren't stocked are missing here, and `setDispensed` keeps their
    // count.
    const counts = goods.map((line) => [line.id, line.doseCount > 1 ? line.doseCount : line.unitCount] as const);
    charges.setDispensed(sheet, new Map(counts));
  };
  const refund = (sheet: ChargeSheet, isWhole: boolean, at: Date) => {
    // A partial refund gives back the last line in full.
    const lines = isWhole ? linesOf(sheet) : linesOf(sheet).slice(-1);
    const chargeForms = [
      { chargeFormItems: lines.map(({ id, unitCount, doseCount }) => ({ id, unitCount, doseCount })) },
    ];
    // `Payments` itself calculates what these lines are worth, so the refund request names the
    // amount for exactly the same lines.
    const amount = payments.dueFor(sheet, { chargeForms }).money;
    const combinedPayItems = [{ payMode: PayMethod.payCash, amount }];
    const request = { chargeForms, combinedPayItems, chargeComment: "患者要求", dataSignature: sheet.signature };
    payments.refund(sheet, request, cashierOf(sheet), at);
  };

  const visits = people.clinics.flatMap(({ clinicId }) => charges.list(clinicId, {}));
  const earlier = visits.filter(({ created }) => created < today);
  for (const sheet of earlier) {
    // A sheet created at 9:00 is paid at 9:10 and, if it is refunded, at 12:10.
    const at = addMinutes(sheet.created, 10);
    // Midnight of the outcome's day, because `today` is a midnight, too. That is why it can be
    // compared with the start of the sheet's day.
    const daysAgo = (outcome: (typeof outcomes)[number]) => subDays(today, outcome.daysAgo);
    const state = outcomes.find(
      (outcome) =>
        examplePatients[outcome.patient].id === sheet.patient?.id &&
        startOfDay(sheet.created).getTime() === daysAgo(outcome).getTime(),
    )?.state;
    if (state === "paid in part") {
      pay(sheet, PayMethod.payWechat, 30, at);
      // Nothing is handed out for a bill of which only 30 were paid.
      continue;
    }
    pay(sheet, state === "paid by bank card" ? PayMethod.payBankCard : PayMethod.payCash, needPay(sheet), at);
    // Refunds are in cash, which fits because both refunded states were paid in cash above.
    if (state === "refunded" || state === "refunded in part") refund(sheet, state === "refunded", addHours(at, 3));
    if (state !== "refunded") handOut(sheet);
  }

  const waitingIds: string[] = waiting.map((key) => examplePatients[key].id);
  // The date is checked first, so only today's sheets need a patient. Those of patients who aren't
  // waiting stay as they are.
  for (const sheet of visits.filter(({ created, patient }) => created >= today && waitingIds.includes(patient!.id))) {
    // The delivery has to be set before the payment. Once a line is charged, `priced` keeps the
    // old totals and no longer passes the delivery on to the price calculation.
    if (sheet.patient!.id === examplePatients.elder.id) {
      charges.commit(sheet, charges.revised(sheet, { deliveryInfo: deliveryTo(sheet.patient!) }));
    }
    pay(sheet, PayMethod.payWechat, needPay(sheet), addMinutes(sheet.created, 10));
  }

  for (const { clinic: key, patient: patientKey, daysAgo, type = ChargeInvoiceType.retail, ...sale } of sales) {
    const { goods, orderedDoses, orderedAs, state } = sale;
    const { clinicId, chainId } = exampleClinics[key];
    const patient = patientKey && world.store(Patients).find(chainId, examplePatients[patientKey].id);
    // Earlier sales are dated 15:00 on their day. Today's take the current time, since 15:00 might
    // still lie ahead.
    const created = daysAgo ? addHours(subDays(today, daysAgo), 15) : world.now();
    const sheet = charges.blank(people.clinic(clinicId)!, type, patient, created);
    const forms = goods.map(([goodsKey, unitCount]) => {
      const item = world.store(Catalogue).find(goodsId(goodsKey, key))!;
      const { id: productId, type: productType, subType: productSubType, packageUnit: unit } = item;
      const line = { productId, productType, productSubType, name: nameOf(item), unit, unitCount };
      return { sourceFormType: sourceFormTypeOf(item), chargeFormItems: [line] };
    });
    const lines = forms.flatMap(({ chargeFormItems }) => chargeFormItems);
    // Only used if `orderedDoses` is set. Pills need a patient, whose address goes into the order.
    const order = orderedAs === "pills" ? outsideOrder : decoctionOrder;
    const chargeForms = orderedDoses ? [order(lines, orderedDoses, patient!)] : forms;
    const { name: sellerName, id: sellerId } = cashierOf(sheet);
    // `revised` looks the patient up again for an unpaid sale, so without `patientId` the one
    // given to `blank` would be lost. The seller ends up in the sheet's head.
    const next = charges.revised(sheet, { chargeForms, patientId: patient?.id, sellerId, sellerName });
    // This first commit stores the sheet. Passing `created` dates the change like the sale;
    // otherwise an old sheet would count as changed just now.
    charges.commit(sheet, { ...next, isNetworkDraft: state === "on hold" }, undefined, created);
    if (state === "paid" || state === "waiting" || state === "owed") {
      pay(sheet, state === "owed" ? PayMethod.payOwe : PayMethod.payCash, needPay(sheet), created);
      if (state !== "waiting") handOut(sheet);
    } else if (state === "closed") charges.close(sheet, cashierOf(sheet));
    else if (state === "stranded payment") {
      // The money is noted beside the sheet and not among its transactions, so the lines stay
      // uncharged. `remove` refuses such a sheet until the list is empty.
      const stranded = { id: `${sheet.id}-stranded`, payMode: PayMethod.payKIVPay, amount: needPay(sheet), created };
      charges.commit(sheet, { strandedPayments: [stranded] }, undefined, created);
    }
  }
  moveExampleMedicines(world);
}

/**
 * The dose count is set on each line, and "g" replaces the package unit from the catalogue: 150
 * with 7 doses means 150 g per dose, 1050 g in all.
 */
const outsideOrder = (herbs: readonly Json[], doseCount: number, patient: Patient): Json => ({
  sourceFormType: ChargeSourceFormType.airPharmacy,
  pharmacyType: PharmacyType.air,
  vendorId: "pharmacy-yunling",
  usageScopeId: UsageScopeId.zhiWan,
  medicineStateScopeId: MedicineScopeId.shuiWan,
  deliveryInfo: deliveryTo(patient),
  chargeFormItems: herbs.map((herb) => ({ ...herb, unit: "g", doseCount })),
});

/**
 * Has no `deliveryInfo`, so `orderDeliveryFee` is 0 for it.
 */
const decoctionOrder = (herbs: readonly Json[], doseCount: number): Json => ({
  sourceFormType: ChargeSourceFormType.chinesePrescription,
  pharmacyType: PharmacyType.virtual,
  vendorId: "pharmacy-city",
  chargeFormItems: herbs.map((herb) => ({ ...herb, unit: "g", doseCount })),
});

function deliveryTo(patient: Patient): Json {
  // Takes the first courier that serves the province; without a province all of them qualify. The
  // whole courier object goes into the delivery, not just its id. As the patient pays at once,
  // `orderDeliveryFee` charges 12 within the clinic's province and 18 outside it.
  const [deliveryCompany] = couriersTo(patient.addressProvinceId);
  return {
    deliveryName: patient.name,
    deliveryMobile: patient.mobile,
    addressProvinceId: patient.addressProvinceId,
    addressProvinceName: patient.addressProvinceName,
    addressCityId: patient.addressCityId,
    addressCityName: patient.addressCityName,
    addressDistrictId: patient.addressDistrictId,
    addressDistrictName: patient.addressDistrictName,
    addressDetail: patient.addressDetail,
    deliveryCompany,
    deliveryPayType: DeliveryPayType.cashNow,
  };
}
