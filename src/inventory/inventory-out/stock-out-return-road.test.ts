/*
 * Sends a whole delivery back to its supplier through the return road, then checks the new order,
 * the deliveries still on offer and the refusal of a second return.
 */
import { signInAs } from "@testing/sign-in";
import { expect, test } from "vitest";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { InventoryInAgent } from "@/inventory/inventory-in/data/inventory-in-agent";
import { InventoryOutAgent } from "./data/inventory-out-agent";
import { InventoryOutStatus, InventoryOutType } from "./data/stock-out-codes";
import { stockOutReturnRoad } from "./stock-out-return-road";

test("what a delivery brought goes back once, and the delivery is offered no more", async () => {
  await signInAs("stockKeeper");
  const road = stockOutReturnRoad();
  const { id, supplier, amount } = (await InventoryOutAgent.getInventoryInOrderForOut({})).rows![0]!;
  const delivery = await InventoryInAgent.getInventoryInSheetDetails({
    id: id!,
    withReturnLeft: "1",
    withStockId: "1",
  });
  // The lines are prepared for returning all that is left, which is why the return's amount below
  // must equal the delivery's.
  for (const line of delivery.list!) line.countReturnLeft();
  await road.send(delivery, delivery.list!, "近效期");

  expect((await InventoryOutAgent.getInventoryOutList({ type: InventoryOutType.revert })).rows).toMatchObject([
    { status: InventoryOutStatus.pass, supplier, amount, comment: [{ content: "近效期" }] },
  ]);
  expect((await InventoryOutAgent.getInventoryInOrderForOut({})).rows!.map((row) => row.id)).not.toContain(id);
  // Reuses the delivery as it was read before the first return, so its quantities are outdated and
  // the service has to refuse them.
  await expect(stockOutReturnRoad().send(delivery, delivery.list!, "")).rejects.toMatchObject({
    detail: { error: { code: InventoryApiErrorCode.goodsStockRevertNotEnough } },
  });
});
