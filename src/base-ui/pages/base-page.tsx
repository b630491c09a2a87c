import { WillPopListener } from "@host";
import type { ReactNode } from "react";
import { statBeginPage } from "@/base-business/native/stat-manager";
import { openWork } from "@/base-business/open-work";
import type { Bloc } from "@/bloc/bloc";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { BlocProvider } from "@/bloc/bloc-provider";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { ThemeManager } from "@/theme/theme-manager";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { BaseComponent } from "../base-component";
import { isInSight } from "../navigator/close-page-of";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { AppBar } from "../views/app-bar";
import { KIVEmptyView } from "../views/empty-view";
import { AboveKeyboard } from "../views/keyboard-listener-view";
import { SafeAreaView } from "../views/safe-area-view";
import { ContentBoundary } from "./content-boundary";
import {
  type ContentStatusHolder,
  isContentHidden,
  renderContentStatusBody,
  renderErrorContent,
} from "./content-status-body";
import { kivStatManager } from "./render-metrics";

/** The frame of every page: safe area, app bar and content. Override the getters to change the defaults. */
export class BasePage<P = object, S = object> extends BaseComponent<P, S> {
  readonly startTime = Date.now();
  /** If set, app bar and content are drawn again with each of its states. */
  bloc: Bloc<any> | undefined;

  constructor(props: P) {
    super(props);
    ThemeManager.themeObserver.subscribe(() => this.requestRender()).addToDisposableBag(this);
  }

  /** the page's name in statistics */
  pageName(): string | undefined {
    return undefined;
  }
  getAppBarTitle(): string | undefined {
    return undefined;
  }
  getAppBarTitleColor(): string | undefined {
    return undefined;
  }
  getAPPBarCustomTitle(): ReactNode {
    return undefined;
  }
  getAppBarBottomLine(): boolean {
    return true;
  }
  getAppBarBackIconStatus(): boolean {
    return true;
  }
  getAppBarBackIcon(): ReactNode {
    return undefined;
  }
  getLeftAppBarIcons(): ReactNode {
    return undefined;
  }
  getRightAppBarIcons(): ReactNode[] | undefined {
    return undefined;
  }
  getAppBarBgColor(): string | undefined {
    return undefined;
  }
  getAppBarBtnColor(): string | undefined {
    return undefined;
  }
  onBackClick(): void {
    KIVNavigator.pop();
  }
  onLongClick(): void {}

  getAppBar(): ReactNode {
    return (
      <AppBar
        title={this.getAppBarTitle()}
        titleColor={this.getAppBarTitleColor()}
        bottomLine={this.getAppBarBottomLine()}
        customTitle={this.getAPPBarCustomTitle()}
        showBackBtn={this.getAppBarBackIconStatus()}
        leftPart={this.getLeftAppBarIcons()}
        rightPart={this.getRightAppBarIcons()}
        onBackClick={() => this.onBackClick()}
        bgColor={this.getAppBarBgColor()}
        backBtnColor={this.getAppBarBtnColor()}
        backIcon={this.getAppBarBackIcon()}
        onLongClick={() => this.onLongClick()}
      />
    );
  }

  getShowStatusBar(): boolean {
    return true;
  }
  getStatusBarColor(): string | undefined {
    return undefined;
  }
  getBackgroundColor(): string {
    return Colors.window_bg;
  }
  getShowBottomSafeArea(): boolean | undefined {
    return undefined;
  }
  getBottomSafeAreaColor(): string | undefined {
    return undefined;
  }
  getTouchEmptyBlurTextInput(): boolean | undefined {
    return undefined;
  }
  /** false: the keyboard covers the content instead of pushing it up */
  getFillKeyboardContent(): boolean {
    return true;
  }

  /** false if another view disposes the BLoC */
  takeBlocOwnership(): boolean {
    return true;
  }

  /** Whether a link leads to what this page shows. Then the page comes back, so that no second one opens. */
  protected isNamedBy(_url: string): boolean {
    return false;
  }

  /** Answers whether the user sees the page then: it stays covered if unsaved work lies above it. */
  protected async comeBack(): Promise<boolean> {
    if (isInSight(this.routeKey)) return true;
    const routes = KIVNavigator.getAllRoutes().map(({ _innerKey }) => _innerKey);
    await openWork.writeDrafts();
    if (openWork.isAtRisk(routes.slice(0, routes.indexOf(this.routeKey)))) return false;
    await KIVNavigator.returnTo(this.routeKey);
    return true;
  }

  /** Whether leaving now would lose what the user has entered. Whatever closes the page asks him then. */
  hasUnsavedWork(): boolean {
    return !!this.bloc?.hasUnsavedWork;
  }

  /** What the page would answer if the user confirmed it now, for its opener's draft; undefined if that is nothing new. */
  written(): unknown {
    return this.bloc?.written;
  }

  renderContent(): ReactNode {
    return null;
  }

  protected displayName(): string {
    return this.pageName() ?? this.getAppBarTitle() ?? this.constructor.name;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.addDisposable(openWork.followPage(this));
    this.addDisposable(urlDispatcher.addUrlHandler(async (url) => this.isNamedBy(url) && this.comeBack()));
    const name = this.displayName();
    if (name) statBeginPage(name);
    kivStatManager.savePerformanceDetail({ title: name, moduleName: "渲染耗时", value: Date.now() - this.startTime });
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    if (this.takeBlocOwnership()) this.bloc?.dispose();
  }

  /** colour of the strip at the lower edge */
  protected bottomColor(): string | undefined {
    return this.getBottomSafeAreaColor();
  }

  protected safeContent(build: () => ReactNode): ReactNode {
    return <ContentBoundary pageName={this.constructor.name} build={build} />;
  }

  private followBloc(build: () => ReactNode): ReactNode {
    return this.bloc ? <BlocBuilder bloc={this.bloc} condition={() => true} build={build} /> : build();
  }

  /** everything between the app bar and the lower edge */
  protected renderBody(): ReactNode {
    return this.safeContent(() => this.renderContent());
  }

  override render(): ReactNode {
    const body = this.followBloc(() => this.renderBody());
    const page = (
      <SafeAreaView
        airTestKey={this.displayName()}
        backgroundColor={this.getBackgroundColor()}
        showStatusBar={this.getShowStatusBar()}
        statusBarColor={this.getStatusBarColor()}
        showBottomSafeArea={this.getShowBottomSafeArea()}
        bottomSafeAreaColor={this.bottomColor()}
        touchEmptyBlurTextInput={this.getTouchEmptyBlurTextInput()}
      >
        {/* if a page overrides `onBackClick`, the system's back calls it too */}
        {this.onBackClick !== BasePage.prototype.onBackClick && (
          <WillPopListener onWillPop={() => this.onBackClick()} hasUnsavedWork={() => openWork.wouldLose(this)} />
        )}
        {this.followBloc(() => this.getAppBar())}
        {this.getFillKeyboardContent() ? <AboveKeyboard>{body}</AboveKeyboard> : body}
      </SafeAreaView>
    );
    return this.bloc ? <BlocProvider bloc={this.bloc}>{page}</BlocProvider> : page;
  }
}

/** A page that loads its content. */
export class BaseNetworkPage<P = object, S = object> extends BasePage<P, S> implements ContentStatusHolder {
  contentStatus = KIVNetworkPageContentStatus.none;
  contentError: unknown;
  isEmptyContent = true;

  setContentStatus(status: KIVNetworkPageContentStatus, error?: unknown): void {
    this.contentStatus = status;
    this.contentError = error;
    this.requestRender();
  }

  /** For pages that are slow to draw: renders the frame only when the content appears, disappears or fails. */
  protected followLoading(isLoading: boolean, loadError: unknown): void {
    const { loading, error, show_data } = KIVNetworkPageContentStatus;
    const status = isLoading ? loading : loadError ? error : show_data;
    if (status !== this.contentStatus || status === error) this.setContentStatus(status, loadError);
  }

  reloadData(): void {}

  emptyContent(): ReactNode {
    return <KIVEmptyView />;
  }

  errorContent(): ReactNode {
    return renderErrorContent(this);
  }

  /** White while a loading, empty or error view replaces the content, to match it. */
  protected override bottomColor(): string | undefined {
    return isContentHidden(this) ? Colors.white : super.bottomColor();
  }

  protected override renderBody(): ReactNode {
    return this.safeContent(() => renderContentStatusBody(this));
  }
}

/** A page whose content follows its BLoC. The subclass's constructor sets `bloc`; the page disposes it. */
export class BaseBlocPage<B extends Bloc<any> = Bloc<any>, P = object, S = object> extends BasePage<P, S> {
  declare bloc: B;
}

export class BaseBlocNetworkPage<B extends Bloc<any> = Bloc<any>, P = object, S = object> extends BaseNetworkPage<
  P,
  S
> {
  declare bloc: B;
}
