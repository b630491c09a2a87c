import { Component, type ComponentType, type ReactElement, type ReactNode } from "react";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { delayed } from "@/common-base-module/async";
import type { DisposableBag } from "@/common-base-module/disposable";
import { KIVNetworkError } from "@/net/api-errors";
import { BaseNetworkPage } from "./base-page";

interface LatePageProps {
  /** fetches the page's module */
  load: () => Promise<ComponentType<any>>;
  pageProps?: object | undefined;
}

const { none, loading, error: failed } = KIVNetworkPageContentStatus;

/** Most pages are there sooner, and need no word about it. */
const patience = 300;

/** Holds the place of a page that is on its way. */
class LoadingPage extends BaseNetworkPage<{ error: unknown; retry: () => void }> {
  override getAppBarTitle(): string {
    return "";
  }

  // no page of its own: the statistics count the one that follows
  override componentDidMount(): void {
    delayed(patience)
      .subscribe(() => this.contentStatus === none && this.setContentStatus(loading))
      .addToDisposableBag(this);
  }

  override componentDidUpdate(before: { error: unknown }): void {
    const { error } = this.props;
    if (before.error !== error) this.setContentStatus(error ? failed : loading, error);
  }

  override reloadData(): void {
    this.props.retry();
  }
}

/** A page whose code comes with its first use: the opener gets an element at once. */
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

/** Fetches the code that is probably needed next, once the page has its own. */
export function fetchSoon(page: DisposableBag, load: () => Promise<unknown>): void {
  delayed(1000)
    .subscribe(() => void load().catchIgnore())
    .addToDisposableBag(page);
}

/** `latePage(() => import("@/charge/charge-tab-page"), "ChargeTabPage", { … })` */
export function latePage<M extends object, Name extends keyof M & string>(
  load: () => Promise<M>,
  name: Name,
  pageProps?: object,
  key?: string,
): ReactElement {
  const loadPage = async () => {
    const module = await load().catch((error) => {
      // the browser's own words name files that mean nothing to the user
      throw new KIVNetworkError("页面加载失败", error, "", "import");
    });
    return module[name] as ComponentType<any>;
  };
  return <LatePage key={key} load={loadPage} pageProps={pageProps} />;
}
