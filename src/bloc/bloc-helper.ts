import type { DisposableBag } from "@/common-base-module/disposable";
import type { BaseLoadingState } from "./base-loading-state";
import type { Bloc } from "./bloc";
import { KIVNetworkPageContentStatus } from "./content-status";

/** What the helper needs of a network page or view. */
interface ContentStatusHolder extends DisposableBag {
  isEmptyContent: boolean;
  setContentStatus(status: KIVNetworkPageContentStatus, error?: unknown): void;
}

export class BlocHelper {
  /**
   * Makes the page show loading, failure or content as the BLoC's states say, until it is unmounted. With `isEmpty`, a
   * reload keeps the present content on screen, and a state without data shows the empty body.
   */
  static connectLoadingStatus<S extends BaseLoadingState>(
    bloc: Bloc<S>,
    holder: ContentStatusHolder,
    isEmpty?: (state: S) => boolean,
  ): void {
    const show = (state: S) => {
      holder.isEmptyContent = isEmpty ? isEmpty(state) : true;
      if (state.loading) holder.setContentStatus(KIVNetworkPageContentStatus.loading);
      else if (state.loadError) holder.setContentStatus(KIVNetworkPageContentStatus.error, state.loadError);
      else if (isEmpty && holder.isEmptyContent) holder.setContentStatus(KIVNetworkPageContentStatus.empty);
      else holder.setContentStatus(KIVNetworkPageContentStatus.show_data);
    };
    const { currentState } = bloc;
    // A state that is neither loading nor failed may not have begun to load yet: don't show it as content.
    if (currentState.loading || currentState.loadError) show(currentState);
    holder.addDisposable(bloc.state.subscribe(show));
  }
}
