import { Subject } from "rxjs";

/** Emits when stock-in orders have changed or another store room was chosen. Lists then reload. */
export const InventoryInPublisher = new Subject<void>();
