import { host } from "@host";

export class BarcodeScanner {
  /** The text of a bar code or a QR code; "" when the user left without one. */
  static scan(options: { title?: string | undefined } = {}): Promise<string> {
    return host.call("Scanner", "scan", options);
  }
}
