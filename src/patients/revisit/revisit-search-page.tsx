/*
 * Joins the general search page with a `RevisitListView` that is bound to the tab it was opened
 * from.
 */
import type { ReactNode, Ref } from "react";
import { ListSearchPage } from "@/base-ui/list/list-search-page";
import type { RevisitTab } from "@/data/revisit/revisit-codes";
import { RevisitListView } from "./revisit-list-view";

/** Finds follow-ups of any day in one tab. */
export class RevisitSearchPage extends ListSearchPage<RevisitListView, { tab: RevisitTab }> {
  protected override readonly placeholder = "姓名/手机";

  override pageName(): string {
    return "搜索随访";
  }

  protected override renderList(list: Ref<RevisitListView>, searchContent: string): ReactNode {
    // The text is passed on even when it is empty: that keeps the list a search without results
    // instead of the full tab.
    return <RevisitListView ref={list} tab={this.props.tab} searchContent={searchContent} />;
  }
}
