/*
 * Shows the employee search of the parent page in a bottom panel and returns the confirmed rows
 * through a promise. Loading, searching and ticking are inherited; the overrides here adapt the
 * title and the status bar.
 */
import type { ReactNode } from "react";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import type { EmployeeRow } from "@/user-center/staff-records";
import { SearchExecutorPage, type SearchExecutorProps } from "./search-executor-page";

/** Asks who has carried out a treatment, in a panel. */
export class SearchExecutorDialog extends SearchExecutorPage {
  /** Nothing when it is closed. */
  static show(params: Pick<SearchExecutorProps, "employees">): Promise<EmployeeRow[] | undefined> {
    // A placeholder can't be passed here, so the parent's default text appears in the search bar.
    return showBottomPanel(<SearchExecutorDialog {...params} />);
  }

  override pageName(): string {
    return "选择执行人";
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getAppBar(): ReactNode {
    return BottomSheetHelper.createTitleBar("选择执行人");
  }
}
