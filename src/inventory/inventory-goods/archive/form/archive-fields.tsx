/*
 * Builds the rows of the goods form from one snapshot of the bloc's state. State and faults are
 * read once in the constructor, so a new instance is needed after each change. A locked row only
 * shows its value. The others send input to the bloc as a request, or call a function of the
 * caller, and show the new value when the form is built again. Faults are found by the title of
 * the row, which therefore has to be the same here and in the checks.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { lockedRow, type TextRowOptions, textRow } from "@/base-ui/settings/form-rows";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingRadiosItem } from "@/base-ui/settings/list-setting-radios-item";
import {
  LengthLimitingTextInputFormatter,
  NumberOnlyFormatter,
  PrecisionLimitFormatter,
} from "@/base-ui/text-input/formatters";
import { IconFontView, RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { GoodsPriceUtils } from "../../price/goods-price-utils";
import type { ArchiveBloc } from "./archive-bloc";
import { faultsOf } from "./archive-checks";
import type { ChoiceName } from "./archive-choices";
import type { MemberOf } from "./archive-rules";
import type { ArchiveState } from "./archive-state";

interface RowOptions {
  required?: boolean;
  /** can't be changed, although other rows can */
  locked?: boolean;
}

interface NumberOptions extends RowOptions {
  decimals?: number;
  unit?: string | undefined;
  /** If set, the user can also choose the unit. */
  unitChoice?: ChoiceName;
  placeholder?: string;
}

/** Creates the rows of the form. Rows that can't be edited are grey, and hidden if they are empty. */
export class ArchiveFields {
  readonly state: ArchiveState;
  readonly goods: GoodsInfo;
  private readonly faults: Map<string, string>;

  constructor(readonly bloc: ArchiveBloc<any>) {
    this.state = bloc.currentState;
    this.goods = this.state.goodsInfo;
    // Until a check has failed the list stays empty, so a form just opened isn't full of errors.
    // After that the faults are found anew for each instance, so a mark goes away as soon as its
    // row is corrected.
    const faults = this.state.showErrorHint ? faultsOf(this.state) : [];
    // The title is the key, so of two faults with the same title only the last would be shown.
    this.faults = new Map(faults.map(({ row, message }) => [row, message]));
  }

  errorOf(title: string): string | undefined {
    return this.faults.get(title);
  }

  /**
   * A state that can't be edited locks all rows, whatever their own options say.
   */
  private isLocked({ locked }: RowOptions): boolean {
    return !this.state.canEdit || !!locked;
  }

  text(title: string, member: MemberOf<string>, options: TextRowOptions = {}): ReactNode {
    const value = this.goods[member] as string | undefined;
    if (this.isLocked(options)) return lockedRow(title, value);
    // Blank input becomes undefined, so the member is cleared and no text of mere spaces is
    // stored.
    const change = (text: string) => void this.bloc.requestEdit({ [member]: text.trim() || undefined });
    // The options come after `maxLength`, so a row can set another limit than 50. The error comes
    // last, so they can't replace it.
    return textRow(title, value, change, { maxLength: 50, ...options, error: this.errorOf(title) });
  }

  number(title: string, member: MemberOf<number>, options: NumberOptions = {}): ReactNode {
    // Without `decimals` the row is limited to whole numbers. `locked` is taken out so that it
    // isn't passed on with the rest.
    const { decimals = 0, unit = "", unitChoice, locked, ...row } = options;
    const value = (this.goods[member] as number | undefined)?.toString();
    // The value is already text here, so 0 is the truthy "0" and appears with its unit. Only a
    // missing value is left without one.
    if (this.isLocked(options)) return lockedRow(title, value && value + unit);
    const change = (text: string) => void this.bloc.requestEdit({ [member]: GoodsPriceUtils.readPrice(text) });
    return textRow(title, value, change, {
      ...row,
      keyboardType: "numeric",
      formatter: [NumberOnlyFormatter(), PrecisionLimitFormatter(decimals), LengthLimitingTextInputFormatter(9)],
      error: this.errorOf(title),
      end: unitChoice ? (
        <UnitButton label={`${title}单位`} unit={unit} onClick={() => void this.bloc.requestChoose(unitChoice)} />
      ) : (
        <KivText style={TextStyles.t16NT2}>{unit}</KivText>
      ),
    });
  }

  /**
   * A row that opens something instead of taking text. `choose` is the name of a choice for the
   * bloc to run, or a function if the caller handles the tap itself. The title also serves as
   * `scrollName`, which lets a failed check scroll to this row.
   */
  choice(
    title: string,
    value: string | undefined,
    choose: ChoiceName | (() => Promise<void>),
    options: RowOptions & { hint?: string; end?: ReactNode } = {},
  ): ReactNode {
    if (this.isLocked(options)) return lockedRow(title, value);
    // Used twice below: for the red border and for the message under the value.
    const error = this.errorOf(title);
    return (
      <ListSettingItem
        key={title}
        title={title}
        scrollName={title}
        starTitle={options.required}
        showErrorBorder={!!error}
        contentBuilder={() => (
          <>
            <KivText style={value ? TextStyles.t16NT1 : TextStyles.t16NT4}>{value || options.hint || "请选择"}</KivText>
            {error && <KivText style={TextStyles.t12NR2}>{error}</KivText>}
          </>
        )}
        endIcon={() => options.end}
        itemStyle={ListSettingItemStyle.expandIcon}
        onClick={() => void (typeof choose === "string" ? this.bloc.requestChoose(choose) : choose())}
      />
    );
  }

  /** A row for a member that is 1 or 0, with a text for each. */
  flag(title: string, member: MemberOf<number>, isOn: boolean, [on, off]: [string, string], options: RowOptions = {}) {
    // The caller passes `isOn` because only it knows how a missing member counts.
    const check = isOn ? on : off;
    if (this.isLocked(options)) return lockedRow(title, check);
    const change = (word: string) => {
      // Tapping the option that is already checked sends nothing. Otherwise the comparison becomes
      // the number: with the texts 是 and 否, choosing 否 sends 0.
      if (word !== check) void this.bloc.requestEdit({ [member]: Number(word === on) });
    };
    return <ListSettingRadiosItem key={title} title={title} options={[on, off]} check={check} onChanged={change} />;
  }
}

/**
 * A missing unit arrives as an empty text and is replaced by the grey word 单位. The fixed width
 * keeps the buttons of different rows aligned, whatever the length of the unit.
 */
function UnitButton({ label, unit, onClick }: { label: string; unit: string; onClick: () => void }): ReactNode {
  return (
    <KivView
      airTestKey={label}
      style={{
        ...KIVStyles.rowAlignCenter,
        justifyContent: "flex-end",
        gap: Sizes.dp4,
        width: Sizes.dp80,
        height: Sizes.dp48,
      }}
      onClick={onClick}
    >
      <KivText style={unit ? TextStyles.t16NT1 : TextStyles.t16NT4}>{unit || "单位"}</KivText>
      <RightArrowView />
    </KivView>
  );
}

/** A button that opens an explanation of the row. */
export const InfoButton = ({ onClick }: { onClick: () => void }): ReactNode => (
  <KivView airTestKey="说明" onClick={onClick}>
    <TouchArea width={Sizes.dp16} height={Sizes.dp16} />
    <IconFontView name="info" size={Sizes.dp16} color={Colors.T3} />
  </KivView>
);

/**
 * Belongs at the end of a row. The view without content draws the thin line that sets the icon
 * apart from the input before it.
 */
export const ScanButton = ({ onClick }: { onClick: () => void }): ReactNode => (
  <KivView
    airTestKey="扫码"
    style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp16, height: Sizes.dp48 }}
    onClick={onClick}
  >
    <View style={{ height: Sizes.dp20, borderLeftWidth: Sizes.dpHalf, borderColor: Colors.dividerLineColor }} />
    <IconFontView name="scan" size={Sizes.dp20} color={Colors.mainColor} />
  </KivView>
);
