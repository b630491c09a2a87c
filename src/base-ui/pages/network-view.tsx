/*
 * Gives a part of a page a content status and draws the body that fits it. Subclasses load data,
 * report progress through setContentStatus and override the content methods; the drawing is left
 * to renderContentStatusBody, which gets the view itself. The second class runs the same drawing
 * inside a BlocBuilder and disposes its BLoC at the end.
 */
import type { ReactNode } from "react";
import type { Bloc } from "@/bloc/bloc";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { BlocProvider } from "@/bloc/bloc-provider";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { BaseComponent } from "../base-component";
import { KIVEmptyView } from "../views/empty-view";
import { type ContentStatusHolder, renderContentStatusBody, renderErrorContent } from "./content-status-body";

export { KIVNetworkErrorView } from "./content-status-body";

/** A part of a page that loads its own data. */
export class NetworkView<P = object, S = object> extends BaseComponent<P, S> implements ContentStatusHolder {
  /**
   * These are plain fields, not React state, so assigning them directly draws nothing. Go through
   * setContentStatus.
   */
  contentStatus = KIVNetworkPageContentStatus.none;
  contentError: unknown;
  isEmptyContent = true;

  setContentStatus(status: KIVNetworkPageContentStatus, error?: unknown): void {
    this.contentStatus = status;
    // A call without an error clears the previous one.
    this.contentError = error;
    this.requestRender();
  }

  reloadData(): void {}

  emptyContent(): ReactNode {
    return <KIVEmptyView />;
  }

  errorContent(): ReactNode {
    return renderErrorContent(this);
  }

  renderContent(): ReactNode {
    return null;
  }

  override render(): ReactNode {
    return renderContentStatusBody(this);
  }
}

/** A `NetworkView` that is drawn again with each state of its BLoC. */
export class BaseBlocNetworkView<B extends Bloc<any> = Bloc<any>, P = object, S = object> extends NetworkView<P, S> {
  /**
   * Subclasses must assign it before the first render, which hands it to the provider and the
   * builder.
   */
  bloc!: B;

  /**
   * Override this to return false when the BLoC belongs to someone else, or unmounting this view
   * disposes it under its other users.
   */
  takeBlocOwnership(): boolean {
    return true;
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    if (this.takeBlocOwnership()) this.bloc?.dispose();
  }

  override render(): ReactNode {
    return (
      <BlocProvider bloc={this.bloc}>
        <BlocBuilder bloc={this.bloc} condition={() => true} build={() => renderContentStatusBody(this)} />
      </BlocProvider>
    );
  }
}
