/*
 * Plays a series of requisitions through the same service calls that real ones use, then spreads
 * their dates over the past days. The helpers build requests and submit them, and each submitted
 * order is remembered in sequence. The order of the calls matters: a return needs its hand-out
 * first, and a transfer is confirmed out before it is confirmed in. The dates are rewritten last.
 */
import { subHours } from "date-fns";
import { InventoryReceptionOrderType } from "../../../src/inventory/inventory-reception/data/reception-codes";
import type { Json } from "../../http";
import { type GoodsKey, goodsIdIn } from "../goods/example-goods";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Member, People } from "../people/people";
import type { World } from "../world";
import { ChainReviews } from "./chain-reviews";
import type { Requisition, Requisitions } from "./requisitions";

const { receiveIn, receiveOut, receiveReOut, FIX_RECEPTION_OUT_ORDER } = InventoryReceptionOrderType;
const { riverside, lakeside } = exampleClinics;

/** Creates requisitions in every state. They go through all real steps, so that the stock matches. */
export function playExampleRequisitions(world: World, orders: Requisitions): void {
  // The employee must be a member of the given clinic, because the result is used without a check.
  const member = ({ id }: { id: string }, { clinicId }: { clinicId: string }) =>
    world.store(People).member(id, clinicId)!;
  const keeper = member(examplePeople.stockKeeper, riverside);
  const manager = member(examplePeople.manager, lakeside);
  const played: Requisition[] = [];

  // Collects every order in the sequence of submission, from which the dates are derived at the
  // end.
  const write = (writer: Member, request: Json) => {
    played.push(orders.submit(writer, request));
    return played.at(-1)!;
  };
  // Turns packages per goods into request lines with one batch entry each, which names a quantity
  // but no batch. The ids are those of riverside's chain, also in lakeside's requests.
  const goods = (packages: Partial<Record<GoodsKey, number>>) =>
    Object.entries(packages).map(([key, packageCount]) => ({
      goodsId: goodsIdIn(riverside.chainId, key),
      batchs: [{ packageCount }],
    }));
  const handOut = (writer: Member, { employee, departments }: Member, list: Json[], comment: string) =>
    write(writer, {
      type: receiveOut,
      outPharmacyNo: 0,
      toUserId: employee.id,
      receiveDepartmentId: departments[0]?.id,
      list,
      comment,
    });
  const askFor = (list: Json[], comment: string) =>
    write(manager, { type: receiveIn, outPharmacyNo: 0, inPharmacyNo: 1, list, comment });
  // Reads lastModified at the moment of the call, so it has to be called again for each step.
  const yes = ({ lastModified }: Requisition) => ({ pass: 1, lastModified });

  const nurse = member(examplePeople.nurse, riverside);
  const unused = handOut(keeper, nurse, goods({ salvia: 2 }), "义诊备药");
  // Gives back the whole hand-out above: each line refers to the handed-out item through
  // receptSourceId, and its 2 packages equal the 2 handed out.
  write(keeper, {
    type: receiveReOut,
    receptSourceOrderId: unused.id,
    list: unused.items.map(({ id, goodsId }) => ({ goodsId, batchs: [{ receptSourceId: id, packageCount: 2 }] })),
    comment: "义诊取消",
  });
  // The type is changed only after submission, so the order is processed as an ordinary hand-out
  // first.
  handOut(keeper, nurse, goods({ dexamethasone: 1 }), "补记一盒").type = FIX_RECEPTION_OUT_ORDER;
  handOut(keeper, nurse, goods({ dexamethasone: 2, salvia: 1 }), "抢救车补药");

  const moved = askFor(goods({ rehmanniaPills: 4, salvia: 2 }), "中药房常备");
  orders.confirmOut(manager, moved.id, yes(moved));
  orders.confirmIn(manager, moved.id, yes(moved));
  const tooMuch = askFor(goods({ bupleurumGranules: 20 }), "");
  // The later pass: 0 overrides the 1 from the helper and turns the approval into a refusal.
  orders.confirmOut(manager, tooMuch.id, { ...yes(tooMuch), pass: 0, comment: "西药房余量不多，请减少数量" });
  orders.revoke(manager, askFor(goods({ salvia: 5 }), "").id);
  write(manager, { type: receiveOut, outPharmacyNo: 1, inPharmacyNo: 0, list: goods({ patchouli: 3 }), comment: "" });
  askFor(goods({ bupleurumGranules: 5, rehmanniaPills: 2 }), "周末备货");

  const reviews = world.store(ChainReviews);
  const { stockReceptionChainReview } = reviews;
  // Switched on for a single submission, so that this order is made under the chain's review. The
  // former value is put back afterwards, because the setting applies to the whole world.
  reviews.stockReceptionChainReview = 1;
  handOut(manager, member(examplePeople.travellingDoctor, lakeside), goods({ salvia: 1 }), "出诊箱");
  reviews.stockReceptionChainReview = stockReceptionChainReview;

  played.forEach((order, index) => {
    // Places the orders 12 hours apart, the last one an hour ago: with 10 orders the first is 1 +
    // 9 * 12 = 109 hours old. The logs get the same date as their order.
    order.created = order.lastModified = subHours(world.now(), 1 + (played.length - 1 - index) * 12);
    for (const log of order.logs) log.createdDate = order.created;
  });
}
