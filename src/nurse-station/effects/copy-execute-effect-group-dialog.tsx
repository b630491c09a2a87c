/*
 * Shows a sheet's past executions in a bottom panel as a list in which one record at a time can be
 * unfolded. The static method opens the panel and hands its caller a promise. Tapping a record's
 * header changes the id kept in the state, and the new render shows that record's effect groups
 * below its header. Tapping the copy button beside a group closes the panel with that group as the
 * promise's result. The records come from the props and are neither loaded nor changed here.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ExecuteEffectGroup, ExecuteRecordItem } from "../data/execute-records";
import { EffectGroupView } from "../records/effect-group-view";
import { executedLines, executorsText } from "../records/executed-items";

interface Props {
  /** the sheet's executions so far */
  executeDetailInfos?: readonly ExecuteRecordItem[] | undefined;
}

/** Lets the nurse choose an earlier effect to copy. */
export class CopyExecuteEffectGroupDialog extends BasePage<Props, { isSelectId: string }> {
  /**
   * Holds the id of the unfolded record. The first record of the list starts unfolded, and without
   * records the value is an empty string.
   */
  override state = { isSelectId: this.props.executeDetailInfos?.[0]?.id ?? "" };

  /** Nothing when it is closed. */
  static show(props: Props): Promise<ExecuteEffectGroup | undefined> {
    // The value given to the navigator's pop in `renderRecord` becomes the result of this promise,
    // so what is popped there has to stay an `ExecuteEffectGroup`.
    return showBottomPanel(<CopyExecuteEffectGroupDialog {...props} />, { topMaskHeight: pxToDp(200) });
  }

  override pageName(): string {
    return "执行历史";
  }
  override getAppBar(): ReactNode {
    return BottomSheetHelper.createTitleBar("执行历史");
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    // A missing list is treated like an empty one, so both lead to the empty view instead of the
    // scroll view.
    const { executeDetailInfos: records = [] } = this.props;
    return (
      <View style={KIVStyles.flex1}>
        {records.length > 0 ? (
          <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
            <View style={KIVStyles.listHorizontalMargin}>{records.map((record) => this.renderRecord(record))}</View>
          </KivScrollView>
        ) : (
          <KIVEmptyView tips="暂无执行记录" />
        )}
        <SafeAreaBottomView />
      </View>
    );
  }

  /**
   * Draws the header with names, time and executors, and below it the effect groups if the record
   * is unfolded. An unfolded record without effects gets a line saying so, which keeps the tap
   * from seeming to do nothing.
   */
  private renderRecord(record: ExecuteRecordItem): ReactNode {
    const { id = "", executeDate, effects = [] } = record;
    // Since the state holds a single id, unfolding one record folds the one that was open. Tapping
    // the open record stores an empty string and folds it again.
    const isExpanded = this.state.isSelectId === id;
    // Each executed line turns into its name and count, so two lines "A" with 2 and "B" with 1 are
    // shown as "A 2，B 1". The folded header cuts this to one line, the unfolded one shows it in
    // full.
    const names = executedLines(record).map(({ name, count }) => `${name} ${count}`);
    return (
      <View key={id} style={KIVStyles.bottomLine}>
        <KivView
          style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, paddingVertical: Sizes.dp12 }}
          continuousClick
          onClick={() => this.setState({ isSelectId: isExpanded ? "" : id })}
        >
          <View style={{ flex: 1 }}>
            <KivText style={TextStyles.t16NT1} numberOfLines={isExpanded ? undefined : 1}>
              {names.join("，")}
            </KivText>
            <KivText style={TextStyles.t14NT3}>
              {`${TimeUtils.formatDatetimeAsRecent(executeDate)}，${executorsText(record)}`}
            </KivText>
          </View>
          <IconFontView name={isExpanded ? "arrow-up-big" : "arrow-down-big"} size={Sizes.dp16} color={Colors.P1} />
        </KivView>
        {isExpanded && effects.length === 0 && (
          <KivText style={[TextStyles.t14NT3, { paddingBottom: Sizes.dp12 }]}>没有记录执行效果</KivText>
        )}
        {isExpanded &&
          effects.map((group, index) => (
            <View key={group.id ?? index} style={{ flexDirection: "row", paddingBottom: Sizes.dp12 }}>
              <View style={{ flex: 1 }}>
                <EffectGroupView group={group} showBottomLine={false} />
              </View>
              <KivView
                style={{ ...KIVStyles.centerChild, width: Sizes.dp56, height: Sizes.dp44 }}
                onClick={() => KIVNavigator.pop(group)}
              >
                <KivText style={TextStyles.t16NM}>复制</KivText>
              </KivView>
            </View>
          ))}
      </View>
    );
  }
}
