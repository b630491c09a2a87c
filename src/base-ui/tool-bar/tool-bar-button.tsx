/*
 * Builds the buttons of both kinds of bar from one base that turns a look into a `KivButton`. A
 * look is put together in layers, where the later one wins: the defaults, then the filled or
 * outlined colours for the button's state, then the caller's own `style`. The two families differ
 * in their defaults and in `disable`, which only the Kiv ones know.
 */
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { hexa2hex } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontSizes, FontWeights, TextStyle } from "@/theme/text-styles";
import { KivButton } from "../buttons/kiv-button";
import { LoadingView } from "../views/loading-view";

/**
 * A complete look. Callers and variants pass only parts of it, which are laid over the defaults.
 */
export interface ToolBarButtonLook {
  fontSize: number;
  fontWeight: string;
  fontColor: string;
  backgroundColor: string;
  borderColor: string;
  lineHeight?: number | undefined;
  /** By default the buttons of a bar share its width. */
  width?: number | undefined;
}

export interface ToolBarButtonProps {
  text: string;
  style?: Partial<ToolBarButtonLook> | undefined;
  /** for a second action that refuses, gives back, ends or deletes something */
  danger?: boolean | undefined;
  /** Without it the button is disabled until the user has chosen something. */
  onClick?: (() => void) | undefined;
  /** Shows a spinner instead of the text and ignores taps. */
  showIndicator?: boolean | undefined;
}

/**
 * `disable` turns off a button that has an `onClick`, so that it can look different from one still
 * waiting for a choice.
 */
export interface KivToolBarButtonProps extends ToolBarButtonProps {
  disable?: boolean | undefined;
}

/**
 * Goes by the colours of the finished look, so a caller's own `style` counts too. A background
 * that is neither the main colour nor white, such as that of a disabled filled button, gets no
 * press colour from here.
 */
function pressedColor({ backgroundColor, borderColor }: ToolBarButtonLook): string | undefined {
  if (backgroundColor === Colors.mainColor) return Colors.mainColorPress;
  return backgroundColor === Colors.white ? hexa2hex(borderColor, 0.92) : undefined;
}

/**
 * While busy, both the text and `onClick` are withheld from `KivButton`. `airTestKey` keeps the
 * text, so the button can still be found then.
 */
function BarButton({
  text,
  look,
  onClick,
  showIndicator,
}: Omit<ToolBarButtonProps, "style" | "danger"> & { look: ToolBarButtonLook }) {
  const { width, fontSize, fontWeight, fontColor, lineHeight, backgroundColor, borderColor } = look;
  return (
    <KivButton
      airTestKey={text}
      text={showIndicator ? undefined : text}
      textStyle={new TextStyle(fontSize, fontWeight, fontColor, lineHeight)}
      pressColor={pressedColor(look)}
      onClick={showIndicator ? undefined : onClick}
      style={{
        height: Sizes.dp44,
        ...(width === undefined ? { flex: 1 } : { width }),
        padding: 0,
        paddingHorizontal: Sizes.dp4,
        borderWidth: Sizes.dp1,
        borderRadius: Sizes.dp4,
        borderColor,
        backgroundColor,
      }}
    >
      <LoadingView size={Sizes.dp20} color={fontColor} />
    </KivButton>
  );
}

const defaultStyle = (): ToolBarButtonLook => ({
  fontSize: FontSizes.size18,
  fontWeight: FontWeights.normal,
  fontColor: Colors.black,
  backgroundColor: Colors.white,
  borderColor: Colors.mainColor,
});

/**
 * Smaller text than `defaultStyle`, with a fixed line height. The "more" button of the bar takes
 * its colours from here as well.
 */
export const kivDefaultStyle = (): ToolBarButtonLook => ({
  ...defaultStyle(),
  fontSize: FontSizes.size16,
  lineHeight: Sizes.dp22,
});

/** The look of the main action. */
function filled({ onClick, disable }: KivToolBarButtonProps): Partial<ToolBarButtonLook> {
  // `disable` is checked first, so it wins even if there is an `onClick`. A button with neither
  // gets P5, which sets "nothing chosen yet" apart from "not allowed".
  const backgroundColor = disable ? Colors.bdColor : onClick ? Colors.mainColor : Colors.P5;
  // The border takes the background colour, so no outline shows. Text is white except on P5, where
  // it is T2.
  return { backgroundColor, borderColor: backgroundColor, fontColor: onClick || disable ? Colors.white : Colors.T2 };
}

/** The look of a second action. */
function outlined({ disable, danger }: KivToolBarButtonProps): Partial<ToolBarButtonLook> {
  // Comes before `danger`, so a disabled delete button is grey and not red. A missing `onClick`
  // alone doesn't change this look.
  if (disable) return { fontColor: Colors.T4, borderColor: Colors.bdColor };
  const color = danger ? Colors.R2 : Colors.mainColor;
  return { fontColor: color, borderColor: color };
}

/**
 * `danger` may be among the rest; `BarButton` doesn't read it, as it only matters for the colours
 * chosen before.
 */
export const ToolBarButton = ({ style, ...rest }: ToolBarButtonProps): ReactNode => (
  <BarButton {...rest} look={{ ...defaultStyle(), ...style }} />
);

/**
 * `style` has to follow the spread props, or the caller's partial style would replace the filled
 * colours instead of being laid over them.
 */
export const ToolBarButtonStyle1 = (props: ToolBarButtonProps): ReactNode => (
  <ToolBarButton {...props} style={{ ...filled(props), ...props.style }} />
);

export const ToolBarButtonStyle2 = (props: ToolBarButtonProps): ReactNode => (
  <ToolBarButton {...props} style={{ ...outlined(props), ...props.style }} />
);

/**
 * Dropping `onClick` is what makes `disable` effective. The styled variants work out their colours
 * from the full props before this, so they can still tell a disabled button from one without an
 * action.
 */
export const KivToolBarButton = ({ style, disable, onClick, ...rest }: KivToolBarButtonProps): ReactNode => (
  <BarButton {...rest} onClick={disable ? undefined : onClick} look={{ ...kivDefaultStyle(), ...style }} />
);

export const KivToolBarButtonStyle1 = (props: KivToolBarButtonProps): ReactNode => (
  <KivToolBarButton {...props} style={{ ...filled(props), ...props.style }} />
);

/**
 * Hands on `disable` with the other props: here it sets the colours, and in `KivToolBarButton` it
 * stops the taps.
 */
export const KivToolBarButtonStyle2 = (props: KivToolBarButtonProps): ReactNode => (
  <KivToolBarButton {...props} style={{ ...outlined(props), ...props.style }} />
);
