import { startOfDay } from "date-fns";
import { ExecuteCountInventoryItemStatus } from "../../src/inventory/data/inventory-codes";
import { newId } from "../ids";
import { exampleClinics } from "./example-people";
import type { World } from "./world";

export interface StockCheckTask {
  taskId: string;
  clinicId: string;
  taskName: string;
  status: number;
  statusName: string;
  create: Date;
}

/** Stock checks that several employees share. */
export class StockChecks {
  readonly tasks: StockCheckTask[];

  constructor(world: World) {
    this.tasks = [
      {
        taskId: newId(),
        clinicId: exampleClinics.riverside.clinicId,
        taskName: "月末全盘",
        status: ExecuteCountInventoryItemStatus.notStarted,
        statusName: "未开始",
        create: startOfDay(world.now()),
      },
    ];
  }
}
