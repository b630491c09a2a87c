/*
 * Draws one line of a form: a title of fixed width, then a value, and an arrow if the row can be
 * tapped. The value area shows `children` if given; otherwise it shows the content or, failing
 * that, the hint, followed by `mark`. So `mark` isn't drawn beside `children`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface RowProps {
  /**
   * Also serves as the row's key for UI tests, so changing the wording changes that key.
   */
  title: string;
  /**
   * An empty string counts as missing, and the hint appears instead.
   */
  content?: string | undefined;
  /** in place of an empty value */
  hint?: string | undefined;
  /**
   * Set by the caller; the row itself doesn't check whether a value is required.
   */
  hasError?: boolean;
  scrollName?: string | undefined;
  /** in place of the text */
  children?: ReactNode;
  /** after the text */
  mark?: ReactNode;
  /**
   * Without it the row has no arrow.
   */
  onClick?: (() => void) | undefined;
}

/** A row of the sheet. It is marked if a required value is missing. */
export function SheetRow({ title, content, hint, hasError, scrollName, children, mark, onClick }: RowProps): ReactNode {
  // Matters only while the hint is shown: a row with both content and an error keeps its normal
  // text colour and just gets the frame.
  const hintColor = hasError ? Colors.R2 : Colors.T4;
  return (
    <View scrollName={scrollName}>
      <KivView
        airTestKey={title}
        style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, paddingVertical: Sizes.dp10 }}
        onClick={onClick}
      >
        <KivText style={[TextStyles.t16NT2, { width: Sizes.dp76 }]}>{title}</KivText>
        <View style={{ flex: 1 }}>
          {children || (
            <View style={{ ...KIVStyles.rowAlignCenter, flexWrap: "wrap", columnGap: Sizes.dp8 }}>
              <KivText
                style={[
                  content ? TextStyles.t16NT1 : TextStyles.t16NT4.copyWith({ color: hintColor }),
                  { flexShrink: 1 },
                ]}
              >
                {content || hint}
              </KivText>
              {mark}
            </View>
          )}
        </View>
        {onClick && <RightArrowView />}
      </KivView>
      {hasError && <ErrorFrame />}
    </View>
  );
}

/** A frame above the row, so that the content doesn't move. */
const ErrorFrame = (): ReactNode => (
  <View
    style={{
      ...KIVStyles.errorBorder,
      position: "absolute",
      top: Sizes.dp2,
      bottom: Sizes.dp2,
      left: -Sizes.dp6,
      right: -Sizes.dp6,
      pointerEvents: "none",
      borderRadius: Sizes.dp4,
    }}
  />
);
