/*
 * Shows the basics of the theme: a swatch for each distinct colour, one sentence in several text
 * styles, and an amount. The swatches are read from Colors itself, so a new colour appears without
 * a change here, whereas the text styles are a fixed list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { Sample } from "./sample";

/** Groups the names of colours that have the same value. */
function namesByColor(): [color: string, names: string][] {
  // A Map keeps the order in which the colours first occur. Values are compared as text, so the
  // same colour written in two ways gives two swatches.
  const names = new Map<string, string[]>();
  for (const [name, color] of Object.entries(Colors)) names.set(color, [...(names.get(color) ?? []), name]);
  // If a and b have the same value, they end up as one pair with the names "a，b". That makes the
  // colour unique in the result, which the swatches need for their keys.
  return [...names].map(([color, all]) => [color, all.join("，")]);
}

export const FoundationsSection = (): ReactNode => (
  <>
    <GridView crossAxisCount={2} crossAxisSpacing={Sizes.dp12} mainAxisSpacing={Sizes.dp8}>
      {namesByColor().map(([color, names]) => (
        <View key={color} style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
          <View
            style={{
              ...KIVStyles.halfDPBorder,
              width: Sizes.dp36,
              height: Sizes.dp36,
              borderRadius: Sizes.dp4,
              backgroundColor: color,
            }}
          />
          <KivText style={[TextStyles.t10NT2, { flex: 1 }]}>{names}</KivText>
        </View>
      ))}
    </GridView>
    <View style={{ height: Sizes.dp16 }} />
    {(["t22MM", "t18MT1", "t16MT1", "t16NT1", "t16NT2", "t14NT2", "t14NT3", "t12NT3"] as const).map((name) => (
      <Sample key={name} label={name}>
        <KivText style={TextStyles[name]}>反复咳嗽两周，夜间加重</KivText>
      </Sample>
    ))}
    <Sample label="金额">
      <TotalAmount amount={1286.5} />
    </Sample>
  </>
);
