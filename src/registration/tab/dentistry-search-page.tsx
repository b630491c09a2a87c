/*
 * Fills the general search page with a `DentistryListView` and gives it the ref through which the
 * page can reach that list.
 */
import type { ReactNode, Ref } from "react";
import { ListSearchPage } from "@/base-ui/list/list-search-page";
import type { RegistrationTabType } from "../data/registration-codes";
import { DentistryListView } from "./dentistry-list-view";

/** Finds a patient's registrations, or therapy appointments, of any day. */
export class DentistrySearchPage extends ListSearchPage<DentistryListView, { type: RegistrationTabType }> {
  protected override readonly placeholder = "姓名、手机号、档案号";

  override pageName(): string {
    return "搜索患者";
  }

  protected override renderList(list: Ref<DentistryListView>): ReactNode {
    // `searchMode` makes the rows name their day and keeps the empty text away until there is a
    // keyword.
    return <DentistryListView ref={list} type={this.props.type} searchMode />;
  }
}
