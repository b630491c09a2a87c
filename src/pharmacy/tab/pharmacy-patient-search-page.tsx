/*
 * Puts a `PharmacyListView` under a search field and hands it the text that is searched for.
 */
import type { ReactNode, Ref } from "react";
import { ListSearchPage } from "@/base-ui/list/list-search-page";
import { PharmacyListView } from "./pharmacy-list-view";

/** Finds dispensing sheets of any day and state. */
export class PharmacyPatientSearchPage extends ListSearchPage<PharmacyListView> {
  protected override readonly placeholder = "姓名/手机/药品/诊号";

  override pageName(): string {
    return "搜索发药单";
  }

  protected override renderList(list: Ref<PharmacyListView>, keywords: string): ReactNode {
    // No `tab` is passed, so the bloc sets neither a status nor a period.
    return <PharmacyListView ref={list} keywords={keywords} />;
  }
}
