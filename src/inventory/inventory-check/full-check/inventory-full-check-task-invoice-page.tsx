/*
 * Draws a full check in two forms, chosen by isCreate: a form with editable parts, or the progress
 * of a running check with its parts to open. User actions go to the bloc, and the page redraws
 * from bloc.currentState. What a user may do in a running check depends on isMissionCreator. The
 * page keeps only the list reference, which it needs to scroll to the part named by focusKey.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { delay, distinctUntilChanged, map } from "rxjs";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { CardTool, CardTools, SheetCard } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { OrderHeadRow } from "@/inventory/orders/sheet/order-sheet-page";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { isMineToCount, taskTag } from "../utils/check-status";
import { SubTaskFields, TaskNameRow } from "./add-sub-task-dialog";
import {
  type FullCheckOptions,
  InventoryFullCheckTaskInvoicePageBloc,
} from "./inventory-full-check-task-invoice-page-bloc";

/**
 * The service's id comes first, then the one made on the device, as in the bloc's focusKey. The
 * empty text never equals an undefined focusKey, so without a focus no row is found.
 */
const keyOf = (task: StockCheckTaskInfo | undefined) => task?.taskId ?? task?.__taskId ?? "";

/** Creates a full check, and later shows its progress until it is finished. */
export class InventoryFullCheckTaskInvoicePage extends BaseBlocNetworkPage<
  InventoryFullCheckTaskInvoicePageBloc,
  FullCheckOptions
> {
  override bloc = new InventoryFullCheckTaskInvoicePageBloc(this.props);
  private readonly list = createRef<KivListView>();

  static show(options: FullCheckOptions): Promise<unknown> {
    return KIVNavigator.navigateToPage(<InventoryFullCheckTaskInvoicePage {...options} />, {
      enableGestureRecognizer: false,
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    // Turns focusKey into a row index, -1 if there is none. Equal indexes in a row are dropped, so
    // while the focus stays on the third part, index 2 scrolls once and later updates, such as
    // typing a name, don't move the list.
    this.bloc.state
      .pipe(
        map(({ detail, focusKey }) => detail.subTaskInfoItems.findIndex((task) => keyOf(task) === focusKey)),
        distinctUntilChanged(),
        // the row has to be drawn first
        delay(0),
      )
      .subscribe((index) => index >= 0 && this.list.current?.scrollToIndex(0, index))
      .addToDisposableBag(this);
  }

  override reloadData(): void {
    void this.bloc.requestReload();
  }
  /**
   * Leaves closing to the bloc, which ignores the press while a request runs and asks before a
   * filled-in new check is given up.
   */
  override onBackClick(): void {
    void this.bloc.requestBackPage();
  }
  override getAppBarTitle(): string {
    return this.props.id ? "多人盘点" : "新建多人盘点";
  }

  override getRightAppBarIcons(): ReactNode[] {
    // Parts can be added while the check is being created, and later only by its creator.
    const { isCreate, isMissionCreator } = this.bloc.currentState;
    return isCreate || isMissionCreator
      ? [<AppBarButton key="add" text="新增" onClick={this.bloc.requestAddSubTask} />]
      : [];
  }

  private renderHead(): ReactNode {
    const { bloc } = this;
    // pharmacyList is filled only for a new check, so the store room of a running one can't be
    // tapped. With a single room there is nothing to choose either.
    const { isCreate, detail, goodsType, pharmacyList } = bloc.currentState;
    const { taskInfo } = detail;
    return (
      <SheetCard>
        {isCreate ? (
          <TaskNameRow
            title="盘点名称"
            hint="可通过盘点地点命名"
            name={taskInfo.taskName}
            onChanged={(name) => bloc.requestChangeTaskName(taskInfo, name)}
          />
        ) : (
          <OrderHeadRow title="盘点名称" content={taskInfo.taskName} />
        )}
        <OrderHeadRow title="创建人" content={taskInfo.ownerName} />
        <OrderHeadRow
          title="盘点库房"
          content={taskInfo.pharmacy?.name}
          onClick={pharmacyList.length > 1 ? bloc.requestSelectPharmacy : undefined}
        />
        <OrderHeadRow
          title="盘点范围"
          content={goodsType?.name ?? "全部类型"}
          bottomLine={false}
          onClick={isCreate ? bloc.requestChangeScope : undefined}
        />
      </SheetCard>
    );
  }

  private renderSubTask(task: StockCheckTaskInfo, index: number): ReactNode {
    const { bloc } = this;
    const { isCreate, isMissionCreator } = bloc.currentState;
    // Is false for other employees on a running check, and the card then has no delete tool.
    const tools = (isCreate || isMissionCreator) && (
      <CardTools>
        <CardTool icon="trash" label="删除子任务" onClick={() => bloc.requestDeleteSubTask(task)} />
      </CardTools>
    );
    // A new part is titled by its position, so after the first of three is deleted, the others
    // become 1 and 2. Its name and owner can be edited in place.
    if (isCreate)
      return (
        <SheetCard title={`子任务${index + 1}`} tools={tools}>
          <SubTaskFields
            task={task}
            onName={(name) => bloc.requestChangeTaskName(task, name)}
            onOwner={() => bloc.requestChangeSubTaskOwner(task)}
          />
        </SheetCard>
      );
    // A running check shows the name as title and the progress in a row that opens the part. The
    // same tap leads to counting or viewing; only the label depends on isMineToCount.
    return (
      <SheetCard title={task.taskName} tools={tools}>
        <KivView
          style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, height: Sizes.dp52 }}
          onClick={() => bloc.requestCheckSubTask(task)}
        >
          <View>
            <StatusTag {...taskTag(task)} />
          </View>
          <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>
            {[task.ownerName, `已盘${task.kindCount ?? 0}种`].filter(Boolean).join("，")}
          </KivText>
          <KivText style={TextStyles.t16NM}>{isMineToCount(task) ? "去盘点" : "查看"}</KivText>
        </KivView>
      </SheetCard>
    );
  }

  private renderButtons(): ReactNode {
    const { bloc } = this;
    // While some part is unfinished, disabledCollect leaves the summary button without an onClick.
    const { isCreate, isMissionCreator, disabledCollect } = bloc.currentState;
    if (isCreate)
      return (
        <ToolBar>
          <ToolBarButtonStyle1 text="完成" onClick={bloc.requestSubmitCreateTask} />
        </ToolBar>
      );
    // For employees other than the creator this is false, so no button bar is drawn.
    return (
      isMissionCreator && (
        <ToolBar>
          <ToolBarButtonStyle2
            danger
            text="终止盘点"
            style={{ width: Sizes.dp120 }}
            onClick={bloc.requestStopCheckTask}
          />
          <ToolBarButtonStyle1
            text="查看汇总表并完成"
            onClick={disabledCollect ? undefined : bloc.requestFinishCheck}
          />
        </ToolBar>
      )
    );
  }

  override renderContent(): ReactNode {
    const { isCreate, detail, isMissionCreator, disabledCollect } = this.bloc.currentState;
    // The bloc adds a part to a new check by pushing into the same array. The copy gives the list
    // a new dataSource with each drawing, and the row keys are read from that same copy.
    const parts = [...detail.subTaskInfoItems];
    // Pulling to refresh is off for a new check, because a reload would run begin() again and
    // replace what was entered. The hint bar appears only for the creator while parts are
    // unfinished, next to the button that can't be used yet.
    return (
      <>
        {this.renderHead()}
        <KivListView
          ref={this.list}
          style={{ flex: 1 }}
          dataSource={parts}
          getRowKey={(index) => keyOf(parts[index])}
          renderRow={(task, index) => this.renderSubTask(task, index)}
          onRefresh={isCreate ? undefined : () => this.reloadData()}
        />
        {isMissionCreator && disabledCollect && (
          <HintBar text="子任务全部提交后才能汇总，点击刷新进度" onClick={() => this.reloadData()} />
        )}
        {this.renderButtons()}
      </>
    );
  }
}
