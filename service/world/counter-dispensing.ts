/*
 * Hands over paid goods at the cashier desk and tells whether a sheet still has something to hand
 * over. Both exported functions rest on awaitedLines, which turns the sheet's lines into demands
 * counted in pieces. The stock is taken first and the sheet marked afterwards, so a refused
 * withdrawal never leaves lines marked as dispensed.
 */
import { ChargeFormItemStatus } from "../../src/charge/data/charge-codes";
import { ServiceError } from "../http";
import { awaitedOf, type ChargeSheet, keptCount, linesOf } from "./charge-sheets";
import type { Charges } from "./charges";
import { Catalogue, isStocked, piecesOf } from "./goods";
import { ownForms } from "./outside-pharmacies";
import { Pharmacies } from "./pharmacies";
import { Stock } from "./stock";
import type { World } from "./world";

/**
 * A partly refunded line stays in, because the part that the patient keeps can still be due.
 */
const paid = [ChargeFormItemStatus.charged, ChargeFormItemStatus.partRefund];

/** What the clinic's own pharmacies still have to hand over. */
const awaitedLines = (world: World, sheet: ChargeSheet) =>
  linesOf({ forms: ownForms(sheet.forms) }).flatMap((line) => {
    const goods = world.store(Catalogue).find(line.productId);
    if (!goods || !isStocked(goods) || !paid.includes(line.status)) return [];
    const pieces = piecesOf(goods, { unit: line.unit, ...awaitedOf(line) });
    const pharmacyNo = line.pharmacyNo ?? world.store(Pharmacies).homeOf(sheet.clinic.clinicId, goods.typeId).no;
    return pieces > 0 ? { line, demand: { goods, pieces, pharmacyNo } } : [];
  });

/**
 * Also true when no line qualifies, for instance while nothing on the sheet is paid.
 */
export const isDispensed = (world: World, sheet: ChargeSheet): boolean => awaitedLines(world, sheet).length === 0;

/** Hands over at the cashier desk what was just paid. When something is short, the pharmacy hands all of it over later. */
export function dispenseAtOnce(world: World, charges: Charges, sheet: ChargeSheet): void {
  const awaited = awaitedLines(world, sheet);
  if (awaited.length === 0) return;
  const room = { clinicId: sheet.clinic.clinicId, pharmacyNo: 0 };
  try {
    world.store(Stock).take(
      room,
      awaited.map(({ demand }) => demand),
      sheet.id,
    );
  } catch (error) {
    // A refusal by the service must not undo the payment, so it ends here quietly; other errors go
    // on to the caller.
    if (error instanceof ServiceError) return;
    throw error;
  }
  charges.setDispensed(sheet, new Map(awaited.map(({ line }) => [line.id, keptCount(line)])));
}
