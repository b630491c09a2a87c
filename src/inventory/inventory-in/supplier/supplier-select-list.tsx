/*
 * Lets the user pick a supplier in a bottom panel, search for one or create one. The bloc holds
 * the hits of the search, while the component's state holds the current choice and a supplier
 * created here. Tapping a row and adding a supplier both end in choose, which either marks the
 * supplier for the confirm button or closes the panel with it at once.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { PositiveSelectView } from "@/base-ui/views/icon-font";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { PharmacyType } from "@/data/goods/goods-types";
import type { SupplierItem } from "@/data/goods/supplier";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { AddSupplierPage } from "./add-supplier-page";
import { InventoryInSupplierBloc } from "./inventory-in-supplier-bloc";

interface Props {
  /** the current supplier */
  supplier?: SupplierItem | undefined;
  pharmacyType?: PharmacyType | undefined;
  /** If true, a tap only selects a supplier, and a button confirms it. */
  showConfirmBtn?: boolean | undefined;
}

interface State {
  currentSupplier: SupplierItem | undefined;
  /** a supplier created here, which is listed whatever the search */
  added?: SupplierItem;
}

/** Chooses a supplier, or adds one. */
export class SupplierSelectList extends BaseBlocNetworkView<InventoryInSupplierBloc, Props, State> {
  override bloc = new InventoryInSupplierBloc(this.props.pharmacyType);
  /**
   * The prop only provides the first choice, later ones live in the state.
   */
  override state: State = { currentSupplier: this.props.supplier };

  /** Returns undefined if it is closed. */
  static show(options: Props = {}): Promise<SupplierItem | undefined> {
    return showBottomPanel<SupplierItem>(<SupplierSelectList {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Emptiness is judged by the merged list, so a supplier just added counts even if the search
    // has no hits.
    BlocHelper.connectLoadingStatus(this.bloc, this, () => this.supplierList.length === 0);
  }

  override reloadData(): void {
    void this.bloc.requestReload();
  }

  private get supplierList(): SupplierItem[] {
    const { hitList } = this.bloc.currentState;
    const { added } = this.state;
    // The new supplier goes to the end unless the hits contain its id. Hits 1 and 2 with 3 added
    // give 1, 2, 3; once a reload returns 3 itself, the hits are used as they are. Without this
    // test two rows would share a key.
    return added && !hitList.some(({ id }) => id === added.id) ? [...hitList, added] : hitList;
  }

  private choose(currentSupplier: SupplierItem): void {
    if (this.props.showConfirmBtn) this.setState({ currentSupplier });
    else void closePageOf(this, currentSupplier);
  }

  private async add(): Promise<void> {
    const added = await AddSupplierPage.show(this.props.pharmacyType);
    if (!added) return;
    // The reload starts from the callback, when the new supplier is already in the state. It
    // therefore stays listed even if the current keyword doesn't match it.
    this.setState({ added }, () => this.reloadData());
    // Without a confirm button this closes the panel too, so adding a supplier also picks it.
    this.choose(added);
  }

  override emptyContent(): ReactNode {
    return <KivEmptyItemView type="search" tips="没有找到供应商" style={{ paddingTop: Sizes.dp64 }} />;
  }

  override renderContent(): ReactNode {
    const list = this.supplierList;
    const renderRow = (supplier: SupplierItem) => {
      // Compared by id, because the supplier passed in and the one in the hits can be different
      // objects.
      const isChosen = supplier.id === this.state.currentSupplier?.id;
      return (
        <ListSettingItem
          bottomLine
          title={supplier.name}
          titleStyle={isChosen ? TextStyles.t16NM : TextStyles.t16NT1}
          endIcon={() => isChosen && <PositiveSelectView size={Sizes.dp16} />}
          onClick={() => this.choose(supplier)}
        />
      );
    };
    return <KivListView dataSource={list} getRowKey={(index) => list[index]?.id ?? ""} renderRow={renderRow} />;
  }

  /**
   * The base class draws the list area in the middle. The search box and the row for adding lie
   * outside it, so they stay in place when nothing is found.
   */
  override render(): ReactNode {
    // While nothing is chosen, the confirm button gets no click handler. A chosen supplier stays
    // chosen when a search hides its row, and confirming still returns it.
    const { currentSupplier } = this.state;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("选择供应商")}
        <AppSearchBar
          showBackIcon={false}
          placeholder="搜索供应商"
          onChangeText={(text) => void this.bloc.requestModifyKeyword(text)}
        />
        <ListSettingItem
          bottomLine
          title="新增供应商"
          titleStyle={TextStyles.t16NM}
          itemStyle={ListSettingItemStyle.expandIcon}
          onClick={() => void this.add()}
        />
        <View style={{ flex: 1 }}>{super.render()}</View>
        {this.props.showConfirmBtn && (
          <ToolBar hideWhenKeyboardShow={false}>
            <ToolBarButtonStyle1 text="确定" onClick={currentSupplier && (() => KIVNavigator.pop(currentSupplier))} />
          </ToolBar>
        )}
        <SafeAreaBottomView />
      </View>
    );
  }
}
