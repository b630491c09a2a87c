/*
 * Ties a summary's bloc to the network view: loading is requested through reloadData, and the
 * bloc's loading status is connected on mounting. Subclasses must set the bloc in their
 * constructor, before that happens.
 */
import type { ReactNode } from "react";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import type { Bloc } from "@/bloc/bloc";
import { BlocHelper } from "@/bloc/bloc-helper";
import { SummaryPlaceholder } from "./summary-sheet";

interface SummaryBloc extends Bloc<any> {
  requestLoad(): unknown;
}

/** The base of both summaries, which loads their data. */
export abstract class SummaryDialog<B extends SummaryBloc, P> extends BaseBlocNetworkView<B, P> {
  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override reloadData(): void {
    this.bloc.requestLoad();
  }

  /**
   * The error stands inside the placeholder that is also shown while loading.
   */
  override errorContent(): ReactNode {
    return <SummaryPlaceholder>{super.errorContent()}</SummaryPlaceholder>;
  }
}
