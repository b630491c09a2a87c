/*
 * Offers the usual values of a prescription's usage fields as keys, so that they needn't be typed.
 * A concrete keyboard makes its list of options in `build` and hands it to `TagPanel` together
 * with the input and the field's present value. From there the panel does the work: it highlights
 * the present value, writes a tapped phrase into the input and ends the editing. Where the list
 * contains `otherOption`, that key lets the user type freely instead.
 */
import type { ReactNode } from "react";
import { ExternalConfig, ExternalFreqOptions, ExternalZhenJiuRequirement } from "@/data/medicine/external-treatment";
import { ChineseUsageItemInfo, Freq, MedicineUsageAst, Usage } from "@/data/medicine/usage-records";
import { ChineseMedicine, InfusionMedicine, WesternMedicine } from "@/data/medicine/usage-tables";
import { keyHeight, keySpacing } from "../../keyboards/keys";
import type { KeyboardBuilder, KivTextInput } from "../../text-input/kiv-text-input";
import { pxToDp } from "../../utils/ui-utils";
import { TagPanel } from "./tag-panel";
import { namedOption, optionsOf, otherOption, type UsageOption, westernFrequencies } from "./usage-options";

/** the last row is half visible, to show that there are more */
const visibleRows = 4.5;

/** A keyboard with the possible values of a usage field as keys. One tap fills the field and ends the editing. */
export abstract class MedicineUsageKeyboard implements KeyboardBuilder {
  readonly isChoice = true;

  /** `initial` is the field's present value */
  constructor(protected readonly initial?: UsageOption | string) {}

  /**
   * An implementation must pass `textInput` on in the panel's settings. Without it the panel would
   * take itself for a sheet, and a tap would close the page instead of filling the field.
   */
  abstract build(textInput: KivTextInput): ReactNode;

  keyboardHeight(): number {
    // Counts one gap above the first row and then a key with its gap for each row. If keys were 40
    // high and gaps 8, this would give 8 + 4.5 × 48 = 224. The number of options plays no part, as
    // the panel scrolls.
    return keySpacing + visibleRows * (keyHeight + keySpacing);
  }
}

export class WesternMedicineUsageKeyboard extends MedicineUsageKeyboard {
  build(textInput: KivTextInput): ReactNode {
    const usages = [...optionsOf(Usage, WesternMedicine.usage), namedOption(otherOption)];
    return TagPanel.createTagPanel(usages, 4, this.initial, "用法", { textInput });
  }
}

export class InfusionUsageKeyboard extends MedicineUsageKeyboard {
  build(textInput: KivTextInput): ReactNode {
    const usages = [...optionsOf(Usage, InfusionMedicine.usage), namedOption(otherOption)];
    return TagPanel.createTagPanel(usages, 4, this.initial, "用法", { textInput });
  }
}

/**
 * Adds no key for typed values, so the choice is limited to what the frequency table holds.
 */
export class WesternMedicineFreqKeyboard extends MedicineUsageKeyboard {
  build(textInput: KivTextInput): ReactNode {
    return TagPanel.createTagPanel(westernFrequencies(), 3, this.initial, "频率", { textInput });
  }
}

/**
 * Offers remarks in two columns, with the key for typed values after those from the table.
 */
export class WesternMedicineRemarkKeyboard extends MedicineUsageKeyboard {
  constructor(
    initial?: UsageOption | string,
    private readonly isShowSelfProvided = false,
  ) {
    super(initial);
  }

  build(textInput: KivTextInput): ReactNode {
    const remarks = [...optionsOf(ChineseUsageItemInfo, WesternMedicine.remarkList), namedOption(otherOption)];
    // This key comes last, even after the one for typed values. The push changes only the array
    // made above, not the table.
    if (this.isShowSelfProvided) remarks.push(namedOption("【自备】"));
    // The limit of 10 is for typed text: the panel passes it to `typeFreely`, but doesn't apply it
    // to a tapped phrase.
    return TagPanel.createTagPanel(remarks, 2, this.initial, "备注", { textInput, maxLength: 10 });
  }
}

export class WesternMedicineAstKeyboard extends MedicineUsageKeyboard {
  build(textInput: KivTextInput): ReactNode {
    const choices = optionsOf(MedicineUsageAst, WesternMedicine.astList);
    return TagPanel.createTagPanel(choices, 3, this.initial, "", { textInput });
  }
}

export class ChineseMedicineUsageDaysKeyboard extends MedicineUsageKeyboard {
  constructor(
    initial?: UsageOption | string,
    private readonly isAirPharmacy = false,
  ) {
    super(initial);
  }

  build(textInput: KivTextInput): ReactNode {
    const days = optionsOf(ChineseUsageItemInfo, ChineseMedicine.usageDays);
    // `optionsOf` returns a new array for each call, so the key isn't added to the shared table
    // and doesn't pile up when the keyboard is built again. With `isAirPharmacy`, only the days
    // from the table are offered.
    if (!this.isAirPharmacy) days.push(namedOption(otherOption));
    return TagPanel.createTagPanel(days, 4, this.initial, "服用天数", { textInput, maxLength: 10 });
  }
}

/**
 * Replaces the parent's list completely, but still passes an `instanceof` check for the parent.
 */
export class ExternalMedicineFreqKeyboard extends WesternMedicineFreqKeyboard {
  override build(textInput: KivTextInput): ReactNode {
    const frequencies = optionsOf(Freq, ExternalFreqOptions);
    return TagPanel.createTagPanel(frequencies, 3, this.initial, "", { textInput });
  }
}

export class ExternalMedicineCountTypeKeyboard extends WesternMedicineFreqKeyboard {
  override build(textInput: KivTextInput): ReactNode {
    // `map` also hands over the index and the array, which `namedOption` ignores because it has
    // one parameter. A second parameter there would change the result of these calls.
    const types = ["按穴位计数", "手动计数"].map(namedOption);
    return TagPanel.createTagPanel(types, 2, this.initial, "", { textInput });
  }
}

export class ExternalMedicineRequirementKeyboard extends MedicineUsageKeyboard {
  build(textInput: KivTextInput): ReactNode {
    // A label "4小时" becomes the key "贴敷4小时", and the field gets this whole text. The present value
    // needs the prefix too: a bare "4小时" would match no key and highlight the one for typed
    // values.
    const times = ExternalConfig.requirement.list.map(({ label }) => `贴敷${label}`);
    const options = [...times, otherOption].map(namedOption);
    return TagPanel.createTagPanel(options, 3, this.initial, "", { textInput, maxLength: 30 });
  }
}

export class ExternalMedicineAcuRequirementKeyboard extends MedicineUsageKeyboard {
  build(textInput: KivTextInput): ReactNode {
    // The names are used as they are here, without a prefix.
    const options = [...ExternalZhenJiuRequirement.map(({ name }) => name), otherOption].map(namedOption);
    return TagPanel.createTagPanel(options, 3, this.initial, "", { textInput, maxLength: 30 });
  }
}

/** The keyboard for the number of bags that a dose of granules is divided into. */
export class ChineseAirPharmacyKeLiKeyboard extends MedicineUsageKeyboard {
  build(textInput: KivTextInput): ReactNode {
    const counts = ["1", "2", "3", "4", "6"].map(namedOption);
    return TagPanel.createTagPanel(counts, 3, this.initial, "", { textInput });
  }

  /**
   * Five counts in three columns fill just two rows, so a fixed height replaces the one for 4.5
   * rows.
   */
  override keyboardHeight(): number {
    return pxToDp(200);
  }
}

/** The keyboard for the pharmacy from which a medicine comes. */
export class MultiplePharmacyTypeKeyboard extends MedicineUsageKeyboard {
  /**
   * Without a list the keyboard has no keys, so callers should pass the names of the pharmacies.
   */
  constructor(
    initial?: UsageOption | string,
    private readonly pharmacyList: readonly string[] = [],
  ) {
    super(initial);
  }

  build(textInput: KivTextInput): ReactNode {
    const pharmacies = this.pharmacyList.map(namedOption);
    // A panel that serves as a keyboard hides its title unless `isShowTitle` is set; otherwise the
    // title would only be an accessibility label.
    return TagPanel.createTagPanel(pharmacies, 2, this.initial, "药品来源", { textInput, isShowTitle: true });
  }
}
