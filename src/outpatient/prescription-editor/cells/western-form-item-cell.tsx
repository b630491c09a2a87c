/*
 * Draws a medicine line either as a text summary or, while it is the focused item and groups
 * aren't being edited, as a grid of fields. Values, texts and actions are worked out from the form
 * item and the bloc's state at each drawing, and changes go back to the bloc as requests. When the
 * line takes the focus, the base class calls validInput, which starts the guided entry in the
 * grid; once no required field is left, the grid's onComplete tells the bloc to continue the
 * search. Subclasses change the line by overriding the protected methods.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { type LineOperation, StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import {
  MultiplePharmacyTypeKeyboard,
  WesternMedicineAstKeyboard,
  WesternMedicineFreqKeyboard,
  WesternMedicineRemarkKeyboard,
  WesternMedicineUsageKeyboard,
} from "@/base-ui/widgets/medicine/usage-keyboards";
import { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { StockInfo } from "@/data/goods/goods-stock";
import { PharmacyType } from "@/data/goods/goods-types";
import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import { WesternMedicine } from "@/data/medicine/usage-tables";
import { initPrescriptionPharmacyInfo } from "@/outpatient/data/medicine/default-pharmacy";
import { frequencyOf } from "@/outpatient/data/medicine/medicine-amount";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { OutpatientConst, SelfProvidedText } from "../../data/outpatient-constants";
import { bracket, LineRow, medicineMarks } from "../../invoice/page/prescription-lines";
import { amountOf, isRepeated, medicineUsageText, missingParts } from "../../orders/line-texts";
import { computedDosageUnit } from "../../utils/dosage-units";
import { bargainLine } from "./bargain-line";
import { FieldGrid, type LineField } from "./field-grid";
import { LineAction } from "./line-action";
import { LineSummary } from "./line-summary";
import { PrescriptionFormItemCell, type PrescriptionFormItemCellProps } from "./prescription-form-item-cell";

/**
 * The argument is the number of decimals allowed: 4 for the dosage, 2 for the total amount, 0 for
 * the days.
 */
const numberWith = (decimals: number) => [NumberOnlyFormatter(), PrecisionLimitFormatter(decimals)];
/**
 * Only undefined becomes empty. A 0 is shown as "0", which FieldGrid counts as filled.
 */
const text = (value: number | undefined): string => (value === undefined ? "" : String(value));

/** A medicine, shown as two lines of text, or as fields after a tap. A long press shows more actions. */
export class PrescriptionWesternFormItemCell<
  P extends PrescriptionFormItemCellProps = PrescriptionFormItemCellProps,
> extends PrescriptionFormItemCell<P> {
  /**
   * Set only while the fields are drawn; in the summary it is null.
   */
  private readonly grid = createRef<FieldGrid>();
  /**
   * Set only in the summary, where a long press opens its menu.
   */
  private readonly stockNotEnoughView = createRef<StockNotEnoughTextView>();

  /**
   * The base class calls this after a mount or an update, when the ref to a newly drawn grid is
   * already set. Without a grid nothing happens.
   */
  protected override validInput(): void {
    this.grid.current?.validInput();
  }

  /**
   * While groups are being edited, a tap changes the line's group instead of opening its fields.
   */
  private readonly open = (): void => {
    const { bloc } = this;
    const { formItem } = this.props;
    if (bloc.currentState.isEditGroup) bloc.requestUpdateWesternMedicineGroupIndex(formItem);
    else bloc.requestFocusItem(formItem);
  };

  private readonly showOperations = (): void => {
    if (!this.bloc.currentState.isEditGroup) void this.stockNotEnoughView.current?.showOperateTip();
  };

  /**
   * The blur comes first, so that the input can still finish its entry before the search takes
   * over. A completed grid passes true to the same request.
   */
  private readonly close = (): void => {
    focusedInput.current?.blur();
    this.bloc.requestContinueSearch(false);
  };

  // ------------------------------------------------------------ what is filled in

  protected fields(): LineField[] {
    // The order of the list is also the order of the guided entry: with the usage filled and the
    // frequency empty, it begins at 频次.
    const { bloc } = this;
    const { formItem: item } = this.props;
    const frequency = item.freq && (frequencyOf(item.freq).name ?? item.freq);
    return [
      {
        name: "用法",
        value: item.usage ?? "",
        type: "select",
        customKeyboardBuilder: new WesternMedicineUsageKeyboard(item.usage),
        onChange: (value) => bloc.requestUpdateWesternMedicineUsage(item, value),
      },
      {
        name: "频次",
        value: frequency ?? "",
        type: "select",
        customKeyboardBuilder: new WesternMedicineFreqKeyboard(frequency),
        // The text goes to the bloc as chosen; unlike in the infusion card, no code is looked up
        // here.
        onChange: (value) => bloc.requestUpdateWesternMedicineFreq(item, value),
      },
      this.dosageField(computedDosageUnit(item)),
      {
        name: "天数",
        value: text(item.days),
        unit: "天",
        formatter: numberWith(0),
        customKeyboardBuilder: new NumberKeyboardBuilder(),
        onChange: (value) => bloc.requestUpdateWesternMedicineDays(item, value),
      },
      this.amountField(),
      ...this.otherFields(),
    ];
  }

  /**
   * The units come in as a parameter, because an infused medicine takes them from another function
   * than a line with its own usage.
   */
  protected dosageField(unitList: string[]): LineField {
    const { bloc } = this;
    const { formItem: item } = this.props;
    const { dosage = "", dosageUnit } = item;
    // With this special unit there is no number: the unit itself is shown as the value, so the
    // field counts as filled even without a dosage.
    const isOpen = dosageUnit === OutpatientConst.dosageUsageProperty;
    const name = "每次用量";
    // Choosing the special unit ends the entry, as there is nothing to type. If the input is
    // empty, its onBlur doesn't move on, so goOn is called directly and takes the focus to the
    // next empty field.
    const onChangeUnit = (unit: string) => {
      bloc.requestUpdateDosageUnit(item, unit);
      if (unit !== OutpatientConst.dosageUsageProperty) return;
      focusedInput.current?.blur();
      void this.grid.current?.goOn({ name });
    };
    // Spreading false adds nothing, so the special unit isn't shown a second time behind the
    // value.
    return {
      name,
      value: isOpen ? dosageUnit : dosage,
      prefix: "每次",
      formatter: numberWith(4),
      ...(!isOpen && { unit: dosageUnit, showsEmptyUnit: true }),
      customKeyboardBuilder: new NumberKeyboardBuilder({ selectUnit: dosageUnit, unitList, onChangeUnit }),
      onChange: (value) => bloc.requestUpdateWesternDosageCount(item, value),
    };
  }

  protected amountField(): LineField {
    const { bloc } = this;
    const { formItem: item } = this.props;
    const { unit, unitCount, goodsInfo } = item;
    // The units in which the goods are sold take precedence; without goods information, or with an
    // empty list, the configured units are offered.
    const sellUnits = goodsInfo?.sellUnits ?? [];
    const unitList = sellUnits.length > 0 ? sellUnits : WesternMedicineConfigProvider.getConfig().unitStringList;
    const onChangeUnit = (chosen: string) => bloc.requestUpdateWesternAmountUnit(item, chosen);
    return {
      name: "总量",
      value: text(unitCount),
      prefix: "共",
      unit,
      showsEmptyUnit: true,
      formatter: numberWith(2),
      customKeyboardBuilder: new NumberKeyboardBuilder({ selectUnit: unit, unitList, onChangeUnit }),
      onChange: (value) => bloc.requestUpdateWesternAmountUnitCount(item, value),
    };
  }

  /**
   * All of these fields are optional, so the guided entry passes over them and can complete while
   * they are empty.
   */
  protected otherFields(): LineField[] {
    const { bloc } = this;
    const { formItem: item } = this.props;
    const { specialRequirement = "", ast } = item;
    // The line stores the value of the skin test and the field shows its name, or nothing if no
    // entry matches.
    const skinTest = WesternMedicine.astList.find(({ value }) => value === ast)?.name ?? "";
    const fields: LineField[] = [
      {
        name: "备注",
        value: specialRequirement,
        type: "select",
        optional: true,
        customKeyboardBuilder: new WesternMedicineRemarkKeyboard(specialRequirement),
        onChange: (value) => bloc.requestUpdateWesternRemark(item, value),
      },
      this.pharmacyField(),
    ];
    // a skin test can't be cancelled once it has a result
    if (!bloc.options.showAstCheck || item.astResult?.result) return fields;
    // Turns the name back into its value. A text that matches no entry gives undefined, the same
    // as the action 取消皮试.
    const onChange = (name: string) =>
      bloc.requestUpdateWesternMedicineAst(item, WesternMedicine.astList.find((entry) => entry.name === name)?.value);
    const customKeyboardBuilder = new WesternMedicineAstKeyboard(skinTest);
    return [
      ...fields,
      { name: "皮试", value: skinTest, type: "select", optional: true, customKeyboardBuilder, onChange },
    ];
  }

  /**
   * The field for where the medicine comes from: one of the clinic's pharmacies, the partner that dispenses the whole
   * prescription, or the patient.
   */
  private pharmacyField(): LineField {
    const { bloc } = this;
    const { formItem: item } = this.props;
    const { pharmacyType, selectPharmacyInfo: partner, pharmacyInfoConfig } = bloc.currentState;
    // Without a partner the clinic's own pharmacies are offered, whatever the type of the
    // prescription.
    const isOwn = pharmacyType === PharmacyType.normal || !partner;
    // Both cases give a list, so the lookups by number and by name below work the same for a
    // single partner.
    const pharmacies = isOwn ? (pharmacyInfoConfig?.filterNormalPharmacyList ?? []) : [partner];
    const { default: charged, noCharge } = DispensingFormItemsSourceItemType;
    // Being self-provided takes precedence over a pharmacy number. A number that isn't in the list
    // leaves the field empty.
    const present = item.isSelfProvided ? SelfProvidedText : pharmacies.find(({ no }) => no === item.pharmacyNo)?.name;
    const names = [...pharmacies.map(({ name = "" }) => name), SelfProvidedText];
    return {
      name: "药品来源",
      value: present ?? "",
      type: "select",
      optional: true,
      customKeyboardBuilder: new MultiplePharmacyTypeKeyboard(present, names),
      // A pharmacy's name moves the line to that pharmacy. Otherwise the self-provided text sends
      // noCharge, and a text that matches neither sends charged.
      onChange: (name) => {
        const pharmacy = pharmacies.find((one) => one.name === name);
        if (pharmacy) bloc.requestModifyMedicinePharmacy(item, pharmacy);
        else bloc.requestModifyMedicineSelfProvidedStatus(item, name === SelfProvidedText ? noCharge : charged);
      },
    };
  }

  /**
   * Used by the menu of the long press and by the row below the fields. Both add 删除 themselves, so
   * it isn't in this list.
   */
  private operations(): LineOperation[] {
    const { bloc } = this;
    const { formItem: item } = this.props;
    // A line without an amount, or with an amount of 0, can't be bargained over, nor can a
    // self-provided one.
    const canBargain = bloc.currentState.canBargain && !!item.unitCount && !item.isSelfProvided;
    // The second entry is only tested for being truthy, so values such as the remark can stand
    // there directly. An empty remark therefore offers no 取消备注.
    const offers: [text: string, isOffered: unknown, act: () => void][] = [
      ["逐项填写", item.goodsInfo, () => bloc.requestModifyEditMedicineUsage(item)],
      ["议价", canBargain, () => void bargainLine(bloc, item, item)],
      ["取消皮试", item.ast && !item.astResult?.result, () => bloc.requestUpdateWesternMedicineAst(item, undefined)],
      ["取消备注", item.specialRequirement, () => bloc.requestDeleteWesternRemark(item)],
    ];
    return offers.filter(([, isOffered]) => isOffered).map(([name, , handleClick]) => ({ text: name, handleClick }));
  }

  // ------------------------------------------------------------ drawing

  protected usageText(): string {
    return medicineUsageText(this.props.formItem);
  }

  /**
   * Overridden for infusions, where some parts are filled in for the whole group.
   */
  protected missing(): string[] {
    return missingParts(this.props.formItem);
  }

  /**
   * Undefined means that there is no shortage to show, while an empty string is a shortage without
   * an explanation. Callers therefore compare with undefined instead of testing the text.
   * Self-provided medicines aren't checked against the stock.
   */
  private shortage(): string | undefined {
    const { goodsInfo, unit, unitCount, isSelfProvided } = this.props.formItem;
    const stock = isSelfProvided ? undefined : goodsInfo?.stockInfo(unit, unitCount, 1);
    return stock && !stock.stockEnough ? (stock.tips ?? "") : undefined;
  }

  /**
   * Gives the number that the pharmacy tag gets for comparison with the line's own. Outside the
   * normal type it is the pharmacy of the whole form; otherwise it follows from the kind of goods
   * and the department.
   */
  private defaultPharmacyNo(): number | undefined {
    const { pharmacyType, formDetail, outpatientSheetDetail } = this.bloc.currentState;
    if (pharmacyType !== PharmacyType.normal) return formDetail?.pharmacyNo;
    const { typeId: initGoodsTypeId, customTypeId } = this.props.formItem.goodsInfo ?? {};
    const { departmentId } = outpatientSheetDetail ?? {};
    return initPrescriptionPharmacyInfo({ initGoodsTypeId, customTypeId, departmentId })?.no;
  }

  /**
   * Compared with undefined, so that a group number of 0 would still count as a group.
   */
  private get isGrouped(): boolean {
    return this.props.formItem.groupId !== undefined && this.bloc.currentState.isWesternPrescription;
  }

  override render(): ReactNode {
    const { formItem: item } = this.props;
    const { currentFocusItem, isEditGroup, formDetail, items } = this.bloc.currentState;
    // The comparison is by identity, so a copy of the focused item would be drawn as a summary.
    if (currentFocusItem === item && !isEditGroup) return this.renderFields();
    const group = item.groupId === undefined ? "不分组" : `第${item.groupId}组`;
    // LineSummary is memoised, so it gets plain values and a handler that stays the same object.
    // The missing parts are joined into a string because a new array would cause a redraw every
    // time. The skin test and the repetition are passed only so that a change in them redraws the
    // marks.
    return (
      <View onLongClick={this.showOperations}>
        <LineSummary
          line={item}
          form={formDetail!}
          note={this.usageText()}
          amount={amountOf(item)}
          group={isEditGroup ? group : undefined}
          missing={this.missing().join("、")}
          skinTest={item.ast}
          isRepeated={isRepeated(item, items)}
          isSelfProvided={item.isSelfProvided}
          pharmacyNo={item.pharmacyNo}
          defaultPharmacyNo={this.defaultPharmacyNo()}
          shortage={this.shortage()}
          isFirst={items[0] === item}
          isGrouped={this.isGrouped}
          onClick={this.open}
        />
        <StockNotEnoughTextView
          ref={this.stockNotEnoughView}
          hasOtherOperate
          tipContent={[...this.operations(), { text: "删除", handleClick: this.deleteItem }]}
        />
      </View>
    );
  }

  /**
   * The row on top shows the price in place of the amount, which has its own field here, and a tap
   * on it closes the fields. The scrollName is the same as in the summary, so the line can be
   * found by it in both forms.
   */
  private renderFields(): ReactNode {
    const { bloc } = this;
    const { formItem: item } = this.props;
    const { items, showGoodPrice, formDetail } = bloc.currentState;
    const shortage = this.shortage();
    const price = showGoodPrice ? KIVUtils.formatPrice(bloc.currentState.priceOf(item)) : "";
    return (
      <View scrollName={item.keyId} style={this.isGrouped ? bracket() : {}}>
        <LineRow
          line={item}
          note=""
          amount={price}
          marks={
            <>
              {medicineMarks(item, formDetail!, {})}
              {shortage !== undefined && <StockNotEnoughTextView goodsStock={new StockInfo(false, shortage)} />}
            </>
          }
          isFirst={items[0] === item}
          onClick={this.close}
        />
        <FieldGrid
          ref={this.grid}
          columns={3}
          fields={this.fields()}
          onComplete={() => bloc.requestContinueSearch(true)}
        />
        <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp16 }}>
          {this.operations().map(({ text: name, handleClick }) => (
            <LineAction key={name} name={name} onClick={handleClick} />
          ))}
          <View style={{ flex: 1 }} />
          <LineAction name="删除" color={Colors.R2} onClick={this.deleteItem} />
        </View>
      </View>
    );
  }
}
