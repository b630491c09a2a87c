/*
 * Draws the card for one treatment line, with its fields, herbs, points and actions. The card
 * keeps no amounts itself: it reads the line from its props and the form's settings from the bloc,
 * and each change goes back to the bloc as a request. When the grid of fields is complete, goOn
 * leads on to the search for herbs or points, depending on the kind of form.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import {
  ExternalMedicineAcuRequirementKeyboard,
  ExternalMedicineCountTypeKeyboard,
  ExternalMedicineFreqKeyboard,
  ExternalMedicineRequirementKeyboard,
} from "@/base-ui/widgets/medicine/usage-keyboards";
import { StockInfo } from "@/data/goods/goods-stock";
import { ExternalFreqOptions } from "@/data/medicine/external-treatment";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { LineRow } from "../invoice/page/prescription-lines";
import { FieldGrid, type LineField } from "../prescription-editor/cells/field-grid";
import { LineAction } from "../prescription-editor/cells/line-action";
import { countedByHand } from "./external-lines";
import { MedicineExternalAddPageBloc, SearchMode } from "./medicine-external-add-page-bloc";
import { AcuPointsGrid, PlasterHerbsGrid } from "./points-grid";

interface Props {
  formItem: PrescriptionFormItem;
  /**
   * Takes away the ways to add points, while amounts can still be edited and the line deleted.
   */
  disableAddPrescription: boolean;
}

/**
 * The argument is the number of decimals allowed: 0 for how often, 2 for amounts such as 1.25.
 */
const numberWith = (decimals: number) => [NumberOnlyFormatter(), PrecisionLimitFormatter(decimals)];
/**
 * A 0 reads as empty, the same as a missing amount.
 */
const text = (value: number | undefined): string => (value ? String(value) : "");
/**
 * Serves as the shown label and as the value compared in onChange, so it must match the text that
 * the count type keyboard hands back.
 */
const byHand = "手动计数";

/** One treatment: how often, with how much, on which points and, for a fresh plaster, from which herbs. */
export class MedicineAddPageExternalFormCardView extends BaseComponent<Props> {
  static override contextType = MedicineExternalAddPageBloc.Context;

  private readonly grid = createRef<FieldGrid>();

  private get bloc(): MedicineExternalAddPageBloc {
    return MedicineExternalAddPageBloc.fromContext(this.context);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The ref is filled only once the grid is mounted, so this can't happen earlier. The bloc
    // noted the keyId of a new line in added.
    if (this.bloc.takeAdded(this.props.formItem.keyId)) this.grid.current?.validInput();
  }

  /** Continues with the herbs or points after the amounts are filled in. */
  private readonly goOn = (): void => {
    const { bloc } = this;
    const { formItem: line, disableAddPrescription } = this.props;
    // A self-prepared form asks for herbs and stops there; points are asked for on other forms
    // only. A search opens just when the list is still empty, so completing the fields again
    // doesn't interrupt a filled line.
    if (bloc.currentState.formDetail.isSelfPrepared) {
      if (!line.externalGoodsItems?.length) bloc.requestChangeToAddAcuPoint(line, SearchMode.chineseMedicine);
    } else if (!line.acupoints?.length && !disableAddPrescription) {
      bloc.requestChangeToAddAcuPoint(line, SearchMode.acuPoints);
    }
  };

  private fields(): LineField[] {
    const { bloc } = this;
    const { formItem: line } = this.props;
    const { dosage = "", freq = "", externalUnitCount, unit, unitCount, goodsInfo, specialRequirement = "" } = line;
    // A value found among the options is shown by its name; any other is shown as it stands.
    const frequency = ExternalFreqOptions.find(({ en }) => en === freq)?.name ?? freq;
    // Any billing type but countedByHand, undefined included, reads as counting by points.
    const countType = line.billingType === countedByHand ? byHand : "按穴位计数";
    const Requirement = bloc.currentState.formDetail.isTieFu
      ? ExternalMedicineRequirementKeyboard
      : ExternalMedicineAcuRequirementKeyboard;
    // Shared by the amount for a point and the total: both are in the line's one unit, so changing
    // it at either changes both.
    const onChangeUnit = (chosen: string) => bloc.requestChangeGoodsExternalUnit(line, chosen);
    const unitList = goodsInfo?.sellUnits ?? [];
    return [
      {
        name: "次数",
        value: dosage,
        prefix: "次数",
        unit: "次",
        formatter: numberWith(0),
        customKeyboardBuilder: new NumberKeyboardBuilder(),
        // With true the typed value is stored as the dosage, how often the treatment is given. The
        // total below uses the same request with false.
        onChange: (value) => bloc.requestChangeGoodsInfoUnitCount(line, value, true),
      },
      {
        name: "频次",
        value: frequency,
        type: "select",
        customKeyboardBuilder: new ExternalMedicineFreqKeyboard(frequency),
        onChange: (value) => bloc.requestChangeMedicineUsageFreq(line, value),
      },
      {
        name: "每穴用量",
        value: text(externalUnitCount),
        prefix: "每穴",
        unit,
        formatter: numberWith(2),
        optional: true,
        customKeyboardBuilder: new NumberKeyboardBuilder({ selectUnit: unit, unitList, onChangeUnit }),
        onChange: (value) => bloc.requestChangeGoodsExternalUnitCount(line, value),
      },
      {
        name: "计数方式",
        value: countType,
        type: "select",
        optional: true,
        customKeyboardBuilder: new ExternalMedicineCountTypeKeyboard(countType),
        // The keyboard returns a label; any label but byHand means counting by points.
        onChange: (value) => bloc.requestChangeMedicineUsageBizExtension(line, value === byHand),
      },
      {
        name: "总量",
        value: text(unitCount),
        prefix: "总量",
        unit,
        formatter: numberWith(2),
        customKeyboardBuilder: new NumberKeyboardBuilder({ selectUnit: unit, unitList, onChangeUnit }),
        onChange: (value) => bloc.requestChangeGoodsInfoUnitCount(line, value, false),
      },
      {
        name: "备注",
        value: specialRequirement,
        type: "select",
        optional: true,
        customKeyboardBuilder: new Requirement(specialRequirement),
        onChange: (value) => bloc.requestChangeRequirementText(line, value),
      },
    ];
  }

  /**
   * Undefined means enough, or nothing known about the stock. An empty text still means too
   * little, only without a tip, so callers must compare with undefined and not test for truth.
   */
  private shortage(): string | undefined {
    const { goodsInfo, unit, unitCount } = this.props.formItem;
    const stock = goodsInfo?.stockInfo(unit, unitCount, 1);
    return stock && !stock.stockEnough ? (stock.tips ?? "") : undefined;
  }

  private readonly deleteLine = (): void => {
    // Ends typing first, while the input still belongs to an existing line.
    focusedInput.current?.blur();
    this.bloc.requestDeleteGoods(this.props.formItem);
  };

  override render(): ReactNode {
    const { bloc } = this;
    const { formItem: line, disableAddPrescription } = this.props;
    const { formDetail, showItemPrice } = bloc.currentState;
    // Prices that are switched off give an empty text, and priceOf isn't called.
    const price = showItemPrice ? KIVUtils.formatAmount(bloc.currentState.priceOf(line)) : "";
    const shortage = this.shortage();
    return (
      <View scrollName={line.keyId}>
        <SheetCard>
          <LineRow line={line} note="" amount={price} isFirst />
          <FieldGrid ref={this.grid} columns={3} fields={this.fields()} onComplete={this.goOn} />
          <View style={{ height: Sizes.dp8 }} />
          {formDetail.isSelfPrepared && <PlasterHerbsGrid line={line} bloc={bloc} />}
          <AcuPointsGrid line={line} bloc={bloc} canAdd={!disableAddPrescription} />
          <View style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.topLine, height: Sizes.dp44, gap: Sizes.dp20 }}>
            {!disableAddPrescription && (
              <LineAction name="选择穴位" onClick={() => bloc.requestModifyAcuPointList(line)} />
            )}
            {line.specialRequirement && (
              <LineAction name="取消备注" onClick={() => bloc.requestChangeRequirementText(line, "")} />
            )}
            <View style={{ flex: 1 }} />
            {shortage !== undefined && <StockNotEnoughTextView goodsStock={new StockInfo(false, shortage)} />}
            <LineAction name="删除" color={Colors.R2} onClick={this.deleteLine} />
          </View>
        </SheetCard>
      </View>
    );
  }
}
