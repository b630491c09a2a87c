import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import type { CreateOptions } from "./create-state";

/** Opens the page for writing or changing a sheet. Answers with "deleted" if the sheet was deleted there. */
export const openCreatePage = (options: CreateOptions = {}): Promise<"deleted" | undefined> =>
  KIVNavigator.navigateToPage(
    latePage(() => import("./execute-invoice-create-page"), "ExecuteInvoiceCreatePage", options),
  );
