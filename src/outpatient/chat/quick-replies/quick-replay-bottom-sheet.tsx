/*
 * Opens a panel of ready-made replies and answers the content of the one that is tapped. The
 * categories are loaded when the panel's content is mounted, and the content status decides
 * between loading, data and error. A tap pops the panel with the text, which goes back to the
 * caller of `show`. A button at the bottom leads to the page where the replies are managed.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { NetworkView } from "@/base-ui/pages/network-view";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import type { CommonReplyMsgType } from "@/outpatient/data/online/im-codes";
import { Colors } from "@/theme/colors";
import type { CommonReplyCategory } from "../data/common-reply";
import { ImAgent } from "../data/im-agent";
import { QuickReplayContent } from "./quick-replay-content";
import { QuickReplaySettingPage } from "./quick-replay-setting-page";

interface QuickReplayProps {
  type: CommonReplyMsgType;
}

/** Ready-made replies to choose from. */
export class QuickReplayBottomSheet {
  /** Answers the text to send. */
  static show(type: CommonReplyMsgType): Promise<string | undefined> {
    return showBottomPanel<string>(
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("快捷回复")}
        <QuickReplies type={type} />
      </View>,
    );
  }
}

class QuickReplies extends NetworkView<QuickReplayProps> {
  private categories: CommonReplyCategory[] = [];
  private currentSelect = 0;

  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  override async reloadData(): Promise<void> {
    this.setContentStatus(KIVNetworkPageContentStatus.loading);
    try {
      this.categories = await ImAgent.getCommonReplayList(this.props.type);
      this.setContentStatus(KIVNetworkPageContentStatus.show_data);
    } catch (error) {
      // `categories` keeps what the last successful load brought.
      this.setContentStatus(KIVNetworkPageContentStatus.error, error);
    }
  }

  private readonly openSettings = async (): Promise<void> => {
    const { categories, currentSelect } = this;
    // The page gets this very array, and nothing is loaded again afterwards: the render below
    // shows only changes made to it in place. A category chosen there doesn't come back either.
    await KIVNavigator.navigateToPage(
      <QuickReplaySettingPage type={this.props.type} categories={categories} currentSelect={currentSelect} />,
    );
    this.requestRender();
  };

  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1 }}>
        <QuickReplayContent
          categories={this.categories}
          currentSelect={this.currentSelect}
          onCategoryChanged={(index) => {
            // A plain field, not React state, so the new choice shows only after `requestRender`.
            this.currentSelect = index;
            this.requestRender();
          }}
          onTap={({ content }) => KIVNavigator.pop(content)}
        />
        {BottomSheetHelper.createBottomBar({ text: "管理快捷回复", onClick: this.openSettings })}
      </View>
    );
  }
}
