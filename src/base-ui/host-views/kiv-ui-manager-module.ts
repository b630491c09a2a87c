import { host } from "@host";

export class KivUIManagerModule {
  /** Runs a function of the drawn view. Failures reach the callback only. */
  static callUIFunction(
    view: unknown,
    name: string,
    args: unknown[],
    callback?: (result: unknown, error?: unknown) => void,
  ): void {
    host.callUIFunction(view, name, args, callback);
  }
}
