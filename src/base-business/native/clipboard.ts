import { host } from "@host";

export class Clipboard {
  /** Rejects when the system refuses, so that the caller doesn't say "copied". */
  static setText(text: string): Promise<void> {
    return host.call("Clipboard", "setText", { text });
  }
}
