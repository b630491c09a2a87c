/*
 * Draws a selectable row for a payment method, with picture, title, optional hint and radio mark.
 * It keeps no state: the parent passes `isChosen` and changes it in response to `onClick`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { WalletPayMode } from "../data/charge-codes";

/**
 * `satisfies` checks the entries but keeps the exact keys, so `payMode` accepts only modes listed
 * here and the lookup below can't miss. A new mode needs an entry before a row can show it.
 */
const looks = {
  [WalletPayMode.wallet]: { title: "钱包余额", picture: "charge_pay_shouqian" },
  [WalletPayMode.wechat]: { title: "微信支付", picture: "charge_pay_wechat_active" },
  [WalletPayMode.alipay]: { title: "支付宝支付", picture: "charge_pay_alipay_active" },
} satisfies Partial<Record<WalletPayMode, { title: string; picture: PictureName }>>;

interface WalletPayModeRowProps {
  payMode: keyof typeof looks;
  isChosen: boolean;
  /** a hint about the payment method */
  detail?: string;
  /**
   * Takes away the click, dims the picture and title, and hides the radio mark even when
   * `isChosen` is true.
   */
  isDisabled?: boolean;
  onClick: () => void;
}

/** One way in which the clinic can pay. */
export function WalletPayModeRow({ payMode, isChosen, detail, isDisabled, onClick }: WalletPayModeRowProps): ReactNode {
  // The title is also the `airTestKey`, so rewording it changes the key. The view around `detail`
  // is drawn even without a hint, because its `flex: 1` pushes the radio mark to the right edge.
  const { title, picture } = looks[payMode];
  return (
    <KivButton
      airTestKey={title}
      pressColor={Colors.buttonPressed}
      style={{
        ...KIVStyles.rowAlignCenter,
        justifyContent: "flex-start",
        gap: Sizes.dp12,
        height: Sizes.dp56,
        padding: 0,
        borderRadius: 0,
      }}
      onClick={isDisabled ? undefined : onClick}
    >
      <AssetImageView
        name={picture}
        ignoreTheme={false}
        style={{ width: Sizes.dp28, height: Sizes.dp28, opacity: isDisabled ? 0.45 : 1 }}
      />
      <KivText style={isDisabled ? TextStyles.t16NT3 : TextStyles.t16NT1}>{title}</KivText>
      <View style={{ flex: 1 }}>{!!detail && <KivText style={TextStyles.t14NT3}>{detail}</KivText>}</View>
      {!isDisabled && <KivChoose selected={isChosen} size={Math.round(Sizes.dp20)} />}
    </KivButton>
  );
}
