/*
 * Draws the points and the herbs of a treatment line as a grid of cells, each with a name and a
 * field for its position or amount. The two exported grids choose what to list and whether a cell
 * for adding stands at the end, and share the same frame and cells. Nothing is changed here
 * directly: deleting, editing and adding go to the bloc as requests, together with the line or
 * entry concerned. A herb's field also plays a part in the search, since it takes the focus after
 * the herb was added and sends the doctor back to searching afterwards.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { type LineOperation, StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import type { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { AcuPointsItem, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { bothSides, isCounted } from "./external-lines";
import { type MedicineExternalAddPageBloc, SearchMode } from "./medicine-external-add-page-bloc";

// The points and herbs of a line. A tap on a name offers to take it away.

const wholeNumber = [NumberOnlyFormatter(), PrecisionLimitFormatter(0)];
/**
 * Herbs may have two decimals, such as 2.25; counted points take whole numbers.
 */
const amount = [NumberOnlyFormatter(), PrecisionLimitFormatter(2)];

interface CellProps {
  name: string;
  /**
   * What the tip offers after a tap on the name.
   */
  operations: LineOperation[];
  children?: ReactNode;
}

class NamedCell extends BaseComponent<CellProps> {
  /**
   * The tip is opened through this ref, by a tap anywhere on the name's part of the cell. The
   * children stand outside that part, so a tap on an amount doesn't open it.
   */
  private readonly tip = createRef<StockNotEnoughTextView>();

  override render(): ReactNode {
    const { name, operations, children } = this.props;
    return (
      <View style={cell()}>
        <KivView
          style={{ flex: 1, height: "100%", justifyContent: "center" }}
          onClick={() => void this.tip.current?.showOperateTip()}
        >
          <KivText style={TextStyles.t16NT1} numberOfLines={1}>
            {name}
          </KivText>
          <StockNotEnoughTextView ref={this.tip} hasOtherOperate tipContent={operations} />
        </KivView>
        {children}
      </View>
    );
  }
}

/**
 * A function, so the sizes are read when a cell is drawn and not when the module loads.
 */
const cell = () => ({ ...KIVStyles.rowAlignCenter, height: "100%", gap: Sizes.dp4, paddingHorizontal: Sizes.dp8 });

const AddCell = ({ text, onClick }: { text: string; onClick: () => void }): ReactNode => (
  <KivView style={cell()} onClick={onClick}>
    <IconFontView name="Plus" size={Sizes.dp16} color={Colors.mainColor} />
    <KivText style={TextStyles.t16NM}>{text}</KivText>
  </KivView>
);

interface GridProps {
  line: PrescriptionFormItem;
  bloc: MedicineExternalAddPageBloc;
}

/**
 * The negative margin of dp8 takes back the dp8 padding of a cell, which puts the names at the
 * card's own edge. `overflow: "hidden"` cuts off what sticks out because of it.
 */
const Grid = ({ bloc, children }: { bloc: MedicineExternalAddPageBloc; children: ReactNode }): ReactNode => (
  // the names stand below the treatment's, and no line is longer than the others of the card
  <View style={{ ...KIVStyles.topLine, overflow: "hidden" }}>
    <GridView
      crossAxisCount={bloc.currentState.arrangement ? 1 : 2}
      itemHeight={pxToDp(54)}
      showNetLine
      style={{ marginHorizontal: -Sizes.dp8 }}
    >
      {children}
    </GridView>
  </View>
);

/** `canAdd`: points can be added, too. */
export function AcuPointsGrid({ line, bloc, canAdd }: GridProps & { canAdd: boolean }): ReactNode {
  const { acupoints = [] } = line;
  // Without this, a line that has no points and can't get any would show an empty frame.
  if (acupoints.length === 0 && !canAdd) return null;
  return (
    <Grid bloc={bloc}>
      {acupoints.map((point, index) => (
        <NamedCell
          key={point.name ?? index}
          name={point.name ?? ""}
          operations={[{ text: "删除", handleClick: () => bloc.requestDeleteAcuPoint(line, point) }]}
        >
          <Position point={point} onChange={(position) => bloc.requestModifyAcuPointInfo(line, point, position)} />
        </NamedCell>
      ))}
      {canAdd && (
        <AddCell text="添加穴位" onClick={() => bloc.requestChangeToAddAcuPoint(line, SearchMode.acuPoints)} />
      )}
    </Grid>
  );
}

/** On which sides a point is treated, or how many there are. */
function Position({ point, onChange }: { point: AcuPointsItem; onChange: (position: string) => void }): ReactNode {
  // The position is text in both forms, a number such as "3" or a side, so the caller needs only
  // one `onChange`.
  const { name = "", position = "" } = point;
  if (isCounted(point))
    return (
      <CustomInput
        value={position}
        unit="处"
        formatter={wholeNumber}
        customKeyboardBuilder={new NumberKeyboardBuilder()}
        style={{ width: pxToDp(60) }}
        onBlur={(text) => {
          // An empty text and "0" both become 0 and are dropped, as is an unchanged number. With
          // "3" stored, leaving the field with "5" reports "5".
          if (Number(text) && text !== position) onChange(text);
        }}
      />
    );
  // Each tap switches between the two values. Anything other than `bothSides`, also a position not
  // yet set, becomes `bothSides` first.
  return (
    <KivView
      airTestKey={`${name}${position}`}
      continuousClick
      style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
      onClick={() => onChange(position === bothSides ? "单" : bothSides)}
    >
      <KivText style={TextStyles.t16NM}>{position}</KivText>
    </KivView>
  );
}

class HerbAmount extends BaseComponent<GridProps & { herb: ExternalGoodsItem }> {
  private readonly input = createRef<CustomInput>();
  /**
   * True from taking the focus until the next blur. Nothing drawn depends on it, so it is a plain
   * field and not state.
   */
  private isNew = false;

  override componentDidMount(): void {
    super.componentDidMount();
    this.takeFocus();
  }
  /**
   * Asked again after an update, because the cell may already be there when the bloc names its
   * herb as added.
   */
  override componentDidUpdate(): void {
    this.takeFocus();
  }

  private takeFocus(): void {
    const { bloc, herb } = this.props;
    if (!bloc.takeAdded(herb.keyId)) return;
    this.isNew = true;
    this.input.current?._textInput?.focus();
  }

  /**
   * The mark is cleared at the first blur, with or without an amount. Entering 12 for a new herb
   * goes on with the search; correcting it to 15 later doesn't, and neither does leaving the field
   * empty.
   */
  private readonly goOn = (text: string): void => {
    const { isNew } = this;
    this.isNew = false;
    if (isNew && text) this.props.bloc.requestContinueSearch();
  };

  override render(): ReactNode {
    // A missing amount shows as empty, while a 0 shows as "0". Each keystroke goes to the bloc,
    // whereas a counted point is reported only on blur.
    const { bloc, herb } = this.props;
    return (
      <CustomInput
        ref={this.input}
        value={herb.unitCount === undefined ? "" : String(herb.unitCount)}
        unit={herb.unit}
        formatter={amount}
        customKeyboardBuilder={new NumberKeyboardBuilder()}
        style={{ width: pxToDp(72) }}
        onChange={(text) => bloc.requestModifyMedicineUnitCount(herb, text)}
        onBlur={this.goOn}
      />
    );
  }
}

/** The herbs of which a plaster is made. */
export function PlasterHerbsGrid({ line, bloc }: GridProps): ReactNode {
  // Entries without a name aren't shown and don't count: if no others exist, the last cell reads
  // 添加贴敷药材.
  const herbs = line.externalGoodsItems?.filter(({ displayName }) => displayName) ?? [];
  return (
    <Grid bloc={bloc}>
      {herbs.map((herb) => (
        <NamedCell
          key={herb.keyId ?? herb.goodsId}
          name={herb.displayName}
          operations={[{ text: "删除", handleClick: () => bloc.requestDeleteMedicine(line, herb) }]}
        >
          <HerbAmount line={line} bloc={bloc} herb={herb} />
        </NamedCell>
      ))}
      <AddCell
        text={herbs.length > 0 ? "添加药材" : "添加贴敷药材"}
        onClick={() => bloc.requestChangeToAddAcuPoint(line, SearchMode.chineseMedicine)}
      />
    </Grid>
  );
}
