/*
 * Offers a payment channel in an overlay and remembers that the employee has answered.
 * offerPayChannel is the way in: it checks the manager role, the payment settings and that the
 * clinic is still the same, then show() checks the stored answer. Both buttons store the answer
 * and close the overlay; one of them also goes on to a page with details.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { merge } from "rxjs";
import { clinicMark } from "@/base-business/clinic-cache";
import { employeeSharedPreferences } from "@/base-business/preferences";
import { session } from "@/base-business/session";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivOverlay, OverlayViewKey } from "@/base-ui/navigator/kiv-overlay";
import { latePage } from "@/base-ui/pages/late-page";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { payChannelPoints } from "@/charge/data/payment/pay-channel-points";
import { ApiMixService } from "@/data/settings/api-mix-service";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";

/** 1 once the employee has answered */
const PREF_ANSWERED = "k_kiv_pay_ad";

/** Offers the service's payment channel. Each employee only sees it once. */
export class KivPayAdDialog extends BaseComponent {
  static show(): void {
    // Only an answer counts: a dialog closed by one of the observers below leaves the preference
    // as it was, so the offer can return.
    if (employeeSharedPreferences.getInt(PREF_ANSWERED) === 1) return;
    KivOverlay.show(<KivPayAdDialog />, OverlayViewKey.kivPayAdDialog);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // closed, because the next user may not be a manager
    merge(session.loginObserver, session.clinicChangeObserver)
      .subscribe(() => KivOverlay.hide(OverlayViewKey.kivPayAdDialog))
      .addToDisposableBag(this);
  }

  readonly handleClickCancel = (): void => {
    employeeSharedPreferences.setInt(PREF_ANSWERED, 1);
    KivOverlay.hide(OverlayViewKey.kivPayAdDialog);
  };

  readonly handleClickSuccess = (): void => {
    // Asking for details counts as an answer too. The overlay is closed first, so that it does not
    // lie over the new page.
    this.handleClickCancel();
    // The dynamic import loads the page's module only when it is needed. void marks the promise as
    // deliberately not awaited.
    void KIVNavigator.navigateToPage(
      latePage(() => import("@/charge/pay/pay-channel-introduction"), "KivPayIntegrationModeNotOpen"),
    );
  };

  override render(): ReactNode {
    const button = new DialogButtonBuilder()
      .appendButton({ text: "暂不需要", textStyle: TextStyles.t16NT6, onClick: this.handleClickCancel })
      .appendButton({ text: "了解详情", onClick: this.handleClickSuccess });
    const content = (
      <View style={{ gap: Sizes.dp16 }}>
        {payChannelPoints.map(({ adIconName, title, description }) => (
          <View key={adIconName} style={{ flexDirection: "row", gap: Sizes.dp12 }}>
            <AssetImageView name={adIconName} ignoreTheme={false} style={{ width: Sizes.dp36, height: Sizes.dp36 }} />
            <View style={{ flex: 1 }}>
              <KivText style={TextStyles.t16MT1}>{title}</KivText>
              <KivText style={TextStyles.t14NT3}>{description}</KivText>
            </View>
          </View>
        ))}
      </View>
    );
    // title, content and button are assigned to the builder in one go, and must be there before
    // buildBox puts the dialog together.
    return (
      <View style={{ ...KIVStyles.absoluteFill, justifyContent: "center", backgroundColor: 0x33000000 }}>
        {Object.assign(new DialogBuilder(), { title: "开通一体化收款", content, button }).buildBox({
          titleToContentSpace: Sizes.dp20,
        })}
      </View>
    );
  }
}

/** Shows the offer to managers of clinics without a merchant account. */
export async function offerPayChannel(): Promise<void> {
  // Having no clinic counts as not being a manager; both end here, before a request is made.
  if (!userCenter.clinic?.isManager) return;
  // The mark is taken before the request and asked after it, because the user may change clinics
  // while it runs, and the config would then belong to the clinic before.
  const isSameClinic = clinicMark();
  const config = await ApiMixService.getWeChatPayConfig();
  // Without a config nothing is shown, since it is then unknown whether the clinic has an account.
  if (config && !config.weChatPayEnable && isSameClinic()) KivPayAdDialog.show();
}
