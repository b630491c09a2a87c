/*
 * Edits the remark of a treatment in a bottom panel with one multiline input. Each change of the
 * text goes into medicineUsage.specialRequirement at once, and the finish button pops the same
 * object. What was typed therefore remains in the caller's usage even when the panel is closed in
 * another way.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { namedOption } from "@/base-ui/widgets/medicine/usage-options";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { PanelTitle } from "./panel-title";

interface Options {
  /** changed in place */
  medicineUsage: MedicineUsage;
}

/** The remark on a treatment, with room for all of it. */
export function TreatmentProjectEditPage({ medicineUsage }: Options): ReactNode {
  return (
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      <PanelTitle title="备注" onFinish={() => KIVNavigator.pop(medicineUsage)} />
      <KivTextInput
        multiline
        autoFocus
        defaultValue={medicineUsage.specialRequirement?.name}
        placeholder="请输入备注"
        maxLength={100}
        style={{ minHeight: pxToDp(100), marginHorizontal: Sizes.dp16 }}
        onChangeText={(text) => {
          // The input holds its own text after defaultValue has filled it, so this assignment
          // needs no new render.
          medicineUsage.specialRequirement = namedOption(text);
        }}
      />
    </View>
  );
}

TreatmentProjectEditPage.show = (options: Options): Promise<MedicineUsage | undefined> =>
  showBottomPanel(<TreatmentProjectEditPage {...options} />, { topMaskHeight: pxToDp(72) });
