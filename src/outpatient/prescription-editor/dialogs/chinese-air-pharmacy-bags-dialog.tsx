/*
 * Opens a bottom sheet with one tag for each state and, for the states that come in bags, rows for
 * the bag counts and a remark. The component's state is the answer itself: it starts from the
 * usage, each input merges its part into it, and closing the sheet hands it to the promise from
 * show. A state without bags closes the sheet on the tap, while a bagged one waits for the bottom
 * bar and its check.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { Toast } from "@/base-ui/toast/toast";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { type BagCounts, bagsToBeginWith } from "@/outpatient/data/medicine/decoction-bags";
import type { ChinesePrescriptionUsage } from "@/outpatient/data/prescription/prescription-forms";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BagCountRows } from "@/views/processing/bag-count-rows";
import { bothFollow } from "@/views/processing/bag-rules";

export interface BagsOptions {
  chinesePrescriptionUsage: ChinesePrescriptionUsage;
  /** the states in which the pharmacy hands the medicine over */
  medicalStateList: readonly { medicalStatId: string; medicalStatName: string }[];
}

export interface Bags extends BagCounts {
  /** in `medicalStateList` */
  selectIndex: number;
  processRemark?: string | undefined;
}

/** Whether the medicine comes in bags. */
const isBagged = (state: string | undefined): boolean =>
  state === MedicineScopeId.keLi || state === MedicineScopeId.daiJian;

/** Asks in which state an outside pharmacy hands a medicine over, and in how many bags. */
export class ChineseAirPharmacyBagsDialog extends BaseComponent<BagsOptions, Bags> {
  static show(options: BagsOptions): Promise<Bags | undefined> {
    return showBottomSheet(<ChineseAirPharmacyBagsDialog {...options} />);
  }

  override state: Bags = initialBags(this.props);

  /**
   * A state without bags leaves nothing more to ask, so the tap answers at once. The new index is
   * merged into the popped object because setState need not have updated this.state by then. Bag
   * counts entered earlier stay in that answer, so a caller has to look at selectIndex before
   * using them.
   */
  private readonly changeMedicineStateId = (selectIndex: number): void => {
    const { medicalStatId } = this.props.medicalStateList[selectIndex]!;
    if (isBagged(medicalStatId)) this.setState({ selectIndex });
    else KIVNavigator.pop({ ...this.state, selectIndex });
  };

  /**
   * Undefined while no tag is chosen, since index -1 finds no entry; the bag rows and the bottom
   * bar are then left out.
   */
  private get chosenState(): string | undefined {
    return this.props.medicalStateList[this.state.selectIndex]?.medicalStatId;
  }

  private readonly _onConfirm = (): void => {
    // ends the typing, so that the typed number counts
    focusedInput.current?.blur();
    // Read after the blur, because ending the typing can still change the counts.
    const { processBagUnitCount, totalProcessCount } = this.state;
    // Both counts are required for daiJian alone; keLi may be confirmed without them. Zero counts
    // as missing like undefined, so 2.9 bags for a dose with a total of 0 shows the toast and
    // keeps the sheet open.
    const isIncomplete = this.chosenState === MedicineScopeId.daiJian && !(processBagUnitCount && totalProcessCount);
    if (isIncomplete) void Toast.show("不能为空", { warning: true });
    else KIVNavigator.pop(this.state);
  };

  override render(): ReactNode {
    const { medicalStateList, chinesePrescriptionUsage } = this.props;
    const { selectIndex, processRemark } = this.state;
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("药态")}
        <KivScrollView>
          <View style={{ flexDirection: "row", gap: Sizes.dp8, padding: Sizes.dp16 }}>
            {medicalStateList.map(({ medicalStatId, medicalStatName }, index) => (
              <KivTag
                key={medicalStatId}
                style={{ flex: 1, height: Sizes.dp36 }}
                text={medicalStatName}
                textNumberOfLines={1}
                value={index}
                checked={index === selectIndex}
                onClick={this.changeMedicineStateId}
              />
            ))}
          </View>
          {isBagged(this.chosenState) && (
            <>
              <BagCountRows
                {...this.state}
                doseCount={chinesePrescriptionUsage.count}
                rule={bothFollow}
                onChange={(counts) => this.setState(counts)}
              />
              <ListSettingEditItem
                title="备注"
                content={processRemark}
                contentHint="给药房的说明"
                maxLength={100}
                onChanged={(text) => this.setState({ processRemark: text })}
              />
            </>
          )}
        </KivScrollView>
        {isBagged(this.chosenState) && BottomSheetHelper.createBottomBar({ onClick: this._onConfirm })}
        <SafeAreaBottomView />
      </View>
    );
  }
}

function initialBags({ chinesePrescriptionUsage: usage, medicalStateList }: BagsOptions): Bags {
  const { medicineStateScopeId, processRemark } = usage;
  // Gives -1 when the usage has no state or one that isn't offered, so the sheet opens with no tag
  // checked.
  const selectIndex = medicalStateList.findIndex(({ medicalStatId }) => medicalStatId === medicineStateScopeId);
  return { selectIndex, processRemark, ...bagsToBeginWith(usage, usage) };
}
