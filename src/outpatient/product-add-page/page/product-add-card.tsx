/*
 * Draws one product of the list, either as a closed row or, while it is the bloc's focused item,
 * as entry fields with remark, teeth and actions. The card keeps no entered values of its own:
 * usage and open state are read from the bloc when needed, and changes go back as requests. After
 * mounting and after updates it also answers a pending wish for focus by moving the cursor to the
 * count field. Which fields appear depends on the product, on the doctor's usage method and on the
 * number of pharmacies.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import { MultiplePharmacyTypeKeyboard, WesternMedicineFreqKeyboard } from "@/base-ui/widgets/medicine/usage-keyboards";
import { KivToothView } from "@/base-ui/widgets/tooth/kiv-tooth-view";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { StockInfo } from "@/data/goods/goods-stock";
import { GoodsType } from "@/data/goods/goods-types";
import { TreatmentUsageMethod } from "@/data/medical-record/field-config";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { AcuPoints, LineRow } from "../../invoice/page/prescription-lines";
import { bargainLine } from "../../prescription-editor/cells/bargain-line";
import { FieldGrid, type LineField } from "../../prescription-editor/cells/field-grid";
import { LineAction } from "../../prescription-editor/cells/line-action";
import { TreatmentProjectEditPage } from "../../prescription-editor/usage-dialogs/treatment-project-edit-page";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { ProductAddPageBloc } from "../bloc/product-add-page-bloc";
import { allowsDecimals, isCarriedOut } from "../bloc/product-usage";
import { ProductRow } from "./product-row";

interface Props {
  medicine: GoodsInfo;
  /** for the widest quadrant of all products' teeth */
  toothWidth: number;
}

/**
 * Serves as the field's name, as the `next` target of the days field and as the argument of the
 * grid's focus call, so all three have to share this constant.
 */
const count = "总量";
/** removes the chosen pharmacy */
const nowhere = "不指定";
/**
 * Undefined becomes an empty field, whereas 0 is shown as "0".
 */
const text = (value: number | undefined): string => (value === undefined ? "" : String(value));
/**
 * Builds formatters for digits with a limit on decimals: 0 admits whole numbers, 2 admits entries
 * such as 1.25.
 */
const numberWith = (decimals: number) => [NumberOnlyFormatter(), PrecisionLimitFormatter(decimals)];

/** A product, shown as two lines of text, or as fields after a tap. */
export class ProductAddCardPage extends BaseComponent<Props> {
  static override contextType = ProductAddPageBloc.Context;

  private readonly grid = createRef<FieldGrid>();

  private get bloc(): ProductAddPageBloc {
    return ProductAddPageBloc.fromContext(this.context);
  }
  private get usage(): MedicineUsage {
    // The empty usage is a stand-by for drawing when the state has none for this product. It is
    // made anew on each access and not stored, so writing to it would change nothing in the bloc.
    return this.bloc.currentState.usageOf(this.props.medicine) ?? new MedicineUsage();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.takeFocus();
  }

  override componentDidUpdate(): void {
    // The wish for focus can arrive when the card is already mounted, so mounting alone is not
    // enough to catch it.
    this.takeFocus();
  }

  private get isOpen(): boolean {
    // Compares the objects and not their ids. The same product may be in the list twice, and then
    // only the tapped entry opens.
    return this.bloc.currentState.currentFocusItem === this.props.medicine;
  }

  private takeFocus(): void {
    const { pendingActiveFocusItem: pending } = this.bloc.currentState;
    // Only the open card may answer. A finished request is skipped, as later updates would
    // otherwise pull the cursor back to the count while the doctor types in another field.
    if (!this.isOpen || !pending || pending.finish) return;
    pending.resolve();
    this.grid.current?.focus(count);
  }

  private readonly open = (): void => this.bloc.requestFocusItem(this.props.medicine);

  private readonly close = (): void => {
    // The input is blurred before the bloc is told, while the fields are still on screen.
    focusedInput.current?.blur();
    this.bloc.requestContinueSearch(false);
  };

  private readonly delete = (): void => {
    focusedInput.current?.blur();
    this.bloc.requestDeleteMedicine(this.props.medicine);
  };

  // ------------------------------------------------------------ what is filled in

  private fields(): LineField[] {
    const { medicine } = this.props;
    // The order here is the order in the grid: course, count, pharmacy. Products that are carried
    // out get no pharmacy field.
    return [...this.courseFields(), this.countField(), ...(isCarriedOut(medicine) ? [] : this.pharmacyFields())];
  }

  private countField(): LineField {
    const { bloc } = this;
    const { medicine } = this.props;
    // The current unit decides the precision: two decimals where allowsDecimals agrees, otherwise
    // whole numbers. Choosing another unit on the keyboard therefore also changes what may be
    // typed after the next render.
    const { unit, unitCount } = this.usage;
    const onChangeUnit = (chosen: string) => bloc.requestModifyGoodsUnit(medicine, chosen);
    return {
      name: count,
      value: text(unitCount),
      prefix: "共",
      unit,
      formatter: numberWith(allowsDecimals(medicine, unit) ? 2 : 0),
      customKeyboardBuilder: new NumberKeyboardBuilder({
        selectUnit: unit,
        unitList: medicine.sellUnits,
        onChangeUnit,
      }),
      onChange: (value) => bloc.requestUpdateTreatmentAmount(medicine, value),
    };
  }

  /** The fields for how long a treatment goes on, depending on what the doctor wants to fill in. */
  private courseFields(): LineField[] {
    const { bloc } = this;
    const { medicine } = this.props;
    const { usageMethod } = bloc.currentState;
    // With no course fields the grid starts at the count.
    if (medicine.type !== GoodsType.treatment || usageMethod === TreatmentUsageMethod.NoUsage) return [];
    // A usage without supportInputDays falls back to an empty object, which leaves all three
    // values undefined and their fields blank.
    const { unit = "次", supportInputDays: { dailyDosage, days, freq } = {} } = this.usage;
    const isFull = usageMethod === TreatmentUsageMethod.FullUsage;
    // Both labels stand for the same dailyDosage; only the wording follows the method. The `next`
    // names lead through the grid: with full usage 频次, 每次数量, 天数, 总量, otherwise 每天数量, 天数, 总量. A
    // renamed field needs its `next` reference changed too.
    const daily = isFull ? "每次数量" : "每天数量";
    const frequency = freq?.name ?? freq?.en;
    const frequencyField: LineField = {
      name: "频次",
      value: frequency ?? "",
      type: "select",
      optional: true,
      next: daily,
      customKeyboardBuilder: new WesternMedicineFreqKeyboard(frequency),
      onChange: (value) => bloc.requestUpdateProductFreq(medicine, value),
    };
    const whole = {
      optional: true,
      formatter: numberWith(0),
      customKeyboardBuilder: new NumberKeyboardBuilder(),
    };
    return [
      ...(isFull ? [frequencyField] : []),
      {
        ...whole,
        name: daily,
        prefix: isFull ? "每次" : "每天",
        unit,
        next: "天数",
        value: text(dailyDosage),
        onChange: (value) => bloc.requestUpdateProductDailyDosage(medicine, value),
      },
      {
        ...whole,
        name: "天数",
        value: text(days),
        unit: "天",
        next: count,
        onChange: (value) => bloc.requestUpdateProductDays(medicine, value),
      },
    ];
  }

  private pharmacyFields(): LineField[] {
    const pharmacies = this.bloc.currentState.pharmacyInfoConfig?.filterNormalPharmacyList ?? [];
    // A single pharmacy leaves nothing to choose, so the field appears from two on.
    if (pharmacies.length < 2) return [];
    // Undefined when the usage's pharmacy is not in the list, which leaves the field empty.
    const present = pharmacies.find(({ no }) => no === this.usage.pharmacyInfo?.no)?.name;
    // The entry for removing is offered only when there is something to remove. With pharmacies A
    // and B and A chosen, the names are A, B, 不指定; with none chosen, just A and B.
    const names = [...pharmacies.map(({ name = "" }) => name), ...(present ? [nowhere] : [])];
    const choose = (chosen: string) => {
      const pharmacy = pharmacies.find(({ name }) => name === chosen);
      // 不指定 matches no pharmacy, so the request carries undefined and clears the choice. Any other
      // name that is not found is ignored.
      if (pharmacy || chosen === nowhere) this.bloc.requestModifyGoodsPharmacy(this.props.medicine, pharmacy);
    };
    const customKeyboardBuilder = new MultiplePharmacyTypeKeyboard(present, names);
    return [
      { name: "药房", value: present ?? "", type: "select", optional: true, customKeyboardBuilder, onChange: choose },
    ];
  }

  // ------------------------------------------------------------ drawing

  private shortage(): StockInfo | undefined {
    const { unit, unitCount } = this.usage;
    const stock = this.props.medicine.stockInfo(unit, unitCount, 1);
    // Undefined means enough stock, so callers can use the result both as the condition and as the
    // data to show.
    return stock.stockEnough ? undefined : stock;
  }

  override render(): ReactNode {
    const { medicine, toothWidth } = this.props;
    const { products } = this.bloc.currentState;
    // Filled afresh on each render from the product and its usage, so the closed row and the open
    // fields show the same figures.
    const line = OutpatientUtils.fillPrescriptionFromItem(new PrescriptionFormItem(), medicine, this.usage);
    if (this.isOpen) return this.renderFields(line);
    // A product counts as repeated when another entry has the same id; entries without an id are
    // left out. With ids 7, 7 and 8, both entries of 7 are marked.
    return (
      <View scrollName={medicine.keyId}>
        <ProductRow
          line={line}
          shortage={this.shortage()}
          isRepeated={products.some((other) => other !== medicine && !!other.id && other.id === medicine.id)}
          isFirst={products[0] === medicine}
          toothWidth={toothWidth}
          onClick={this.open}
        />
      </View>
    );
  }

  private renderFields(line: PrescriptionFormItem): ReactNode {
    const { bloc } = this;
    const { medicine } = this.props;
    const { products, showGoodPrice, canBargain } = bloc.currentState;
    const price = showGoodPrice ? KIVUtils.formatPrice(bloc.currentState.priceOf(medicine)) : "";
    const shortage = this.shortage();
    return (
      <View scrollName={medicine.keyId}>
        <LineRow line={line} note="" amount={price} isFirst={products[0] === medicine} onClick={this.close} />
        <FieldGrid
          ref={this.grid}
          columns={3}
          fields={this.fields()}
          onComplete={() => bloc.requestContinueSearch(true)}
        />
        {this.renderRemark()}
        {this.renderTeeth()}
        <AcuPoints line={line} />
        <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp20 }}>
          {medicine.type === GoodsType.treatment && !userCenter.clinic?.isDentistryClinic && (
            <LineAction name="穴位" onClick={() => bloc.requestSelectAcupuncturePoints(medicine)} />
          )}
          {canBargain && !!line.unitCount && (
            <LineAction name="议价" onClick={() => void bargainLine(bloc, line, medicine)} />
          )}
          <View style={{ flex: 1 }} />
          {shortage && <StockNotEnoughTextView goodsStock={shortage} />}
          <LineAction name="删除" color={Colors.R2} onClick={this.delete} />
        </View>
      </View>
    );
  }

  private readonly editRemark = async (): Promise<void> => {
    focusedInput.current?.blur();
    // The dialog receives a copy, so its edits stay out of the bloc's state. Only the remark is
    // taken from the answer, and closing without an answer changes nothing.
    const edited = await TreatmentProjectEditPage.show({ medicineUsage: JsonMapper.copy(this.usage) });
    // A remark that was removed is sent as an empty text, so the request still goes out and
    // replaces the old one.
    if (edited) this.bloc.requestUpdateTreatmentRemark(this.props.medicine, edited.specialRequirement?.name ?? "");
  };

  private renderRemark(): ReactNode {
    // A missing and an empty remark look alike: both show the hint in the paler style.
    const remark = this.usage.specialRequirement?.name;
    return (
      <KivView
        style={{
          justifyContent: "center",
          minHeight: Sizes.dp36,
          marginTop: Sizes.dp8,
          padding: Sizes.dp7,
          borderRadius: Sizes.dp4,
          backgroundColor: Colors.whiteSmoke,
        }}
        onClick={() => void this.editRemark()}
      >
        <KivText style={remark ? TextStyles.t16NT1 : TextStyles.t16NT3}>{remark || "备注"}</KivText>
      </KivView>
    );
  }

  private renderTeeth(): ReactNode {
    const { bloc } = this;
    const { medicine } = this.props;
    const { toothNos } = this.usage;
    const concernsTeeth = isCarriedOut(medicine) && userCenter.clinic?.isDentistryClinic;
    // Carried-out products in a dental clinic show this row even when empty, so teeth can be
    // entered. Elsewhere it appears only if teeth are already recorded, which keeps them visible
    // and editable.
    if (!concernsTeeth && !toothNos?.length) return null;
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, marginTop: Sizes.dp8 }}>
        <KivText style={TextStyles.t14NT2}>牙位</KivText>
        <KivToothView
          toothNos={toothNos}
          width={this.props.toothWidth}
          copyToothNos={bloc.options.params.canCopyToothList}
          onChange={(teeth) => bloc.requestModifyGoodsToothNos(medicine, teeth)}
        />
      </View>
    );
  }
}
