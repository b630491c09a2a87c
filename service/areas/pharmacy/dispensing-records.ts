/*
 * Builds the JSON for dispensing sheets: list rows, the full sheet, logged operations, the check
 * before a return and the proposal to dispense again. Statuses and prices are worked out from the
 * items' quantities at each call. The full sheet extends a list row and goes down from forms to
 * charge lines to items; a package deal becomes one line with its parts as children. Item lines
 * start from the same core and then override its quantities, so the order of the spreads matters.
 * The functions below the class hold the arithmetic of awaited, handed over and returned
 * quantities.
 */
import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType, PharmacyType } from "../../../src/data/goods/goods-types";
import { add, subtract } from "../../../src/data/goods/quantities";
import { formTypeDisplayName } from "../../../src/pharmacy/data/form-names";
import {
  DeliveredStatus,
  DispensedCondition,
  DispensingStatus,
  DrugDispensingDisabledStatus,
  operationTypeEnum,
} from "../../../src/pharmacy/data/pharmacy-codes";
import type { Json } from "../../http";
import { product } from "../../money";
import { type ChargeForm, type ChargeLine, isSelfProvided } from "../../world/charge/charge-sheets";
import { pharmacyOf } from "../../world/charge/outside-pharmacies";
import { processRules } from "../../world/charge/processing";
import { isInsured, isRefundedWhole } from "../../world/charge/refund-checks";
import { Consultations } from "../../world/consultation/consultations";
import { Catalogue, nameOf, piecesOf } from "../../world/goods/goods";
import {
  againOf,
  awaitedOf,
  countIn,
  type DispensedItem,
  demandFor,
  quantityOf,
  statusOf,
} from "../../world/pharmacy/dispensed-items";
import { deliveryInfoOf, formSteps, formsOf, processInfoOf, stepsOf } from "../../world/pharmacy/dispensing-steps";
import type { Dispensing, Operation } from "../../world/pharmacy/dispensings";
import { reDispensingOf } from "../../world/pharmacy/re-dispensing";
import { type Cut, Stock } from "../../world/stock/stock";
import type { World } from "../../world/world";
import { GoodsRecords } from "../goods/goods-records";
import { patientRecord } from "../patients/patient-records";

const { waiting, dispensed, unDispensed, sectional, canceled } = DispensingStatus;

/**
 * As a `Record` over the enum, this doesn't compile while a condition lacks a text.
 */
const conditionNames: Record<DispensedCondition, string> = {
  [DispensedCondition.DISPENSED]: "已发药",
  [DispensedCondition.PART_DISPENSED]: "部分发药",
  [DispensedCondition.UN_DISPENSED]: "已退药",
  [DispensedCondition.PART_UN_DISPENSED]: "部分退药",
  [DispensedCondition.NOT_DISPENSED]: "待发药",
  [DispensedCondition.CANCELED]: "已退费",
};

/**
 * The text goes out as the `content` of a logged operation.
 */
const operationNames: Record<operationTypeEnum, string> = {
  [operationTypeEnum.process]: "加工",
  [operationTypeEnum.return]: "退药",
  [operationTypeEnum.dispensing]: "发药",
  [operationTypeEnum.review]: "审方",
  [operationTypeEnum.parcel]: "发货",
  [operationTypeEnum.modifyInfo]: "修改快递信息",
  [operationTypeEnum.charge]: "收费",
  [operationTypeEnum.allocate]: "调配",
  [operationTypeEnum.reDispense]: "重新发药",
  [operationTypeEnum.cancelAudit]: "取消审方",
  [operationTypeEnum.cancelCompound]: "取消调配",
  [operationTypeEnum.close]: "关闭",
  [operationTypeEnum.reopen]: "重新打开",
  [operationTypeEnum.closeCharge]: "退费",
};

/** Dispensing sheets in the form in which the client's records expect them. */
export class DispensingRecords {
  private readonly goods: GoodsRecords;

  constructor(private readonly world: World) {
    this.goods = new GoodsRecords(world);
  }

  /** A row of a list. */
  row(dispensing: Dispensing): Json {
    const { id, sheet, pharmacy, created, items } = dispensing;
    const { order, patient, head } = sheet;
    // The delivery status is taken out because the row sends it as the boolean `waitingDelivery`;
    // the other steps are spread in unchanged.
    const { deliveredStatus, ...otherSteps } = stepsOf(dispensing);
    const dispensedCondition = conditionOf(items);
    // A medicine that occurs in several lines counts once. Three names are listed at most: with
    // five the text is "A、B、C等5种", with three just "A、B、C".
    const names = [...new Set(items.map(({ goods }) => nameOf(goods)))];
    // A sheet without a pharmacy of the clinic is a virtual one, and then the name comes from the
    // outside pharmacy of its first form. `prescriptionsCount` leaves out forms whose type has no
    // display name.
    return {
      id,
      patientOrderId: order?.id,
      patientOrderNo: order?.no,
      patient: patient && patientRecord(this.world, patient),
      status: statusOf(items),
      dispensedCondition,
      statusName: conditionNames[dispensedCondition],
      created,
      doctorName: head.doctorName,
      departmentName: head.departmentName,
      diagnosis: head.diagnosis,
      abstractInfo: names.slice(0, 3).join("、") + (names.length > 3 ? `等${names.length}种` : ""),
      prescriptionsCount: formsOf(dispensing).filter(({ sourceFormType }) => formTypeDisplayName(sourceFormType))
        .length,
      pharmacyNo: pharmacy?.no,
      pharmacyName: pharmacy?.name ?? pharmacyOf(formsOf(dispensing)[0] ?? {})?.name,
      isVirtualPharmacy: !pharmacy,
      ...otherSteps,
      deliveryType: deliveryInfoOf(dispensing) ? 1 : 0,
      waitingDelivery: deliveredStatus === DeliveredStatus.wait,
    };
  }

  sheet(dispensing: Dispensing): Json {
    const { order } = dispensing.sheet;
    // A sheet without an order, or an order without a consultation, leaves the doctor's advice
    // undefined, which JSON drops.
    const consultation = order && this.world.store(Consultations).findByOrder(order);
    return {
      ...this.row(dispensing),
      dispensingForms: formsOf(dispensing).map((form) => this.form(dispensing, form)),
      dispensedByEmployee: dispensing.dispensers.map(({ id, name }) => ({ id, name })),
      disabledStatus: DrugDispensingDisabledStatus.DISPENSE_BY_USER,
      chineseMedicineUndispenseType: 0,
      deliveryInfo: deliveryInfoOf(dispensing),
      doctorAdvice: consultation?.sheet.medicalRecord?.doctorAdvice,
    };
  }

  operation(dispensing: Dispensing, { id, type, items, created, operator }: Operation): Json {
    const { clinic } = dispensing.sheet;
    // Forms that the operation didn't touch are left out, so each listed form has at least one
    // item.
    const forms = formsOf(dispensing).filter((form) => items.some(({ item }) => item.formId === form.id));
    // The quantities are those of this operation, not what the items have come to since.
    return {
      id,
      chainId: clinic.chainId,
      clinicId: clinic.clinicId,
      dispensingSheetId: dispensing.id,
      operationType: type,
      content: operationNames[type],
      created,
      operatorId: operator?.id,
      operatorName: operator?.name,
      detail: {
        forms: forms.map(({ id: formId, sourceFormType }) => ({
          id: formId,
          sourceFormType,
          sourceFormTypeName: formTypeDisplayName(sourceFormType),
          operationFormItems: items
            .filter(({ item }) => item.formId === formId)
            .map(({ item, count }) => ({
              id: item.id,
              name: nameOf(item.goods),
              unit: item.unit,
              ...quantityOf(item, count),
            })),
        })),
      },
    };
  }

  /** The lines that must be returned too, because the social insurance only refunds a sheet as a whole. */
  insuredLeft({ sheet, items }: Dispensing, chosen: readonly Json[]): Json[] {
    // Sheets that can be refunded in part need no further lines, so the list is empty.
    if (!isRefundedWhole(this.world, sheet)) return [];
    // Keyed by item id, so that an item that wasn't chosen is found missing and counts as zero.
    const sent = new Map(chosen.map((line) => [line.dispensingFormItemId, line]));
    return items.flatMap((item) => {
      // With 10 handed over and 6 chosen, 4 are left and the item is listed with 4. With all 10
      // chosen nothing is left and it is skipped, as is any item that isn't insured.
      const left = subtract(item.handed, countIn(item, sent.get(item.id) ?? { unitCount: 0, doseCount: 0 }));
      if (left <= 0 || !isInsured(this.world, item.line)) return [];
      const { id, goods, unit } = item;
      return { dispensingFormItemId: id, name: nameOf(goods), unit, ...quantityOf(item, left) };
    });
  }

  /** Proposes to dispense everything again that was returned, with the changes that the client has made. */
  reDispensing(dispensing: Dispensing, sentForms: readonly Json[]): Json {
    // The client's lines of all forms go into one map by item id, whatever form they were sent in.
    // An item without a line there is planned without changes.
    const sent = new Map<string, Json>(
      sentForms.flatMap(({ dispensingFormItems = [] }) => dispensingFormItems.map((line: Json) => [line.id, line])),
    );
    // Items with nothing to dispense again are skipped. The plan can be undefined, so its readers
    // below need a default.
    const plans = dispensing.items
      .filter((item) => againOf(item) > 0)
      .map((item) => ({ item, plan: reDispensingOf(this.world, dispensing, item, sent.get(item.id)) }));
    // The item's quantity and id replace those that the core took from the charge line. Batches
    // are counted in pieces and converted to the line's unit: 24 pieces at 12 to a box are 2
    // boxes. The maximum of a batch is what the plan's choice offers of that same batch object, or
    // 0 if it isn't offered.
    const line = ({ item, plan }: (typeof plans)[number]) => ({
      ...this.core(dispensing, item),
      ...quantityOf(item, againOf(item)),
      id: item.id,
      reDispenseByOriginBatch: plan?.isFromOrigin ?? true,
      dispenseBatches: plan?.cuts.map((cut) => ({
        ...batchIn(item, cut),
        maxUnitCount: unitsIn(item, plan.choice.find(({ batch }) => batch === cut.batch)?.pieces ?? 0),
        unitCount: unitsIn(item, cut.pieces),
      })),
      alternativeBatches: plan?.choice.map((cut) => ({
        ...batchIn(item, cut),
        expireDate: cut.batch.expiryDate,
        stockUnitCount: unitsIn(item, cut.pieces),
      })),
    });
    // Forms with nothing to dispense again stay in the list with no items. `every` is true for an
    // empty list, so the check of the length keeps a sheet without returned goods from counting as
    // ready. Items without a plan don't stand in the way.
    return {
      id: dispensing.id,
      dispensingForms: formsOf(dispensing).map(({ id, sourceFormType }) => ({
        id,
        sourceFormType,
        dispensingFormItems: plans.filter(({ item }) => item.formId === id).map(line),
      })),
      canReDispense: plans.length > 0 && plans.every(({ plan }) => plan?.fits ?? true),
      reDispenseByOriginBatch: plans.every(({ plan }) => plan?.isFromOrigin ?? true),
    };
  }

  private form(dispensing: Dispensing, form: ChargeForm): Json {
    const items = dispensing.items.filter(({ formId }) => formId === form.id);
    // The form needs at least one item, since the first is read without a check. Its line stands
    // for the whole form when doses are looked at.
    const [{ line }] = items as [DispensedItem];
    // Doses count only in a Chinese prescription with more than one; other forms report a single
    // dose.
    const isByDose = form.sourceFormType === ChargeSourceFormType.chinesePrescription && line.doseCount > 1;
    // a herb that was refunded says nothing about the others' doses, unless all were
    const kept = items.filter((item) => item.kept > 0);
    // Takes the largest number among the items. Falling back to all of them when none is kept also
    // avoids `Math.max` without arguments, which is -Infinity. With 7 doses ordered and 3 awaited,
    // `doseCount` is 3; once nothing is awaited and the patient has all 7, it is 7.
    const doses = (count: (item: DispensedItem) => number) => Math.max(...(kept.length > 0 ? kept : items).map(count));
    const processInfo = processInfoOf(dispensing, form);
    const { auditedStatus, processedStatus } = formSteps(dispensing, form);
    // The name of the subtype is preferred to that of its type. A pick-up time set on the
    // dispensing likewise goes before the one in the processing data.
    const kind = processRules.find(({ type }) => type === processInfo?.type);
    return {
      id: form.id,
      sourceFormType: form.sourceFormType,
      specification: form.specification,
      usageInfo: form.usageInfo,
      doseCount: isByDose ? doses((item) => awaitedOf(item) || openOf(item)) || line.doseCount : 1,
      remainingDoseCount: isByDose ? doses(openOf) : 1,
      dispenseItemCount: items.length,
      canFormUndispenseByDose: isByDose ? 1 : 0,
      auditedStatus,
      processedStatus,
      processName: kind?.children?.find(({ subType }) => subType === processInfo?.subType)?.name ?? kind?.name,
      takeMedicationTime: dispensing.pickUpTimes.get(form.id) ?? processInfo?.takeMedicationTime,
      dispensingFormItems: form.chargeFormItems.flatMap((one) => {
        if (isSelfProvided(one)) return broughtAlong(one, form, statusOf(items));
        // A charge line has several items if it is a package deal. One without items in this
        // dispensing adds nothing to the form.
        const ofLine = items.filter((item) => item.line === one);
        // `contained` is set on the parts of a package deal, so looking at the first item is
        // enough to tell the two kinds apart.
        if (!ofLine[0]?.contained) return ofLine.flatMap((item) => this.lines(dispensing, item));
        return this.package(dispensing, one, ofLine);
      }),
    };
  }

  /** The lines of an item: one for what is to be dispensed or was handed over, another for what was returned. */
  private lines(dispensing: Dispensing, item: DispensedItem): Json[] {
    const { id, handed } = item;
    // Computed once and spread into each line, since it looks up goods and stock.
    const core = this.core(dispensing, item);
    const awaited = awaitedOf(item);
    const back = backOf(item);
    // The price is the line's total in proportion to the count, times a sign or zero. If 10 cost
    // 50, then 4 are 20, or -20 with a price of -1. Parts of a package deal cost 0 because the
    // package's own line carries the price.
    const amount = (count: number, price = 1) => {
      const quantity = quantityOf(item, count);
      const share = item.contained ? 0 : count / countIn(item, item.line);
      return {
        ...quantity,
        remainingUnitCount: quantity.unitCount,
        remainingDoseCount: quantity.doseCount,
        totalPrice: product(item.line.totalPrice, share, price),
      };
    };
    // A quantity of zero gives an empty list, which `flat` removes.
    const log = (status: DispensingStatus, count: number) =>
      count > 0 ? { ...core, id, status, ...amount(count) } : [];
    // `handed` no longer includes what came back, so both are added to get what was once given
    // out: with 6 kept by the patient and 2 back, the log shows 8 dispensed and 2 returned.
    const operationLogs = [log(dispensed, add(handed, back)), log(unDispensed, back)].flat();
    const lines: Json[] = [];
    // With 4 of 10 handed over and none back, the line shows 10 in all and 6 remaining. `all` is
    // spread last so that the total replaces the awaited count but not the remaining ones. Of the
    // branches below, the last marks an item as canceled if nothing is awaited, handed over or
    // back. An item that merely came back gets no line here, just the returned one.
    if (awaited > 0 && handed > 0) {
      const { unitCount, doseCount, totalPrice } = amount(add(awaited, handed));
      const all = { unitCount, doseCount, totalPrice };
      lines.push({ ...core, id, status: sectional, ...amount(awaited), ...all, operationLogs });
    } else if (awaited > 0) lines.push({ ...core, id, status: waiting, ...amount(awaited) });
    else if (handed > 0) lines.push({ ...core, id, status: dispensed, ...amount(add(handed, back)) });
    else if (back === 0) lines.push({ ...core, id, status: canceled, ...amount(countIn(item, item.line)) });
    // From here on something came back, so a returned line is added.
    if (back === 0) return lines;
    // the price is negative next to a line that the patient keeps
    const price = handed > 0 ? -1 : isPricedAfterReturn(dispensing, [item]) ? 1 : 0;
    // The parts of a package deal keep their ids.
    const ownId = item.contained && lines.length === 0 ? id : `${id}-returned`;
    // The suffix keeps the id apart from the line of the same item, and `associateFormItemId`
    // leads back to it. Say 10 cost 50, all were handed over and 4 came back: the first line shows
    // 10 for 50, this one 4 for -20, and the sum is the 30 that the patient still has.
    const returned = { ...core, id: ownId, associateFormItemId: id, status: unDispensed };
    // Zero when the returned goods are refunded already and can't be dispensed again.
    const supportReDispense = againOf(item) > 0 ? quantityOf(item, againOf(item)).unitCount : 0;
    return [...lines, { ...returned, ...amount(back, price), supportReDispense }];
  }

  private package(dispensing: Dispensing, line: ChargeLine, items: readonly DispensedItem[]): Json {
    // The package's product has to be in the catalogue, as the result is used without a check.
    const goods = this.world.store(Catalogue).find(line.productId)!;
    const status = statusOf(items);
    // `statusOf` still says waiting when some parts are handed over, so this is needed to show the
    // package as partly dispensed.
    const isBegun = items.some(({ handed }) => handed > 0);
    // what was refunded before anybody handed it over isn't listed, unless that is all
    const unitCount = Math.max(...items.map((item) => openOf(item) / item.contained!)) || line.unitCount;
    // A part's open quantity divided by its number in one package gives packages, and the largest
    // result counts. With 3 of a part in each package and 6 open, that is 2 packages; if 4 were
    // ordered, the price is half the line's total.
    const isPriced = status !== unDispensed || isPricedAfterReturn(dispensing, items);
    return {
      ...lineMembers(line, items[0]!.formId),
      unitCount,
      totalPrice: isPriced ? product(line.totalPrice, unitCount / line.unitCount) : 0,
      unit: line.unit || goods.packageUnit,
      productType: GoodsType.package,
      productInfo: this.goods.goods(dispensing.sheet.clinic.clinicId, goods),
      status: status === waiting && isBegun ? sectional : status,
      composeChildren: items.flatMap((item) => this.lines(dispensing, item)),
    };
  }

  /**
   * The members that the lines of an item share. For a part of a package deal the charge line is
   * that of the package, so product, name and unit are replaced by the item's own.
   */
  private core({ sheet, pharmacy }: Dispensing, item: DispensedItem): Json {
    const { line, goods, unit, formId } = item;
    const stock = this.world.store(Stock);
    const record = this.goods.goods(sheet.clinic.clinicId, goods, pharmacy?.no, sheet.id);
    // Read only where the dispensing has a pharmacy, so the 0 never reaches the stock.
    const room = { clinicId: sheet.clinic.clinicId, pharmacyNo: pharmacy?.no ?? 0 };
    // The plan covers what is still awaited and tells how much each batch would give. Batches
    // outside the plan are listed too, with a count of 0. A virtual pharmacy has neither plan nor
    // batches.
    const [plan] = pharmacy ? stock.plan(room, [demandFor(item, awaitedOf(item))], sheet.id) : [];
    return {
      ...lineMembers(line, formId),
      productId: goods.id,
      productType: goods.type,
      name: nameOf(goods),
      unit,
      // what has expired can't be handed over
      productInfo: {
        ...record,
        availablePackageCount: record.stockPackageCount,
        availablePieceCount: record.stockPieceCount,
      },
      pharmacyType: pharmacy ? PharmacyType.normal : PharmacyType.virtual,
      dispensingFormItemBatches: pharmacy
        ? stock.batchesOf(goods.id, room).map((batch) => ({
            batchId: batch.batchId,
            batchNo: batch.batchNo,
            unitCount: unitsIn(item, plan?.cuts.find((cut) => cut.batch === batch)?.pieces ?? 0),
            batchInfo: this.goods.batch(goods, batch, sheet.id),
          }))
        : [],
    };
  }
}

/** The returned quantity that isn't refunded yet, or all of it if the whole line was refunded. */
const backOf = (item: DispensedItem): number => againOf(item) || (item.kept > 0 ? 0 : item.returned);

/**
 * Whether returned goods still count in the total: only if the whole sheet was returned, and then what can be dispensed
 * again, or everything once all of it is refunded.
 */
const isPricedAfterReturn = ({ items }: Dispensing, returned: readonly DispensedItem[]): boolean =>
  statusOf(items) === unDispensed &&
  (returned.some((item) => againOf(item) > 0) || items.every((item) => againOf(item) === 0));

/** What is to be dispensed, what the patient has, and what he has returned. */
const openOf = (item: DispensedItem): number => add(awaitedOf(item), item.handed, backOf(item));

/**
 * Quantity and total price are those of the whole charge line. Callers spread this first and then
 * replace what differs; a medicine brought along keeps them as they are.
 */
const lineMembers = (line: ChargeLine, dispensingFormId: string): Json => ({
  id: line.id,
  dispensingFormId,
  productId: line.productId,
  name: line.name,
  unit: line.unit,
  unitCount: line.unitCount,
  doseCount: line.doseCount,
  unitPrice: line.unitPrice,
  totalPrice: line.totalPrice,
  usageInfo: line.usageInfo,
  groupId: line.groupId,
  specialRequirement: line.specialRequirement,
});

/** A medicine that the patient brings along. It is listed so that nobody searches for it. */
const broughtAlong = (line: ChargeLine, { id }: ChargeForm, status: DispensingStatus): Json => ({
  ...lineMembers(line, id),
  productType: line.productType,
  isSelfProvided: true,
  status,
});

/** Converts pieces to the unit of the line. */
const unitsIn = ({ goods, unit }: DispensedItem, pieces: number): number =>
  pieces / piecesOf(goods, { unit, unitCount: 1 });

/**
 * Both batch lists of a proposal start from this and add their own quantities.
 */
const batchIn = ({ unit }: DispensedItem, { batch }: Cut): Json => ({
  batchId: batch.batchId,
  batchNo: batch.batchNo,
  unit,
  unitCostPrice: batch.packageCostPrice,
});

/**
 * Refines the status with the quantities behind it, for the list's condition and its text.
 */
function conditionOf(items: readonly DispensedItem[]): DispensedCondition {
  const isSome = (count: (item: DispensedItem) => number) => items.some((item) => count(item) > 0);
  switch (statusOf(items)) {
    case waiting:
      // Waiting covers sheets of which a part is handed over already, so a single item with a
      // handed quantity makes the difference.
      return isSome(({ handed }) => handed) ? DispensedCondition.PART_DISPENSED : DispensedCondition.NOT_DISPENSED;
    case dispensed:
      // Nothing is awaited any more, but an item may have come back while others stay with the
      // patient.
      return isSome(({ returned }) => returned) ? DispensedCondition.PART_UN_DISPENSED : DispensedCondition.DISPENSED;
    case unDispensed:
      return DispensedCondition.UN_DISPENSED;
    default:
      // Any status besides the three above ends here.
      return DispensedCondition.CANCELED;
  }
}
