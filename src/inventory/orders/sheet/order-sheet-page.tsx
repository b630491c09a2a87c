import { createRef, type ReactNode } from "react";
import { delay } from "rxjs";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem, type ListSettingItemProps, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import type { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Sizes } from "@/theme/sizes";
import type { OrderSheetBloc } from "./order-sheet-bloc";

/** The time after which a new row is drawn and the keyboard is hidden. */
const drawingMs = 200;

/** The base of all pages of orders. Shows loading and errors, and handles going back. */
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

/** Makes a row a little wider than its text, so that the frame of a failed check doesn't touch it. */
const inCard = { paddingHorizontal: Sizes.dp6, marginHorizontal: -Sizes.dp6 };
const lineInCard = { right: Sizes.dp6 };

/** A row in the head of an order, inside a `SheetCard`. An empty row is only shown if it can be tapped. */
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

/** The row for the remark, the last in the head. Without `onChanged` it can't be edited. */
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
