/*
 * Holds two pieces for payment and refund pages: a row for the remark and a bottom bar with the
 * amount and its button. Both only display what they are given and report input through callbacks,
 * so the page that uses them owns the values.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen } from "@/base-ui/panel/sheet-card";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MoneyRow } from "./money-row";

interface CommentProps {
  comment: string | undefined;
  onChange(text: string): void;
}

/** The cashier's remark on a payment or a refund. */
export function CommentRow({ comment, onChange }: CommentProps): ReactNode {
  // The field shows the comment from the props, so the caller must store what onChange reports and
  // pass it back. Input stops at 100 characters.
  return (
    <MoneyRow title="备注">
      <KivTextInput
        value={comment}
        placeholder="选填"
        maxLength={100}
        textAlign="right"
        style={{ flex: 1, height: Sizes.dp44 }}
        onChangeText={onChange}
      />
    </MoneyRow>
  );
}

interface PayBarProps {
  /** the payment or refund method */
  caption: string;
  /**
   * Only displayed: onClick gets no amount, so the caller must act on the same value that it
   * passes here.
   */
  amount: number;
  action: string;
  onClick: (() => void) | undefined;
}

/** The bar with the amount to pay or refund, and the button for it. */
export function PayBar({ caption, amount, action, onClick }: PayBarProps): ReactNode {
  return (
    <ToolBar>
      <View style={{ flex: 1, paddingLeft: Sizes.dp8 }}>
        <KivText style={TextStyles.t12NT3}>{caption}</KivText>
        <TotalAmount amount={amount} />
      </View>
      <ToolBarButtonStyle1 text={action} style={{ width: pxToDp(isWideScreen() ? 200 : 128) }} onClick={onClick} />
    </ToolBar>
  );
}
