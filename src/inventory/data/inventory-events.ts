import { Subject } from "rxjs";

/** Stock-in orders changed, or those of another store room are looked at: their list loads again. */
export const InventoryInPublisher = new Subject<void>();
