/*
 * Searches without a tab, so the list's bloc sets no period and the results aren't limited to
 * certain days.
 */
import type { ReactNode, Ref } from "react";
import { ListSearchPage } from "@/base-ui/list/list-search-page";
import { ChargeListView } from "./charge-list-view";

/** Finds charge sheets of any day and state. */
export class ChargeSearchPage extends ListSearchPage<ChargeListView> {
  protected override readonly placeholder = "姓名/手机/项目/诊号";

  override pageName(): string {
    return "搜索收费单";
  }

  protected override renderList(list: Ref<ChargeListView>, searchContent: string): ReactNode {
    return <ChargeListView ref={list} searchContent={searchContent} />;
  }
}
