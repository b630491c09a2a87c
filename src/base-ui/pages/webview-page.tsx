import type { ReactNode } from "react";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { KivWebview } from "../host-views/kiv-webview";
import { BaseNetworkPage } from "./base-page";

/** Shows a web page. */
export class WebviewPage extends BaseNetworkPage<{ uri: string; title?: string | undefined }> {
  override contentStatus = this.props.uri ? KIVNetworkPageContentStatus.loading : KIVNetworkPageContentStatus.empty;

  override getAppBarTitle(): string | undefined {
    return this.props.title;
  }

  private readonly showPage = () => this.setContentStatus(KIVNetworkPageContentStatus.show_data);

  override renderContent(): ReactNode {
    return <KivWebview source={{ uri: this.props.uri }} style={{ flex: 1 }} onLoad={this.showPage} />;
  }
}
