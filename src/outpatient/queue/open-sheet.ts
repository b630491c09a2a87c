import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import type { OutpatientListItem } from "../data/outpatient-replies";

const loadSheetPage = () => import("../invoice/page/outpatient-invoice-page");

/** Loads in advance what the first sheet would have to wait for. */
export const prepareSheet = async () => (await loadSheetPage()).OutpatientInvoicePage.loadSettings();

/** Opens the consultation sheet of a row; a new one without. A link may have opened the queue above that sheet. */
export async function openSheet(row?: OutpatientListItem): Promise<void> {
  const { id = "", draftId = "" } = row ?? {};
  if (await urlDispatcher.isShown(`${URLProtocols.OUTPATIENT_SHEET}?id=${id}&draftId=${draftId}`)) return;
  const props = row && {
    outpatientId: row.id,
    draftId: row.draftId,
    registrationSheetId: row.registration?.registrationSheetId,
  };
  const page = latePage(loadSheetPage, "OutpatientInvoicePage", props);
  void KIVNavigator.navigateToPage(page);
}
