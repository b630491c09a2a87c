/*
 * Draws payment methods as tappable cells, in two layouts: a compact grid for paying and a list of
 * rows for refunds. Both pass the choice and the callbacks down to their items, and nothing is
 * stored here: a tap reports the method to the caller, who has to pass it back as defaultMethod
 * for it to look chosen. Helpers shared by both layouts decide whether a method is usable, what a
 * tap does and which key an item gets.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { isSamePayMethod, type KIVPayMethod, payMethodPicture } from "./pay-methods";

export interface PayMethodGridViewProps {
  payMethods: readonly KIVPayMethod[] | undefined;
  /** the chosen method */
  defaultMethod: KIVPayMethod | undefined;
  onChanged: (method: KIVPayMethod) => void;
  /** Called when a method is tapped that can't be used, if there is a reason to show. */
  onOnlyTips?: (method: KIVPayMethod) => void;
}

/**
 * Compares with undefined because an empty reason also disables a method. A plain truth test would
 * make a card with no money usable.
 */
const isUsable = ({ disabledReason }: KIVPayMethod): boolean => disabledReason === undefined;

/**
 * A balance of 0 is still shown; only methods without a balance get no second line.
 */
const balanceOf = ({ availableBalance }: KIVPayMethod): string | undefined =>
  availableBalance === undefined ? undefined : `余额${KIVUtils.formatPrice(availableBalance)}`;

/** Ways to pay as small cells, three in a row. */
export function PayMethodGridView({ payMethods, ...props }: PayMethodGridViewProps): ReactNode {
  // Undefined draws an empty view, whereas an empty list draws a grid without cells.
  if (!payMethods) return <View />;
  return (
    <GridView crossAxisCount={3} itemHeight={pxToDp(40)} crossAxisSpacing={Sizes.dp12} mainAxisSpacing={Sizes.dp12}>
      {payMethods.map((method) => (
        <PayMethodItem key={keyOf(method)} method={method} {...props} />
      ))}
    </GridView>
  );
}

/** Refund methods, one in each row, with the amount that each can refund. */
export function PayMethodRowGridView({ payMethods, ...props }: PayMethodGridViewProps): ReactNode {
  if (!payMethods) return <View />;
  return (
    <GridView crossAxisCount={1} itemHeight={pxToDp(60)}>
      {payMethods.map((method) => (
        <PayMethodRowItem key={keyOf(method)} method={method} {...props} />
      ))}
    </GridView>
  );
}

/**
 * The method code alone isn't unique: a patient's prepaid cards all have the same one, so the id
 * has to be part of the key.
 */
const keyOf = ({ method, id }: KIVPayMethod): string => `${method} ${id}`;

type ItemProps = Omit<PayMethodGridViewProps, "payMethods"> & { method: KIVPayMethod };

const tapOf = ({ method, onChanged, onOnlyTips }: ItemProps): (() => void) | undefined => {
  // A usable method goes to onChanged. One with a reason such as "余额不足" goes to onOnlyTips, if the
  // caller gave it. One with the reason "" gets no handler at all, so tapping it does nothing.
  const tap = isUsable(method) ? onChanged : method.disabledReason ? onOnlyTips : undefined;
  return tap && (() => tap(method));
};

function PayMethodItem(props: ItemProps): ReactNode {
  const { method, defaultMethod } = props;
  const isChosen = isSamePayMethod(method, defaultMethod);
  const balance = balanceOf(method);
  // The styles below test isChosen first, so a method that is both chosen and unusable gets the
  // border and colours of a chosen one.
  const isOff = !isUsable(method);
  return (
    <KivButton
      airTestKey={method.title}
      style={{
        flex: 1,
        padding: 0,
        paddingHorizontal: Sizes.dp4,
        borderRadius: Sizes.dp4,
        borderWidth: Sizes.dp1,
        borderColor: isChosen ? Colors.mainColor : isOff ? Colors.dividerLineColor : Colors.transparent,
        backgroundColor: isChosen ? Colors.mainColor_08 : isOff ? Colors.white : Colors.whiteSmoke,
      }}
      onClick={tapOf(props)}
    >
      <KivText
        numberOfLines={1}
        style={(balance ? TextStyles.t14NT1 : TextStyles.t16NT1).copyWith({
          color: isChosen ? Colors.mainColor : isOff ? Colors.T3 : Colors.T1,
        })}
      >
        {method.title}
      </KivText>
      {balance !== undefined && (
        <KivText style={TextStyles.t12NT2.copyWith({ color: isOff ? Colors.T3 : Colors.T2 })}>{balance}</KivText>
      )}
    </KivButton>
  );
}

function PayMethodRowItem(props: ItemProps): ReactNode {
  const { method, defaultMethod } = props;
  // A row shows the choice by a tick at its end, not by colours; an unusable method has a faded
  // picture and a paler title. The automatic left margin of the amount pushes it and the tick to
  // the right edge.
  const isOff = !isUsable(method);
  return (
    <KivButton
      airTestKey={method.title}
      pressColor={Colors.buttonPressed}
      style={{
        ...KIVStyles.rowAlignCenter,
        flex: 1,
        justifyContent: "flex-start",
        gap: Sizes.dp12,
        padding: 0,
        borderRadius: 0,
      }}
      onClick={tapOf(props)}
    >
      <AssetImageView
        name={payMethodPicture(method.method)}
        ignoreTheme={false}
        style={{ width: Sizes.dp28, height: Sizes.dp28, opacity: isOff ? 0.45 : 1 }}
      />
      <KivText style={TextStyles.t16NT1.copyWith({ color: isOff ? Colors.T3 : Colors.T1 })}>{method.title}</KivText>
      <KivText style={[TextStyles.t14NT3, { marginLeft: "auto" }]}>
        {`可退${KIVUtils.formatPrice(method.availableBalance)}`}
      </KivText>
      {isSamePayMethod(method, defaultMethod) && (
        <AssetImageView
          name="charge_pay_method_selected"
          ignoreTheme={false}
          style={{ width: Sizes.dp20, height: Sizes.dp20 }}
        />
      )}
    </KivButton>
  );
}
