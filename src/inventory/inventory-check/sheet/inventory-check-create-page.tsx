/*
 * Draws the check sheet in its two forms: an editable one for new checks and drafts, and a fixed
 * one with history and decision buttons for submitted checks. isCreate in the bloc's state
 * switches between them. The page keeps no data of its own; it reads the current state on each
 * drawing and passes each tap to a request method of the bloc. The count list carries the head and
 * the history as its ends, while the buttons stay below it.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { organName } from "@/inventory/orders/data/organ-name";
import { OrderHeadRow, OrderRemarkRow, OrderSheetPage } from "@/inventory/orders/sheet/order-sheet-page";
import { OrderHistory, OrderTitle } from "@/inventory/orders/sheet/order-sheet-views";
import type { InventoryCheckDetail } from "../data/check-detail";
import { kindsIn } from "../data/check-task-good-item";
import { statusTag } from "../utils/check-status";
import { ChangeAmountRow, CountList, type LineActions, TaskAddColumnView } from "../views/count-list";
import { type CheckSheetOptions, InventoryCheckCreatePageBloc } from "./inventory-check-create-page-bloc";

/** Shows a stock check: a new one, a draft or a submitted one. */
export class InventoryCheckCreatePage extends OrderSheetPage<InventoryCheckCreatePageBloc, CheckSheetOptions> {
  /**
   * The page's props are the bloc's options, so what is passed to show decides whether a new
   * check, a draft or a submitted one is loaded.
   */
  override bloc = new InventoryCheckCreatePageBloc(this.props);

  /**
   * Made once per page instead of in each drawing. The list gets these actions only while the
   * check is being created, which is what makes the lines of a submitted check fixed.
   */
  private readonly actions: LineActions = {
    modify: (line) => void this.bloc.requestModifyCount(line),
    remove: (line) => void this.bloc.requestDeleteLine(line),
  };

  static show(options: CheckSheetOptions): Promise<unknown> {
    return KIVNavigator.navigateToPage(<InventoryCheckCreatePage {...options} />, { enableGestureRecognizer: false });
  }

  override pageName(): string {
    return "盘点单";
  }

  /**
   * The status appears only for submitted checks, since a new one hasn't got a status to show.
   */
  override getAPPBarCustomTitle(): ReactNode {
    const { detail, isCreate } = this.bloc.currentState;
    return (
      <OrderTitle
        title={isCreate ? "新建盘点单" : "盘点单"}
        status={detail && !isCreate ? statusTag(detail.status) : undefined}
      />
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { detail, isCreate } = this.bloc.currentState;
    if (!isCreate) return [];
    // Without lines the button is still there but does nothing when tapped, so an empty check
    // can't be submitted.
    const finish = detail?.list.length ? () => void this.bloc.requestFinishCheck() : undefined;
    return [<AppBarButton key="finish" text="完成" onClick={finish} />];
  }

  /**
   * The room can be tapped only with more than one to choose from. As the choices are empty once a
   * line is listed, the first count also locks this row. Totals appear only for submitted checks,
   * and the remark can be changed only in new ones.
   */
  private renderHead(detail: InventoryCheckDetail): ReactNode {
    const { isCreate, pharmacies, employeesMeConfig } = this.bloc.currentState;
    // A check without a scope has no content in the scope row. A scope for which no name is found
    // is shown as covering all types.
    const { __searchParams: scope, list } = detail;
    return (
      <SheetCard>
        <OrderHeadRow title="盘点单号" content={detail.orderNo} />
        <OrderHeadRow title="盘点门店" content={organName(detail.organ)} />
        <OrderHeadRow
          title="盘点库房"
          content={detail.pharmacy?.name}
          onClick={pharmacies.length > 1 ? () => void this.bloc.requestSelectPharmacy() : undefined}
        />
        <OrderHeadRow title="盘点范围" content={scope && (GoodsAgent.transGoodsClassifyName(scope) ?? "全部类型")} />
        <OrderHeadRow title="品种" content={list.length > 0 ? `${kindsIn(list)}种` : ""} />
        {!isCreate && <ChangeAmountRow totals={detail} employee={employeesMeConfig} />}
        <OrderRemarkRow
          remark={detail.remark}
          onChanged={isCreate ? (text) => void this.bloc.requestChangeComment(text) : undefined}
        />
      </SheetCard>
    );
  }

  /**
   * The logged steps come first, in the order in which they were delivered, followed by the
   * approval step that is still open. Two logs and a waiting approval give three steps.
   */
  private renderHistory({ logs = [] }: InventoryCheckDetail): ReactNode {
    const waiting = this.bloc.currentState.approvalInstDetail?.currentTask;
    const steps = logs.map(({ action = "", createdUser, createdDate, comment }) => ({
      action,
      name: createdUser?.name,
      date: createdDate,
      comment,
    }));
    // The open step shows the role that has to decide, because no person has acted on it yet, and
    // the time at which the waiting began.
    const approval = waiting ? [{ action: "审批中", name: waiting.assigneeRoleDesc, date: waiting.startTime }] : [];
    return <OrderHistory steps={[...steps, ...approval]} />;
  }

  /**
   * A check being created gets the row for adding goods and none of the decisions. A waiting check
   * can show three buttons at once, if the clinic that made it may also review it.
   */
  private renderButtons(): ReactNode {
    const { bloc } = this;
    const { isCreate, canReview, canRevoke, canEdit } = bloc.currentState;
    if (isCreate) return <TaskAddColumnView onAdd={(qrScan) => void bloc.requestAddGood(qrScan)} />;
    // Without this, a check that the user can only read would end in an empty tool bar.
    if (!canReview && !canRevoke && !canEdit) return null;
    return (
      <ToolBar>
        {canRevoke && <ToolBarButtonStyle2 danger text="撤回" onClick={() => void bloc.requestRevoke()} />}
        {canReview && <ToolBarButtonStyle2 danger text="驳回" onClick={() => void bloc.requestReview(false)} />}
        {canReview && <ToolBarButtonStyle1 text="通过" onClick={() => void bloc.requestReview(true)} />}
        {canEdit && <ToolBarButtonStyle1 text="修改并重新提交" onClick={() => void bloc.requestEdit()} />}
      </ToolBar>
    );
  }

  /**
   * Draws nothing until the check is loaded. The bloc's handlers rely on that: they read the
   * detail without a test, and no button that starts them exists before.
   */
  override renderContent(): ReactNode {
    const { detail, isCreate, refusal, focusKey } = this.bloc.currentState;
    if (!detail) return null;
    return (
      <>
        <HintBar text={refusal} />
        <CountList
          head={this.renderHead(detail)}
          lines={detail.list}
          foot={this.renderHistory(detail)}
          emptyText="请添加盘点药品"
          actions={isCreate ? this.actions : undefined}
          focusKey={focusKey}
        />
        {this.renderButtons()}
      </>
    );
  }
}
