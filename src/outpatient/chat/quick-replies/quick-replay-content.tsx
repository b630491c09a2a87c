/*
 * Draws the category bar above the scrolling replies of the chosen category. It holds no state:
 * the choice of a category and the taps on replies go to the caller, who decides what they mean
 * and passes the new `currentSelect`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BottomSheetCloseButton } from "@/base-ui/sheet/sheet-bars";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { CommonReplyCategory, CommonReplyMsg } from "../data/common-reply";
import { CategoryBar } from "./category-bar";

interface QuickReplayContentProps {
  categories: readonly CommonReplyCategory[];
  currentSelect: number;
  onCategoryChanged: (index: number) => void;
  onTap: (reply: CommonReplyMsg) => void;
  /** If given, each reply can be deleted. */
  onDeleteTap?: ((reply: CommonReplyMsg) => void) | undefined;
}

/** The replies of one category, and a bar to choose another one. */
export const QuickReplayContent = ({
  categories,
  currentSelect,
  onCategoryChanged,
  onTap,
  onDeleteTap,
}: QuickReplayContentProps): ReactNode => {
  // An index without a category counts as no replies: with no categories and `currentSelect` 0,
  // the empty view appears.
  const replies = categories[currentSelect]?.commonReplyMsgs ?? [];
  // The scroll view has `currentSelect` as its key, so another category mounts a new one that
  // doesn't keep the old scroll position. The delete button stands beside the tappable text, not
  // inside it, so that deleting a reply doesn't also choose it. A reply without an id takes its
  // index as key.
  return (
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      <View style={{ paddingHorizontal: Sizes.listHorizontalMargin, paddingVertical: Sizes.dp12 }}>
        <CategoryBar categories={categories} currentSelect={currentSelect} onChange={onCategoryChanged} />
      </View>
      <KivScrollView key={currentSelect} style={{ flex: 1 }}>
        {replies.length === 0 && <KIVEmptyView tips="还没有快捷回复" />}
        {replies.map((reply, index) => (
          <View key={reply.id ?? index} style={{ ...KIVStyles.bottomLine, flexDirection: "row", alignItems: "center" }}>
            <KivView
              style={{ flex: 1, paddingHorizontal: Sizes.listHorizontalMargin, paddingVertical: Sizes.dp14 }}
              onClick={() => onTap(reply)}
            >
              <KivText style={TextStyles.t16NT1}>{reply.content}</KivText>
            </KivView>
            {onDeleteTap && <BottomSheetCloseButton onTap={() => onDeleteTap(reply)} />}
          </View>
        ))}
      </KivScrollView>
    </View>
  );
};
