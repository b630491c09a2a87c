import { Component, type ComponentType, type ReactElement, type ReactNode } from "react";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { BaseNetworkPage } from "./base-page";

interface LatePageProps {
  /** fetches the page's module */
  load: () => Promise<ComponentType<any>>;
  pageProps?: object | undefined;
}

class LoadingPage extends BaseNetworkPage<{ error: unknown; retry: () => void }> {
  override contentStatus = this.props.error ? KIVNetworkPageContentStatus.error : KIVNetworkPageContentStatus.loading;

  override getAppBarTitle(): string {
    return "";
  }

  override componentDidUpdate(before: { error: unknown }): void {
    if (before.error === this.props.error) return;
    const { loading, error } = KIVNetworkPageContentStatus;
    this.setContentStatus(this.props.error ? error : loading, this.props.error);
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

/** `latePage(() => import("@/charge/charge-tab-page"), "ChargeTabPage", { … })` */
export function latePage<M extends object, Name extends keyof M & string>(
  load: () => Promise<M>,
  name: Name,
  pageProps?: object,
  key?: string,
): ReactElement {
  return <LatePage key={key} load={async () => (await load())[name] as ComponentType<any>} pageProps={pageProps} />;
}
