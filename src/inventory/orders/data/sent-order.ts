import type { Subject } from "rxjs";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, toPieces } from "@/data/goods/quantities";

export interface OrderLine {
  goods?: GoodsInfo | undefined;
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
}

/** An order that was sent, so that it is known again among those of the service. */
export interface SentOrder {
  /** on the device's clock */
  at: number;
  /** the pieces of each goods */
  content: Record<string, number>;
}

/** An order of any kind, in a list or by itself. */
interface FoundOrder {
  id?: string | undefined;
  isOnlineDraft?: boolean | undefined;
  createdDate?: Date | undefined;
  created?: Date | undefined;
  lastModifiedDate?: Date | undefined;
  lastModified?: Date | undefined;
  list?: readonly OrderLine[] | undefined;
}

/** The latest orders, as a list asks for them. */
export interface LatestQuery {
  begDate: Date;
  endDate: Date;
  offset: number;
  limit: number;
}

/** Where an order is looked for that may have arrived. */
interface Source<Order extends FoundOrder> {
  latest(query: LatestQuery): Promise<{ rows?: FoundOrder[] | undefined } | undefined>;
  load(id: string): Promise<Order>;
}

export interface OrdersOfKind extends Source<FoundOrder> {
  /** is told of one that is found */
  changes: Subject<void>;
}

/** By how much the clocks of device and service may differ, in milliseconds. */
export const clockError = 5 * 60_000;

function contentOf(lines: readonly OrderLine[] = []): SentOrder["content"] {
  const content: SentOrder["content"] = {};
  for (const { goods, packageCount, pieceCount } of lines) {
    const id = goods?.id ?? "";
    // some orders tell what leaves the stock as a loss
    content[id] = add(content[id], Math.abs(toPieces(packageCount, pieceCount, goods?.pieceNum)));
  }
  return content;
}

export function hasContent({ content }: SentOrder, lines: readonly OrderLine[] | undefined): boolean {
  const found = contentOf(lines);
  const ids = Object.keys(content);
  return ids.length === Object.keys(found).length && ids.every((id) => found[id] === content[id]);
}

export const sentNow = (lines: readonly OrderLine[] | undefined): SentOrder => ({
  at: Date.now(),
  content: contentOf(lines),
});

/** An order that has arrived although its answer was lost. Drafts are looked for among drafts only. */
export async function findSent<Order extends FoundOrder>(
  sent: SentOrder,
  { latest, load }: Source<Order>,
  isDraft = false,
): Promise<Order | undefined> {
  const since = sent.at - clockError;
  const madeAt = (order: FoundOrder) =>
    (order.createdDate ?? order.created ?? order.lastModifiedDate ?? order.lastModified)?.getTime();
  const period = { begDate: new Date(since), endDate: new Date(Date.now() + clockError) };
  const { rows = [] } = (await latest({ ...period, offset: 0, limit: 50 })) ?? {};
  for (const row of rows) {
    if (!row.id || !!row.isOnlineDraft !== isDraft || (madeAt(row) ?? since) < since) continue;
    const order = await load(row.id);
    if ((madeAt(order) ?? 0) >= since && hasContent(sent, order.list)) return order;
  }
  return undefined;
}
