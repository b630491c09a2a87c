/*
 * Shows the processing rows in a bottom sheet and answers through a promise. The rows write
 * straight into the process object of the options, and confirming pops that same object. Edits are
 * therefore in the caller's object even when the sheet is closed without confirming, so a caller
 * that wants to drop them has to pass a copy.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { ChinesePrescriptionProcessingInfoRsp } from "@/outpatient/data/prescription/prescription-forms";
import { KIVStyles } from "@/theme/kiv-styles";
import { checkProcess, type ProcessOptions, ProcessRows } from "./process-rows";

/** The sheet that asks how herbs are processed. */
export function ChinesePrescriptionProcessView(options: ProcessOptions): ReactNode {
  const { process } = options;
  const confirm = () => {
    // ends the typing, so that the typed number counts
    focusedInput.current?.blur();
    // An incomplete processing leaves the sheet open with the toast from checkProcess. With
    // isDecoction off, the check passes although no way is chosen.
    if (checkProcess(process)) KIVNavigator.pop(process);
  };
  return (
    <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
      {BottomSheetHelper.createTitleBar("加工")}
      <KivScrollView>
        <ProcessRows {...options} />
      </KivScrollView>
      {BottomSheetHelper.createBottomBar({ onClick: confirm })}
      <SafeAreaBottomView />
    </View>
  );
}

/** Answers with the confirmed processing; undefined when the sheet is closed. */
ChinesePrescriptionProcessView.show = (
  options: ProcessOptions,
): Promise<ChinesePrescriptionProcessingInfoRsp | undefined> =>
  showBottomSheet(<ChinesePrescriptionProcessView {...options} />);
