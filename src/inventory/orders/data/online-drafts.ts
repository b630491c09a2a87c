import type { Subject } from "rxjs";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { SheetOrder } from "./sheet-order";

/** The drafts of one kind of order that the service keeps, for colleagues to finish. */
export class OnlineDrafts<Order extends SheetOrder> {
  constructor(
    private readonly path: string,
    private readonly record: RecordClass<Order>,
    /** is told when they change */
    private readonly changes: Subject<void>,
    /** what the service calls the time of a draft's last change */
    private readonly stamp: "lastModifiedDate" | "lastModified" = "lastModifiedDate",
  ) {}

  /** As rows of the list of orders. */
  async list(pharmacyNo: number | undefined): Promise<Order[]> {
    const options = { queryParameters: { pharmacyNo }, clearUndefined: true };
    const { rows = [] } = await KIVApiNetwork.get<{ rows?: object[] }>(this.path, options);
    return rows.map((row) => JsonMapper.deserialize(this.record, { ...row, isOnlineDraft: true }));
  }

  /** As an order that is being written. */
  async load(id: string): Promise<Order> {
    const draft = await KIVApiNetwork.get<{ lastModifiedDate?: string; lastModified?: string }>(`${this.path}/${id}`);
    const __onlineDraft = { id, lastModifiedDate: draft[this.stamp] };
    return JsonMapper.deserialize(this.record, { ...draft, id: undefined, __onlineDraft });
  }

  /** What a colleague has saved meanwhile is replaced only with `forceSubmit`. */
  async save({ __onlineDraft }: Order, request: object, forceSubmit?: number): Promise<void> {
    const body = { ...request, [this.stamp]: __onlineDraft?.lastModifiedDate, forceSubmit };
    if (__onlineDraft) await KIVApiNetwork.put(`${this.path}/${__onlineDraft.id}`, { body });
    else await KIVApiNetwork.post(this.path, { body });
    this.changes.next();
  }

  async remove(id: string): Promise<void> {
    await KIVApiNetwork.delete(`${this.path}/${id}`);
    this.changes.next();
  }
}
