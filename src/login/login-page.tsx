/*
 * Offers the ways to sign in, by phone or with WeChat, and makes sure that the user has agreed to
 * the terms before either one starts. On a device without a stored consent a dialog appears as
 * soon as the page is open. Apart from that, the page keeps its own consent in
 * `licenseAgreeStatus`, which the row at the bottom shows and both buttons check through
 * `afterConsent`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { timer } from "rxjs";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Spacer } from "@/base-ui/views/layout";
import { SafeAreaView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { LicenseAgreementDialog, LicenseCheckView } from "./license-agreement";
import { LoginPasswordPage } from "./login-password-page";
import { wxLoginHelper } from "./wx-login-helper";

/** The first page for users who aren't signed in. */
export class LoginPage extends BaseComponent<{ jumpUrl?: string | undefined }, { licenseAgreeStatus: boolean }> {
  /** whether the user has agreed on this page */
  override state = { licenseAgreeStatus: false };

  override componentDidMount(): void {
    super.componentDidMount();
    // The WeChat button depends on this status, which can change after the page was drawn.
    wxLoginHelper.wxLoginStatusObserver.subscribe(() => this.requestRender()).addToDisposableBag(this);
    // The stored consent just saves the user this dialog. It doesn't tick the box, so
    // `licenseAgreeStatus` still starts as false.
    if (LicenseAgreementDialog.hasAgreeLicense()) return;
    // after the first render, so that the dialog is above the page
    timer(0)
      .subscribe(() => LicenseAgreementDialog.show().then(() => this.requestRender()))
      .addToDisposableBag(this);
  }

  /** Asks for consent if necessary. Rejects if the user refuses. */
  async validateLicenseAgreeStatus(): Promise<void> {
    // The state of the box decides, not the consent stored on the device. If the user clears the
    // box, the next attempt to sign in asks again.
    if (this.state.licenseAgreeStatus) return;
    // The rejection keeps `afterConsent` from calling `signIn`, and its empty handler then
    // swallows it. `ask` stores nothing, so this answer is valid for this page alone.
    if (!(await LicenseAgreementDialog.ask())) throw "拒绝";
    // Ticks the box, so a user who comes back from the form isn't asked a second time.
    this.setState({ licenseAgreeStatus: true });
  }

  /** Calls `signIn` after the user has agreed. A refusal needs no message. */
  private readonly afterConsent = (signIn: () => void) => () =>
    this.validateLicenseAgreeStatus().then(signIn, () => {});

  /**
   * Fields are initialized from top to bottom, so `afterConsent` must stay above this field and
   * `signInWithWeChat`. `jumpUrl` is read when the form opens, not when the page is created.
   */
  private readonly openForm = this.afterConsent(() => {
    void KIVNavigator.navigateToPage(<LoginPasswordPage jumpUrl={this.props.jumpUrl} />);
  });

  /**
   * Leaves the page's part after consent to `userCenter`, which gets the same `jumpUrl` as the
   * form.
   */
  private readonly signInWithWeChat = this.afterConsent(() => {
    void userCenter.loginWithWeChat(this.props.jumpUrl);
  });

  private readonly openDebugPage = () => {
    void KIVNavigator.navigateToPage(latePage(() => import("@/debug/debug-page"), "DebugPage"));
  };

  /**
   * Draws one of the large square buttons. `title` is both the visible text and the accessibility
   * label, and `onClick` is expected to check the consent itself, as the two handlers above do.
   */
  _renderLoginButton(title: string, icon: PictureName, onClick: () => void): ReactNode {
    return (
      <KivView
        accessibilityLabel={title}
        style={{
          ...KIVStyles.centerChild,
          gap: Sizes.dp12,
          width: Sizes.dp128,
          height: Sizes.dp128,
          borderRadius: Sizes.dp6,
          backgroundColor: Colors.white,
        }}
        onClick={onClick}
        onLongClick={this.openDebugPage}
      >
        <AssetImageView name={icon} ignoreTheme={false} style={{ width: Sizes.dp44, height: Sizes.dp44 }} />
        <KivText style={TextStyles.t16NT1}>{title}</KivText>
      </KivView>
    );
  }

  /**
   * The phone button is always there, while the WeChat button is left out when that way of signing
   * in isn't available. The content is at least as high as the screen area, so the spacer can push
   * the consent row to the bottom.
   */
  override render(): ReactNode {
    const { window_bg } = Colors;
    return (
      <SafeAreaView
        airTestKey="LoginPage"
        backgroundColor={window_bg}
        statusBarColor={window_bg}
        bottomSafeAreaColor={window_bg}
      >
        <KivScrollView contentContainerStyle={{ minHeight: "100%" }}>
          <View style={{ alignItems: "center", paddingTop: Sizes.dp128 }}>
            <AssetImageView name="login_log" ignoreTheme={false} style={{ width: Sizes.dp72, height: Sizes.dp72 }} />
            <KivText style={[TextStyles.t22MT2, { color: Colors.T1, marginTop: Sizes.dp20 }]}>
              {runtimeConstants.PRODUCT_NAME}
            </KivText>
          </View>
          <View style={{ ...KIVStyles.centerChild, flexDirection: "row", gap: Sizes.dp16, marginTop: Sizes.dp88 }}>
            {this._renderLoginButton("手机号登录", "login_password", this.openForm)}
            {wxLoginHelper.isWxLoginEnable() &&
              this._renderLoginButton("微信登录", "login_wechat", this.signInWithWeChat)}
          </View>
          <Spacer />
          <LicenseCheckView
            checked={this.state.licenseAgreeStatus}
            onChange={(licenseAgreeStatus) => this.setState({ licenseAgreeStatus })}
          />
        </KivScrollView>
      </SafeAreaView>
    );
  }
}
