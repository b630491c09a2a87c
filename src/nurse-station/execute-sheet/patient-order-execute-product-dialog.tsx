/*
 * Lets the nurse choose which items to execute and how often, and resolves with the changed
 * choice. The form is split into rows once; sections are grouped from those rows at each render,
 * so the boxes for one row, a section and everything act on the same objects. Each change goes
 * through `change`, which alters the rows and then asks for a new render. Confirming hands back
 * the form that was passed in, not a new one.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { IndeterminateCheckboxStatus, KivIndeterminateCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { Toast } from "@/base-ui/toast/toast";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import { CountInput } from "@/views/charge/count-input";
import {
  type ChoiceRow,
  type ChoiceSection,
  changeRow,
  type ExecuteProductMap,
  isChecked,
  isValid,
  mostOf,
  rowsOf,
  sectionsOf,
  statusOf,
} from "./execute-choice";

interface Props {
  form: ExecuteProductMap;
}

/** Asks which items are executed, and how often. The given choice is changed in place, so pass a copy. */
export class PatientOrderExecuteProductDialog extends BaseComponent<Props> {
  /**
   * Made once and then changed in place. The rows must go on sharing their usages with the form,
   * because `confirm` returns the form and never copies anything back from the rows.
   */
  private readonly rows = rowsOf(this.props.form);

  /** Answers the choice, or nothing when the nurse leaves. */
  static show(form: ExecuteProductMap): Promise<ExecuteProductMap | undefined> {
    return showBottomPanel<ExecuteProductMap>(<PatientOrderExecuteProductDialog form={form} />);
  }

  /**
   * The rows aren't component state, so nothing is redrawn without the explicit request. It comes
   * after the loop, so choosing a whole section renders once. A toggle passes no `count`, only the
   * input does.
   */
  private change(rows: readonly ChoiceRow[], change: { count?: number; checked: boolean }): void {
    for (const row of rows) changeRow(row, change);
    this.requestRender();
  }

  private confirm(): void {
    // With nothing chosen the button does nothing and the panel stays open.
    if (statusOf(this.rows) === IndeterminateCheckboxStatus.none) return;
    // A wrong count shows a warning and leaves the panel open too, so the choice isn't lost and
    // can be corrected.
    if (isValid(this.rows)) KIVNavigator.pop(this.props.form);
    else void Toast.show("执行次数必须大于0", { warning: true });
  }

  private renderCheckAll(rows: readonly ChoiceRow[], text: string): ReactNode {
    // The status is worked out from the rows given, so one method serves a section and the whole
    // list. A tap clears only if all are chosen: with 1 of 3 rows ticked, the first tap ticks all
    // 3 and the next one clears them.
    const checkStatus = statusOf(rows);
    const { none, all } = IndeterminateCheckboxStatus;
    return (
      <KivIndeterminateCheckbox
        text={text}
        textStyle={TextStyles.t14NT2}
        size={pxToDp(18)}
        check={checkStatus !== none}
        checkStatus={checkStatus}
        onChange={() => this.change(rows, { checked: checkStatus !== all })}
      />
    );
  }

  /**
   * Needs at least one row with at least one item, as the key is the id of the very first item. A
   * single row gets no 全选, since its own check mark does the same. Typing a count also ticks the
   * row, whereas a tap on the row only flips the tick.
   */
  private renderSection({ title = "诊疗项目", rows }: ChoiceSection): ReactNode {
    return (
      <SheetCard
        key={rows[0]!.items[0]!.id}
        title={title}
        caption={`${rows.length}项`}
        tools={rows.length > 1 && this.renderCheckAll(rows, "全选")}
      >
        {rows.map((row, index) => (
          <Row
            key={row.items[0]!.id}
            row={row}
            isFirst={index === 0}
            onToggle={() => this.change([row], { checked: !isChecked(row) })}
            onCount={(count) => this.change([row], { checked: true, count })}
          />
        ))}
      </SheetCard>
    );
  }

  override render(): ReactNode {
    // The box for everything appears from two sections on; with one section it would repeat that
    // section's 全选. Its number counts rows, so an infusion of two medicines adds one and not two.
    const sections = sectionsOf(this.rows);
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        {BottomSheetHelper.createTitle("选择执行项目", true, true)}
        <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          {sections.length > 1 && (
            <SheetCard>
              <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44 }}>
                {this.renderCheckAll(this.rows, `全部${this.rows.length}项`)}
              </View>
            </SheetCard>
          )}
          {sections.map((section) => this.renderSection(section))}
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({ onClick: () => this.confirm() })}
        <SafeAreaBottomView />
      </View>
    );
  }
}

interface RowProps {
  row: ChoiceRow;
  isFirst: boolean;
  onToggle: () => void;
  onCount: (count: number) => void;
}

function Row({ row, isFirst, onToggle, onCount }: RowProps): ReactNode {
  // The largest count the row allows, shown as what remains. With 3 left the nurse gets an input
  // limited to 3; with 1 left there is nothing to choose, and the count is plain text.
  const most = mostOf(row);
  const isChosen = isChecked(row);
  // The usages of a row are executed together, so the first one's count stands for all of them.
  const count = row.usages[0]!.count ?? 0;
  return (
    <KivView
      airTestKey={row.items[0]!.displayName}
      style={{
        ...KIVStyles.rowAlignCenter,
        ...(!isFirst && KIVStyles.topLine),
        gap: Sizes.dp12,
        minHeight: Sizes.dp48,
        paddingVertical: Sizes.dp8,
      }}
      onClick={onToggle}
    >
      <ChargeCheckMark isChecked={isChosen} isLocked={false} />
      <View style={{ flex: 1 }}>
        {row.items.map((item) => (
          <KivText key={item.id} style={TextStyles.t16NT1}>
            {item.displayName}
          </KivText>
        ))}
        <KivText style={TextStyles.t14NT3}>{joinTexts([row.items[0]!.teethText, `剩余${most}次`])}</KivText>
      </View>
      {most > 1 ? (
        <CountInput count={count} most={most} unit="次" onChange={onCount} />
      ) : (
        <KivText style={isChosen ? TextStyles.t16NT1 : TextStyles.t16NT3}>{`${count}次`}</KivText>
      )}
    </KivView>
  );
}
