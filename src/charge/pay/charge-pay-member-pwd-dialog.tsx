/*
 * Asks for a password in a dialog and has the service check it as soon as the sixth character is
 * typed. _updateMemberPwd runs on a change of the text and closes the dialog with the text that
 * passed the check; if the check throws, the error appears under the field, which is emptied for
 * another try. askAgain runs when editing ends and reminds the user of an incomplete password.
 * Both share realPwd, and cancel sets a flag that keeps the reminder away.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { delayed } from "@/common-base-module/async";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeAgent } from "../data/charge-agent";

const passwordLength = 6;

/** Asks a member for the card's password. The dialog closes after the last digit if the password is right. */
export class ChargePayMemberPwdDialog extends BaseComponent<{ memberId: string }> {
  private _textInput: KivTextInput | null = null;
  /**
   * Mirrors the field, because onEndEditing leads to askAgain without the text, and that method
   * needs its length.
   */
  private realPwd = "";
  private isCloseBtn = false;
  /**
   * False while the reminder is on screen, so that editing which ends again meanwhile doesn't
   * bring up a second one.
   */
  private _toastFinish = true;
  private error = "";
  private readonly checking = new OneRequest();

  /** Answers the password; nothing when the member doesn't give it. */
  static show(memberId: string): Promise<string | undefined> {
    return showDialog<string>(<ChargePayMemberPwdDialog memberId={memberId} />);
  }

  private readonly _updateMemberPwd = async (text: string): Promise<void> => {
    this.realPwd = text;
    // Five characters return here and the sixth starts the check. The field's maxLength rules out
    // a seventh.
    if (text.length < passwordLength) return;
    try {
      // the text may change during the check, so the dialog returns the one that was checked
      const isRight = await this.checking.complete("正在验证", () =>
        ChargeAgent.VerificationMemberPwd(this.props.memberId, text),
      );
      if (isRight) closePageOf(this, text);
    } catch (error) {
      this.error = errorSummary(error);
      this.requestRender();
      this._textInput?.clear();
      this._textInput?.focus();
    }
  };

  private readonly askAgain = async (): Promise<void> => {
    // the input may have lost the focus because of a tap on the close button
    await firstValueFrom(delayed(200));
    // With six characters the check has already been started by _updateMemberPwd, so a reminder to
    // type six would be wrong.
    if (this.isCloseBtn || !this._toastFinish || this.realPwd.length === passwordLength) return;
    this._toastFinish = false;
    await Toast.show("请输入6位密码", { warning: true });
    this._toastFinish = true;
    this._textInput?.focus();
  };

  private readonly cancel = (): void => {
    // Has to be set before the page is popped: askAgain may still be in its 200 ms wait and reads
    // the flag afterwards.
    this.isCloseBtn = true;
    KIVNavigator.pop();
  };

  override render(): ReactNode {
    const content = (
      <View style={{ gap: Sizes.dp8 }}>
        <View
          style={{
            height: Sizes.dp40,
            justifyContent: "center",
            paddingHorizontal: Sizes.dp10,
            borderRadius: Sizes.dp4,
            backgroundColor: Colors.whiteSmoke,
          }}
        >
          <KivTextInput
            ref={(input) => {
              this._textInput = input;
            }}
            autoFocus
            keyboardType="password"
            maxLength={passwordLength}
            placeholder="6位密码"
            textAlign="center"
            onChangeText={this._updateMemberPwd}
            onEndEditing={this.askAgain}
          />
        </View>
        {this.error !== "" && <KivText style={[TextStyles.t14NR2, { textAlign: "center" }]}>{this.error}</KivText>}
      </View>
    );
    const button = new DialogButtonBuilder().appendButton({
      text: "取消",
      textStyle: TextStyles.t16NT6,
      onClick: this.cancel,
    });
    return Object.assign(new DialogBuilder(), { title: "请会员输入密码", content, button }).buildBox({
      titleToContentSpace: Sizes.dp16,
    });
  }
}
