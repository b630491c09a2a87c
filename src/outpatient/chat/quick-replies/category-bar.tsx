/*
 * Draws a tag for each category in a row that wraps, and marks the one at `currentSelect`. It
 * keeps no state: a tap only reports the index, and the mark moves when the caller passes the new
 * one.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import type { CommonReplyCategory } from "../data/common-reply";

interface CategoryBarProps {
  categories: readonly CommonReplyCategory[];
  currentSelect: number;
  onChange: (index: number) => void;
}

/** The kinds of ready-made replies. */
export const CategoryBar = ({ categories, currentSelect, onChange }: CategoryBarProps): ReactNode => (
  <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, backgroundColor: Colors.white }}>
    {categories.map(({ type, name }, index) => (
      <KivTag key={type} text={name} checked={index === currentSelect} onClick={() => onChange(index)} />
    ))}
  </View>
);
