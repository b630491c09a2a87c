import { host } from "@host";

export class Clipboard {
  /** Rejects when the system refuses: the caller must not claim a copy then. */
  static setText(text: string): Promise<void> {
    return host.call("Clipboard", "setText", { text });
  }
}
