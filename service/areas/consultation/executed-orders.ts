import { type Json, ServiceError } from "../../http";
import { isUncharged } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { goodsIdOf, partsOf } from "../../world/consultation/consultation-forms";
import type { Consultation } from "../../world/consultation/consultations";
import { Executions } from "../../world/nurse/executions";
import type { World } from "../../world/world";

/** Refuses a sheet that lacks what nurses have already carried out, since nobody would charge it then. */
export function requireExecutedOrders(world: World, { clinic, chargeSheetId, sheet }: Consultation, sent: Json): void {
  const bill = world.store(Charges).find(clinic.clinicId, chargeSheetId);
  if (!bill) return;
  const executions = world.store(Executions);
  const [was, now] = [partsOf(sheet), partsOf(sent)];
  for (const { id, name, line } of executions.itemsOf(bill)) {
    const source = line.sourceFormItemId ?? "";
    const order = now.get(source);
    // the bill may have another consultation's orders, too, and what is paid stays in any case
    if (!was.has(source) || !isUncharged(line) || (order && goodsIdOf(order) === line.productId)) continue;
    const times = executions.executedCount(bill, id);
    if (times > 0) throw new ServiceError(409, `${name}已执行${times}次，不能删除`);
  }
}
