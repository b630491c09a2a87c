import { type Json, ServiceError } from "../../http";
import { isUncharged } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { goodsIdOf, partsOf } from "../../world/consultation/consultation-forms";
import type { Consultation } from "../../world/consultation/consultations";
import { Executions } from "../../world/nurse/executions";
import type { World } from "../../world/world";

/** Refuses a sheet that lacks what nurses have already carried out, since nobody would charge it then. */
export function requireExecutedOrders(world: World, { clinic, chargeSheetId }: Consultation, sent: Json): void {
  const bill = world.store(Charges).find(clinic.clinicId, chargeSheetId);
  if (!bill) return;
  const executions = world.store(Executions);
  const orders = partsOf(sent);
  for (const { id, name, line } of executions.itemsOf(bill)) {
    const times = executions.executedCount(bill, id);
    const order = orders.get(line.sourceFormItemId ?? "");
    const isOrdered = !line.sourceFormItemId || (order && goodsIdOf(order) === line.productId);
    // what is paid stays in any case
    if (times > 0 && !isOrdered && isUncharged(line)) throw new ServiceError(409, `${name}已执行${times}次，不能删除`);
  }
}
