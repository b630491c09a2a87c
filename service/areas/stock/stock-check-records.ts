/*
 * Turns stock checks, their saved drafts and their single counts into the JSON that the check
 * routes send. A summary row is the base: the detail view takes it apart, renames its amounts and
 * adds the counts grouped by goods, and a draft's full form is likewise built on its row. Gains
 * and losses come from one private calculation that compares the pieces before and after a count,
 * so the totals of an order and the amounts of its lines agree. Goods, batches and prices are read
 * from the world's stores for each reply. Replies that contain costs have to leave through
 * okAsPermitted, since the records themselves include the costs for everyone.
 */
import { ApprovalTaskStatus } from "@/data/goods/stock-codes";
import { multiply, subtract } from "../../../src/data/goods/quantities";
import { InventoryCheckDetailStatus } from "../../../src/inventory/data/inventory-codes";
import { type Json, ok, type ServiceContext } from "../../http";
import { toCent, total } from "../../money";
import { Catalogue, countsOf } from "../../world/goods/goods";
import { People } from "../../world/people/people";
import type { OrderDraft } from "../../world/stock/order-drafts";
import type { StoreRoom } from "../../world/stock/stock";
import { isDrugstore, type StockCheckOrder } from "../../world/stock/stock-checks";
import { type Count, StockCounts } from "../../world/stock/stock-counts";
import { GoodsRecords, latest } from "../goods/goods-records";
import { permissionsOf } from "../people/data-permissions";
import { OrderRecords } from "./order-records";

const { waitVerify, refused, finish, revoke, onlineDraft } = InventoryCheckDetailStatus;
/**
 * A status without an entry here gives a row whose statusName is undefined.
 */
const statusNames: Record<number, string> = {
  [waitVerify]: "待审核",
  [refused]: "已驳回",
  [finish]: "已完成",
  [revoke]: "已撤回",
};
/**
 * A revoked check has no entry, so its approval step falls back to notStarted.
 */
const stepStates: Record<number, ApprovalTaskStatus> = {
  [waitVerify]: ApprovalTaskStatus.underReview,
  [refused]: ApprovalTaskStatus.rejected,
  [finish]: ApprovalTaskStatus.approved,
};

/**
 * Counts distinct goods rather than lines: two batches of one product and one batch of another
 * make 2.
 */
export const kindsIn = (lines: readonly Json[]) => new Set(lines.map(({ goodsId }) => goodsId)).size;

const namesOf = ({ id, name, shortName }: Json) => ({ id, name, shortName });

/**
 * Members are recognised by name alone, at any depth of a reply. A cost that is added to a record
 * under another name has to be listed here too, or it reaches employees who may not see it.
 */
const costMembers = ["costAmount", "totalCostPriceChange"];

/** Answers a request, without the costs of gains and losses if the employee may not see them. */
export function okAsPermitted(c: ServiceContext, reply: Json) {
  if (permissionsOf(c.var.session.member).inventory.isCanSeeCheckGoodsPrice) return ok(c, reply);
  // The replacer is called for each nested member, and returning undefined drops that member. The
  // copy leaves the reply that was passed in unchanged.
  return ok(c, JSON.parse(JSON.stringify(reply, (name, value) => (costMembers.includes(name) ? undefined : value))));
}

/** Stock checks, their drafts and their lines in the forms in which the client's records expect them. */
export class StockCheckRecords extends OrderRecords {
  private readonly counts = this.world.store(StockCounts);

  row(order: StockCheckOrder): Json {
    const { id, orderNo, clinicId, chainId, status, type, comment } = order;
    // Tells whether the clinic is a drugstore, whose checks go through an approval, not whether
    // this check has been approved. The approval is found under the check's own id, and the
    // chain's id is added just while the check waits.
    const isApproved = isDrugstore(this.world.store(People).clinic(clinicId));
    return {
      id,
      orderNo,
      status,
      type,
      comment,
      ...this.origin(order),
      statusName: statusNames[status],
      kindCount: kindsIn(order.counted),
      ...this.changes(order, order.counted),
      ...(isApproved && { gspInstId: id, gspTaskClinicId: status === waitVerify ? chainId : undefined }),
    };
  }

  detail(order: StockCheckOrder): Json {
    // Members taken out here don't reach the detail view under their old names. The cost and sale
    // amounts return below as totalCostPriceChange and totalPriceChange, and the organ is cut down
    // to its names.
    const { type, countChange, costAmount, saleAmount, gspTaskClinicId, organ, ...row } = this.row(order);
    const { scope } = order;
    // A Set keeps the order of insertion, so the goods appear in the order in which they were
    // first counted.
    const goodsIds = [...new Set(order.counted.map(({ goodsId }) => goodsId))];
    return {
      ...row,
      organ: namesOf(organ),
      comment: [{ content: order.comment }],
      stockCheckScope: scope && { typeIdList: scope.typeId, customTypeIdList: scope.customTypeId },
      totalCostPriceChange: costAmount,
      totalPriceChange: saleAmount,
      list: goodsIds.map((goodsId) => ({
        goods: this.goods(order, goodsId),
        batchs: order.counted.filter((count) => count.goodsId === goodsId).map((count) => this.entry(order, count)),
      })),
      logs: this.logs(order).map(({ creator, ...log }) => ({ ...log, createdUser: creator })),
    };
  }

  /** The approval of a drugstore's check. It has only one step, whose id is that of the check. */
  approval({ id, status, created, logs }: StockCheckOrder): Json {
    // The approver, the comment and the end time come from the first log entry whose action starts
    // with this text. Whoever changes the wording of the logs must change it here as well, or a
    // decided check will show no approver.
    const verdict = logs.find(({ action }) => action.startsWith("审核"));
    const step = {
      execTaskId: id,
      name: "盘点审批",
      order: 1,
      assigneeRoleDesc: "店长",
      status: stepStates[status] ?? ApprovalTaskStatus.notStarted,
      startTime: created,
      ...(verdict && {
        assigneeUser: this.person(verdict.creatorId),
        comments: verdict.comment,
        endTime: verdict.createdDate,
      }),
    };
    return { tasks: [step] };
  }

  draftRow(draft: OrderDraft): Json {
    // A draft is the request as it was saved, so the room and the list can be missing. They count
    // as room 0 and as an empty list.
    const { pharmacyNo = 0, comment, list = [] } = draft.request;
    return {
      id: draft.id,
      status: onlineDraft,
      comment,
      kindCount: kindsIn(list),
      ...this.origin({ ...draft, pharmacyNo }),
    };
  }

  /**
   * Each saved entry stays a line of its own with a single batch, whereas the detail of a check
   * groups the counts by goods. Entries are left out if their goods have no batch in the room; the
   * lookup goes by goods alone, so an entry isn't dropped just because the batch it names is gone.
   */
  draft(draft: OrderDraft): Json {
    const { pharmacyNo = 0, comment, stockCheckScope, list = [] } = draft.request;
    const room = { clinicId: draft.clinicId, pharmacyNo };
    const row = this.draftRow(draft);
    return {
      ...row,
      organ: namesOf(row.organ),
      comment: [{ content: comment }],
      stockCheckScope,
      list: list
        .filter(({ goodsId }: Count) => this.counts.batchesOf(room, { goodsId }).length > 0)
        .map((entry: Json) => ({ goods: this.goods(room, entry.goodsId), batchs: [this.draftEntry(room, entry)] })),
    };
  }

  /** A count with its goods. */
  line(room: StoreRoom, count: Count): Json {
    const entry = this.entry(room, count);
    // A count of the goods as a whole has no batch id, and so gets no batch number.
    const batchNo = count.batchId && this.counts.batchesOf(room, count)[0]?.batchNo;
    return { ...entry, batchNo, goods: this.goods(room, count.goodsId), batchs: [entry], pharmacyNo: room.pharmacyNo };
  }

  /** The gains and losses of several counts: in packages, at cost and at today's price. */
  changes(room: StoreRoom, counts: readonly Count[]) {
    const lines = counts.map((count) => this.change(room, count));
    // Fractions of packages are added first and passed to toCent once, so that rounding single
    // lines can't add up to a visible error.
    return {
      countChange: toCent(lines.reduce((sum, { packages }) => sum + packages, 0)),
      costAmount: total(lines.map(({ cost }) => cost)),
      saleAmount: total(lines.map(({ sale }) => sale)),
    };
  }

  /** Where, when and by whom a check or draft was created. */
  origin(made: StoreRoom & { createdUserId: string; created: Date; lastModified?: Date }): Json {
    return {
      organ: this.organ(made.clinicId),
      pharmacy: this.pharmacy(made.clinicId, made.pharmacyNo),
      createdUser: this.person(made.createdUserId),
      createdDate: made.created,
      lastModifiedDate: made.lastModified,
    };
  }

  /** A line of a draft with the current stock on record, and with the stock at the time it was saved. */
  private draftEntry(room: StoreRoom, { batchNo: _, ...entry }: Json): Json {
    const { goodsId, batchId, beforePackageCount, beforePieceCount } = entry;
    const today = countsOf(this.counts.goodsOf({ goodsId }), this.counts.inBooks(room, { goodsId, batchId }).before);
    // The order matters: the spread entry still holds the counts from the time of saving, and the
    // two members after it replace them with today's. The saved ones survive as the draftBefore
    // members.
    return {
      draftBeforePackageCount: beforePackageCount,
      draftBeforePieceCount: beforePieceCount,
      ...entry,
      beforePackageCount: today.packageCount,
      beforePieceCount: today.pieceCount,
    };
  }

  private entry(room: StoreRoom, count: Count): Json {
    const { goodsId, batchId, before, after, traceableCodeList } = count;
    const goods = this.counts.goodsOf(count);
    const { packageCount, pieceCount } = countsOf(goods, before);
    const { cost, sale } = this.change(room, count);
    // Without an after value the line has no counted numbers and no changes. That differs from an
    // after value of 0, which means that everything is missing.
    return {
      id: `${goodsId}-${batchId ?? "all"}`,
      goodsId,
      batchId,
      traceableCodeList,
      pieceNum: goods.pieceNum,
      beforePackageCount: packageCount,
      beforePieceCount: pieceCount,
      draftBeforePackageCount: packageCount,
      draftBeforePieceCount: pieceCount,
      ...(after !== undefined && {
        ...countsOf(goods, after),
        totalCostPriceChange: toCent(cost),
        totalPriceChange: toCent(sale),
      }),
    };
  }

  private change(room: StoreRoom, count: Count) {
    const goods = this.counts.goodsOf(count);
    // An uncounted line compares the stock with itself and gives 0. With 20 pieces in a package,
    // 100 before and 60 after, the result is -40 / 20 = -2 packages. A missing or zero package
    // size is taken as 1, which avoids a division by zero.
    const packages = subtract(count.after ?? count.before, count.before) / (goods.pieceNum || 1);
    // A cost stored with the count takes precedence, even if it is 0; otherwise the change is
    // valued at the package cost of the latest batch. The sale value uses the package price, or
    // the piece price for goods that have none.
    const { packagePrice, piecePrice } = this.world.store(Catalogue).pricesIn(room.clinicId, goods);
    return {
      packages,
      cost: count.cost ?? multiply(packages, latest(this.counts.batchesOf(room, count))?.packageCostPrice),
      sale: multiply(packages, packagePrice ?? piecePrice),
    };
  }

  private goods({ clinicId, pharmacyNo }: StoreRoom, goodsId: string): Json {
    return this.world.store(GoodsRecords).goods(clinicId, this.counts.goodsOf({ goodsId }), pharmacyNo);
  }
}
