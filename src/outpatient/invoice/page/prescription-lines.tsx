/*
 * Draws the lines of western, infusion, herbal and external prescriptions. Each kind has its own
 * component, which takes the form and, except for herbs, splits its items into groups with
 * groupsOf. Those three hand each item to LineRow, while herbs are laid out in a grid of short
 * cells. Wording comes from the text helpers; here it is decided which marks, errors and titles
 * appear. LineOptions carries that choice from the caller, so the same lines serve for editing and
 * for reading.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { isWideScreen } from "@/base-ui/panel/sheet-card";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { ChargeFormItemStatus, ChargeFormStatus } from "@/charge/data/charge-codes";
import { oddKind, shortSpec } from "@/data/goods/goods-texts";
import type {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontSizes, TextStyles } from "@/theme/text-styles";
import { MedicineTitle } from "@/views/medicine-title";
import { SelfProvidedText } from "../../data/outpatient-constants";
import {
  amountOf,
  externalUsageText,
  groupsOf,
  herbAmountOf,
  herbalUsageText,
  infusedMedicineText,
  infusionUsageText,
  isMissing,
  isRepeated,
  medicineUsageText,
  missingHerb,
  missingParts,
  nameOf,
  plasterHerbsText,
  processingText,
  skinTestText,
} from "../../orders/line-texts";
import { isShortOfStock } from "../bloc/sheet-check";
import { TextWithErrorHint } from "./record-cells";

// The lines of a prescription, for the sheet and for whoever only reads one.

export interface LineOptions {
  /**
   * Receives the tapped line itself. Without it the lines can't be tapped.
   */
  onClick?: ((line: PrescriptionFormItem) => void) | undefined;
  /** whether to mark missing details, repeated medicines and what isn't in stock */
  check?: boolean | undefined;
  /** false: the clinic doesn't mark skin tests on this kind */
  showSkinTest?: boolean | undefined;
  /** the doctor's signature, at the end */
  signature?: ReactNode;
  /** A template or an earlier visit: its usage has a title, and whether the clinic has the herbs isn't known. */
  isPreview?: boolean | undefined;
}

/** How all of a prescription, or of a group, is taken. */
const UsageInfo = ({ title, text }: { title: string | false; text: string }): ReactNode =>
  text ? <KivText style={TextStyles.t14NT2}>{title ? `[${title}]  ${text}` : text}</KivText> : null;

interface RowProps {
  line: PrescriptionFormItem;
  /**
   * May be empty; the second line is then drawn only if there is an error or something for its
   * end.
   */
  note: string;
  amount: ReactNode;
  marks?: ReactNode;
  /** in red after the note */
  error?: string | undefined;
  /** at the right end of the second line */
  end?: ReactNode;
  /**
   * Leaves out the dividing line above, which the group or the card already provides.
   */
  isFirst?: boolean | undefined;
  onClick?: ((line: PrescriptionFormItem) => void) | undefined;
  children?: ReactNode;
}

/** Name and amount; below them how it is taken. */
export function LineRow({ line, note, amount, marks, error, end, isFirst, onClick, children }: RowProps): ReactNode {
  const { goodsInfo } = line;
  return (
    <KivView
      airTestKey={nameOf(line)}
      style={{
        ...(!isFirst && KIVStyles.topLine),
        justifyContent: "center",
        minHeight: Sizes.dp44,
        paddingVertical: Sizes.dp7,
      }}
      onClick={onClick && (() => onClick(line))}
    >
      <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
        <View style={{ flex: 1 }}>
          <MedicineTitle name={nameOf(line)} spec={goodsInfo && shortSpec(goodsInfo)}>
            {marks}
          </MedicineTitle>
        </View>
        <KivText style={[TextStyles.t16NT1, { flexShrink: 0 }]}>{amount}</KivText>
      </View>
      {note || error || end ? (
        <View style={{ flexDirection: "row", alignItems: "flex-end", gap: Sizes.dp8 }}>
          <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>
            {note}
            {error ? <TextWithErrorHint text={note ? `，${error}` : error} error /> : null}
          </KivText>
          {end}
        </View>
      ) : null}
      {children}
    </KivView>
  );
}

function SkinTestTag({ line }: { line: PrescriptionFormItem }): ReactNode {
  // An empty text means that the line has nothing to say about a skin test, and no tag is drawn.
  const text = skinTestText(line);
  if (!text) return null;
  // Only this exact result counts as positive. The colour then has three cases: R2 for positive,
  // G2 for another result, and Y2 as long as there is no result.
  const isPositive = line.astResult?.result === "阳性";
  const color = isPositive ? Colors.R2 : line.astResult?.result ? Colors.G2 : Colors.Y2;
  return <StatusTag text={text} color={color} />;
}

/**
 * Partial on purpose: a status that isn't listed gives undefined, which callers read as a line
 * that was left in the bill. A line without a status is looked up as unCharged and so gives
 * undefined too.
 */
const takenOutStates: Partial<Record<ChargeFormItemStatus, string>> = {
  [ChargeFormItemStatus.refunded]: "已退费",
  [ChargeFormItemStatus.chargeBack]: "已退单",
  [ChargeFormItemStatus.partRefund]: "部分退费",
};

/** What the cashier took out of the bill or paid back, as a text; undefined for all other lines. */
export const takenOutText = ({ chargeStatus }: PrescriptionFormItem): string | undefined =>
  takenOutStates[chargeStatus ?? ChargeFormItemStatus.unCharged];

/**
 * Kept apart from the other two states because herbs treat it differently: a partial refund
 * doesn't cross out the herb.
 */
export const isRefundedInPart = ({ chargeStatus }: PrescriptionFormItem): boolean =>
  chargeStatus === ChargeFormItemStatus.partRefund;

/** Marks a line that isn't paid although its form is. */
function TakenOutTag({ line, form }: { line: PrescriptionFormItem; form: PrescriptionWesternForm }): ReactNode {
  // Before the form as a whole is charged, the state of a single line says nothing special, so the
  // tag waits for that.
  const text = form.chargeStatus === ChargeFormStatus.charged && takenOutText(line);
  return text ? <StatusTag text={text} color={Colors.R2} /> : null;
}

/**
 * The marks that don't depend on where the lines are shown. Stock and self-provided medicines are
 * added by readMarks, which wraps this.
 */
export function medicineMarks(
  line: PrescriptionFormItem,
  form: PrescriptionWesternForm,
  options: LineOptions,
): ReactNode {
  // Skin tests are shown unless the caller passes false; leaving the option out means yes.
  // Repetition is checked against the items of the same form, and only when checking is on.
  const { check, showSkinTest = true } = options;
  return (
    <>
      <TakenOutTag line={line} form={form} />
      {showSkinTest && <SkinTestTag line={line} />}
      {check && isRepeated(line, form.prescriptionFormItems ?? []) && <StatusTag text="重复" color={Colors.Y2} />}
    </>
  );
}

/**
 * Shared by the tags of medicines and the marks of herbs, so that both kinds use the same words.
 */
const shortOfStock = "库存不足";

/** The marks outside the editor, where no pharmacy is named either. */
const readMarks = (line: PrescriptionFormItem, form: PrescriptionWesternForm, options: LineOptions): ReactNode => (
  <>
    {medicineMarks(line, form, options)}
    {line.isSelfProvided && <StatusTag text={SelfProvidedText} />}
    {options.check && isShortOfStock(form, line) && <StatusTag text={shortOfStock} color={Colors.Y2} />}
  </>
);

/**
 * Joins the missing parts into one phrase: two parts A and B give "A、B未填". A complete line gives
 * undefined and not an empty phrase, so LineRow adds no error.
 */
function missingText(line: PrescriptionFormItem): string | undefined {
  const missing = missingParts(line);
  return missing.length > 0 ? `${missing.join("、")}未填` : undefined;
}

/** What is given together stands behind one bracket. */
export const bracket = (): Style => ({
  borderLeftWidth: Sizes.dp2,
  borderColor: Colors.P3,
  paddingLeft: Sizes.dp10,
});

export function WesternLines({ form, ...options }: { form: PrescriptionWesternForm } & LineOptions): ReactNode {
  // Items that are given together form a group. The bracket is drawn only for groups of two or
  // more, as a single medicine has nothing to be joined with.
  const groups = groupsOf(form.prescriptionFormItems ?? []);
  return groups.map((group, groupIndex) => (
    <View key={groupIndex} style={{ ...(groupIndex > 0 && KIVStyles.topLine) }}>
      <View style={group.length > 1 ? { ...bracket(), marginVertical: Sizes.dp4 } : {}}>
        {group.map((line, index) => {
          // The signature belongs on the very last line only. With groups of two and one items,
          // that is groupIndex 1 and index 0.
          const isLast = groupIndex === groups.length - 1 && index === group.length - 1;
          return (
            <LineRow
              key={line.keyId ?? index}
              line={line}
              isFirst={index === 0}
              note={medicineUsageText(line)}
              amount={amountOf(line)}
              marks={readMarks(line, form, options)}
              error={options.check ? missingText(line) : undefined}
              end={isLast && options.signature}
              onClick={options.onClick}
            />
          );
        })}
      </View>
    </View>
  ));
}

/**
 * Differs from the western kind in that usage belongs to the group and stands above it, while each
 * line notes only what concerns that medicine. The bracket is therefore drawn around single
 * medicines too. The signature goes into the heading of the last group.
 */
export function InfusionLines({ form, ...options }: { form: PrescriptionWesternForm } & LineOptions): ReactNode {
  // The usage is read from the first line of each group, which relies on two things: a group is
  // never empty, and its lines share their usage. Group numbers are shown only when there is more
  // than one group.
  const groups = groupsOf(form.prescriptionFormItems ?? []);
  return groups.map((group, groupIndex) => (
    <View key={groupIndex} style={{ ...(groupIndex > 0 && KIVStyles.topLine), paddingVertical: Sizes.dp7 }}>
      <View style={{ flexDirection: "row", gap: Sizes.dp8, marginBottom: Sizes.dp4 }}>
        {groups.length > 1 && <KivText style={TextStyles.t14MT2}>{`第${groupIndex + 1}组`}</KivText>}
        <View style={{ flex: 1 }}>
          <UsageInfo title={!!options.isPreview && "用法"} text={infusionUsageText(group[0]!)} />
        </View>
        {groupIndex === groups.length - 1 && options.signature}
      </View>
      <View style={bracket()}>
        {group.map((line, index) => (
          <LineRow
            key={line.keyId ?? index}
            line={line}
            isFirst={index === 0}
            note={infusedMedicineText(line)}
            amount={amountOf(line)}
            marks={readMarks(line, form, options)}
            error={options.check ? missingText(line) : undefined}
            onClick={options.onClick}
          />
        ))}
      </View>
    </View>
  ));
}

interface HerbProps {
  line: PrescriptionFormItem;
  /**
   * Already formatted by the caller, because it depends on the form as well as on the line.
   */
  amount: string;
  /** what has to be seen at once: another kind than the prescription's, or a herb that the clinic doesn't have */
  mark: string;
}

/** Doses are given back of a whole formula, so that doesn't take out a single herb. */
const isTakenOut = (herb: PrescriptionFormItem): boolean => !!takenOutText(herb) && !isRefundedInPart(herb);

/**
 * Four texts share one narrow cell. The amount and the mark keep their width; the name and the
 * special requirement give way, the requirement with twice the shrink factor so that the name
 * stays readable longer. The automatic left margin pushes the amount to the right edge. A herb
 * that was refunded or charged back is crossed out, one refunded in part is not.
 */
const Herb = ({ line, amount, mark }: HerbProps): ReactNode => (
  <>
    <KivText
      style={[TextStyles.t16NT1, { flexShrink: 1 }, isTakenOut(line) && { textDecorationLine: "line-through" }]}
      numberOfLines={1}
    >
      {nameOf(line)}
    </KivText>
    {mark ? <KivText style={[TextStyles.t12NY2, { flexShrink: 0, marginLeft: Sizes.dp2 }]}>{mark}</KivText> : null}
    {line.specialRequirement ? (
      <KivText
        style={[
          TextStyles.t11NT4,
          { flexShrink: 2, fontSize: FontSizes.size11, lineHeight: Sizes.dp28, marginLeft: Sizes.dp2 },
        ]}
        numberOfLines={1}
      >
        {line.specialRequirement}
      </KivText>
    ) : null}
    <KivText style={[TextStyles.t16NT1, { flexShrink: 0, marginLeft: "auto", paddingLeft: Sizes.dp4 }]}>
      {amount}
    </KivText>
  </>
);

export function HerbalLines({ form, ...options }: { form: PrescriptionChineseForm } & LineOptions): ReactNode {
  const { onClick, check, signature, isPreview } = options;
  // A form without items still draws the usage below an empty grid.
  const herbs = form.prescriptionFormItems ?? [];
  // One mark for each herb, in the same order, so that the grid can look it up by index. They are
  // worked out before the grid because a single mark changes the layout of the whole: 5 columns
  // become 4 on a wide screen, and 3 become 2 on a narrow one.
  const marks = herbs.map((line) => {
    // The first reason that applies wins: a herb the clinic lacks, then one short of stock, then
    // one of another kind than the form's. A preview skips the first.
    if (!isPreview && isMissing(line)) return missingHerb;
    // Without checking, stock is not looked at and the kind decides alone.
    return check && isShortOfStock(form, line) ? shortOfStock : oddKind(line.goodsInfo, form.specification);
  });
  // marks need the space of one column
  const columns = (isWideScreen() ? 5 : 3) - (marks.some(Boolean) ? 1 : 0);
  // Kept in a variable because it is needed twice: a missing usage is replaced by a reminder, and
  // in a preview that reminder gets no title.
  const usage = herbalUsageText(form);
  return (
    <>
      <GridView crossAxisCount={columns} itemHeight={Sizes.dp28} style={{ paddingVertical: Sizes.dp4 }}>
        {herbs.map((line, index) => {
          // Position within the row, which decides on dividers and padding. With 3 columns, index
          // 4 is in column 1 and has a divider on the left and padding on both sides. The outer
          // columns have no padding at the edge, so the grid lines up with the text below.
          const column = index % columns;
          return (
            <KivView
              key={line.keyId ?? index}
              airTestKey={nameOf(line)}
              style={{
                flexDirection: "row",
                alignItems: "baseline",
                height: Sizes.dp28,
                paddingLeft: column > 0 ? Sizes.dp12 : 0,
                paddingRight: column < columns - 1 ? Sizes.dp12 : 0,
                borderLeftWidth: column > 0 ? Sizes.dpHalf : 0,
                borderColor: Colors.dividerLineColor,
              }}
              onClick={onClick && (() => onClick(line))}
            >
              <Herb line={line} amount={herbAmountOf(form, line)} mark={marks[index]!} />
            </KivView>
          );
        })}
      </GridView>
      <View style={{ ...KIVStyles.topLine, flexDirection: "row", gap: Sizes.dp8, paddingVertical: Sizes.dp6 }}>
        <View style={{ flex: 1 }}>
          <UsageInfo title={!!isPreview && !!usage && "用法"} text={usage || "用法未填"} />
          <UsageInfo title={!!isPreview && "加工"} text={processingText(form)} />
        </View>
        {signature}
      </View>
    </>
  );
}

export function AcuPoints({ line }: { line: PrescriptionFormItem }): ReactNode {
  // Points without a name are dropped first, so that they leave no gaps in the grid and a list of
  // nothing else draws no grid at all.
  const points = line.acupoints?.filter(({ name }) => name) ?? [];
  if (points.length === 0) return null;
  // A point with a position reads "position｜name"; without one the separator goes too, and only
  // the name is left.
  return (
    <GridView crossAxisCount={3} itemHeight={Sizes.dp24} crossAxisSpacing={Sizes.dp8} style={{ paddingTop: Sizes.dp2 }}>
      {points.map(({ name, position }, index) => (
        <KivText key={index} style={[TextStyles.t14NT1, { lineHeight: Sizes.dp24 }]} numberOfLines={1}>
          {[position, name].filter(Boolean).join("｜")}
        </KivText>
      ))}
    </GridView>
  );
}

/**
 * Of the options only onClick is used here, so no checks, stock marks or signature appear on this
 * kind. The points and the herbs of a plaster are passed to LineRow as children and end up below
 * the usage.
 */
export function ExternalLines({ form, onClick }: { form: PrescriptionExternalForm } & LineOptions): ReactNode {
  return groupsOf(form.prescriptionFormItems ?? []).map((group, groupIndex) => (
    <View key={groupIndex} style={{ ...(groupIndex > 0 && KIVStyles.topLine) }}>
      {group.map((line, index) => (
        <LineRow
          key={line.keyId ?? index}
          line={line}
          isFirst={index === 0}
          note={externalUsageText(line)}
          amount={amountOf(line)}
          marks={<TakenOutTag line={line} form={form} />}
          onClick={onClick}
        >
          <AcuPoints line={line} />
          {line.externalGoodsItems?.length ? (
            <KivText style={[TextStyles.t14NT2, { wordBreak: "keep-all" }]}>{plasterHerbsText(line)}</KivText>
          ) : null}
        </LineRow>
      ))}
    </View>
  ));
}
