/*
 * Guards the saving of a sheet against orders that fall below what was executed. It works out the
 * items that the sent sheet would lead to, then compares them with the items on the present bill.
 * It returns nothing if the sheet passes and throws at the first item that falls short.
 */
import { type Json, ServiceError } from "../../http";
import { identified } from "../../world/charge/charge-prices";
import { isUncharged } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { ordersOf } from "../../world/consultation/consultation-charges";
import { partsOf } from "../../world/consultation/consultation-forms";
import { acceptedSheet } from "../../world/consultation/consultation-sheet";
import type { Consultation } from "../../world/consultation/consultations";
import { Catalogue } from "../../world/goods/goods";
import { itemsOf } from "../../world/nurse/executable-items";
import { Executions } from "../../world/nurse/executions";
import type { World } from "../../world/world";

/** Refuses a sheet that orders less than nurses have already carried out, since nobody would charge the rest. */
export function requireExecutedOrders(world: World, consultation: Consultation, sent: Json): void {
  const { clinic, chargeSheetId, sheet } = consultation;
  const bill = world.store(Charges).find(clinic.clinicId, chargeSheetId);
  if (!bill) return;
  const executions = world.store(Executions);
  // the bill may have another consultation's orders, too
  const own = partsOf(sheet);
  const catalogue = world.store(Catalogue);
  // The sent sheet is turned into orders and then into executable items, so that both sides are
  // counted in the same unit.
  const next = acceptedSheet(catalogue, clinic, sheet, sent);
  const forms = ordersOf({ ...consultation, sheet: next }).map(identified);
  const ordered = itemsOf({ forms }, catalogue);
  for (const { id, name, line, productId } of executions.itemsOf(bill)) {
    const { sourceFormItemId: source = "" } = line;
    // what is paid stays in any case
    if (!own.has(source) || !isUncharged(line)) continue;
    const times = executions.executedCount(bill, id);
    // Source line and product must both match. Putting other goods on the same line therefore
    // counts as removing the old ones.
    const now = ordered.find((item) => item.line.sourceFormItemId === source && item.productId === productId);
    // A missing item counts as 0. With 2 executions, a total of 1 is refused and 2 passes; without
    // executions, even removal passes.
    if (times > (now?.total ?? 0)) throw new ServiceError(400, `${name}已执行${times}次，不能删除或减少`);
  }
}
