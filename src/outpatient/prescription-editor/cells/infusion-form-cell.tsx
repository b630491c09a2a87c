/*
 * Draws one infusion group as a card: its shared usage, frequency, days and drip rate in a
 * FieldGrid, and below it a cell for each medicine of the group. The shared values are read from
 * the bloc's state under the group's number, and every change goes back to the bloc as a request
 * with that number. In the guided entry, a medicine first asks the card through fillInfusion
 * whether the days are missing. If they are, the focus goes to the card's grid, and goOn returns
 * it to the medicine when that grid is complete.
 */
import { View } from "@host";
import { type ReactNode, useContext, useRef } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { KivCardHeader } from "@/base-ui/panel/kiv-card-header";
import { CardTool, CardTools } from "@/base-ui/panel/sheet-card";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { UnitPanel } from "@/base-ui/text-input/panels";
import { InfusionUsageKeyboard, WesternMedicineFreqKeyboard } from "@/base-ui/widgets/medicine/usage-keyboards";
import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import { frequencyOf } from "@/outpatient/data/medicine/medicine-amount";
import { Sizes } from "@/theme/sizes";
import { infusedMedicineText, missingParts } from "../../orders/line-texts";
import { computedUsageUnitList } from "../../utils/dosage-units";
import { groupOf } from "../../utils/line-groups";
import { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";
import { freqNamed } from "../bloc/usage-rules";
import { FieldGrid, type LineField } from "./field-grid";
import { LineAction } from "./line-action";
import type { PrescriptionFormItemCellProps } from "./prescription-form-item-cell";
import { PrescriptionWesternFormItemCell } from "./western-form-item-cell";

interface InfusionItemProps extends PrescriptionFormItemCellProps {
  /**
   * Asks for missing details of the infusion. Answers whether there were any; the line's own fields come after them.
   */
  fillInfusion: () => boolean;
}

/** A medicine of an infusion. Its usage is that of the infusion. */
export class PrescriptionInfusionFormItemCell extends PrescriptionWesternFormItemCell<InfusionItemProps> {
  /**
   * If the days are missing, this cell leaves its own grid alone; the entry comes back when the
   * card's goOn requests the focus for the line again.
   */
  protected override validInput(): void {
    // the infusion's days come first, because the amount depends on them
    if (!this.props.fillInfusion()) super.validInput();
  }

  /**
   * Usage, frequency and days are left out, because the card's grid holds them once for the whole
   * group.
   */
  protected override fields(): LineField[] {
    return [this.dosageField(computedUsageUnitList(this.props.formItem)), this.amountField(), ...this.otherFields()];
  }

  protected override usageText(): string {
    return infusedMedicineText(this.props.formItem);
  }

  /**
   * Usage and frequency are reported as missing by no single medicine, since they belong to the
   * group: from 用法 and 总量 only 总量 would remain.
   */
  protected override missing(): string[] {
    const ofInfusion = ["用法", "频次"];
    return missingParts(this.props.formItem).filter((part) => !ofInfusion.includes(part));
  }
}

const wholeNumber = [NumberOnlyFormatter(), PrecisionLimitFormatter(0)];

interface InfusionProps {
  /**
   * Key into infusionFormUsageGroup, and the number that groupOf gives for the group's lines.
   */
  groupId: number;
  /** the field that adds a medicine */
  children?: ReactNode;
}

/** A whole infusion: how it is given, and its medicines. */
export function PrescriptionInfusionFormCell({ groupId, children }: InfusionProps): ReactNode {
  const bloc = BaseMedicineAddPageBloc.fromContext(useContext(BaseMedicineAddPageBloc.Context));
  // The hooks stand above the early return, so that their order stays the same whether or not the
  // group has an entry.
  const grid = useRef<FieldGrid>(null);
  const state = bloc.currentState;
  // Without an entry for the group nothing is drawn, neither its medicines nor the children.
  const usage = state.infusionFormUsageGroup.get(groupId);
  if (!usage) return null;
  const { ivgtt, ivgttUnit, days } = usage;
  // Shows the name of the stored frequency, or the stored text itself if it has no name.
  const frequency = usage.freq && (frequencyOf(usage.freq).name ?? usage.freq);
  // Only the days hold a medicine back, and 0 counts as missing. After the days, the grid finds
  // only the optional rate, so it completes even if usage or frequency is empty.
  const fillInfusion = () => {
    if (days) return false;
    grid.current?.focus("天数");
    return true;
  };
  // The state is read anew, because the grid calls this after a delay and the focused line may
  // have changed since the drawing. A line of another group is left alone.
  const goOn = () => {
    const { currentFocusItem: item } = bloc.currentState;
    if (item && groupOf(item) === groupId) bloc.requestFocusItem(item);
  };
  const change = (value: Parameters<typeof bloc.requestUpdateInfusionPrescriptionUsage>[1]) =>
    bloc.requestUpdateInfusionPrescriptionUsage(groupId, value);
  // The order matters: after an entry, FieldGrid looks for empty fields only behind the one just
  // filled.
  const fields: LineField[] = [
    {
      name: "用法",
      value: usage.usage ?? "",
      type: "select",
      customKeyboardBuilder: new InfusionUsageKeyboard(usage.usage),
      // A cleared field is stored as undefined, not as an empty string.
      onChange: (text) => change({ usage: text || undefined }),
    },
    {
      name: "频次",
      value: frequency ?? "",
      type: "select",
      customKeyboardBuilder: new WesternMedicineFreqKeyboard(frequency),
      // The keyboard works with names but the group stores the en code, so the name is looked up;
      // an unknown one gives undefined.
      onChange: (text) => change({ freq: freqNamed(text)?.en }),
    },
    {
      name: "天数",
      value: days ? String(days) : "",
      unit: "天",
      formatter: wholeNumber,
      customKeyboardBuilder: new NumberKeyboardBuilder(),
      // "7" gives 7, while "" and "0" both become undefined, which fillInfusion treats as missing.
      onChange: (text) => change({ days: Number(text) || undefined }),
    },
    {
      name: "滴速",
      value: ivgtt ? String(ivgtt) : "",
      optional: true,
      unit: ivgttUnit,
      formatter: wholeNumber,
      customKeyboardBuilder: new NumberKeyboardBuilder(),
      // Offers the configured rates with the unit attached; trim drops the trailing space if there
      // is no unit.
      customPanelBuilder: (input) => (
        <UnitPanel
          selectItem={undefined}
          unitList={WesternMedicineConfigProvider.getConfig().ivgtt.map((rate) => `${rate} ${ivgttUnit ?? ""}`.trim())}
          onChange={(option) => {
            // Reads the leading digits and ignores the unit behind them, so an option that starts
            // with "40 " gives 40.
            const rate = Number.parseInt(option, 10);
            input.setValue(String(rate));
            bloc.requestUpdateInfusionPrescriptionIvgtt(groupId, rate);
            // The rate is optional and has no next field, so this blur doesn't start goOn in the
            // grid.
            input.blur();
          }}
        />
      ),
      // A cleared field sends 0 here, and a rate of 0 is shown as an empty field.
      onChange: (text) => bloc.requestUpdateInfusionPrescriptionIvgtt(groupId, Number(text)),
    },
  ];
  return (
    <KivBasePanel
      panelStyle={{ marginHorizontal: Sizes.dp8, marginTop: Sizes.dp8 }}
      contentStyle={{ paddingHorizontal: Sizes.dp12 }}
    >
      <KivCardHeader title={`第${groupId}组`}>
        <LineAction name="逐项填写" onClick={() => bloc.requestModifyInfusionGroupUsage(groupId)} />
        <CardTools>
          <CardTool icon="trash" label={`删除第${groupId}组`} onClick={() => bloc.requestDeleteGroup(groupId)} />
        </CardTools>
      </KivCardHeader>
      <View style={{ paddingVertical: Sizes.dp8 }}>
        <FieldGrid ref={grid} columns={2} fields={fields} onComplete={goOn} />
      </View>
      {state.getPrescriptionItemListWithGroupId(groupId).map((item) => (
        <PrescriptionInfusionFormItemCell key={item.keyId} formItem={item} fillInfusion={fillInfusion} />
      ))}
      {children}
    </KivBasePanel>
  );
}
