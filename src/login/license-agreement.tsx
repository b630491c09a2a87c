/*
 * Asks for consent to the service agreement and the privacy policy, and draws the row with which
 * sign-in pages show or change that consent. `show` asks, stores a positive answer on the device
 * and then starts the part of the boot that has to wait for it. `ask` just returns the answer, so
 * a caller can keep it for itself. The dialog and the row open the same two document pages.
 */
import { View } from "@host";
import { Component, type ReactNode } from "react";
import { sharedPreferences } from "@/base-business/preferences";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { bootLoader, licenseAgreeFlag } from "@/shared/boot/boot-loader";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** The text of the dialog that asks for consent. */
export class LicenseAgreementDialog extends Component {
  /** whether the agreements were accepted on this device */
  static hasAgreeLicense(): boolean {
    // A flag that was never stored isn't 1, so a new installation counts as not agreed.
    return sharedPreferences.getInt(licenseAgreeFlag) === 1;
  }

  /**
   * Asks for consent before data is sent to third parties. The promise ends when the dialog is closed, whatever the
   * answer.
   */
  static async show(): Promise<void> {
    // After a refusal nothing is stored, so `hasAgreeLicense` stays false and the question can be
    // asked again.
    if (!(await LicenseAgreementDialog.ask())) return;
    sharedPreferences.setInt(licenseAgreeFlag, 1);
    // The boot goes on after the attempt to save has ended. A failed save is ignored, so it
    // doesn't hold up the start for a user who has agreed.
    await sharedPreferences.commit().catchIgnore();
    // for example, signing in with WeChat only works after this
    void bootLoader._initAfterLicenseAgreement().catchIgnore();
  }

  static async ask(): Promise<boolean> {
    const answer = await showQueryDialog("服务协议和隐私政策", <LicenseAgreementDialog />, "同意", "不同意");
    // An answer other than the positive button counts as a refusal.
    return answer === DialogIndex.positive;
  }

  static toServiceAgreementPage(): void {
    // The page is imported when it is opened, so the long texts aren't loaded with the sign-in
    // page. The method doesn't use `this`, so it can be passed directly as a click handler.
    void KIVNavigator.navigateToPage(latePage(() => import("./document-pages"), "UserServiceAgreementPage"));
  }

  static toPrivacyPage(): void {
    void KIVNavigator.navigateToPage(latePage(() => import("./document-pages"), "PrivacyPolicyPage"));
  }

  override render(): ReactNode {
    const link = { color: Colors.mainColor };
    return (
      <KivText style={TextStyles.t16NT2}>
        {`欢迎使用${runtimeConstants.PRODUCT_NAME}。请先阅读`}
        <KivText style={link} onClick={LicenseAgreementDialog.toServiceAgreementPage}>
          《用户服务协议》
        </KivText>
        和
        <KivText style={link} onClick={LicenseAgreementDialog.toPrivacyPage}>
          《隐私保护政策》
        </KivText>
        ，了解我们如何收集、使用和保护您的信息。同意后即可登录使用。
      </KivText>
    );
  }
}

/** a whole number, because otherwise the circle looks oval */
const markSize = Math.round(Sizes.dp16);

/**
 * Holds no state: a click reports the opposite of `checked`, and the mark changes when the owner
 * passes the new value.
 */
const _CheckBox = ({ checked, onChange }: LicenseCheckProps): ReactNode => (
  <KivView accessibilityLabel={checked ? "已同意" : "未同意"} onClick={() => onChange(!checked)}>
    <TouchArea width={markSize} height={markSize} />
    {checked ? (
      <_CheckBoxV2 />
    ) : (
      <View
        style={{
          width: markSize,
          height: markSize,
          borderRadius: markSize / 2,
          borderWidth: Sizes.dp1,
          borderColor: Colors.P1,
        }}
      />
    )}
  </KivView>
);

/**
 * The checked mark alone, without a click handler. `LicenseCheckViewV2` uses it directly, so its
 * mark can't be cleared.
 */
const _CheckBoxV2 = (): ReactNode => <IconFontView name="checked@2x" size={markSize} color={Colors.mainColor} />;

/**
 * The row that both check views share; `children` is the mark on its left.
 */
const LicenseRow = ({ children }: { children: ReactNode }): ReactNode => {
  const plain = TextStyles.t13NT9;
  const link = plain.copyWith({ color: Colors.mainColor });
  // Each title fills the height of the row, so the area to tap is larger than the text. It opens
  // the document and leaves the mark unchanged.
  const title = (text: string, onClick: () => void) => (
    <KivView style={{ height: "100%", justifyContent: "center" }} onClick={onClick}>
      <KivText style={link}>{text}</KivText>
    </KivView>
  );
  return (
    <View accessibilityLabel="隐私同意" style={{ ...KIVStyles.centerChild, flexDirection: "row", height: Sizes.dp44 }}>
      {children}
      <KivText style={[plain, { marginLeft: Sizes.dp6 }]}>我已阅读并同意</KivText>
      {title("《用户服务协议》", LicenseAgreementDialog.toServiceAgreementPage)}
      <KivText style={plain}>和</KivText>
      {title("《隐私保护政策》", LicenseAgreementDialog.toPrivacyPage)}
    </View>
  );
};

export interface LicenseCheckProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/**
 * The mark alone changes the consent. The words beside it have no click handler.
 */
export const LicenseCheckView = (props: LicenseCheckProps): ReactNode => (
  <LicenseRow>
    <_CheckBox {...props} />
  </LicenseRow>
);

/** Shows that the user has agreed before this page. */
export const LicenseCheckViewV2 = (): ReactNode => (
  <LicenseRow>
    <_CheckBoxV2 />
  </LicenseRow>
);
