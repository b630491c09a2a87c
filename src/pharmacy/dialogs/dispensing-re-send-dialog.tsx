/*
 * Shows a question whose body lists the lines that can't come from their original batches, and
 * resolves with the calculation that the user accepts. A tap on such a line opens the batch sheet;
 * its choice is written into a copy of the current calculation, which goes to the service, and the
 * service's reply becomes the new state. The rows are derived from that state on each render, so a
 * line that the reply marks as `reDispenseByOriginBatch` disappears from the list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { NumberUtils } from "@/common-base-module/number-utils";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { DispensingFormItem } from "../data/dispensing-form-item";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import type { ReDispenseCheckDetail } from "../data/re-dispense-records";
import { DispensingReSendModifyDialog } from "./dispensing-re-send-modify-dialog";

interface Props {
  /** the first calculation */
  dispensingCheckDetail: ReDispenseCheckDetail;
}

interface State {
  /** the latest calculation */
  dispensingCheckDetail: ReDispenseCheckDetail;
  /**
   * True while the service calculates; confirming and tapping a line have no effect then.
   */
  loading: boolean;
}

/** Lines that can't be taken from their former batches. */
const movedItems = ({ dispensingSheetCalculateResult: plan }: ReDispenseCheckDetail): DispensingFormItem[] =>
  (plan?.dispensingForms ?? [])
    .flatMap((form) => form.dispensingFormItems ?? [])
    .filter(({ reDispenseByOriginBatch }) => !reDispenseByOriginBatch);

/** Asks whether to hand out returned medicines again, and from which batches. */
export class DispensingReSendDialog extends BaseComponent<Props, State> {
  /**
   * The prop only seeds the state; later calculations replace the state and leave the prop alone.
   */
  override state: State = { dispensingCheckDetail: this.props.dispensingCheckDetail, loading: false };

  /** Answers the calculation to go by. */
  static show(options: Props): Promise<ReDispenseCheckDetail | undefined> {
    return showDialog<ReDispenseCheckDetail>(<DispensingReSendDialog {...options} />);
  }

  /**
   * Cancelling closes the dialog without a value, even during a calculation. Confirming waits
   * until none is running, since the state would still hold the result from before the last change
   * of batches.
   */
  private readonly answer = (index: DialogIndex): void => {
    const { dispensingCheckDetail, loading } = this.state;
    if (index !== DialogIndex.positive) KIVNavigator.pop();
    else if (!loading) KIVNavigator.pop(dispensingCheckDetail);
  };

  /**
   * Takes a line from the rendered state, lets the user choose its batches and has the whole sheet
   * calculated again.
   */
  private async changeBatches(item: DispensingFormItem): Promise<void> {
    const dispenseBatches = await DispensingReSendModifyDialog.show({ formInfo: item });
    // Undefined means that nothing was saved. An empty array is truthy and would go on to the
    // calculation.
    if (!dispenseBatches) return;
    // The choice goes into a copy, because the state has to keep the former result in case the
    // calculation fails.
    const changed = JsonMapper.copy(this.state.dispensingCheckDetail);
    // `item` belongs to the rendered state, so its counterpart in the copy is looked up by id.
    const line = movedItems(changed).find(({ id }) => id === item.id);
    Object.assign(line!, { dispenseBatches });
    await this.calculateDispensingCheckDetail(changed);
  }

  /** Calculates the batches again. After a failure, the former result stays. */
  private async calculateDispensingCheckDetail(changed: ReDispenseCheckDetail): Promise<void> {
    this.setState({ loading: true });
    try {
      const { id = "", dispensingSheetCalculateResult } = changed;
      const detail = await PharmacyDataAgent.reDispenseDetailCalculate(id, dispensingSheetCalculateResult);
      // A reply without a detail leaves the former calculation in place, as an error does.
      if (detail) this.setState({ dispensingCheckDetail: detail });
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    // Reached after success and failure alike, because the catch doesn't rethrow. Without it the
    // dialog could only be cancelled.
    this.setState({ loading: false });
  }

  override render(): ReactNode {
    const { dispensingCheckDetail, loading } = this.state;
    const items = movedItems(dispensingCheckDetail);
    // With no moved lines this is false, and the dialog consists of the title and its buttons.
    const content = items.length > 0 && (
      <>
        <KivText style={[TextStyles.t14NT2, { textAlign: "center", paddingBottom: Sizes.dp8 }]}>
          以下药品不能按原批次发出
        </KivText>
        {items.map((item) => (
          <MovedItem key={item.id} item={item} onClick={loading ? undefined : () => void this.changeBatches(item)} />
        ))}
      </>
    );
    return Object.assign(new DialogBuilder(), {
      title: "是否需要重新发药",
      content,
      positive: "确定",
      negative: "取消",
      onClick: this.answer,
    }).buildBox();
  }
}

const MovedItem = ({ item, onClick }: { item: DispensingFormItem; onClick: (() => void) | undefined }): ReactNode => {
  // One text per batch: number A1 with 10 片 gives "批号A1 10片". When there are no batches, the row
  // shows the shortage text instead.
  const batches = item.dispenseBatches?.map(
    ({ batchNo = "", unitCount = 0, unit = "" }) => `批号${batchNo} ${NumberUtils.formatMaxFixed(unitCount)}${unit}`,
  );
  return (
    <KivView
      airTestKey={item.displayName}
      style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.topLine, gap: Sizes.dp8, paddingVertical: Sizes.dp11 }}
      onClick={onClick}
    >
      <View style={{ flex: 1 }}>
        <KivText style={TextStyles.t16NT1}>{item.displayName}</KivText>
        <KivText style={batches?.length ? TextStyles.t14NT2 : TextStyles.t14NY1}>
          {batches?.length ? batches.join("\n") : "库存不足"}
        </KivText>
      </View>
      <RightArrowView />
    </KivView>
  );
};
