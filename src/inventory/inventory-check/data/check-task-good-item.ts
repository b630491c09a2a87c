import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsInfo } from "@/data/goods/goods-info";
import { subtract, toPieces } from "@/data/goods/quantities";
import { changeText, countFields, splitChange, stockText } from "./count-texts";

export enum SymbolSign {
  add,
  negative,
  nolossNogain,
}

/** The counts of one batch, as they travel. */
export interface PostStockCheckTaskReqItemsItemBatch {
  goodsId?: string | undefined;
  batchId?: string | undefined;
  batchNo?: string | undefined;
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
  beforePackageCount?: number | undefined;
  beforePieceCount?: number | undefined;
  /** what the books said when the count was typed, and with it saved as a draft */
  draftBeforePackageCount?: number | undefined;
  draftBeforePieceCount?: number | undefined;
}

/** What the books say of a batch, or of all batches of a goods. */
export interface BookStock {
  batchId?: string | undefined;
  batchNo?: string | undefined;
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
}

export type TypedCount = Pick<BookStock, "packageCount" | "pieceCount">;

/** One line of a stock check: a goods in one batch, or without `batchId` in all of them. */
export class CheckTaskGoodItem {
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  batchId?: string | undefined;
  batchNo?: string | undefined;
  /** the books */
  beforePackageCount?: number | undefined;
  beforePieceCount?: number | undefined;
  /** Both are absent until the line is counted. */
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
  batchs?: PostStockCheckTaskReqItemsItemBatch[];
  /** Only the service works these out. */
  totalCostPriceChange?: number;
  totalPriceChange?: number;
  /** in the summary of a full check: the parts that have counted it, and how many they are */
  taskName?: string;
  taskCount?: number;

  /** A line that waits to be counted. */
  static of(
    goods: GoodsInfo | undefined,
    { batchId, batchNo, packageCount, pieceCount }: BookStock,
  ): CheckTaskGoodItem {
    const books = { batchId, batchNo, beforePackageCount: packageCount, beforePieceCount: pieceCount };
    return Object.assign(new CheckTaskGoodItem(), { goods, ...books }).counted({});
  }

  /** The service lists a goods once, with all its batches; the pages have a line for each batch. */
  static perBatch(list: readonly { batchs?: object[] }[]): CheckTaskGoodItem[] {
    return list.flatMap((item) =>
      (item.batchs ?? []).map((batch) =>
        JsonMapper.deserialize(CheckTaskGoodItem, { ...item, ...batch, batchs: [batch] }),
      ),
    );
  }

  /** The line with another count, which was made against the books as they stand in it. */
  counted({ packageCount, pieceCount }: TypedCount): CheckTaskGoodItem {
    const { goods, batchId, batchNo, beforePackageCount, beforePieceCount } = this;
    const books = { batchId, batchNo, beforePackageCount, beforePieceCount };
    const batch = { ...books, draftBeforePackageCount: beforePackageCount, draftBeforePieceCount: beforePieceCount };
    return Object.assign(new CheckTaskGoodItem(), { goods, ...books, packageCount, pieceCount, batchs: [batch] });
  }

  /** The same count beside today's books and goods. It remembers what the books said when it was made. */
  withBooks({ goods, beforePackageCount, beforePieceCount }: CheckTaskGoodItem): CheckTaskGoodItem {
    const books = { beforePackageCount, beforePieceCount };
    const line = Object.assign(new CheckTaskGoodItem(), this, {
      goods,
      ...books,
      batchs: [{ ...this.selectBatch, ...books }],
    });
    return line.isCounted ? line : line.counted({});
  }

  toRequest(): PostStockCheckTaskReqItemsItemBatch {
    const { batchId, batchNo, packageCount, pieceCount, beforePackageCount, beforePieceCount } = this;
    const { draftBeforePackageCount, draftBeforePieceCount } = this.selectBatch ?? {};
    return {
      goodsId: this.goods?.id,
      ...{ batchId, batchNo, packageCount, pieceCount, beforePackageCount, beforePieceCount },
      ...{ draftBeforePackageCount, draftBeforePieceCount },
    };
  }

  /** A line whose goods has no id equals no other. */
  compareKey(): string {
    return `${this.goods?.id ?? UUIDGen.generate()}${this.batchId ?? ""}`;
  }

  /** Whether both lines speak of some of the same pieces. */
  overlaps({ goods, batchId }: CheckTaskGoodItem): boolean {
    return goods?.id === this.goods?.id && (!batchId || !this.batchId || batchId === this.batchId);
  }

  get selectBatch(): PostStockCheckTaskReqItemsItemBatch | undefined {
    return this.batchs?.find(({ batchId }) => String(batchId) === String(this.batchId));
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
