import { View } from "@host";
import type { ReactNode } from "react";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

/** Short labels in a row, one of them chosen. */
export const LabelChooseView = ({
  labels,
  selectIndex,
  onChanged,
}: {
  labels: readonly string[];
  selectIndex: number;
  onChanged: (index: number) => void;
}): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, paddingVertical: Sizes.dp12 }}>
    {labels.map((label, index) => (
      <KivTag
        key={label}
        text={label}
        checked={index === selectIndex}
        style={{ flex: 1, paddingHorizontal: 0 }}
        continuousClick
        onClick={() => onChanged(index)}
      />
    ))}
  </View>
);
