import type { ReactNode } from "react";
import { environment } from "@/base-business/environment";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { KivWebview } from "../host-views/kiv-webview";
import { BaseNetworkPage } from "./base-page";

/** Shows a web page. */
export class WebviewPage extends BaseNetworkPage<{ uri: string; title?: string | undefined }> {
  override contentStatus = this.props.uri ? KIVNetworkPageContentStatus.loading : KIVNetworkPageContentStatus.empty;

  /** Names the host of foreign pages: a link can give them any title, such as that of the sign-in page. */
  override getAppBarTitle(): string | undefined {
    const { uri, title } = this.props;
    const [, host = ""] = /^https?:\/\/(?:[^/\\?#]*@)?([^/\\?#:]*)/i.exec(uri) ?? [];
    const { serverHostName, serverGlobalHostname, mallHostname } = environment;
    const isOwn = [serverHostName, serverGlobalHostname, mallHostname].some((own) => own.split(":")[0] === host);
    return isOwn ? title : [host, title].filter(Boolean).join(" ");
  }

  private readonly showPage = () => this.setContentStatus(KIVNetworkPageContentStatus.show_data);

  override renderContent(): ReactNode {
    return <KivWebview source={{ uri: this.props.uri }} style={{ flex: 1 }} onLoad={this.showPage} />;
  }
}
