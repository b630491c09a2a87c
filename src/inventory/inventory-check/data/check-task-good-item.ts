import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsInfo } from "@/data/goods/goods-info";
import { subtract, toPieces } from "@/data/goods/quantities";
import type { TraceableCodeList } from "@/data/goods/trace-codes";
import { isSameBatch } from "@/inventory/orders/data/same-batch";
import { changeText, countFields, splitChange, stockText } from "./count-texts";

export enum SymbolSign {
  add,
  negative,
  nolossNogain,
}

/** The counts of one batch, as they travel. */
export interface PostStockCheckTaskReqItemsItemBatch {
  /** of the entry, once the service has it */
  id?: string | undefined;
  goodsId?: string | undefined;
  batchId?: string | undefined;
  batchNo?: string | undefined;
  pieceNum?: number | undefined;
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
  beforePackageCount?: number | undefined;
  beforePieceCount?: number | undefined;
  /** what the books said when the count was typed, and with it saved as a draft */
  draftBeforePackageCount?: number | undefined;
  draftBeforePieceCount?: number | undefined;
  /** are passed on */
  traceableCodeList?: TraceableCodeList[] | undefined;
}

/** What a summary's line tells of its goods if it has no record of it. */
const descriptions = [
  "name",
  "medicineCadn",
  "type",
  "subType",
  "cMSpec",
  "materialSpec",
  "medicineDosageForm",
  "medicineDosageNum",
  "medicineDosageUnit",
  "packageUnit",
  "pieceUnit",
  "pieceNum",
  "manufacturer",
] as const;

/** What the books say of a batch, or of all batches of a goods. */
export interface BookStock {
  batchId?: string | undefined;
  batchNo?: string | undefined;
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
  /** of these, what is reserved by unfinished documents */
  lockingPackageCount?: number | undefined;
  lockingPieceCount?: number | undefined;
}

export type TypedCount = Pick<BookStock, "packageCount" | "pieceCount">;

/** One line of a stock check: a goods in one batch, or without `batchId` in all of them. */
export class CheckTaskGoodItem {
  /** once the service has the line */
  id?: string | undefined;
  goodsId?: string | undefined;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  pieceNum?: number | undefined;
  batchId?: string | undefined;
  batchNo?: string | undefined;
  /** the books */
  beforePackageCount?: number | undefined;
  beforePieceCount?: number | undefined;
  /** Both are absent until the line is counted. */
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
  batchs?: PostStockCheckTaskReqItemsItemBatch[];
  traceableCodeList?: TraceableCodeList[] | undefined;
  /** the store room of the count */
  pharmacyNo?: number | undefined;
  /** the batch that was chosen for the line, with its books */
  __batchInfo?: BookStock | undefined;
  /** the pieces in the books that are reserved by unfinished documents */
  __reserved?: number | undefined;
  /** the books as the last draft had them */
  _draftBeforePackageCount?: number | undefined;
  _draftBeforePieceCount?: number | undefined;
  /** Only the service works these out. */
  totalCostPriceChange?: number;
  totalPriceChange?: number;
  /** in the summary of a full check: the part that has counted it */
  taskId?: string;
  taskName?: string;
  /** who has counted it */
  ownerName?: string;

  /** A line that waits to be counted. */
  static of(
    goods: GoodsInfo | undefined,
    { batchId, batchNo, packageCount, pieceCount, lockingPackageCount, lockingPieceCount }: BookStock,
  ): CheckTaskGoodItem {
    const books = { batchId, batchNo, beforePackageCount: packageCount, beforePieceCount: pieceCount };
    return Object.assign(new CheckTaskGoodItem(), {
      goods,
      goodsId: goods?.id,
      pieceNum: goods?.pieceNum,
      ...books,
      __reserved: toPieces(lockingPackageCount, lockingPieceCount, goods?.pieceNum),
      __batchInfo: batchId === undefined ? undefined : { batchId, batchNo, packageCount, pieceCount },
    }).counted({});
  }

  /** The service lists a goods once, with all its batches; pages and drafts have a line for each batch. */
  static perBatch(list: readonly SheetEntry[]): CheckTaskGoodItem[] {
    return list.flatMap((entry) => {
      if (isLine(entry)) return CheckTaskGoodItem.fromDraft(entry);
      return (entry.batchs ?? []).map((batch) =>
        JsonMapper.deserialize(CheckTaskGoodItem, {
          ...entry,
          ...batch,
          batchs: [batch],
          _draftBeforePackageCount: batch.draftBeforePackageCount,
          _draftBeforePieceCount: batch.draftBeforePieceCount,
        }),
      );
    });
  }

  /** The lines of a full check. */
  static fromJob(list: readonly Record<string, unknown>[]): CheckTaskGoodItem[] {
    return list.map((entry) => {
      const description = Object.fromEntries(descriptions.map((name) => [name, entry[name]]));
      const goods = entry.goods ?? { ...description, id: entry.goodsId };
      return JsonMapper.deserialize(CheckTaskGoodItem, { ...entry, goods });
    });
  }

  private static fromDraft(entry: SheetEntry): CheckTaskGoodItem {
    const line = JsonMapper.deserialize(CheckTaskGoodItem, entry);
    const { batchId, batchNo, beforePackageCount, beforePieceCount, selectBatch } = line;
    const books = { batchId, batchNo, beforePackageCount, beforePieceCount };
    const draftBooks = [
      [line._draftBeforePackageCount, line._draftBeforePieceCount],
      [selectBatch?.draftBeforePackageCount, selectBatch?.draftBeforePieceCount],
    ].find((counts) => counts.some((count) => count !== undefined)) ?? [beforePackageCount, beforePieceCount];
    const [draftBeforePackageCount, draftBeforePieceCount] = draftBooks;
    line.batchs = [{ ...selectBatch, ...books, draftBeforePackageCount, draftBeforePieceCount }];
    return line;
  }

  /** The line with another count, which was made against the books as they stand in it. */
  counted({ packageCount, pieceCount }: TypedCount): CheckTaskGoodItem {
    const { id, goods, goodsId, pieceNum, traceableCodeList, pharmacyNo, __batchInfo, __reserved } = this;
    const { batchId, batchNo, beforePackageCount, beforePieceCount } = this;
    const books = { batchId, batchNo, beforePackageCount, beforePieceCount };
    const batch = { draftBeforePackageCount: beforePackageCount, draftBeforePieceCount: beforePieceCount };
    return Object.assign(new CheckTaskGoodItem(), {
      id,
      goods,
      goodsId,
      pieceNum,
      traceableCodeList,
      pharmacyNo,
      __batchInfo,
      __reserved,
      ...books,
      packageCount,
      pieceCount,
      _draftBeforePackageCount: beforePackageCount,
      _draftBeforePieceCount: beforePieceCount,
      batchs: [{ id: this.selectBatch?.id, ...books, ...batch }],
    });
  }

  /** The same count for another sheet, where the service doesn't have the line yet. */
  asNew(): CheckTaskGoodItem {
    const batchs = this.batchs?.map((batch) => ({ ...batch, id: undefined }));
    return Object.assign(new CheckTaskGoodItem(), this, { id: undefined, batchs });
  }

  /** The same count beside today's books and goods. It remembers what the books said when it was made. */
  withBooks({ goods, beforePackageCount, beforePieceCount, __reserved }: CheckTaskGoodItem): CheckTaskGoodItem {
    const books = { beforePackageCount, beforePieceCount };
    const { batchId, beforePackageCount: draftBeforePackageCount, beforePieceCount: draftBeforePieceCount } = this;
    const batch = this.selectBatch ?? { batchId, draftBeforePackageCount, draftBeforePieceCount };
    const line = Object.assign(new CheckTaskGoodItem(), this, {
      goods,
      ...books,
      __reserved,
      batchs: [{ ...batch, ...books }],
    });
    return line.isCounted ? line : line.counted({});
  }

  toRequest(): PostStockCheckTaskReqItemsItemBatch {
    const { batchId, batchNo, packageCount, pieceCount, beforePackageCount, beforePieceCount } = this;
    const { id = this.id, draftBeforePackageCount, draftBeforePieceCount, ...batch } = this.selectBatch ?? {};
    return {
      id,
      goodsId: this.goods?.id,
      pieceNum: this.pieceNum ?? this.goods?.pieceNum,
      batchId,
      batchNo,
      packageCount,
      pieceCount,
      beforePackageCount,
      beforePieceCount,
      draftBeforePackageCount,
      draftBeforePieceCount,
      traceableCodeList: this.traceableCodeList ?? batch.traceableCodeList,
    };
  }

  /** A line whose goods has no id equals no other. */
  compareKey(): string {
    return `${this.goods?.id ?? UUIDGen.generate()}${this.batchId ?? ""}`;
  }

  /** Several parts of a full check can have a line for the same goods. */
  get rowKey(): string {
    return `${this.taskId ?? ""}${this.compareKey()}`;
  }

  /** Whether both lines speak of some of the same pieces. */
  overlaps({ goods, batchId }: CheckTaskGoodItem): boolean {
    return goods?.id === this.goods?.id && (!batchId || !this.batchId || isSameBatch(batchId, this.batchId));
  }

  /** The line's batch. If the service doesn't tell what the books said at the count, they haven't changed since. */
  get selectBatch(): PostStockCheckTaskReqItemsItemBatch | undefined {
    const batch = this.batchs?.find(({ batchId }) => isSameBatch(batchId, this.batchId));
    if (!batch || typeof (batch.draftBeforePackageCount ?? batch.draftBeforePieceCount) === "number") return batch;
    const { beforePackageCount, beforePieceCount } = batch;
    return { ...batch, draftBeforePackageCount: beforePackageCount, draftBeforePieceCount: beforePieceCount };
  }

  get isCounted(): boolean {
    return this.packageCount !== undefined || this.pieceCount !== undefined;
  }

  /** Pieces that were found beyond the books. */
  get changeCount(): number {
    return subtract(
      this.inPieces(this.packageCount, this.pieceCount),
      this.inPieces(this.beforePackageCount, this.beforePieceCount),
    );
  }

  get stockChangeMessage(): { sign: SymbolSign; packageCountChange: number; pieceCountChange: number } {
    const { changeCount } = this;
    const sign = changeCount > 0 ? SymbolSign.add : changeCount < 0 ? SymbolSign.negative : SymbolSign.nolossNogain;
    return { sign, ...splitChange(changeCount, this.goods) };
  }

  get stockChangeDisplay(): string {
    return this.isCounted ? changeText(this.changeCount, this.goods) : "-";
  }

  /** Whether less was found than is reserved, so that some document can't be finished. */
  get lacksReserved(): boolean {
    return this.isCounted && this.inPieces(this.packageCount, this.pieceCount) < (this.__reserved ?? 0);
  }

  /** Empty if nothing is reserved. */
  get reservedDisplay(): string {
    const { packageCountChange, pieceCountChange } = splitChange(this.__reserved ?? 0, this.goods);
    return this.__reserved ? stockText(packageCountChange, pieceCountChange, this.goods) : "";
  }

  get beforeStockDisplay(): string {
    return stockText(this.beforePackageCount, this.beforePieceCount, this.goods);
  }

  /** As it was typed. */
  get currentStockDisplay(): string {
    const { packages, pieces } = countFields(this.goods);
    const typed = (count: number | undefined, isAsked: boolean, unit = "") =>
      count || (count === 0 && isAsked) ? `${count}${unit}` : "";
    return (
      typed(this.packageCount, packages, this.goods?.packageUnit) +
      typed(this.pieceCount, pieces, this.goods?.pieceUnit)
    );
  }

  get draftLastStockDisplay(): string {
    return stockText(this.selectBatch?.draftBeforePackageCount, this.selectBatch?.draftBeforePieceCount, this.goods);
  }

  /** Pieces by which the books have moved since the count. */
  get draftChangeCount(): number {
    const batch = this.selectBatch ?? {};
    return subtract(
      this.inPieces(batch.beforePackageCount, batch.beforePieceCount),
      this.inPieces(batch.draftBeforePackageCount, batch.draftBeforePieceCount),
    );
  }

  get isDraftStockChange(): boolean {
    return this.draftChangeCount !== 0;
  }

  get draftStockChangeDisplay(): string {
    return changeText(this.draftChangeCount, this.goods);
  }

  private inPieces(packageCount: number | undefined, pieceCount: number | undefined): number {
    return toPieces(packageCount, pieceCount, this.goods?.pieceNum);
  }
}

type SheetEntry = Partial<CheckTaskGoodItem>;

/** A goods of the service names its batches and counts only in `batchs`; elsewhere they can be null. */
const isLine = (entry: SheetEntry): boolean =>
  [entry.batchId, entry.packageCount, entry.pieceCount, entry.__batchInfo].some(
    (member) => member !== undefined && member !== null,
  ) ||
  "_draftBeforePackageCount" in entry ||
  "_draftBeforePieceCount" in entry;

export const kindsIn = (lines: readonly CheckTaskGoodItem[]): number =>
  new Set(lines.map(({ goods }) => goods?.id)).size;

/** `lines` with `changed` in the places of those with the same keys; new ones come last. */
export function withLines(
  lines: readonly CheckTaskGoodItem[],
  changed: readonly CheckTaskGoodItem[],
): CheckTaskGoodItem[] {
  return [...new Map([...lines, ...changed].map((line) => [line.compareKey(), line])).values()];
}

export const withoutLine = (lines: readonly CheckTaskGoodItem[], line: CheckTaskGoodItem): CheckTaskGoodItem[] =>
  lines.filter((other) => other.compareKey() !== line.compareKey());

/** `lines` beside the books that the service has told. */
export function withBooks(
  lines: readonly CheckTaskGoodItem[],
  books: readonly CheckTaskGoodItem[],
): CheckTaskGoodItem[] {
  const byKey = new Map(books.map((line) => [line.compareKey(), line]));
  return lines.map((line) => {
    const current = byKey.get(line.compareKey());
    return current ? line.withBooks(current) : line;
  });
}
