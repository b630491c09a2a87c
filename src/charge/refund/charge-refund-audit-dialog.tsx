/*
 * Shows a bottom sheet in which an employee consents to a refund by text message code, by password
 * or by scanning a QR code with his phone. The component only draws the bloc's current state and
 * passes input on as requests; the chosen method decides whether the proof fields with a confirm
 * button or the QR code are drawn. Whichever way the consent comes, the bloc hands it to the
 * callback given in the constructor, which closes the sheet and so answers the caller of show.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { QRView } from "@/base-ui/host-views/qr-view";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { SearchableList } from "@/base-ui/widgets/selection/searchable-list";
import { CountdownTimerView, LoginFormTextFiled } from "@/login/login-form";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import {
  EmployeeBusAuthGrantType as AuditTypeEnum,
  type EmployeeBusAuthorization,
  EmployeeBusQrCodeStatus,
} from "@/user-center/business-auth";
import type { RefundAuditorItem } from "../data/payment/payment-records";
import { ChargeRefundAuditDialogBloc, StateSendSMSFailed } from "./charge-refund-audit-dialog-bloc";

const { VERIFY_CODE, PASSWORD, AUTHORIZATION_CODE } = AuditTypeEnum;

/**
 * The tags appear in this order. Adding a method here is not enough: renderContent sends
 * everything but AUTHORIZATION_CODE to renderProof, which treats everything but VERIFY_CODE as a
 * password.
 */
const methods: [type: AuditTypeEnum, title: string][] = [
  [VERIFY_CODE, "短信验证码"],
  [PASSWORD, "密码"],
  [AUTHORIZATION_CODE, "微信扫码"],
];

interface ChargeRefundAuditDialogProps {
  chargeSheetId: string;
  /** the employees who may approve the refund */
  auditorList: RefundAuditorItem[];
}

/** Asks an employee to approve a refund, either on the cashier's device or on his own phone. */
export class ChargeRefundAuditDialog extends BaseBlocComponent<
  ChargeRefundAuditDialogBloc,
  ChargeRefundAuditDialogProps
> {
  /**
   * Empty while the password or the QR code is shown, since the timer is only drawn beside the
   * code field. Hence the optional call when it is stopped.
   */
  private readonly _countdownTimer = createRef<CountdownTimerView>();

  constructor(props: ChargeRefundAuditDialogProps) {
    super(props);
    const { chargeSheetId, auditorList } = props;
    // The consent becomes the result of the page, which is what the promise from show resolves
    // with.
    this.bloc = new ChargeRefundAuditDialogBloc(chargeSheetId, auditorList, (consent) => closePageOf(this, consent));
  }

  /**
   * A caller has to take undefined as no approval, as the sheet can close without a consent.
   */
  static show(props: ChargeRefundAuditDialogProps): Promise<EmployeeBusAuthorization | undefined> {
    return showBottomSheet<EmployeeBusAuthorization>(<ChargeRefundAuditDialog {...props} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe((state) => {
        // The timer runs on its own after the tap, so a failed message has to stop it. Otherwise
        // the cashier would wait out the countdown for a message that was never sent.
        if (state instanceof StateSendSMSFailed) this._countdownTimer.current?.stop();
      })
      .addToDisposableBag(this);
  }

  /**
   * Opens a second panel over this sheet and waits for it. Tapping an entry pops that panel with
   * the auditor as its result, so the sheet below stays open. It is an arrow function because it
   * is passed on as a click handler and needs its this.
   */
  private readonly chooseAuditor = async (): Promise<void> => {
    const { auditorList, selectAuditor } = this.bloc.currentState;
    const chosen = await showBottomPanel<RefundAuditorItem>(
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("选择审批人")}
        <SearchableList
          entries={auditorList}
          placeholder="搜索审批人"
          searchTexts={({ name = "", namePy, namePyFirst }) => [name, namePy, namePyFirst]}
          getKey={({ id = "" }) => id}
          text={({ name = "" }) => name}
          detail={({ mobile }) => mobile}
          isChosen={({ id }) => id === selectAuditor?.id}
          onChoose={(auditor) => KIVNavigator.pop(auditor)}
        />
      </View>,
    );
    // If the panel closes without a choice, the approver chosen before stays.
    if (chosen) this.bloc.requestSelectAuditor(chosen);
  };

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { selectConfirmMethod, isReady } = bloc.currentState;
    // With the QR code there is nothing to confirm on this device: the approver acts on his phone
    // and the bloc learns of it by polling. So the confirm bar is left out; for the other two
    // methods it stays without a handler until the bloc reports isReady.
    const isByPhone = selectConfirmMethod === AUTHORIZATION_CODE;
    return (
      <View style={{ overflow: "hidden", backgroundColor: Colors.white, ...KIVStyles.dialogBaseTopRadius }}>
        {BottomSheetHelper.createTitleBar("退费需要审批")}
        <View style={{ flexDirection: "row", gap: Sizes.dp8, padding: Sizes.dp16, paddingBottom: Sizes.dp4 }}>
          {methods.map(([type, title]) => (
            <KivTag
              key={type}
              text={title}
              textStyle={type === selectConfirmMethod ? TextStyles.t16NM : TextStyles.t16NT1}
              style={{ flex: 1, height: Sizes.dp44 }}
              checked={type === selectConfirmMethod}
              onClick={() => bloc.requestConfirmMethod(type)}
            />
          ))}
        </View>
        <View style={{ paddingHorizontal: Sizes.dp16, paddingBottom: Sizes.dp24 }}>
          {isByPhone ? this.renderQrCode() : this.renderProof()}
        </View>
        {!isByPhone && (
          <ToolBar hideWhenKeyboardShow={false}>
            <ToolBarButtonStyle1 text="同意退费" onClick={isReady ? () => bloc.requestConfirm() : undefined} />
          </ToolBar>
        )}
        <SafeAreaBottomView />
      </View>
    );
  }

  /**
   * Draws the approver and the field for his code or password. With a single approver the row has
   * neither arrow nor handler, as there is nothing to choose. While none is chosen, the row asks
   * for one and the timer's button is disabled, because a code needs somebody to be sent to.
   * Submitting from the keyboard in the password field requests the same confirmation as the
   * button.
   */
  private renderProof(): ReactNode {
    const { bloc } = this;
    const { auditorList, selectAuditor, selectConfirmMethod, verifyCode, password } = bloc.currentState;
    return (
      <>
        <KivView
          airTestKey="审批人"
          style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.bottomLine, height: Sizes.dp56, gap: Sizes.dp12 }}
          onClick={auditorList.length > 1 ? this.chooseAuditor : undefined}
        >
          <KivText style={TextStyles.t16NT2}>审批人</KivText>
          <KivText style={[selectAuditor ? TextStyles.t16NT1 : TextStyles.t16NT3, { flex: 1, textAlign: "right" }]}>
            {selectAuditor ? joinTexts([selectAuditor.name, selectAuditor.mobile], " ") : "请选择"}
          </KivText>
          {auditorList.length > 1 && <RightArrowView />}
        </KivView>
        {selectConfirmMethod === VERIFY_CODE ? (
          <LoginFormTextFiled
            key="code"
            icon="Safe_Code"
            value={verifyCode}
            hint="验证码"
            keyboardType="numeric"
            onChanged={(text) => bloc.requestUpdateVerificationCode(text)}
            rightWidget={
              <CountdownTimerView
                ref={this._countdownTimer}
                enable={!!selectAuditor}
                onClick={() => bloc.requestSendVerificationCode()}
              />
            }
          />
        ) : (
          <View key="password" style={{ ...KIVStyles.bottomLine, paddingTop: Sizes.dp12 }}>
            <KivText style={TextStyles.t14NT2}>密码</KivText>
            <KivTextInput
              value={password}
              keyboardType="password"
              selectTextOnFocus
              syncTextOnBlur
              style={{ ...TextStyles.t16NT1, height: Sizes.dp44 }}
              onChangeText={(text) => bloc.requestUpdatePassword(text)}
              onSubmitEditing={() => bloc.requestConfirm()}
            />
          </View>
        )}
      </>
    );
  }

  private renderQrCode(): ReactNode {
    const { bloc } = this;
    const { qrCodeInfo, qrCodeStatus, qrCodeFailed } = bloc.currentState;
    // The frame, the image and the drawn code share this size, so the sheet doesn't change its
    // height when the code replaces the loading view.
    const size = pxToDp(160);
    const { INIT, SCANNED } = EmployeeBusQrCodeStatus;
    const isScanned = qrCodeStatus === SCANNED;
    // A code is over if loading it failed, or if it has loaded and its status is neither INIT nor
    // SCANNED, such as EXPIRED. The test for qrCodeInfo keeps a code that is still loading from
    // being shown as lapsed, whatever the status is by then.
    const isOver = qrCodeFailed || (qrCodeInfo && qrCodeStatus !== INIT && !isScanned);
    // A failure also counts as over, so it has to be tested first to get its own text. With a
    // loaded code, EXPIRED gives the refresh hint, SCANNED the confirming one and INIT the request
    // to scan.
    const hint = qrCodeFailed
      ? "二维码加载失败，点击重试"
      : isOver
        ? "二维码已失效，点击刷新"
        : isScanned
          ? "已扫码，正在确认"
          : "请审批人用微信扫码";
    // Only a code that is over reacts to a tap; a refresh while one is valid or scanned would
    // replace it under the approver's hands. A ready image is preferred to drawing the code from
    // its URL. After a failure with neither, the frame stays empty instead of loading forever.
    return (
      <KivView
        style={{ ...KIVStyles.centerChild, gap: Sizes.dp12, paddingTop: Sizes.dp20 }}
        onClick={isOver ? () => bloc.requestRefreshQrCode() : undefined}
      >
        <View style={{ ...KIVStyles.centerChild, width: size, height: size, opacity: isOver || isScanned ? 0.15 : 1 }}>
          {qrCodeInfo?.qrCode ? (
            <AssetImageView src={qrCodeInfo.qrCode} style={{ width: size, height: size }} />
          ) : qrCodeInfo?.qrCodeUrl ? (
            <QRView content={qrCodeInfo.qrCodeUrl} style={{ width: size, height: size }} />
          ) : (
            !qrCodeFailed && <LoadingView color={Colors.mainColor} />
          )}
        </View>
        <KivText style={isOver ? TextStyles.t14NM : TextStyles.t14NT2}>{hint}</KivText>
      </KivView>
    );
  }
}
