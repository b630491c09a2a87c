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

interface RemarkProps {
  remark: string | undefined;
  /** If it is undefined, the remark can't be edited. */
  onChanged: ((text: string) => void) | undefined;
  /** The remark may be long, and is kept exactly as it is typed. */
  isFree?: boolean;
}

/** The row for the remark, the last in the head. */
export function OrderRemarkRow({ remark, onChanged, isFree }: RemarkProps): ReactNode {
  if (!onChanged) return <ListSettingItem title="备注" style={inCard} content={remark} contentHint="无" />;
  return (
    <ListSettingEditItem
      title="备注"
      style={inCard}
      content={remark}
      contentHint="请填写"
      multiline={isFree}
      {...(!isFree && { maxLength: 20, formatter: (old: string, text: string) => (old ? text : text.trim()) })}
      onChanged={onChanged}
    />
  );
}
