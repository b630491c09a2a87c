import { type ReactNode, useState } from "react";
import { Wheel } from "@/base-ui/host-views/wheel";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { AgeWheelHelper, PickerSheet, WheelRow } from "@/base-ui/pickers/wheel-sheet";
import { pxToDp } from "@/base-ui/utils/ui-utils";

/** Lets the user choose how a guardian is related to the patient. Returns the chosen label. */
export function GuardianTypePicker({
  options,
  defaultValue = options[0]?.label,
}: {
  /** at least one, unless there is a `defaultValue` */
  options: { label: string }[];
  defaultValue?: string | undefined;
}): ReactNode {
  const [relation, setRelation] = useState(defaultValue);
  return (
    <PickerSheet height={pxToDp(268)}>
      {AgeWheelHelper.creatTitleBar(() => KIVNavigator.pop(relation))}
      <WheelRow>
        <Wheel
          style={{ flex: 1, height: "auto" }}
          items={options.map(({ label }) => label)}
          initialIndex={options.findIndex(({ label }) => label === relation)}
          onSelectChanged={(_, label) => setRelation(label)}
        />
      </WheelRow>
    </PickerSheet>
  );
}
