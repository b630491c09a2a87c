import { Subject } from "rxjs";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { tellingIfGone } from "./order-calls";
import { onlineDraft, type SheetOrder } from "./sheet-order";

interface DraftPage {
  rows?: object[] | null;
  /** of all pages */
  total?: number;
}

interface Options<Order> {
  /** what the service calls the time of a draft's last change */
  stamp?: "lastModifiedDate" | "lastModified";
  /** All drafts come at once. */
  isWhole?: boolean;
  /**
   * A draft is saved again under its own address, "unless forced": who insists sends it as a new one is sent. Absent:
   * always as a new one, with its id.
   */
  isUpdated?: true | "unless forced";
  /** Whether an answer says that the draft is kept; absent: each answer does. */
  isKept?: (reply: any) => boolean;
  /** An order of the service in the form in which it is written. */
  opened?: (order: Order) => Order;
}

const pageSize = 50;

/** The drafts of one kind of order that the service keeps, for colleagues to finish. */
export class OnlineDrafts<Order extends SheetOrder> {
  readonly changes = new Subject<void>();

  constructor(
    private readonly path: string,
    private readonly record: RecordClass<Order>,
    private readonly options: Options<Order> = {},
  ) {}

  /** As rows of the list of orders. */
  async list(): Promise<Order[]> {
    const all: object[] = [];
    for (;;) {
      const queryParameters = this.options.isWhole ? undefined : { offset: all.length, limit: pageSize };
      const page = await KIVApiNetwork.get<DraftPage | undefined>(this.path, { queryParameters, clearUndefined: true });
      const rows = page?.rows ?? [];
      all.push(...rows);
      if (this.options.isWhole || rows.length === 0 || all.length >= (page?.total ?? 0)) break;
    }
    return all.map((row) => JsonMapper.deserialize(this.record, { ...row, status: onlineDraft }));
  }

  /** As an order that is being written. */
  async load(id: string): Promise<Order> {
    const draft = await tellingIfGone(
      KIVApiNetwork.get<{ lastModifiedDate?: string; lastModified?: string }>(`${this.path}/${id}`),
      this.changes,
    );
    const __onlineDraft = { id, lastModifiedDate: draft[this.stamp] };
    const order = JsonMapper.deserialize(this.record, { ...draft, id: undefined, __onlineDraft });
    return this.options.opened?.(order) ?? order;
  }

  /** Whether a colleague has saved the order's draft since it was opened here. Fails if the draft is gone. */
  async isOvertaken({ __onlineDraft: opened }: Order): Promise<boolean> {
    if (!opened) return false;
    const { __onlineDraft: current } = await this.load(opened.id);
    return current?.lastModifiedDate !== opened.lastModifiedDate;
  }

  /**
   * Answers whether the service keeps the draft now. What a colleague has saved meanwhile is replaced only with
   * `forceSubmit`.
   */
  async save({ __onlineDraft: earlier }: Order, request: object, forceSubmit?: number): Promise<boolean> {
    const { isUpdated } = this.options;
    const body = { ...request, [this.stamp]: earlier?.lastModifiedDate ?? new Date(), forceSubmit };
    const isKept =
      earlier && (isUpdated === true || (isUpdated && !forceSubmit))
        ? await KIVApiNetwork.put(`${this.path}/${earlier.id}`, { body, clearUndefined: true }).then(() => true)
        : await this.post({ ...body, id: earlier?.id });
    if (isKept) this.changes.next();
    return isKept;
  }

  async remove(id: string): Promise<void> {
    await tellingIfGone(KIVApiNetwork.delete(`${this.path}/${id}`), this.changes);
    this.changes.next();
  }

  private async post(body: object): Promise<boolean> {
    const reply = await KIVApiNetwork.post(this.path, { body, clearUndefined: true });
    return this.options.isKept?.(reply) ?? true;
  }

  private get stamp() {
    return this.options.stamp ?? "lastModifiedDate";
  }
}
