import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface Props {
  /** of the opened folders, from the top down */
  names: readonly (string | undefined)[];
  /** `depth`: how many folders stay open */
  onClick: (depth: number) => void;
}

/** The opened folders. A tap on a name leads back to that folder. */
export const PathBar = ({ names, onClick }: Props): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      ...KIVStyles.bottomLine,
      flexWrap: "wrap",
      minHeight: Sizes.dp44,
      paddingHorizontal: Sizes.dp12,
      backgroundColor: Colors.white,
    }}
  >
    {names.map((name, index) => {
      const isLast = index === names.length - 1;
      return (
        <KivView
          key={index}
          style={{ ...KIVStyles.centerChild, height: Sizes.dp44, paddingHorizontal: Sizes.dp4 }}
          onClick={isLast ? undefined : () => onClick(index)}
        >
          <KivText style={isLast ? TextStyles.t14NT1 : TextStyles.t14NM}>{index > 0 ? `/ ${name}` : name}</KivText>
        </KivView>
      );
    })}
  </View>
);
