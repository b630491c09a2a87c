/*
 * Opens panels of usage phrases as sheets and resolves each promise with what the user picked. The
 * methods turn a table into options with optionsOf, let TagPanel draw them with the initial
 * option, and pass the panel to _showPanel, which frames it for the bottom of the screen. The
 * special requirements take another way and open through showModel. Where otherOption is appended,
 * the user can also type a phrase that the table lacks.
 */
import { View } from "@host";
import type { ReactElement } from "react";
import { ChineseUsageItemInfo, type Freq, Usage } from "@/data/medicine/usage-records";
import { ChineseMedicine, WesternMedicine } from "@/data/medicine/usage-tables";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { type InputDialogOptions, ShowInputDialog } from "../../dialog/input-dialog";
import { showBottomSheet, showModel } from "../../sheet/bottom-sheet";
import { SafeAreaBottomView } from "../../views/safe-area-view";
import { TagPanel } from "./tag-panel";
import { namedOption, optionsOf, otherOption, type UsageOption, westernFrequencies } from "./usage-options";

/**
 * Sheets with phrases for the usage of a medicine. They answer with the chosen one, or with undefined if the user
 * leaves.
 */
export class MedicineUsagePicker {
  static chooseWesternMedicineUsage(initial?: UsageOption): Promise<Usage | undefined> {
    // The extra option goes last, after the phrases of the table. A typed phrase comes back as a
    // record with a name only, while one from the table keeps its other fields, such as type 1 for
    // 静脉滴注.
    const usages = [...optionsOf(Usage, WesternMedicine.usage), namedOption(otherOption)];
    return _showPanel(TagPanel.createTagPanel(usages, 4, initial, "用法"));
  }

  static chooseWesternMedicineFreq(initial?: UsageOption): Promise<Freq | undefined> {
    return _showPanel(TagPanel.createTagPanel(westernFrequencies(), 3, initial, "频率"));
  }

  static chooseChineseMedicineUsage(initial?: UsageOption): Promise<ChineseUsageItemInfo | undefined> {
    const usages = [...optionsOf(ChineseUsageItemInfo, ChineseMedicine.usages), namedOption(otherOption)];
    return _showPanel(TagPanel.createTagPanel(usages, 4, initial, "用法"));
  }

  /**
   * The sheet of showModel carries the title here, so the panel gets an empty one. No otherOption
   * is added, which limits the answer to the phrases of the table.
   */
  static chooseChineseSpecialRequirement(initial?: UsageOption): Promise<ChineseUsageItemInfo | undefined> {
    const ways = optionsOf(ChineseUsageItemInfo, ChineseMedicine.specialRequirement);
    const view = TagPanel.createTagPanel(ways, 3, initial, "", { tagBgColor: Colors.whiteSmoke });
    return showModel({ title: "煎法", view, showRadius: true });
  }

  static chooseChineseMedicineDailyDosage(initial?: UsageOption): Promise<ChineseUsageItemInfo | undefined> {
    const dosages = [...optionsOf(ChineseUsageItemInfo, ChineseMedicine.dailyDosage), namedOption(otherOption)];
    return _showPanel(TagPanel.createTagPanel(dosages, 4, initial, "每日剂量"));
  }

  /** Asks the user to type a usage. */
  static async showCustomUsageDialog(
    settings: Pick<InputDialogOptions, "title" | "value" | "enableDefaultToolBar" | "maxLength">,
  ): Promise<ChineseUsageItemInfo | undefined> {
    const text = await ShowInputDialog.show({ ...settings, multiline: true });
    // Only undefined counts as leaving the dialog. An empty text would still become a record, with
    // an empty name.
    return text === undefined ? undefined : namedOption(text);
  }
}

/**
 * T is inferred from the return type of the calling method and isn't checked at run time, so the
 * options in the panel must already be records of that type.
 */
function _showPanel<T extends UsageOption>(panel: ReactElement): Promise<T | undefined> {
  // with a fractional radius, one side of the corner is drawn wrong on some devices
  const radius = Math.floor(Sizes.dp6);
  return showBottomSheet<T>(
    <View
      style={{
        flexShrink: 1,
        borderTopLeftRadius: radius,
        borderTopRightRadius: radius,
        backgroundColor: Colors.panelBg,
      }}
    >
      {panel}
      <SafeAreaBottomView bottomSafeAreaColor={Colors.panelBg} />
    </View>,
  );
}
