/*
 * Lays out laboratory results as a list with a shaded heading and a row for each item. The raw
 * reference text of an item is used twice: once to decide the arrow and the emphasis of the
 * result, once to write the range out. The heading and the rows share one set of column styles, so
 * a width has to be changed only there.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { InspectionItem } from "../data/examination-report";
import { calRange, hintOf } from "./reference-range";

/**
 * With a basis of 0 the width depends on the share alone and not on the length of the text. The
 * shares add up to 320, so the name gets 140 / 320, a little under 44% of the row.
 */
const column = (flex: number, textAlign: Style["textAlign"] = "left"): Style => ({ flex, flexBasis: 0, textAlign });
const columns = { name: column(140), result: column(60), hint: column(40, "center"), range: column(80, "right") };

/** The results of a laboratory test, each beside what is normal. */
export const InspectionDataView = ({ items }: { items: readonly InspectionItem[] }): ReactNode => (
  <View>
    <View
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.listHorizontalPadding,
        height: Sizes.dp28,
        backgroundColor: Colors.whiteSmoke,
      }}
    >
      <KivText style={[TextStyles.t12NT2, columns.name]}>项目</KivText>
      <KivText style={[TextStyles.t12NT2, columns.result]}>结果</KivText>
      <KivText style={[TextStyles.t12NT2, columns.hint]}>提示</KivText>
      <KivText style={[TextStyles.t12NT2, columns.range]}>参考范围</KivText>
    </View>
    {items.map((item, index) => (
      <ResultRow key={item.id ?? index} item={item} />
    ))}
  </View>
);

const ResultRow = ({ item: { name, value, unit, ref } }: { item: InspectionItem }): ReactNode => {
  // Undefined for a normal result and for one that can't be compared, such as 阴性; both then look
  // the same, in the plain style with an empty hint.
  const hint = hintOf(value, ref);
  const resultStyle = hint ? TextStyles.t14NR2 : TextStyles.t14NT1;
  return (
    <View
      style={{
        ...KIVStyles.bottomLine,
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.listHorizontalMargin,
        minHeight: Sizes.dp48,
        paddingVertical: Sizes.dp8,
      }}
    >
      <KivText style={[TextStyles.t14NT1, columns.name]}>{name}</KivText>
      <KivText style={[resultStyle, columns.result]}>{value}</KivText>
      <KivText style={[resultStyle, columns.hint]}>{hint}</KivText>
      <View style={columns.range}>
        <KivText style={[TextStyles.t14NT2, { textAlign: "right" }]}>{calRange({ ref })}</KivText>
        {unit ? <KivText style={[TextStyles.t12NT2, { textAlign: "right" }]}>{unit}</KivText> : null}
      </View>
    </View>
  );
};
