/*
 * Draws a column of category titles at the left and the caller's children in the space beside it.
 * It keeps no state: the chosen index comes in through the props, a tap on another title reports
 * that title's index, and the highlight moves when the parent renders again with the new index.
 * Choosing the children that match it is the parent's part too.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface TreeSelectProps {
  /** titles */
  categoryList: readonly string[];
  /** index; -1: none */
  selectCategory: number;
  /**
   * Isn't called for the category that is already chosen, because its row gets no click handler.
   */
  onCategoryChanged: (index: number) => void;
  /** for titles that are longer than five characters */
  categoryWidth?: number;
  /** the rows of the chosen category */
  children?: ReactNode;
}

/** Categories at the left, what belongs to the chosen one beside them. */
export const TreeSelect = (props: TreeSelectProps): ReactNode => {
  const { categoryList, selectCategory, onCategoryChanged, categoryWidth = Sizes.dp96, children } = props;
  return (
    <View style={{ flex: 1, flexDirection: "row" }}>
      <KivScrollView style={{ flex: 0, width: categoryWidth, backgroundColor: Colors.window_bg }}>
        {categoryList.map((title, index) => {
          // With -1 no index matches, so no row is highlighted and each of them can be tapped.
          const isChosen = index === selectCategory;
          return (
            <KivView
              key={title}
              style={{
                ...KIVStyles.centerChild,
                height: Sizes.listItemHeight,
                paddingHorizontal: Sizes.dp8,
                backgroundColor: isChosen ? Colors.white : Colors.transparent,
              }}
              onClick={isChosen ? undefined : () => onCategoryChanged(index)}
            >
              <KivText style={isChosen ? TextStyles.t16NM : TextStyles.t16NT1} numberOfLines={1}>
                {title}
              </KivText>
            </KivView>
          );
        })}
      </KivScrollView>
      <View style={{ flex: 1 }}>{children}</View>
    </View>
  );
};
