/*
 * Shows the portions of a bloc in cards, one for each group, as rows for medicines or as a grid
 * with a shared number of doses for herbs. Nothing is stored here: ticks and counts are read from
 * the bloc's state, and taps and typed numbers go back to it as requests. On a whole sheet the
 * ticks are locked and the counts are plain text.
 */
import { View } from "@host";
import { memo, type ReactNode } from "react";
import { IndeterminateCheckboxStatus, KivIndeterminateCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { isWideScreen, SheetCard } from "@/base-ui/panel/sheet-card";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import { shortSpec } from "@/data/goods/goods-texts";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import { CountInput } from "@/views/charge/count-input";
import { MedicineTitle } from "@/views/medicine-title";
import type { DispensingFormItem } from "../data/dispensing-form-item";
import { checkOf } from "../sheet/bloc/dispensing-choice";
import { groupsOf, type Portion, type PortionGroup } from "./portions";
import type { PortionsBloc } from "./portions-bloc";

/** The lines of a sheet, each with a check and its count. */
export const PortionsView = ({ bloc }: { bloc: PortionsBloc }): ReactNode => (
  <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
    {groupsOf(bloc.currentState.portions).map((group) => (
      <SheetCard
        key={group.portions[0]!.item.id}
        title={group.title}
        caption={`${group.portions.length}${group.isHerbs ? "味" : "种"}`}
        tools={<SelectAll bloc={bloc} {...group} />}
      >
        {group.isHerbs ? <Herbs bloc={bloc} {...group} /> : <Medicines bloc={bloc} {...group} />}
      </SheetCard>
    ))}
  </KivScrollView>
);

type GroupProps = PortionGroup & { bloc: PortionsBloc };

/**
 * Returns the very items of the portions, because the bloc finds the lines to change by identity.
 */
const itemsOf = (portions: readonly Portion[]): DispensingFormItem[] => portions.map(({ item }) => item);

function SelectAll({ bloc, portions }: GroupProps): ReactNode {
  // With a single line the box would only repeat that line's own tick, and on a whole sheet
  // nothing can be changed.
  if (bloc.currentState.isWholeSheetOperateEnabled || portions.length < 2) return null;
  const checkStatus = checkOf(portions.filter(({ isChosen }) => isChosen).length, portions.length);
  // A press clears the group only if all of it is chosen. With 2 of 5 lines chosen it selects the
  // other 3 as well.
  const isAll = checkStatus === IndeterminateCheckboxStatus.all;
  return (
    <KivIndeterminateCheckbox
      text="全选"
      textStyle={TextStyles.t14NT2}
      size={pxToDp(18)}
      check={checkStatus !== IndeterminateCheckboxStatus.none}
      checkStatus={checkStatus}
      onChange={() => bloc.requestSelect(itemsOf(portions), !isAll)}
    />
  );
}

/**
 * The lock is read here and passed down as a prop. The bloc stays the same object, so a memoized
 * row couldn't tell from it that something has changed.
 */
const Medicines = ({ bloc, portions }: GroupProps): ReactNode =>
  portions.map((portion, index) => (
    <MedicineRow
      key={portion.item.id}
      bloc={bloc}
      {...portion}
      isFirst={index === 0}
      isLocked={bloc.currentState.isWholeSheetOperateEnabled}
    />
  ));

interface RowProps extends Omit<Portion, "form"> {
  bloc: PortionsBloc;
  isFirst: boolean;
  isLocked: boolean;
}

/**
 * The portion is spread into separate props, so memo compares the values and not the portion
 * object, which the bloc replaces with every change. A row is drawn again only if one of its own
 * values differs.
 */
const MedicineRow = memo(function MedicineRow(props: RowProps): ReactNode {
  const { bloc, item, packageName, count, most, isChosen, isFirst, isLocked } = props;
  const { productInfo: goods, displayName: name, unit = "" } = item;
  // A count can be typed only for a chosen line with more than 1 to choose from. Otherwise the row
  // shows text: the count if chosen, the highest count if not. A line set to 4 of 10 therefore
  // shows 10 while unticked, and 4 again once ticked, because selecting doesn't touch the count.
  const isEditable = isChosen && !isLocked && most > 1;
  // Entries that don't apply are undefined or false, and if none applies the line of notes is left
  // out.
  const notes = [packageName, item.isSelfProvided && "自备", isEditable && `最多${most}${unit}`];
  return (
    <KivView
      airTestKey={name}
      style={{
        ...KIVStyles.rowAlignCenter,
        ...(!isFirst && KIVStyles.topLine),
        gap: Sizes.dp12,
        minHeight: Sizes.dp48,
        paddingVertical: Sizes.dp6,
      }}
      onClick={isLocked ? undefined : () => bloc.requestSelect([item], !isChosen)}
    >
      <ChargeCheckMark isChecked={isChosen} isLocked={isLocked} />
      <View style={{ flex: 1 }}>
        <MedicineTitle name={name} spec={goods && shortSpec(goods)} />
        {notes.some(Boolean) && <KivText style={TextStyles.t14NT3}>{joinTexts(notes)}</KivText>}
      </View>
      {isEditable ? (
        <CountInput
          count={count}
          most={most}
          unit={unit}
          goods={goods}
          onChange={(typed) => bloc.requestUpdateCount([item], typed)}
        />
      ) : (
        <KivText style={isChosen ? TextStyles.t16NT1 : TextStyles.t16NT2}>
          {NumberUtils.formatMaxFixed(isChosen ? count : most) + unit}
        </KivText>
      )}
    </KivView>
  );
});

/** All chosen herbs have the same number of doses. */
function Herbs({ bloc, portions }: GroupProps): ReactNode {
  const isLocked = bloc.currentState.isWholeSheetOperateEnabled;
  const chosen = portions.filter(({ isChosen }) => isChosen);
  // Without a chosen herb the whole group is counted, so the row still shows a number of doses.
  // Math.max of an empty list would give -Infinity.
  const counted = chosen.length > 0 ? chosen : portions;
  // The highest limit among the herbs is offered. If one can have 5 doses and another 3, the input
  // goes up to 5, and the bloc then caps the second herb at 3.
  const most = Math.max(...counted.map((portion) => portion.most));
  // The counts can differ after such a cap, and the largest one is shown. Typing sends the number
  // for all herbs of the group, ticked or not, so a herb that is ticked later already has it.
  const count = Math.max(...counted.map((portion) => portion.count));
  // The doses are plain text while no herb is chosen, on a whole sheet, or if there is just one
  // dose. The amounts in the grid are those of the lines and don't change with the doses.
  const isEditable = chosen.length > 0 && !isLocked && most > 1;
  return (
    <>
      <GridView
        crossAxisCount={isWideScreen() ? 3 : 2}
        crossAxisSpacing={Sizes.dp24}
        style={{ paddingVertical: Sizes.dp4 }}
      >
        {portions.map(({ item, isChosen }) => (
          <KivView
            key={item.id}
            airTestKey={item.displayName}
            style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, height: Sizes.dp44 }}
            onClick={isLocked ? undefined : () => bloc.requestSelect([item], !isChosen)}
          >
            <ChargeCheckMark isChecked={isChosen} isLocked={isLocked} />
            <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
              {item.displayName}
            </KivText>
            {item.isSelfProvided && <KivText style={TextStyles.t12NT3}>自备</KivText>}
            <KivText style={TextStyles.t16NT1}>
              {NumberUtils.formatMaxFixed(item.unitCount ?? 0) + (item.unit ?? "")}
            </KivText>
          </KivView>
        ))}
      </GridView>
      <View style={{ ...KIVStyles.topLine, ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, minHeight: Sizes.dp48 }}>
        <KivText style={TextStyles.t16NT1}>剂数</KivText>
        <KivText style={[TextStyles.t14NT3, { flex: 1 }]}>{isEditable ? `最多${most}剂` : ""}</KivText>
        {isEditable ? (
          <CountInput
            count={count}
            most={most}
            unit="剂"
            onChange={(typed) => bloc.requestUpdateCount(itemsOf(portions), typed)}
          />
        ) : (
          <KivText style={TextStyles.t16NT1}>{`${count}剂`}</KivText>
        )}
      </View>
    </>
  );
}
