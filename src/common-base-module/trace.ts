import { LogUtils } from "./log";

/** Runs a task, or waits for a running one, and logs how long it took. A failed task is not logged. */
export async function KIVTrace<T>(task: (() => T | PromiseLike<T>) | PromiseLike<T>, taskName: string): Promise<T> {
  const start = Date.now();
  const result = await (typeof task === "function" ? task() : task);
  LogUtils.d("KIVTrace", `${taskName} 耗时:${Date.now() - start}ms`);
  return result;
}
