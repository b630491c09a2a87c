/*
 * Edits the usage of a single medicine in the guided dialog, with one page for western
 * prescriptions and one for infusions. Both write into the caller's medicineUsage and pop that
 * object when finished. They share the dosage step and a prescription line derived from the usage,
 * from which come the summary text and the units on offer. PrescriptionEditPage picks the page by
 * the type of the prescription.
 */
import type { ReactNode } from "react";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { namedOption, otherOption, westernFrequencies } from "@/base-ui/widgets/medicine/usage-options";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { WesternMedicine } from "@/data/medicine/usage-tables";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { TextStyles } from "@/theme/text-styles";
import { MedicineAddType, OutpatientConst } from "../../data/outpatient-constants";
import { infusedMedicineText, medicineUsageText } from "../../orders/line-texts";
import { computedDosageUnit, computedUsageUnitList } from "../../utils/dosage-units";
import { fillPrescriptionFromItem } from "../../utils/line-conversion";
import { GuidedDialog, type Step, showGuidedDialog, UsageSummary } from "./guided-dialog";

export interface ItemDialogOptions {
  medicine: GoodsInfo;
  /** changed in place */
  medicineUsage: MedicineUsage;
  /** whether a skin test can be requested */
  showAstCheck?: boolean | undefined;
}

/** The usage of one medicine. */
abstract class ItemDialog extends GuidedDialog<ItemDialogOptions> {
  protected override get title(): string {
    return this.props.medicine.displayName;
  }

  protected override result(): MedicineUsage {
    return this.props.medicineUsage;
  }

  /** as it would stand on the prescription */
  protected get line(): PrescriptionFormItem {
    // Built anew at each access, so the summary and the unit list follow a change at the next
    // render.
    return fillPrescriptionFromItem(new PrescriptionFormItem(), this.props.medicine, this.props.medicineUsage);
  }

  /**
   * The dosage is filled by a number or by the unmeasured unit alone, which needs none. Without
   * the isFilled passed here, choosing that unit would leave the step empty and the guide would
   * stop at it again.
   */
  protected dosageStep(unitList: string[]): Step {
    const { medicineUsage: usage } = this.props;
    // A usage may have no dosage yet; the empty object then leaves both values undefined.
    const { count, dosageUnit } = usage.dosage ?? {};
    const { dosageUsageProperty: unmeasured } = OutpatientConst;
    return this.countStep("每次用量", {
      value: count || undefined,
      unit: dosageUnit,
      unitList,
      decimals: 4,
      isFilled: !!count || dosageUnit === unmeasured,
      // Keeps the unit and replaces the dosage with a new object.
      onChanged: (typed) => this.change(usage, { dosage: { ...usage.dosage, count: typed } }),
      onChangeUnit: (unit) => {
        const isMeasured = unit !== unmeasured;
        // Between measured units the number stays and isn't converted: 2 of the old unit becomes 2
        // of the new one. The unmeasured unit drops it.
        this.change(usage, { dosage: { count: isMeasured ? usage.dosage?.count : undefined, dosageUnit: unit } });
        // Comes after the change on purpose: the blur ends the editing, and the check made then
        // must find the step already filled by the unit in order to go on.
        if (!isMeasured) focusedInput.current?.blur();
      },
    });
  }
}

/** How a western medicine is taken. */
export class MedicineWesternPrescriptionItemPage extends ItemDialog {
  static show(options: ItemDialogOptions): Promise<MedicineUsage | undefined> {
    return showGuidedDialog(<MedicineWesternPrescriptionItemPage {...options} />);
  }

  protected override renderSummary(): ReactNode {
    return <UsageSummary text={medicineUsageText(this.line)} />;
  }

  /**
   * The remark stands last because the guide ends at the last step even when it is filled. Moving
   * it forward would let a filled remark be skipped.
   */
  protected override steps(): Step[] {
    const { medicineUsage: usage } = this.props;
    return [
      this.choiceStep("用法", {
        options: [...WesternMedicine.usage, namedOption(otherOption)],
        columns: 4,
        value: usage.usage?.name,
        onChoose: ({ name }) => this.change(usage, { usage: { name } }),
      }),
      this.choiceStep("频次", {
        options: westernFrequencies(),
        columns: 3,
        value: usage.freq?.name,
        // Stores the whole option, whereas the dialog for an infusion group stores only its code.
        onChoose: (freq) => this.change(usage, { freq }),
      }),
      this.dosageStep(computedDosageUnit(this.line)),
      this.countStep("天数", {
        value: usage.days,
        unit: "天",
        decimals: 0,
        // 0 becomes undefined, so that no days of 0 stay in the usage.
        onChanged: (days) => this.change(usage, { days: days || undefined }),
      }),
      this.choiceStep("备注", {
        options: [...WesternMedicine.remarkList, namedOption(otherOption)],
        columns: 3,
        value: usage.specialRequirement?.name,
        onChoose: ({ name }) => this.change(usage, { specialRequirement: { name } }),
      }),
    ];
  }
}

/** How much of a medicine goes into an infusion, and whether it is tried on the skin first. */
export class MedicineInfusionPrescriptionEditPage extends ItemDialog {
  static show(options: ItemDialogOptions): Promise<MedicineUsage | undefined> {
    return showGuidedDialog(<MedicineInfusionPrescriptionEditPage {...options} />);
  }

  protected override renderSummary(): ReactNode {
    return <UsageSummary text={infusedMedicineText(this.line)} />;
  }

  protected override steps(): Step[] {
    const { showAstCheck, medicineUsage } = this.props;
    // The units come from computedUsageUnitList here, not from computedDosageUnit as on the
    // western page.
    const dosage = this.dosageStep(computedUsageUnitList(this.line));
    // A single step is both first and last, so the dialog opens on it and stays there after the
    // number is typed.
    if (!showAstCheck) return [dosage];
    const content = <ListSettingItem title="皮试" bottomLine endIcon={() => this.renderSkinTest()} />;
    return [dosage, { title: "皮试", isFilled: !!medicineUsage.ast, content }];
  }

  /** A skin test can't be cancelled once it has a result. */
  private renderSkinTest(): ReactNode {
    // Any result replaces the switch with text, so from then on ast can't be changed here. "阳性"
    // has a text style of its own.
    const { medicineUsage: usage } = this.props;
    const { result } = usage.astResult ?? {};
    if (result)
      return <KivText style={result === "阳性" ? TextStyles.t16NR2 : TextStyles.t16NT1}>{`皮试${result}`}</KivText>;
    // Switching on stores the value of the first entry in astList, and switching off clears ast.
    // Were the list empty, the switch would stay off.
    const [ordered] = WesternMedicine.astList;
    return (
      <KivSwitch
        checked={!!usage.ast}
        onChange={(on) => this.change(usage, { ast: on ? ordered?.value : undefined })}
      />
    );
  }
}

/** Opens the dialog that suits the kind of the prescription. */
export const PrescriptionEditPage = {
  // The type is split off, so the pages get just their own options. Any type other than infusion
  // opens the western page.
  show: ({ type, ...options }: ItemDialogOptions & { type: MedicineAddType }): Promise<MedicineUsage | undefined> =>
    type === MedicineAddType.infusion
      ? MedicineInfusionPrescriptionEditPage.show(options)
      : MedicineWesternPrescriptionItemPage.show(options),
};
