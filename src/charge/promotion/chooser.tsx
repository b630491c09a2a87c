import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface ChooserProps {
  title: string;
  /** Whether the offers are only shown. */
  displayOnly: boolean;
  /** Whether amounts are being calculated. */
  busy?: boolean | undefined;
  /** keeps the button visible above the keyboard */
  keepButton?: boolean | undefined;
  onSave: () => void;
  children: ReactNode;
}

/** The panel in which the offers of one kind are chosen. */
export const Chooser = ({ title, displayOnly, busy, keepButton, onSave, children }: ChooserProps): ReactNode => (
  <View style={{ flex: 1, backgroundColor: Colors.white }}>
    {BottomSheetHelper.createTitleBar(displayOnly ? title : `选择${title}`)}
    <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
      {children}
    </KivScrollView>
    {!displayOnly && (
      <ToolBar hideWhenKeyboardShow={!keepButton}>
        <ToolBarButtonStyle1 text="确定" showIndicator={busy} onClick={onSave} />
      </ToolBar>
    )}
    <SafeAreaBottomView bottomSafeAreaColor={Colors.white} />
  </View>
);

interface OfferRowProps {
  name: string | undefined;
  /** absent where nothing can be chosen */
  check?: boolean | undefined;
  /** terms, or why it can't be used */
  detail?: string | undefined;
  amount?: number | undefined;
  /** Without one the row can't be chosen. */
  onClick?: (() => void) | undefined;
  /** in place of the amount */
  end?: ReactNode;
  /** whether the row is a part of the offer above */
  isSub?: boolean | undefined;
  /** shown below the row, aligned with its name */
  children?: ReactNode;
}

export function OfferRow(props: OfferRowProps): ReactNode {
  const { name, check, detail, amount, onClick, end, isSub, children } = props;
  const isOff = check === false && !onClick;
  const mark = check !== undefined;
  return (
    <View style={{ paddingLeft: Sizes.listHorizontalMargin + (isSub ? Sizes.dp32 : 0) }}>
      <View style={isSub ? {} : KIVStyles.bottomLine}>
        <View style={{ ...KIVStyles.rowAlignCenter, paddingRight: Sizes.listHorizontalMargin }}>
          <KivButton
            airTestKey={name}
            onClick={onClick}
            style={{
              ...KIVStyles.rowAlignCenter,
              justifyContent: "flex-start",
              flex: 1,
              minHeight: Sizes.listItemHeight,
              gap: Sizes.dp12,
              padding: 0,
              paddingVertical: Sizes.dp8,
              borderRadius: 0,
            }}
          >
            {mark && (
              <KivChoose
                selected={check}
                size={Math.round(Sizes.dp20)}
                color={onClick ? Colors.mainColor : Colors.bdColor}
                backgroundColor={isOff ? Colors.whiteSmoke : undefined}
              />
            )}
            <View style={{ flex: 1 }}>
              <KivText style={isOff ? TextStyles.t16NT3 : TextStyles.t16NT1}>{name}</KivText>
              {detail ? <KivText style={TextStyles.t14NT3}>{detail}</KivText> : null}
            </View>
          </KivButton>
          {end ?? (amount ? <KivText style={TextStyles.t16NT1}>{KIVUtils.formatSigned(amount)}</KivText> : null)}
        </View>
        {children}
      </View>
    </View>
  );
}

interface SubLineProps {
  first: string;
  second?: string | undefined;
  /** Whether it isn't indented below a row. */
  isFlush?: boolean;
}

/** The discount that an offer gives on one line of the sheet. */
export const SubLine = ({ first, second, isFlush }: SubLineProps): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      ...(!isFlush && { paddingLeft: Sizes.dp32, paddingRight: Sizes.listHorizontalMargin }),
      gap: Sizes.dp12,
      paddingBottom: Sizes.dp8,
    }}
  >
    <KivText style={[TextStyles.t14NT2, { flex: 1 }]} numberOfLines={1}>
      {first}
    </KivText>
    {second !== undefined && <KivText style={TextStyles.t14NT2}>{second}</KivText>}
  </View>
);
