/*
 * Searches execution sheets by keyword in two scopes, each with its own list in a tab. The search
 * page hands its ref and the keyword to the tabs view, which remembers the keyword and passes it
 * to the list in front. A list in the back catches up when its tab is chosen.
 */
import { Component, createRef, type ReactNode, type Ref } from "react";
import { ListSearchPage } from "@/base-ui/list/list-search-page";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { ExecuteSourceType } from "../data/nurse-codes";
import { PatientOrderListView } from "./patient-order-list-view";

/**
 * The order matters: a position in this array is also the tab's position and the index of its
 * list's ref.
 */
const sources = [
  { title: "本店", sourceType: ExecuteSourceType.clinic },
  { title: "连锁", sourceType: ExecuteSourceType.chain },
];

/** The results in the clinic and in the whole chain, as two tabs. Only the visible list searches. */
class SourcesView extends Component<{ keyword: string }> {
  private readonly lists = sources.map(() => createRef<PatientOrderListView>());
  private keyword = this.props.keyword;
  private shown = 0;

  /**
   * The keyword is kept even if the list isn't mounted yet and the call goes nowhere.
   */
  search(keyword: string): void {
    this.keyword = keyword;
    this.lists[this.shown]!.current?.search(keyword);
  }

  /**
   * The position has to change before the search, which picks the list by it. After "A" was typed
   * on tab 0, choosing tab 1 sends "A" to the second list.
   */
  private readonly show = (position: number) => {
    this.shown = position;
    this.search(this.keyword);
  };

  override render(): ReactNode {
    return (
      <Tabs lazy={false} onChange={this.show}>
        {sources.map(({ title, sourceType }, index) => (
          <Tab key={sourceType} title={title}>
            <PatientOrderListView ref={this.lists[index]} sourceType={sourceType} initialValue={this.props.keyword} />
          </Tab>
        ))}
      </Tabs>
    );
  }
}

/** Finds execution sheets of any day and state. */
export class PatientOrderSearchPage extends ListSearchPage<SourcesView> {
  protected override readonly placeholder = "姓名/手机/项目/诊号";

  override pageName(): string {
    return "搜索执行单";
  }

  protected override renderList(list: Ref<SourcesView>, keyword: string): ReactNode {
    return <SourcesView ref={list} keyword={keyword} />;
  }
}
