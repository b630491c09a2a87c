/*
 * Shows a herbal prescription as a grid of herbs, followed by shortage hints, the usage and the
 * number of doses. HerbsCard works out the facts of all herbs first, because a single mark, tag or
 * differing kind changes the layout of the whole grid. Each Herb then draws one cell from its
 * facts. Taps go to the bloc as a changed selection, or through changeDoses as a new dose count.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen, SheetCard } from "@/base-ui/panel/sheet-card";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { oddKind } from "@/data/goods/goods-texts";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { isDispensable } from "../bloc/dispensing-choice";
import { changeDoses } from "./amount-dialogs";
import { dosesNote, herbsCaption, herbsOf, lineFacts } from "./line-facts";
import { Amount, ShortageHint } from "./medicine-row";
import { CardSummary } from "./select-all";
import { useSheetBloc } from "./sheet-context";

/** A herbal prescription: its herbs for one dose, and how many doses of them. */
export function HerbsCard({ form }: { form: DispensingForm }): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const herbs = herbsOf(form);
  // Facts and kinds are lists parallel to herbs and are read by the same index, so none of the
  // three may be filtered or sorted on its own.
  const facts = herbs.map((item) => lineFacts(state, item, false));
  // One herb that can still be ticked or unticked is enough to give the whole card check marks.
  // With none, the marks are left out and the rows become lower.
  const canChoose = facts.some(({ isLocked, isChecked }) => !isLocked && isChecked !== undefined);
  // With a single dose left there is nothing to choose, and an unknown count is taken as one.
  // Requiring a dispensable herb also gives changeDoses a line from which to take its limit.
  const canChangeDoses =
    state.canChoose && herbs.some((item) => isDispensable(item) && (item.remainingDoseCount ?? 1) > 1);
  // Empty for a herb of the prescription's own kind, so kinds.some(Boolean) below finds out
  // whether any herb differs.
  const kinds = herbs.map(({ productInfo }) => oddKind(productInfo, form.specification));
  // check marks and tags need the space of one column
  const columns = (canChoose || facts.some(({ tag }) => tag) || kinds.some(Boolean) ? 2 : 3) + (isWideScreen() ? 1 : 0);
  // A narrow screen has 3 columns for plain herbs and 2 with marks, tags or differing kinds; a
  // wide one has 4 or 3. The remainder of the index gives the column: with 3 columns, the herb at
  // index 3 starts a new row in column 0 and gets no line on its left.
  return (
    <SheetCard
      title={state.invoiceDetail?.titleOf(form)}
      caption={herbsCaption(form)}
      tools={<CardSummary forms={[form]} />}
    >
      <GridView crossAxisCount={columns} style={{ paddingVertical: Sizes.dp4 }}>
        {herbs.map((item, index) => (
          <View key={item.id} style={cellStyle(index % columns, columns)}>
            <Herb item={item} kind={kinds[index]!} {...facts[index]!} hasMark={canChoose} />
          </View>
        ))}
      </GridView>
      {facts.some(({ isShort }) => isShort) && (
        <View style={{ paddingBottom: Sizes.dp8, gap: Sizes.dp4 }}>
          {herbs
            .filter((_, index) => facts[index]!.isShort)
            .map((item) => (
              <ShortageHint key={item.id} item={item} name={item.displayName} />
            ))}
        </View>
      )}
      <View style={{ ...KIVStyles.topLine, flexDirection: "row", gap: Sizes.dp8, paddingVertical: Sizes.dp11 }}>
        <KivText style={[TextStyles.t14NT2, { flex: 1, lineHeight: Sizes.dp22 }]}>
          {joinTexts([form.__prescriptionUsageInfo, dosesNote(form)], "\n")}
        </KivText>
        <Amount
          text={`${form.doseCount ?? 1}剂`}
          onClick={canChangeDoses ? () => void changeDoses(bloc, form) : undefined}
        />
      </View>
    </SheetCard>
  );
}

/** A thin line separates the columns. */
const cellStyle = (column: number, columns: number): Style => ({
  paddingLeft: column > 0 ? Sizes.dp12 : 0,
  paddingRight: column < columns - 1 ? Sizes.dp12 : 0,
  borderLeftWidth: column > 0 ? Sizes.dpHalf : 0,
  borderColor: Colors.dividerLineColor,
});

/**
 * Takes over whatever lineFacts returns, because HerbsCard spreads those facts into the props. A
 * field added there arrives here as well.
 */
interface HerbProps extends ReturnType<typeof lineFacts> {
  item: DispensingFormItem;
  /** where it isn't that of the prescription */
  kind: string;
  /**
   * The same for all herbs of a card, even those without a mark of their own, so that the rows
   * keep one height.
   */
  hasMark: boolean;
}

/**
 * One cell of the grid. When space is short, kind and amount keep their full width, while the name
 * and the small note are cut to one line; the note has the higher shrink factor and so gives way
 * faster. The automatic margin pushes the amount to the right edge.
 */
function Herb({ item, kind, hasMark, name, amount, isChecked, isLocked, isShort, tag }: HerbProps): ReactNode {
  const bloc = useSheetBloc();
  // Empty if the herb has neither a special requirement nor a tag, and then no note is drawn.
  const minor = joinTexts([item.specialRequirement, tag], " ");
  return (
    <KivView
      airTestKey={name}
      style={{ ...KIVStyles.rowAlignCenter, height: hasMark ? Sizes.dp44 : Sizes.dp28 }}
      onClick={hasMark && !isLocked ? () => bloc.requestToggleItemSelect(item) : undefined}
    >
      {hasMark && isChecked !== undefined && (
        <View style={{ marginRight: Sizes.dp8 }}>
          <ChargeCheckMark isChecked={isChecked} isLocked={isLocked} />
        </View>
      )}
      <KivText style={[TextStyles.t16NT1, { flexShrink: 1 }]} numberOfLines={1}>
        {name}
      </KivText>
      {kind ? <KivText style={[TextStyles.t12NY2, { flexShrink: 0, marginLeft: Sizes.dp2 }]}>{kind}</KivText> : null}
      {minor ? (
        <KivText style={[TextStyles.t12NT3, { flexShrink: 2, marginLeft: Sizes.dp2 }]} numberOfLines={1}>
          {minor}
        </KivText>
      ) : null}
      <KivText
        style={[
          isShort ? TextStyles.t16NY2 : TextStyles.t16NT1,
          { flexShrink: 0, marginLeft: "auto", paddingLeft: Sizes.dp4 },
        ]}
      >
        {amount}
      </KivText>
    </KivView>
  );
}
