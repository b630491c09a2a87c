/*
 * Draws the form on which a stock-in order is written: a header card, the medicine lines and a
 * tool bar, all taken from the bloc's current state. The page keeps no order data of its own; taps
 * and edits are handed to the bloc's request methods, and what is wrong with a line is worked out
 * by `lineFault` at drawing time. Header, title and closing gap are rows of the same list as the
 * medicines, so the whole form scrolls together while the tool bar stays below it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarMenu } from "@/base-ui/buttons/app-bar-icon";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { MenuItem } from "@/base-ui/menu/pop-menu";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KivCardHeader } from "@/base-ui/panel/kiv-card-header";
import { SheetCard, SheetCardRow } from "@/base-ui/panel/sheet-card";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { BlocHelper } from "@/bloc/bloc-helper";
import { organName } from "@/inventory/orders/data/organ-name";
import { OrderHeadRow, OrderRemarkRow } from "@/inventory/orders/sheet/order-sheet-page";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import type { InventoryMedicineItem } from "../data/stock-in-drafts";
import { linesSummary, StockInLineView } from "../stock-in-line-view";
import type { HeadChoice } from "./head-choices";
import { type CreateOptions, InventoryInCreatePageBloc } from "./inventory-in-create-page-bloc";
import { lineFault } from "./submit-order";

/** A stock-in order that is being written. */
export class InventoryInCreatePage extends BaseBlocNetworkPage<InventoryInCreatePageBloc, CreateOptions> {
  /**
   * Built once for the life of the page, so the bloc sees the options with which the page was
   * opened and no later props.
   */
  override bloc = new InventoryInCreatePageBloc(this.props);

  /** Returns true if the order was created. */
  static show(options: CreateOptions = {}): Promise<boolean | undefined> {
    // The options become the props of the page. Without arguments there is no `draftId`, on which
    // the menu depends.
    return KIVNavigator.navigateToPage(<InventoryInCreatePage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override getAppBarTitle(): string {
    return "新建入库单";
  }
  override reloadData(): void {
    void this.bloc.requestReload();
  }
  /**
   * The page doesn't close itself. Leaving is up to the bloc, which knows the state of the draft.
   */
  override onBackClick(): void {
    void this.bloc.requestBackPage();
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { bloc } = this;
    const { draft } = bloc.currentState;
    // A blank order that wasn't opened from a draft has nothing to save, clear or delete, so it
    // gets no menu. A blank one with a `draftId` keeps it, as that draft can still be deleted.
    if (draft.isBlank && !this.props.draftId) return [];
    // Each item carries its action as its value, so `onChoose` only has to call what it is given.
    // Clearing is offered only while there are lines.
    const items = [
      { text: "保存草稿", value: () => bloc.requestSaveOnlineDraft() },
      ...(draft.medicines.length > 0 ? [{ text: "清空药品", value: () => bloc.requestClear() }] : []),
      { text: "删除入库单", value: () => bloc.requestDeleteDraft() },
    ].map((item) => new MenuItem(item));
    return [<AppBarMenu key="menu" items={items} onChoose={(act) => void act()} />];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { loading, obstacle } = bloc.currentState;
    if (loading) return null;
    // The obstacle takes the place of the form and the tool bar alike, so nothing can be added or
    // submitted while there is one.
    if (obstacle) return <KivEmptyItemView tips={obstacle} />;
    return (
      <>
        <KivListView
          style={{ flex: 1 }}
          dataSource={["head", "title", ...bloc.currentState.draft.medicines, "end"]}
          getRowKey={(index) => index}
          renderRow={(row) => this.renderRow(row)}
        />
        <ToolBar>
          <ToolBarButtonStyle2 text="扫码添加" onClick={() => void bloc.requestScanToInventory()} />
          <ToolBarButtonStyle2 text="搜索添加" onClick={() => void bloc.requestInputAdd()} />
          <ToolBarButtonStyle1 text="提交" onClick={() => void bloc.requestSubmit()} />
        </ToolBar>
      </>
    );
  }

  private renderHead(): ReactNode {
    const { bloc } = this;
    const { draft, rooms, showErrorHint } = bloc.currentState;
    const { extendData } = draft;
    // Draws one row whose value is picked elsewhere. The error border needs three things: a
    // required row, `showErrorHint` and no content. With the hint on, a missing supplier is
    // marked, and the mark goes once its name is there; an empty name counts as missing.
    const row = (title: string, content: string | undefined, choice: HeadChoice, isRequired = false) => (
      <OrderHeadRow
        title={title}
        content={content}
        starTitle={isRequired}
        showErrorBorder={isRequired && showErrorHint && !content}
        onClick={() => void bloc.requestChoose(choice)}
      />
    );
    // The store room is offered only if there are rooms and the order is for the clinic in which
    // the user works, because `completeReceiver` settles a room for that clinic alone. The
    // purchasing platform appears only with `isYiBaoCollect`, and is starred since `orderFault`
    // then demands one.
    return (
      <SheetCard>
        {row("供应商", draft.supplier?.name, "supplier", true)}
        {userCenter.clinic?.isChainAdminClinic && row("入库门店", organName(draft.toOrgan), "clinic")}
        {rooms.length > 0 &&
          draft.clinicId === userCenter.clinic?.clinicId &&
          row("入库库房", draft.pharmacy?.name, "pharmacy")}
        <ListSettingEditItem
          bottomLine
          title="随货单号"
          style={{ paddingHorizontal: 0 }}
          content={draft.outOrderNo}
          contentHint="请填写"
          maxLength={50}
          onChanged={(outOrderNo) => void bloc.requestUpdateTexts({ outOrderNo })}
        />
        {row("验收人", draft.inspectUser?.name, "inspectUser")}
        {row("采购方式", extendData?.purchaseModeName, "purchasingMode")}
        {extendData?.isYiBaoCollect && row("采购平台", extendData.platformName, "purchasingPlatform", true)}
        <OrderRemarkRow
          isFree
          remark={draft.comment}
          onChanged={(comment) => void bloc.requestUpdateTexts({ comment })}
        />
      </SheetCard>
    );
  }

  /**
   * Fixed rows are strings and medicines are objects, so the type tells them apart. With two
   * medicines the list has five rows: header, title, the two lines and the gap, which is what
   * remains of the strings.
   */
  private renderRow(row: InventoryMedicineItem | string): ReactNode {
    if (row === "head") return this.renderHead();
    if (row === "title") return this.renderTitle();
    if (typeof row === "string") return <View style={{ height: Sizes.dp8 }} />;
    // Compared by identity, as the rows come from this same array. Two lines with equal contents
    // therefore stay distinct, and only the later one closes the card.
    const isLast = row === this.bloc.currentState.draft.medicines.at(-1);
    return (
      <SheetCardRow isFirst={false} isLast={isLast}>
        <StockInLineView
          line={row}
          problem={lineFault(row)}
          isLast={isLast}
          onClick={() => void this.bloc.requestOpenItem(row)}
        />
      </SheetCardRow>
    );
  }

  private renderTitle(): ReactNode {
    const { medicines, kindCount, totalCost } = this.bloc.currentState.draft;
    // Without medicines the title is the first and the last row of its card at once and holds the
    // hint. Otherwise the card is left open here, and the last medicine closes it.
    const isEmpty = medicines.length === 0;
    return (
      <SheetCardRow isFirst isLast={isEmpty}>
        <KivCardHeader title="入库药品" caption={linesSummary(kindCount, totalCost)} />
        {isEmpty && (
          <KivText style={[TextStyles.t14NT3, { textAlign: "center", paddingVertical: Sizes.dp24 }]}>
            扫码或搜索，添加入库药品
          </KivText>
        )}
      </SheetCardRow>
    );
  }
}
