import { createRef, type ReactNode } from "react";
import { delay } from "rxjs";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem, type ListSettingItemProps, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import type { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Sizes } from "@/theme/sizes";
import type { OrderSheetBloc } from "./order-sheet-bloc";

/** A new row is drawn by then, and the keyboard has gone. */
const drawingMs = 200;

/** The frame of an `OrderSheetBloc`: loading, failure, and the way back. */
export class OrderSheetPage<B extends OrderSheetBloc<any, any>, P> extends BaseBlocNetworkPage<B, P> {
  protected readonly _listView = createRef<KivScrollView>();

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    this.bloc.scrollRequests
      .pipe(delay(drawingMs))
      .subscribe((name) => this._listView.current?.scrollChildToVisible(name))
      .addToDisposableBag(this);
  }

  override reloadData(): void {
    void this.bloc.requestReload();
  }

  override onBackClick(): void {
    void this.bloc.requestBackPage();
  }
}

/** A row reaches a little beyond its text, so that the frame of a failed check doesn't touch it. */
const inCard = { paddingHorizontal: Sizes.dp6, marginHorizontal: -Sizes.dp6 };
const lineInCard = { right: Sizes.dp6 };

/** A row of an order's head, inside a `SheetCard`. One that can be tapped shows it; an empty one that can't is left out. */
export function OrderHeadRow(props: ListSettingItemProps): ReactNode {
  if (!props.onClick) return !!props.content && <ListSettingItem bottomLine={lineInCard} style={inCard} {...props} />;
  return (
    <ListSettingItem
      bottomLine={lineInCard}
      style={inCard}
      contentHint="请选择"
      itemStyle={ListSettingItemStyle.expandIcon}
      {...props}
    />
  );
}

/** The last row of the head. Without `onChanged` it is only read. */
export function OrderRemarkRow({
  remark,
  onChanged,
}: {
  remark: string | undefined;
  onChanged: ((text: string) => void) | undefined;
}): ReactNode {
  if (!onChanged) return <ListSettingItem title="备注" style={inCard} content={remark} contentHint="无" />;
  return (
    <ListSettingEditItem
      title="备注"
      style={inCard}
      content={remark}
      contentHint="请填写"
      maxLength={20}
      formatter={(oldText, newText) => (oldText ? newText : newText.trim())}
      onChanged={onChanged}
    />
  );
}
