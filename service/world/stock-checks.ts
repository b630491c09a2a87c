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
  readonly tasks: StockCheckTask[] = [];
}
