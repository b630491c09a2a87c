import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import type { CreateOptions } from "./create-state";

/** Has a sheet written or changed. Answers "deleted" when it is gone afterwards. */
export const openCreatePage = (options: CreateOptions = {}): Promise<"deleted" | undefined> =>
  KIVNavigator.navigateToPage(
    latePage(() => import("./execute-invoice-create-page"), "ExecuteInvoiceCreatePage", options),
  );
