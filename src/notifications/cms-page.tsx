/*
 * Loads one notice by id and shows its title, origin and HTML body. Mounting starts reloadData,
 * which stores the result in a field and then sets the content status; renderContent reads that
 * field. The field isn't React state, so it is the status change that has to follow each new
 * value.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivWebview } from "@/base-ui/host-views/kiv-webview";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { CmsAgent, type CmsLogInfo } from "./data/cms-agent";

/** One notice, with its rich text. */
export class CmsPage extends BaseNetworkPage<{ id?: string | undefined }> {
  private notice: CmsLogInfo | undefined;

  override getAppBarTitle(): string {
    return "通知详情";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    void this.reloadData();
  }

  /**
   * Failures end in the error status instead of a rejected promise, which is why componentDidMount
   * can drop the promise with void.
   */
  override async reloadData(): Promise<void> {
    this.setContentStatus(KIVNetworkPageContentStatus.loading);
    try {
      // The assignment has to come before the status change, or the page could render with the
      // previous notice.
      this.notice = await CmsAgent.getCmsLogInfo(this.props.id ?? "");
      // The status is looked up by its key: a notice gives show_data, an undefined answer gives
      // empty.
      this.setContentStatus(KIVNetworkPageContentStatus[this.notice ? "show_data" : "empty"]);
    } catch (error) {
      this.setContentStatus(KIVNetworkPageContentStatus.error, error);
    }
  }

  override renderContent(): ReactNode {
    // Covers rendering before the first answer and after an answer without a notice.
    if (!this.notice) return null;
    // Source and creation time are joined below the title; an empty one is filtered out, so no
    // stray comma remains.
    const { title, source, created, content = "" } = this.notice;
    return (
      <View style={{ flex: 1 }}>
        <View
          style={{
            ...KIVStyles.listHorizontalMargin,
            ...KIVStyles.bottomLine,
            gap: Sizes.dp4,
            paddingVertical: Sizes.dp16,
          }}
        >
          <KivText style={TextStyles.t18MT1}>{title}</KivText>
          <KivText style={TextStyles.t14NT3}>
            {[source, TimeUtils.formatDatetimeAsRecent(created)].filter(Boolean).join("，")}
          </KivText>
        </View>
        <KivWebview source={{ html: content }} style={{ flex: 1 }} />
      </View>
    );
  }
}
