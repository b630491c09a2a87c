/*
 * Gives search pages a common frame: a number field in the app bar sends its text to `search`, and
 * the states of the bloc go to `follow`. Subclasses supply both and can call `showSearch` to pick
 * what the page shows. Reloading is passed on to the bloc.
 */
import type { ReactNode } from "react";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import type { Bloc } from "@/bloc/bloc";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";

interface MobileSearchBloc extends Bloc<any> {
  requestReload(): unknown;
}

/** Finds somebody's cards by his mobile number. */
export abstract class MobileSearchPage<B extends MobileSearchBloc, P = object> extends BaseBlocNetworkPage<B, P> {
  protected abstract readonly placeholder: string;
  protected abstract search(text: string): void;
  protected abstract follow(state: B["currentState"]): void;

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
  }

  /**
   * The order matters: a running search hides an old error, and an error hides an empty result, so
   * that a failure doesn't look like a search without matches.
   */
  protected showSearch(searching: boolean, searchError: unknown, isEmpty: boolean): void {
    const { loading, error, empty, show_data } = KIVNetworkPageContentStatus;
    this.setContentStatus(searching ? loading : searchError ? error : isEmpty ? empty : show_data, searchError);
  }

  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }

  override getAppBar(): ReactNode {
    return (
      <AppSearchBar
        autoFocus
        keyboardType="phone-pad"
        maxLength={11}
        placeholder={this.placeholder}
        onChangeText={(text) => this.search(text)}
      />
    );
  }
}
