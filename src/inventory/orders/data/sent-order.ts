import type { Subject } from "rxjs";
import { session } from "@/base-business/session";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { add, splitPieces, toPieces } from "@/data/goods/quantities";

export interface OrderLine {
  goods?: GoodsInfo | undefined;
  packageCount?: number | undefined;
  pieceCount?: number | undefined;
}

/** An order that was sent, so that it is known again among those of the service. */
export interface SentOrder {
  /** on the device's clock */
  at: number;
  /** The packages and further pieces of each goods: these stay the same when a colleague corrects a package's size. */
  content: Record<string, string>;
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
  createdUser?: Person | undefined;
  /** its history, in which checks name people differently */
  logs?: readonly { creator?: Person | undefined; createdUser?: Person | undefined }[] | undefined;
}

interface Person {
  id?: string | undefined;
}

/** The latest orders, as a list asks for them. */
export interface LatestQuery {
  begDate: Date;
  endDate: Date;
  offset: number;
  limit: number;
}

/** The orders of one kind, or their drafts, among which one is looked for that may have arrived. */
export interface OrdersOfKind<Order extends FoundOrder = FoundOrder> {
  latest(query: LatestQuery): Promise<{ rows?: FoundOrder[] | undefined } | undefined>;
  load(id: string): Promise<Order>;
  /** is told of one that is found */
  changes: Subject<void>;
  /** tells kinds apart that share `changes` */
  type?: string | number | undefined;
}

type Kind = Pick<OrdersOfKind, "changes" | "type">;

/** By how much the clocks of device and service may differ, in milliseconds. */
export const clockError = 5 * 60_000;

function contentOf(lines: readonly OrderLine[] = []): SentOrder["content"] {
  const sums = new Map<string, { pieces: number; pieceNum: number | undefined }>();
  for (const { goods, packageCount, pieceCount } of lines) {
    const id = goods?.id ?? "";
    // some orders tell what leaves the stock as a loss
    const pieces = Math.abs(toPieces(packageCount, pieceCount, goods?.pieceNum));
    sums.set(id, { pieces: add(sums.get(id)?.pieces, pieces), pieceNum: goods?.pieceNum });
  }
  const content: SentOrder["content"] = {};
  for (const [id, { pieces, pieceNum }] of sums) {
    const { packageCount, pieceCount } = splitPieces(pieces, pieceNum);
    content[id] = `${packageCount}+${pieceCount}`;
  }
  return content;
}

const isSameContent = (one: SentOrder["content"], other: SentOrder["content"]): boolean => {
  const ids = Object.keys(one);
  return ids.length === Object.keys(other).length && ids.every((id) => one[id] === other[id]);
};

export const hasContent = ({ content }: SentOrder, lines: readonly OrderLine[] | undefined): boolean =>
  isSameContent(content, contentOf(lines));

export const sentNow = (lines: readonly OrderLine[] | undefined): SentOrder => ({
  at: Date.now(),
  content: contentOf(lines),
});

interface MadeOrder extends SentOrder, Kind {
  /** the employee's stay in a clinic in which it was made */
  stay: object;
}

/** the orders that were made since the client was started */
const made: MadeOrder[] = [];

/** Notes an order that was made, so that it isn't taken for a later one with the same content. */
export const noteMade = (sent: SentOrder, { changes, type }: Kind) =>
  void made.push({ ...sent, changes, type, stay: session.stay });

/** Whether only colleagues have dealt with an order, as far as it tells. */
export function isOthers({ createdUser, logs = [] }: FoundOrder): boolean {
  const people = [createdUser, ...logs.map((step) => step.creator ?? step.createdUser)].flatMap((one) => one?.id ?? []);
  return people.length > 0 && !people.includes(session.employeeId!);
}

/** An order that has arrived although its answer was lost. Drafts are looked for among drafts only. */
export async function findSent<Order extends FoundOrder>(
  sent: SentOrder,
  { latest, load, changes, type }: OrdersOfKind<Order>,
  isDraft = false,
): Promise<Order | undefined> {
  // a draft without goods can't be told from others
  if (Object.keys(sent.content).length === 0) return undefined;
  const since = sent.at - clockError;
  const madeAt = (order: FoundOrder) =>
    (order.createdDate ?? order.created ?? order.lastModifiedDate ?? order.lastModified)?.getTime();
  const period = { begDate: new Date(since), endDate: new Date(Date.now() + clockError) };
  const { rows = [] } = (await latest({ ...period, offset: 0, limit: 50 })) ?? {};
  const isTwin = (other: MadeOrder) =>
    other.changes === changes &&
    other.type === type &&
    other.stay === session.stay &&
    other.at >= since &&
    isSameContent(other.content, sent.content);
  const twins = made.filter(isTwin).length;
  const found: Order[] = [];
  for (const row of rows) {
    if (!row.id || !!row.isOnlineDraft !== isDraft || (madeAt(row) ?? since) < since || isOthers(row)) continue;
    const order = await load(row.id);
    if ((madeAt(order) ?? 0) >= since && !isOthers(order) && hasContent(sent, order.list)) found.push(order);
    if (found.length > twins) return found[0];
  }
  return undefined;
}
