import { View } from "@host";
import { Component, type Context, type ReactNode } from "react";
import type { Observable } from "rxjs";
import type { Bloc } from "@/bloc/bloc";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { BlocProvider } from "@/bloc/bloc-provider";
import { OwnRoute } from "@/bloc/own-route";
import { type DisposableLike, DisposableTracker } from "@/common-base-module/disposable";
import { LanguageObserver } from "@/language/config";

export type ComponentErrorHandler = (error: unknown, errorInfo: unknown) => void;

let componentErrorHandler: ComponentErrorHandler | undefined;

export function setComponentErrorHandler(handler: ComponentErrorHandler | undefined): void {
  componentErrorHandler = handler;
}

export function getComponentErrorHandler(): ComponentErrorHandler | undefined {
  return componentErrorHandler;
}

/**
 * The base of every view: renders again when the display language changes, and releases its disposables when it is
 * unmounted. It catches no render errors itself: the page's boundary reports them and keeps the way back.
 */
export class BaseComponent<P = object, S = object> extends Component<P, S> {
  static override contextType: Context<any> = OwnRoute;
  private readonly bag = new DisposableTracker();

  constructor(props: P) {
    super(props);
    this.languageObserver()
      ?.subscribe(() => this.requestRender())
      .addToDisposableBag(this);
  }

  protected languageObserver(): Observable<unknown> | undefined {
    return LanguageObserver;
  }

  override componentDidMount(): void {}

  override componentWillUnmount(): void {
    this.closeDisposables();
  }

  /** which page, dialog or sheet the view stands on */
  get routeKey(): string {
    return this.context as string;
  }

  addDisposable(item: DisposableLike): void {
    this.bag.addDisposable(item);
  }

  closeDisposables(): void {
    this.bag.closeDisposables();
  }

  protected requestRender(): void {
    this.setState({} as S);
  }
}

/** A view whose content follows a BLoC. The subclass's constructor sets `bloc`. */
export class BaseBlocComponent<B extends Bloc<any> = Bloc<any>, P = object, S = object> extends BaseComponent<P, S> {
  bloc!: B;

  /** false if the BLoC belongs to another view, which disposes it */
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
        <BlocBuilder bloc={this.bloc} condition={() => true} build={() => this.renderContent()} />
      </BlocProvider>
    );
  }

  renderContent(): ReactNode {
    return <View />;
  }
}
