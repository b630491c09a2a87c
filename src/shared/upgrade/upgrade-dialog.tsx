import { View, WillPopListener } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder, DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { TextStyles } from "@/theme/text-styles";
import { upgradeDataManager } from "./upgrade-data-manager";
import { UpgradeInfo } from "./upgrade-info";

/** Offers a new version. If it is required, the dialog can't be closed. */
export class UpgradeDialog extends BaseComponent<{ upgrade: UpgradeInfo }> {
  private static shown: Promise<unknown> | undefined;
  private isRunning = false;
  private progress: number | undefined;

  /** The promise ends when the dialog is closed. If it is already open, no second one is shown. */
  static show(upgrade: UpgradeInfo): Promise<unknown> {
    UpgradeDialog.shown ??= showDialog(<UpgradeDialog upgrade={upgrade} />).finally(() => {
      UpgradeDialog.shown = undefined;
    });
    return UpgradeDialog.shown;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    upgradeDataManager.downloadProgress
      .subscribe((progress) => {
        this.progress = progress < 100 ? progress : undefined;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  private get isForced(): boolean {
    return this.props.upgrade.forceUpdate === UpgradeInfo.FORCED_UPDATE;
  }

  private readonly start = async (): Promise<void> => {
    this.isRunning = true;
    this.requestRender();
    const failure = await upgradeDataManager
      .doUpgrade(this.props.upgrade)
      .then((handedOver) => (handedOver ? undefined : "未能升级，请稍后再试"), errorSummary);
    if (failure) void Toast.show(failure, { warning: true });
    else if (!this.isForced) await closePageOf(this);
    this.isRunning = false;
    this.progress = undefined;
    this.requestRender();
  };

  override render(): ReactNode {
    const { version, description } = this.props.upgrade;
    const button = new DialogButtonBuilder();
    if (!this.isForced) button.appendButton({ text: "以后再说", id: DialogIndex.negative });
    // if the dialog is closed, the download continues, and the next dialog shows its progress
    if (this.isRunning || this.progress !== undefined) {
      const text = this.progress === undefined ? "正在升级" : `正在下载${this.progress}%`;
      button.appendButton({ text, textStyle: TextStyles.t16NT3 });
    } else button.appendButton({ text: "立即升级", onClick: this.start });
    // a list of changes is aligned to the left, a single line is centred
    const content = description && (
      <View style={{ alignItems: "center" }}>
        <KivText style={TextStyles.t16NT2}>{description}</KivText>
      </View>
    );
    const dialog = Object.assign(new DialogBuilder(), { title: `发现新版本${version}`, content, button });
    return this.isForced ? (
      <WillPopListener onWillPop={() => {}}>{dialog.buildBox()}</WillPopListener>
    ) : (
      dialog.buildBox()
    );
  }
}
