/*
 * Shows three follow-up lists as tabs, each below a search bar with its own filters. A chosen
 * filter goes from the bar to the list of the same tab through a ref, while the bar's text field
 * leads to a search page for that tab.
 */
import type { ReactNode } from "react";
import { KivModuleTabPage, type ModuleTab } from "@/base-ui/list/module-tab-page";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SearchBarWithFilter } from "@/base-ui/widgets/search/search-bar-with-filter";
import { RevisitTab } from "@/data/revisit/revisit-codes";
import { Colors } from "@/theme/colors";
import { revisitFilters } from "./revisit-filters";
import { RevisitListView } from "./revisit-list-view";
import { RevisitSearchPage } from "./revisit-search-page";

const { waiting, done, notifiedToMe } = RevisitTab;

/** The list of follow-ups. */
export class RevisitTabPage extends KivModuleTabPage<RevisitListView> {
  /**
   * Made once with the page, so a selection survives a new render and choosing in one tab leaves
   * the others alone.
   */
  private readonly filters = {
    [waiting]: revisitFilters(waiting),
    [done]: revisitFilters(done),
    [notifiedToMe]: revisitFilters(notifiedToMe),
  };

  override pageName(): string {
    return "随访";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override createModuleTabList(): ModuleTab[] {
    const contentRender = ({ id }: ModuleTab) => this.renderTab(id);
    return [
      { id: waiting, title: "待随访", contentRender },
      { id: done, title: "已随访", contentRender },
      { id: notifiedToMe, title: "通知我的", contentRender },
    ];
  }

  /** Loads the list again, because the device isn't notified of colleagues' changes. */
  override handleChangeTab(index: number): void {
    super.handleChangeTab(index);
    // Comes after `super`, which handles the change first. A tab may have no mounted list yet, and
    // then there is nothing to reload.
    this.listViewRef?.reload();
  }

  /**
   * The filter callback finds its list by `tab`, not by which tab is in front, so a selection
   * can't end up in another list.
   */
  private renderTab(tab: RevisitTab): ReactNode {
    return (
      <>
        <SearchBarWithFilter
          placeholder="姓名/手机"
          editable={false}
          onChange={() => void KIVNavigator.navigateToPage(<RevisitSearchPage tab={tab} />)}
          filters={this.filters[tab]}
          showClear
          onFilterChange={(filters) => this.listViewRefs.get(tab)?.changeFilter(filters)}
        />
        <RevisitListView ref={this.listRef(tab)} tab={tab} />
      </>
    );
  }
}
