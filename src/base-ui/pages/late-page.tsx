import { Component, type ComponentType, type ReactElement, type ReactNode } from "react";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { delayed } from "@/common-base-module/async";
import type { DisposableBag } from "@/common-base-module/disposable";
import { KIVNetworkError } from "@/net/api-errors";
import { BaseNetworkPage } from "./base-page";

interface LatePageProps {
  /** loads the page's module */
  load: () => Promise<ComponentType<any>>;
  pageProps?: object | undefined;
}

const { loading, error: failed } = KIVNetworkPageContentStatus;

/** Shown until the page's module is loaded. */
class LoadingPage extends BaseNetworkPage<{ error: unknown; retry: () => void }> {
  override contentStatus = loading;

  override getAppBarTitle(): string {
    return "";
  }

  // not counted as a page in the statistics, which count the page that follows
  override componentDidMount(): void {}

  override componentDidUpdate(before: { error: unknown }): void {
    const { error } = this.props;
    if (before.error !== error) this.setContentStatus(error ? failed : loading, error);
  }

  override reloadData(): void {
    this.props.retry();
  }
}

/** A page whose module is loaded when the page is first opened. The opener gets an element at once. */
export class LatePage extends Component<LatePageProps, { page?: ComponentType<any>; error?: unknown }> {
  override state: { page?: ComponentType<any>; error?: unknown } = {};
  private mounted = false;

  override componentDidMount(): void {
    this.mounted = true;
    this.load();
  }

  override componentWillUnmount(): void {
    this.mounted = false;
  }

  private readonly load = async () => {
    if (this.state.error) this.setState({ error: undefined });
    try {
      const page = await this.props.load();
      if (this.mounted) this.setState({ page });
    } catch (error) {
      if (this.mounted) this.setState({ error });
    }
  };

  override render(): ReactNode {
    const { page: Page, error } = this.state;
    if (Page) return <Page {...this.props.pageProps} />;
    return <LoadingPage error={error} retry={this.load} />;
  }
}

/** Loads code that will probably be needed next, a second after the page was opened. */
export function fetchSoon(page: DisposableBag, load: () => Promise<unknown>): void {
  delayed(1000)
    .subscribe(() => void load().catchIgnore())
    .addToDisposableBag(page);
}

type PropsOf<Page> = Page extends ComponentType<infer Props> ? Props & object : never;

/** Example: `latePage(() => import("@/charge/charge-tab-page"), "ChargeTabPage", { … })` */
export function latePage<M extends object, Name extends keyof M & string>(
  load: () => Promise<M>,
  name: Name,
  pageProps?: PropsOf<M[Name]>,
  key?: string,
): ReactElement {
  const loadPage = async () => {
    const module = await load().catch((error) => {
      // the browser's error text names files, which mean nothing to the user
      throw new KIVNetworkError("页面加载失败", error, "", "import");
    });
    return module[name] as ComponentType<any>;
  };
  return <LatePage key={key} load={loadPage} pageProps={pageProps} />;
}
