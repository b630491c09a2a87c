/*
 * Builds a search page around the queue's list view, giving it the text but no tab, which is why
 * the results cover visits and online consultations together.
 */
import type { ReactNode, Ref } from "react";
import { ListSearchPage } from "@/base-ui/list/list-search-page";
import { OutpatientListView } from "./outpatient-list-view";

/** Finds consultation sheets of any day, visits and online ones alike. */
export class PatientSearchListPage extends ListSearchPage<OutpatientListView> {
  protected override readonly placeholder = "姓名、手机号、就诊号";

  override pageName(): string {
    return "搜索门诊单";
  }

  protected override renderList(list: Ref<OutpatientListView>, searchContent: string): ReactNode {
    return <OutpatientListView ref={list} searchContent={searchContent} />;
  }
}
