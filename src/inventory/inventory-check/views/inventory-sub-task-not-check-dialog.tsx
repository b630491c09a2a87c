/*
 * Lists the goods that have recorded stock but no count, and asks how they should be submitted.
 * Each choice has its own button and must be confirmed in a second dialog before the panel closes
 * with it. The panel only reports the choice; `settled` then turns it into the lines to submit.
 * The caller decides whether a new draft is offered as a third choice.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { ToolBar } from "@/base-ui/tool-bar/tool-bar";
import { KivToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar-button";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { OptionPanel } from "@/inventory/inventory-goods/options/option-panel";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { KIVStyles } from "@/theme/kiv-styles";
import { type CheckTaskGoodItem, kindsIn } from "../data/check-task-good-item";
import { batchName } from "./count-panel";

export enum InventorySubTaskNotCheckDialogAction {
  /**
   * This value is falsy, so a plain check for truth on an action would confuse it with no answer.
   */
  keep = 0,
  changZero = 1,
  generatingDraft = 2,
}
const { keep, changZero, generatingDraft } = InventorySubTaskNotCheckDialogAction;

/**
 * The object around the action keeps `keep` apart from undefined, which stands for a panel closed
 * without a choice.
 */
export interface InventorySubTaskNotCheckDialogResult {
  action: InventorySubTaskNotCheckDialogAction;
}

/**
 * The uncounted lines as they are submitted, depending on the user's choice. Lines without a count keep their stock.
 */
export const settled = (action: InventorySubTaskNotCheckDialogAction, lines: readonly CheckTaskGoodItem[]) =>
  lines.map((line) => (action === changZero ? line.counted({ packageCount: 0, pieceCount: 0 }) : line));

interface Props {
  /**
   * These should be the uncounted lines only, since the title and the list take them as they are.
   */
  goodsInfoList: readonly CheckTaskGoodItem[];
  canGenerateDraft?: boolean;
}

/** Asks what to do with goods that nobody has counted. */
export class InventorySubTaskNotCheckDialog extends BaseComponent<Props> {
  /** Doesn't ask if there are no such goods. */
  static async show(props: Props): Promise<InventorySubTaskNotCheckDialogResult | undefined> {
    // With nothing left to decide, the answer is the same as if the user had kept the stock, so
    // callers need no special case.
    if (props.goodsInfoList.length === 0) return { action: keep };
    return showBottomPanel(<InventorySubTaskNotCheckDialog {...props} />, { topMaskHeight: pxToDp(100) });
  }

  private renderChoice(text: string, question: string, action: InventorySubTaskNotCheckDialogAction): ReactNode {
    const choose = async () => {
      // Any other answer leaves the panel open, and the user can choose again.
      if ((await showQueryDialog("提示", question)) === DialogIndex.positive) closePageOf(this, { action });
    };
    return <KivToolBarButtonStyle2 text={text} onClick={() => void choose()} />;
  }

  override render(): ReactNode {
    // Unless `canGenerateDraft` is set, just the two choices that settle the stock at once are
    // offered: keeping it or setting it to 0.
    const { goodsInfoList, canGenerateDraft } = this.props;
    return (
      <OptionPanel title={`${kindsIn(goodsInfoList)}种商品未盘点`}>
        <HintBar text="以下商品有账面库存但未盘点，请选择处理方式" />
        <KivListView
          style={{ flex: 1 }}
          dataSource={goodsInfoList}
          renderRow={(line) => (
            <View style={KIVStyles.listHorizontalPadding}>
              <OrderLineView
                goods={line.goods}
                count={line.beforeStockDisplay}
                facts={[batchName(line)]}
                isLast={false}
              />
            </View>
          )}
        />
        <ToolBar>
          {this.renderChoice("保持账面数量", "确认未盘点商品保持账面数量并提交盘点吗？", keep)}
          {this.renderChoice("全部盘点为0", "确认未盘点商品盘点为0并提交盘点单吗？", changZero)}
          {canGenerateDraft &&
            this.renderChoice("生成重盘草稿", "确认未盘点商品生成重盘草稿并提交盘点单吗？", generatingDraft)}
        </ToolBar>
      </OptionPanel>
    );
  }
}
