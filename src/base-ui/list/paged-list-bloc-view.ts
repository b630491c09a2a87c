import type { PagedListBloc } from "@/bloc/paged-list-bloc";
import { BaseBlocComponent } from "../base-component";

/** Shows the list of a `PagedListBloc`, in a tab or on a `ListSearchPage`. */
export abstract class PagedListBlocView<B extends PagedListBloc<any, any>, P> extends BaseBlocComponent<B, P> {
  search(keyword: string): void {
    void this.bloc.requestSearchPatient(keyword);
  }

  /** The text for an empty list; a search shows none before something is typed. */
  protected emptyText(inTab: string, inSearch: string): string | undefined {
    if (!this.bloc.isSearch) return inTab;
    return this.bloc.currentState.keyword ? inSearch : undefined;
  }
}
