import { host } from "@host";

export class BarcodeScanner {
  /** The text of a bar code or QR code; "" if the user left without scanning. */
  static scan(options: { title?: string | undefined } = {}): Promise<string> {
    return host.call("Scanner", "scan", options);
  }
}
