import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import * as events from "./editor-events";
import { UsageBloc } from "./usage-bloc";

/** The search for herbs, and the field in which the next goods is searched for. */
export abstract class SearchBloc extends UsageBloc {
  protected _searchInput: KivTextInput | undefined;

  /** Searches for herbs: `searchInfo`, `searchListNoStock` of the state. */
  requestSearchGoods(keyword: string): void {
    void this.dispatch(new events._EventSearchGoods(keyword));
  }
  /** Searches for granules in place of pieces, or the other way round. */
  requestChineseSwitchType(): void {
    void this.dispatch(new events._EventChineseSwitchType());
  }
  /** The input gets the focus whenever the next goods can be added. */
  requestCacheSearchInput(searchInput: KivTextInput): void {
    void this.dispatch(new events._EventCacheSearchInput(searchInput));
  }
  /** A line has been filled in; `focus`: the next goods is searched for. */
  requestContinueSearch(focus: boolean): void {
    void this.dispatch(new events._EventContinueSearch(focus));
  }
}
