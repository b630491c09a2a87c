/*
 * Shows the batches of one goods with tick boxes and quantities, and gives the chosen ones back to
 * the caller. The rules sit in the BatchChoice from the props: it keeps the ticks and counts, sums
 * them and names the fault. The page changes that object in place and renders again after each
 * change. Confirming pops the page with the entries only if there is no fault.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { OrderLineView } from "@/inventory/orders/sheet/order-sheet-views";
import { TickRow } from "@/inventory/orders/sheet/tick-views";
import { batchFacts, noBatch, piecesOf, piecesText } from "@/inventory/orders/take-out/take-out-rules";
import config from "@/language/config";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BatchCountRow } from "../batch-count-row";
import type { BatchEntry } from "../batch-counts";
import type { BatchChoice } from "./batch-choice";

interface Props {
  /**
   * Shared with the caller, not copied: ticks and counts changed here are changed in the caller's
   * object too, even if the user goes back.
   */
  choice: BatchChoice;
  canViewPrice: boolean;
}

/** The issuing side chooses the batches and quantities that it hands out. */
export class InventoryReceptionMedicineBatchPage extends BasePage<Props> {
  private readonly scrollView = createRef<KivScrollView>();

  /** Returns undefined if the user goes back. */
  static show(props: Props): Promise<BatchEntry[] | undefined> {
    return KIVNavigator.navigateToPage(<InventoryReceptionMedicineBatchPage {...props} />);
  }

  override getAppBarTitle(): string {
    return "选择批次";
  }

  private _chooseBatch(entry: BatchEntry): void {
    this.props.choice.toggle(entry);
    // The entry without a batch is the first one, so scrolling up shows it. Choosing it unticks
    // all the batches, since toggle lets only real batches be combined.
    if (!entry.batchId) this.scrollView.current?.scrollTo(0, 0);
    this.requestRender();
  }

  private confirm(): void {
    const { fault, chosen, goods } = this.props.choice;
    // A fault keeps the page open. Without one at least one piece is chosen, so the result isn't
    // empty; entries that were ticked but left without a quantity are dropped.
    if (fault) void Toast.show(fault, { warning: true });
    else KIVNavigator.pop(chosen.filter((entry) => piecesOf(goods, entry) > 0));
  }

  private renderEntry(entry: BatchEntry): ReactNode {
    const { goods, batches } = this.props.choice;
    const { batchId, limit, packageCostPrice = 0 } = entry;
    // False or undefined if there is no batch or prices are hidden, and then filtered out of the
    // facts.
    const price = batchId && this.props.canViewPrice && `进价${config.t("¥")}${KIVUtils.formatPrice(packageCostPrice)}`;
    // The entry without a batch has the limit of the whole stock, and the hint that goods expiring
    // soon go first replaces its price.
    const facts = [`可出库${piecesText(goods, limit)}`, price, !batchId && "效期近的先出"];
    return (
      <TickRow
        key={batchId ?? noBatch}
        isTicked={entry.selected}
        isLast={entry === batches.at(-1)}
        onClick={() => this._chooseBatch(entry)}
        details={
          <BatchCountRow goods={goods} entry={entry} errorHint="库存不足" onChanged={() => this.requestRender()} />
        }
      >
        <View style={{ paddingVertical: Sizes.dp10 }}>
          <KivText style={TextStyles.t16NT1}>{batchId ? batchFacts(entry).join("，") || "无批号" : noBatch}</KivText>
          <KivText style={TextStyles.t14NT3}>{facts.filter(Boolean).join("，")}</KivText>
        </View>
      </TickRow>
    );
  }

  override renderContent(): ReactNode {
    // asked and pieces are counted in pieces, so mixed units compare correctly. With 24 in a box
    // and 5 boxes requested, 5 boxes and 1 piece are 121 against 120, and the warning appears
    // while the user is still typing.
    const { goods, batches, asked, pieces } = this.props.choice;
    return (
      <>
        <KivScrollView ref={this.scrollView} style={{ flex: 1 }}>
          <SheetCard>
            <OrderLineView
              goods={goods}
              count={`已选${piecesText(goods, pieces)}`}
              amount={`申请${piecesText(goods, asked)}`}
              problem={pieces > asked ? "超过申请数量" : undefined}
              isLast
            />
          </SheetCard>
          <SheetCard>{batches.map((entry) => this.renderEntry(entry))}</SheetCard>
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1 text="确定" onClick={() => this.confirm()} />
        </ToolBar>
      </>
    );
  }
}
