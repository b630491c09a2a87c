import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { HomeScanSelectTypePage } from "./home-scan-select-type-page";

/** The result of a scan. */
export interface ScanReport {
  action: "user_cancel" | "scanned";
}

/** Scans the number of a visit, which can also be typed, and opens the visit. */
export class HomeScanPage {
  /** Doesn't call back when the employee wants to scan again. */
  static async scan({ callback }: { callback: (report: ScanReport) => void }): Promise<void> {
    const orderNo = await BarcodeScanner.scan({ title: "扫描就诊单" }).catchIgnore();
    if (!orderNo) {
      callback({ action: "user_cancel" });
      return;
    }
    const answer = await KIVNavigator.navigateToPage(<HomeScanSelectTypePage orderNo={orderNo} />);
    if (answer !== HomeScanSelectTypePage.scanAgain) callback({ action: "scanned" });
  }
}
