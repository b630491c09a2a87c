import { View } from "@host";
import type { ReactNode, RefObject } from "react";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Sizes } from "@/theme/sizes";
import type { OrderSheetBloc } from "./order-sheet-bloc";
import { type LoggedOrder, OrderLog } from "./order-sheet-views";

interface BodyProps {
  order: LoggedOrder;
  /** what the order waits for, or what can be done with it; may be empty */
  hint: string;
  scrollView: RefObject<KivScrollView | null>;
  toolBar: ReactNode;
  /** its head and its lines */
  children: ReactNode;
}

/** The layout of orders that take goods out of a store room. */
export const OrderSheetBody = ({ order, hint, scrollView, toolBar, children }: BodyProps): ReactNode => (
  <View style={{ flex: 1 }}>
    <HintBar text={hint} />
    <KivScrollView ref={scrollView} style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
      {children}
      <OrderLog order={order} />
    </KivScrollView>
    {toolBar}
  </View>
);

/** The decision that an order is waiting for, with the texts of both buttons. */
export interface Decision {
  labels: readonly [no: string, yes: string];
  onClick: (pass: boolean) => unknown;
}

export const reviewLabels = ["不通过", "通过"] as const;

interface ToolBarProps {
  bloc: OrderSheetBloc<any, any>;
  /** undefined if the goods are given */
  onAddGoods: (() => unknown) | undefined;
  /** undefined if the order isn't waiting for this employee */
  decision: Decision | undefined;
  canRevoke: boolean;
  /** whether to show a delete button for drafts; false if the app bar has one */
  canDelete?: boolean;
  /** undefined if nothing can be returned */
  onReturn?: (() => unknown) | undefined;
}

/** The buttons for everything that the employee can do with the order. Not shown if there is nothing. */
export function OrderToolBar({
  bloc,
  onAddGoods,
  decision,
  canRevoke,
  canDelete = bloc.hasDraft,
  onReturn,
}: ToolBarProps): ReactNode {
  if (bloc.currentState.isCreate)
    return (
      <ToolBar>
        {canDelete && <ToolBarButtonStyle2 danger text="删除" onClick={() => void bloc.requestDeleteDraft()} />}
        {onAddGoods && <ToolBarButtonStyle2 text="添加药品" onClick={() => void onAddGoods()} />}
      </ToolBar>
    );
  if (!decision && !canRevoke && !onReturn) return null;
  return (
    <ToolBar>
      {decision && (
        <ToolBarButtonStyle2 danger text={decision.labels[0]} onClick={() => void decision.onClick(false)} />
      )}
      {decision && <ToolBarButtonStyle1 text={decision.labels[1]} onClick={() => void decision.onClick(true)} />}
      {canRevoke && <ToolBarButtonStyle2 danger text="撤回" onClick={() => void bloc.requestRevoke()} />}
      {onReturn && <ToolBarButtonStyle2 text="退回" onClick={() => void onReturn()} />}
    </ToolBar>
  );
}
