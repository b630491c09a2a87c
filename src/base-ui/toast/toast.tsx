import { View } from "@host";
import type { ReactNode } from "react";
import { delayed } from "@/common-base-module/async";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { closePageOf } from "../navigator/close-page-of";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { TransitionType } from "../navigator/route";
import { IconFontView } from "../views/icon-font";
import { AboveKeyboard } from "../views/keyboard-listener-view";
import { KivText } from "../views/kiv-text";

const defaultDuration = 2000;

export interface ToastOptions {
  /** for a completed action */
  success?: boolean | undefined;
  /** for an error or something missing */
  warning?: boolean | undefined;
  /** milliseconds on screen */
  duration?: number | undefined;
  /** Whether the keyboard closes when the toast disappears. */
  autoBlurText?: boolean | undefined;
}

interface ToastProps extends ToastOptions {
  text: string;
}

/** A short message that disappears by itself. The page below stays usable. */
export class Toast extends BaseComponent<ToastProps> {
  private static newest: Toast | undefined;
  private covered = false;

  /** Answers true when its time is over, or undefined if the user went back before. */
  static show(text: string, options: ToastOptions = {}): Promise<true | undefined> {
    return KIVNavigator.navigateToPage<true>(<Toast {...options} text={text} />, {
      transitionType: TransitionType.none,
      passThrough: true,
      autoBlurText: options.autoBlurText,
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { duration = defaultDuration } = this.props;
    delayed(duration)
      .subscribe(() => closePageOf(this, true))
      .addToDisposableBag(this);
    Toast.newest?.makeRoom();
    Toast.newest = this;
  }

  /** Hides this toast because a newer one takes its place. It still answers when its time is over. */
  private makeRoom(): void {
    this.covered = true;
    this.requestRender();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    if (Toast.newest === this) Toast.newest = undefined;
  }

  override render(): ReactNode {
    if (this.covered) return null;
    const { text, success, warning } = this.props;
    const icon = warning ? "toast_warning" : success ? "toast_success" : undefined;
    return (
      <View style={{ flex: 1, pointerEvents: "none" }}>
        <AboveKeyboard>
          <View style={{ flex: 1, alignItems: "center", justifyContent: "center", paddingHorizontal: Sizes.dp40 }}>
            <View
              style={{
                flexDirection: "row",
                alignItems: "center",
                gap: Sizes.dp8,
                paddingHorizontal: Sizes.dp16,
                paddingVertical: Sizes.dp12,
                borderRadius: Sizes.dp6,
                backgroundColor: `${Colors.black}E6`,
              }}
            >
              {icon && <IconFontView name={icon} size={Sizes.dp20} color={Colors.white} />}
              <KivText style={[TextStyles.t14NW, { flexShrink: 1 }]}>{text}</KivText>
            </View>
          </View>
        </AboveKeyboard>
      </View>
    );
  }
}
