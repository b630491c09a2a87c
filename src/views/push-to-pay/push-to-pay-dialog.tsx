/*
 * Fetches a payment code, shows it with the bill and follows its status until the patient has
 * paid. `show` loads the first code before it opens the dialog, whose instance then holds the
 * current code and status. Keys go into `watched`, and the statuses polled for them arrive in
 * `follow`, which redraws and handles a payment. An expired code ends its polling; `refreshQrCode`
 * stores a new code and sends its key down the same path, which starts the polling again.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { EMPTY, exhaustMap, Subject, switchMap, takeWhile, timer } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { WxApi, WxShareScene, WxShareTransactionType } from "@/base-business/native/wx-api";
import { BaseComponent } from "@/base-ui/base-component";
import { GrayCloseBtn } from "@/base-ui/buttons/close-btn";
import { showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { QRView } from "@/base-ui/host-views/qr-view";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { CaptureView } from "@/base-ui/views/capture-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { ChargeAgent } from "@/charge/data/charge-agent";
import type { PushScanCodeInfo } from "@/charge/data/payment/payment-records";
import { type PushScanSceneType, PushScanStatus } from "@/charge/data/payment/push-scan-codes";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogUtils } from "@/common-base-module/log";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { pushToPatient } from "./push-to-patient";

export interface PushScanCodeInfoProps {
  patientOrderId?: string | undefined;
  type: PushScanSceneType;
  /** Called to send the bill to the patient's phone. If undefined, the dialog sends it itself. */
  pushToPatient?: ((chargeSheetId: string) => unknown) | undefined;
  isShowSendBtn?: boolean | undefined;
  onPaySuccess?: (() => unknown) | undefined;
}

interface PushToPayDialogProps extends PushScanCodeInfoProps {
  pushScanInfo: PushScanCodeInfo;
}

/**
 * Milliseconds between two polls. A tick is skipped while a request is still pending: if an answer
 * takes 5000 ms, the ticks at 2000 and 4000 ask nothing, and the next request leaves at 6000.
 */
const pollingPeriod = 2000;

const hints: Record<PushScanStatus, string> = {
  [PushScanStatus.expired]: "刷新后患者可以继续支付",
  [PushScanStatus.notScan]: "请患者用微信扫码支付",
  [PushScanStatus.scanned]: "已扫码，等待患者支付",
  [PushScanStatus.inThePayment]: "患者正在支付",
  [PushScanStatus.paySuccess]: "支付成功",
  [PushScanStatus.payFailure]: "支付失败，请患者重新支付",
};

/**
 * A failed payment isn't the end, since the patient may try again with the same code. Undefined,
 * which stands for a request without an answer, doesn't end the polling either.
 */
const isOver = (status: PushScanStatus | undefined) =>
  status === PushScanStatus.expired || status === PushScanStatus.paySuccess;

/**
 * Asks for the status of a code repeatedly, until it is paid or has expired. If a request fails, the next one follows
 * anyway.
 */
const statusOf = (key: string) =>
  timer(0, pollingPeriod).pipe(
    exhaustMap(() => ChargeAgent.getPushScanCodeStatus(key).catchIgnore()),
    takeWhile((status) => !isOver(status), true),
  );

/** The code that a patient scans to pay for a visit. It closes by itself once the patient has paid. */
export class PushToPayDialog extends BaseComponent<PushToPayDialogProps> {
  /**
   * Static because `show` needs it before there is an instance, so all calls of `show` share it.
   */
  private static readonly opening = new OneRequest();

  /**
   * Begins with the code from the props and is replaced on refresh. The prop keeps the first code,
   * so read this field instead.
   */
  private pushScanInfo = this.props.pushScanInfo;
  private status = PushScanStatus.notScan;
  /**
   * A new key takes the place of the one being polled, and undefined ends the polling without a
   * successor.
   */
  private readonly watched = new Subject<string | undefined>();
  private readonly refreshing = new OneRequest();
  /**
   * Covers the title, bill, code and hint. The close button and the button bar lie outside it and
   * so don't appear in the shared picture.
   */
  private readonly card = createRef<CaptureView>();

  /** Returns `PushScanStatus.paySuccess`, or undefined if the employee has closed the dialog. */
  static async show(options: PushScanCodeInfoProps): Promise<PushScanStatus | undefined> {
    const { patientOrderId = "", type } = options;
    try {
      const pushScanInfo = await PushToPayDialog.opening.load("正在生成二维码", () =>
        ChargeAgent.getPushScanCodeDetail(patientOrderId, type),
      );
      // No code, a failed request and a dialog closed by hand all give undefined, so callers can
      // only tell a payment from everything else.
      if (!pushScanInfo) return undefined;
      return await showDialog<PushScanStatus>(<PushToPayDialog {...options} pushScanInfo={pushScanInfo} />);
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      return undefined;
    }
  }

  private get _sceneKey(): string | undefined {
    return this.pushScanInfo.qrCodeInfo?.key;
  }

  private get _qrExpired(): boolean {
    return this.status === PushScanStatus.expired;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Subscribe before the first `monitorPayStatus`: a Subject doesn't keep values for later
    // subscribers, so the first key would be lost and its code never polled. `switchMap` drops the
    // previous poll, so a late answer for an old code can't change the status of the new one.
    this.watched
      .pipe(switchMap((key) => (key ? statusOf(key) : EMPTY)))
      .subscribe((status) => status !== undefined && this.follow(status))
      .addToDisposableBag(this);
    this.monitorPayStatus();
  }

  monitorPayStatus(): void {
    LogUtils.d("monitorPayStatus =====> start");
    this.watched.next(this._sceneKey);
  }

  /**
   * The final status also arrives here, because `takeWhile` lets it through before it completes.
   * Thus a paid code gets past the check below once, as no further poll follows it.
   */
  private follow(status: PushScanStatus): void {
    this.status = status;
    this.requestRender();
    if (status !== PushScanStatus.paySuccess) return;
    // Not awaited, so a slow or failing callback neither delays the closing nor prevents it. The
    // callback itself is still called before the dialog begins to close.
    this.succeed().catchIgnore();
    // Names this dialog's own page instead of popping the top one, since another dialog may have
    // been opened above it in the meantime.
    void closePageOf(this, PushScanStatus.paySuccess);
    void Toast.show("支付成功", { success: true });
  }

  /**
   * Being async, it turns an exception that the callback throws directly into a rejection, which
   * `follow` can ignore like any other.
   */
  private async succeed(): Promise<void> {
    await this.props.onPaySuccess?.();
  }

  readonly refreshQrCode = async (): Promise<void> => {
    const { patientOrderId = "", type } = this.props;
    const info = await this.refreshing
      .run("正在刷新", () => ChargeAgent.getPushScanCodeDetail(patientOrderId, type))
      .catchIgnore();
    // If the refresh fails, the old code stays expired and its cover remains, so the employee can
    // tap it again.
    if (!info) return;
    // Must be set before `monitorPayStatus`, which reads the key from it; otherwise the expired
    // code would be polled again.
    this.pushScanInfo = info;
    // Removes the cover and brings back the scanning hint at once, without waiting for the first
    // poll of the new code.
    this.status = PushScanStatus.notScan;
    this.requestRender();
    this.monitorPayStatus();
  };

  /** Undefined if the picture couldn't be created. */
  private async _createWxShareIcon(): Promise<string | undefined> {
    const path = await FileUtils.getTmpDir("doctor_thumb.png");
    return (await this.card.current?.captureToFile(path)) ? path : undefined;
  }

  /** Sends the code by WeChat, for patients who aren't here or for others who pay for them. */
  private readonly share = async (): Promise<void> => {
    // A capture that throws and one that reports failure both end without a path, and so in the
    // same warning.
    const path = await this._createWxShareIcon().catchIgnore();
    if (path) WxApi.share({ type: WxShareTransactionType.img, scene: WxShareScene.session, path }).catchIgnore();
    else void Toast.show("图片生成失败，请重试", { warning: true });
  };

  private renderBill(): ReactNode {
    // The total is shown only if the amount due is missing. An amount due of 0 counts as present:
    // with 0 due of a total of 121.74, the dialog shows 0.
    const { patientName, diagnosis, needPayFee, totalFee = 0 } = this.pushScanInfo;
    return (
      <View style={{ alignItems: "center", gap: Sizes.dp4 }}>
        <KivText style={TextStyles.t14NT2} numberOfLines={1}>
          {[patientName, diagnosis].filter(Boolean).join("，")}
        </KivText>
        <TotalAmount amount={needPayFee ?? totalFee} />
      </View>
    );
  }

  private renderQrCode(): ReactNode {
    const size = { width: Sizes.dp180, height: Sizes.dp180 };
    return (
      <View style={size}>
        <QRView content={this._sceneKey ?? ""} style={size} />
        {this._qrExpired && (
          <KivView
            onClick={this.refreshQrCode}
            style={{
              ...KIVStyles.absoluteFill,
              ...KIVStyles.centerChild,
              gap: Sizes.dp4,
              backgroundColor: "rgba(255,255,255,0.94)",
            }}
          >
            <KivText style={TextStyles.t16NT1}>二维码已过期</KivText>
            <KivText style={TextStyles.t16NM}>点击刷新</KivText>
          </KivView>
        )}
      </View>
    );
  }

  override render(): ReactNode {
    // The caller's function takes precedence over the imported one of the same name, hence the
    // local name. The send button appears unless the caller turns it off.
    const { pushToPatient: push = pushToPatient, isShowSendBtn = true } = this.props;
    const buttons = new DialogButtonBuilder();
    // Loses its handler while the code is expired, so that no picture of a useless code is sent
    // out.
    buttons.appendButton({
      text: "分享到微信",
      textStyle: TextStyles.t16NT6,
      onClick: this._qrExpired ? undefined : this.share,
    });
    if (isShowSendBtn)
      buttons.appendButton({
        text: "推送给患者",
        // The bill's id is read at the tap, so after a refresh it is the one that came with the
        // new code.
        onClick: () => void push(this.pushScanInfo.chargeSheetId ?? ""),
      });
    return (
      <View
        style={{
          alignSelf: "center",
          width: pxToDp(295),
          borderRadius: Sizes.dp12,
          overflow: "hidden",
          backgroundColor: Colors.white,
        }}
      >
        <CaptureView ref={this.card} style={{ backgroundColor: Colors.white }}>
          <View style={{ alignItems: "center", gap: Sizes.dp12, padding: Sizes.dp24 }}>
            <KivText style={TextStyles.t18MT1}>扫码支付</KivText>
            {this.renderBill()}
            {this.renderQrCode()}
            <KivText style={this.status === PushScanStatus.payFailure ? TextStyles.t14NR2 : TextStyles.t14NT2}>
              {hints[this.status]}
            </KivText>
          </View>
        </CaptureView>
        <GrayCloseBtn
          onClick={() => KIVNavigator.pop()}
          style={{ position: "absolute", right: Sizes.dp16, top: Sizes.dp16 }}
        />
        {buttons.buildBar()}
      </View>
    );
  }
}
