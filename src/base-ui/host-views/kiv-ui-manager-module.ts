import { host } from "@host";

export class KivUIManagerModule {
  /** Calls a function of the drawn host view. Errors are only passed to the callback. */
  static callUIFunction(
    view: unknown,
    name: string,
    args: unknown[],
    callback?: (result: unknown, error?: unknown) => void,
  ): void {
    host.callUIFunction(view, name, args, callback);
  }
}
