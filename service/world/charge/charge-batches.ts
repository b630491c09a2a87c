/*
 * Finds the stock batches behind a line of a charge sheet and splits the line's quantity and price
 * among them. Batches already recorded in the sheet's dispensings take precedence over a fresh
 * stock plan.
 */
import { toDay } from "../../dates";
import type { Json } from "../../http";
import { product } from "../../money";
import { Catalogue, piecesOf } from "../goods/goods";
import { Dispensings } from "../pharmacy/dispensings";
import { Stock } from "../stock/stock";
import type { World } from "../world";
import type { ChargeForm } from "./charge-sheets";
import { type ChargeLine, type ChargeSheet, isGone, isSelfProvided, isTakenBack } from "./charge-sheets";
import { pharmacyOf } from "./outside-pharmacies";

/** The batches from which a line was dispensed, or would be dispensed now. */
export function batchesOfLine(world: World, sheet: ChargeSheet, form: ChargeForm, line: ChargeLine): Json[] {
  const goods = world.store(Catalogue).find(line.productId);
  if (!goods || pharmacyOf(form) || isTakenBack(line) || isSelfProvided(line) || isGone(line)) return [];
  const pieces = piecesOf(goods, line);
  // Each cut is divided by this count below, so zero must leave here.
  if (pieces === 0) return [];
  const items = world
    .store(Dispensings)
    .of(sheet)
    .flatMap((dispensing) => dispensing.items);
  const handed = items.find(({ id }) => id === line.id)?.cuts ?? [];
  const demand = { goods, pieces, pharmacyNo: line.pharmacyNo };
  // The plan is asked for a single demand, so its first entry is this line's.
  const cuts =
    handed.length > 0
      ? handed
      : world.store(Stock).plan({ clinicId: sheet.clinic.clinicId }, [demand], sheet.id)[0]!.cuts;
  // A cut of 4 out of 10 pieces carries 0.4 of the quantity over all doses and 0.4 of the total
  // price.
  return cuts.map(({ batch: { batchId, batchNo, expiryDate }, pieces: taken }) => ({
    batchId,
    batchNo,
    expiryDate: expiryDate && toDay(expiryDate),
    unitCount: product(line.unitCount, line.doseCount, taken / pieces),
    totalPrice: product(line.totalPrice, taken / pieces),
  }));
}
