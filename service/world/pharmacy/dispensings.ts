import { GoodsType, PharmacyType } from "../../../src/data/goods/goods-types";
import { add, subtract } from "../../../src/data/goods/quantities";
import {
  DeliveredStatus,
  type DispensingStatus,
  operationTypeEnum,
  PharmacyTabType,
  ProcessedStatus,
} from "../../../src/pharmacy/data/pharmacy-codes";
import { ModuleIds } from "../../../src/user-center/clinic-codes";
import { isWithin } from "../../dates";
import type { Json } from "../../http";
import { newId } from "../../ids";
import { matches } from "../../pinyin";
import {
  type ChargeForm,
  type ChargeLine,
  type ChargeSheet,
  isSelfProvided,
  isTakenBack,
  isUncharged,
  linesOf,
} from "../charge/charge-sheets";
import { pharmacyOf } from "../charge/outside-pharmacies";
import { Catalogue, type Goods, isStocked, nameOf } from "../goods/goods";
import { type Employee, holdsModule, People } from "../people/people";
import { Pharmacies, type Pharmacy } from "../stock/pharmacies";
import { Stock } from "../stock/stock";
import type { World } from "../world";
import { type DispensedItem, demandFor, keptOf, statusOf } from "./dispensed-items";
import { stepsOf } from "./dispensing-steps";

/** An entry in a sheet's history. */
export interface Operation {
  id: string;
  type: operationTypeEnum;
  items: { item: DispensedItem; count: number }[];
  created: Date;
  /** undefined for people outside the clinic */
  operator: Doer | undefined;
}

type Doer = Pick<Employee, "name"> & Partial<Employee>;

/** The dispensing sheet: the part of a bill that one pharmacy hands out. */
export interface Dispensing {
  id: string;
  sheet: ChargeSheet;
  /** undefined for an outside pharmacy, which prepares herbs for the clinic */
  pharmacy: Pharmacy | undefined;
  created: Date;
  items: DispensedItem[];
  /** the ids of the forms that have passed this step */
  audited: Set<string>;
  compounded: Set<string>;
  processed: Set<string>;
  /** by form id: the time when the patient collects the processed medicine */
  pickUpTimes: Map<string, string>;
  isSent: boolean;
  dispensers: Employee[];
  operations: Operation[];
}

export interface DispensingListQuery {
  keyword?: string | undefined;
  tab?: PharmacyTabType | undefined;
  statuses?: DispensingStatus[] | undefined;
  pharmacyNo?: number | undefined;
  firstDay?: string | undefined;
  lastDay?: string | undefined;
}

/**
 * The dispensing sheets. Paid goods wait here and are reserved in the stock until they are handed out. The handed-out
 * quantities are also noted on the bill, so that they can't be refunded.
 */
export class Dispensings {
  /** Some are empty: their goods are being charged anew, and will return to the sheet that the pharmacist has open. */
  private readonly dispensings: Dispensing[] = [];

  constructor(private readonly world: World) {
    // the batches from which something was handed out, and those to which it came back
    world.store(Stock).repackAlso((goodsId) =>
      this.dispensings
        .flatMap(({ items }) => items)
        .filter(({ goods }) => goods.id === goodsId)
        .flatMap(({ cuts, origin }) => [...cuts, ...origin]),
    );
  }

  find(clinicId: string, id: string | undefined): Dispensing | undefined {
    return this.dispensings.find((one) => one.id === id && one.sheet.clinic.clinicId === clinicId);
  }

  of(sheet: ChargeSheet): Dispensing[] {
    return this.dispensings.filter((one) => one.sheet === sheet && one.items.length > 0);
  }

  /** Lists sheets, the latest first. Without a tab, lists all that match. */
  list(clinicId: string, { keyword, tab, statuses, pharmacyNo, firstDay, lastDay }: DispensingListQuery): Dispensing[] {
    const isWanted = (one: Dispensing) =>
      one.sheet.clinic.clinicId === clinicId &&
      one.items.length > 0 &&
      (tab !== PharmacyTabType.tabOnline || stepsOf(one).processedStatus === ProcessedStatus.wait) &&
      (tab !== PharmacyTabType.tabExpress || stepsOf(one).deliveredStatus === DeliveredStatus.wait) &&
      (!statuses || statuses.includes(statusOf(one.items))) &&
      (pharmacyNo === undefined || one.pharmacy?.no === pharmacyNo) &&
      isWithin(one.created, firstDay, lastDay) &&
      isNamedSo(one, keyword?.trim());
    return this.dispensings.filter(isWanted).sort((one, other) => other.created.getTime() - one.created.getTime());
  }

  /**
   * Updates the dispensing sheets after a change of the bill: adds paid goods, removes those that are charged again,
   * and reserves the stock.
   */
  follow(sheet: ChargeSheet): void {
    const charged = new Map(
      linesOf(sheet).flatMap((line) => (isUncharged(line) || isTakenBack(line) ? [] : [[line.id, line]])),
    );
    for (const dispensing of this.of(sheet)) {
      dispensing.items = dispensing.items.filter(({ line }) => charged.has(line.id));
      for (const item of dispensing.items) item.line = charged.get(item.line.id)!;
      this.noteRefund(dispensing);
    }
    const known = new Set(this.of(sheet).flatMap(({ items }) => items.map(({ line }) => line)));
    for (const form of sheet.forms) {
      for (const line of form.chargeFormItems)
        if (charged.has(line.id) && !known.has(line)) this.take(sheet, form, line);
    }
    for (const dispensing of this.of(sheet)) this.noteHandover(dispensing);
    this.holdStock(sheet);
  }

  log(
    dispensing: Dispensing,
    type: operationTypeEnum,
    operator: Doer | undefined,
    items: Operation["items"] = [],
    created = this.world.now(),
  ): void {
    dispensing.operations.push({ id: newId(), type, items, created, operator });
  }

  private take(sheet: ChargeSheet, form: ChargeForm, line: ChargeLine): void {
    const { clinicId } = sheet.clinic;
    const rooms = this.world.store(Pharmacies);
    // a partner drugstore hands out from its own stock
    if (rooms.partner(clinicId, line.pharmacyNo ?? form.pharmacyNo)) return;
    for (const item of this.itemsOf(form, line)) {
      const named = rooms.of(clinicId).find(({ no }) => no === line.pharmacyNo);
      const pharmacy = pharmacyOf(form) ? undefined : (named ?? rooms.homeOf(clinicId, item.goods.typeId));
      let dispensing = this.dispensings.find((one) => one.sheet === sheet && one.pharmacy === pharmacy);
      if (!dispensing) {
        dispensing = { id: newId(), sheet, pharmacy, operations: [], ...begun(sheet) };
        this.dispensings.push(dispensing);
      }
      if (dispensing.items.length === 0) {
        Object.assign(dispensing, begun(sheet));
        this.log(dispensing, operationTypeEnum.charge, cashierOf(sheet), [], dispensing.created);
      }
      dispensing.items.push(item);
    }
  }

  /**
   * The goods of a line that the clinic hands out: not treatments, medicine that patients bring, or goods that an air
   * pharmacy sends.
   */
  private itemsOf(form: ChargeForm, line: ChargeLine): DispensedItem[] {
    const catalogue = this.world.store(Catalogue);
    const goods = catalogue.find(line.productId);
    if (!goods || isSelfProvided(line) || pharmacyOf(form)?.type === PharmacyType.air) return [];
    const itemOf = (members: Pick<DispensedItem, "id" | "unit" | "contained">, { id }: Goods): DispensedItem => ({
      ...{ formId: form.id, line, handed: 0, cuts: [], returned: 0, origin: [], ...members },
      kept: keptOf({ line, ...members }),
      // as it is now: its package may be corrected before it is handed out
      get goods() {
        return catalogue.find(id)!;
      },
    });
    if (isStocked(goods)) {
      const unit = line.unit || goods.packageUnit || goods.pieceUnit;
      return [itemOf({ id: line.id, unit }, goods)];
    }
    if (goods.type !== GoodsType.package) return [];
    return (goods.children ?? []).flatMap((child: Json) => {
      const content = catalogue.find(child.id);
      if (!content || !isStocked(content)) return [];
      const isByPiece = child.composeUseDismounting === 1;
      const contained = isByPiece ? child.composePieceCount : child.composePackageCount;
      const unit = isByPiece ? content.pieceUnit : content.packageUnit;
      const id = `${line.id}-${content.id}`;
      return itemOf({ id, unit, contained }, content);
    });
  }

  private noteRefund(dispensing: Dispensing): void {
    const refunded = dispensing.items.flatMap((item) => {
      const count = subtract(item.kept, keptOf(item));
      item.kept = keptOf(item);
      return count > 0 ? { item, count } : [];
    });
    if (refunded.length > 0) this.log(dispensing, operationTypeEnum.closeCharge, cashierOf(dispensing.sheet), refunded);
  }

  /**
   * Marks goods as handed out that outside pharmacies have prepared, or that were dispensed before the service started.
   */
  private noteHandover(dispensing: Dispensing): void {
    const { sheet, pharmacy, created } = dispensing;
    const handed = dispensing.items.flatMap((item) => {
      const count = item.contained ? 0 : subtract(item.line.dispensedCount, item.handed);
      return count > 0 ? { item, count } : [];
    });
    if (handed.length === 0) return;
    const { clinicId } = sheet.clinic;
    for (const { item, count } of handed) {
      if (pharmacy) {
        const room = { clinicId, pharmacyNo: pharmacy.no };
        item.cuts = this.world.store(Stock).plan(room, [demandFor(item, count)])[0]!.cuts;
      }
      item.handed = add(item.handed, count);
      for (const step of [dispensing.audited, dispensing.compounded, dispensing.processed]) step.add(item.formId);
    }
    dispensing.isSent = true;
    const staff = this.world.store(People).staffOf(clinicId);
    const pharmacist = pharmacy && staff.find((member) => holdsModule(member, ModuleIds.MODULE_ID_PHARMACY))?.employee;
    if (pharmacist) dispensing.dispensers = [pharmacist];
    this.log(dispensing, operationTypeEnum.dispensing, pharmacist, handed, created);
  }

  /** Reserves the stock for all pharmacies of a bill together, because the lock belongs to the bill. */
  private holdStock(sheet: ChargeSheet): void {
    const demands = this.of(sheet).flatMap(({ pharmacy, items }) =>
      pharmacy
        ? items.map((item) => ({ ...demandFor(item, subtract(item.kept, item.handed)), pharmacyNo: pharmacy.no }))
        : [],
    );
    this.world.store(Stock).lock(
      sheet.id,
      { clinicId: sheet.clinic.clinicId },
      demands.filter(({ pieces }) => pieces > 0),
    );
  }
}

/** What a dispensing sheet begins with when its goods are paid. */
const begun = ({ transactions, changed }: ChargeSheet) => ({
  created: transactions.at(-1)?.created ?? changed,
  items: [],
  dispensers: [],
  audited: new Set<string>(),
  compounded: new Set<string>(),
  processed: new Set<string>(),
  pickUpTimes: new Map<string, string>(),
  isSent: false,
});

/** The employee who last changed the bill. */
function cashierOf({ actions }: ChargeSheet): Doer | undefined {
  const action = actions.at(-1);
  return action && { name: action.createdByName };
}

/** Whether the keyword matches the patient, a medicine or the visit's number. */
function isNamedSo({ sheet: { patient, order }, items }: Dispensing, keyword: string | undefined): boolean {
  if (!keyword || order?.no === keyword) return true;
  return (
    (!!patient && matches(keyword, patient, patient.mobile)) ||
    items.some(({ goods }) => nameOf(goods).includes(keyword))
  );
}
