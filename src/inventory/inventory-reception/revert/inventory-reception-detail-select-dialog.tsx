/*
 * Loads one requisition and shows its lines in a bottom sheet with a button to go on. The static
 * show opens the sheet; the mounted view then loads the order by infoId, and the content status
 * switches between loading, content and error. The button pops the sheet with the loaded order,
 * which is what the caller's promise delivers.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { NetworkView } from "@/base-ui/pages/network-view";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { TakeOutLinesCard } from "@/inventory/orders/take-out/take-out-cards";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { InventoryReceptionAgent } from "../data/inventory-reception-agent";
import type { InventoryReceptionOrderDetail } from "../data/reception-orders";

interface Props {
  infoId: string;
  canViewPrice: boolean;
}

/** Shows a requisition, so that the stock keeper sees whether it is the one whose goods go back. */
export class InventoryReceptionDetailSelectDialog extends NetworkView<Props> {
  /**
   * Stays undefined until the first load succeeds. It isn't part of the props, so it has to be set
   * before the content status asks for a new picture.
   */
  private order: InventoryReceptionOrderDetail | undefined;

  /** Returns the order if the user wants to continue with it. */
  static show(props: Props): Promise<InventoryReceptionOrderDetail | undefined> {
    // The title bar and the safe area lie outside the network view, so they stay visible while the
    // order loads or after loading has failed.
    return showBottomSheet(
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, height: pxToDp(480), overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("领用单")}
        <InventoryReceptionDetailSelectDialog {...props} />
        <SafeAreaBottomView />
      </View>,
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Nobody waits for this promise; reloadData catches a failed request itself and turns it into
    // the error status.
    void this.reloadData();
  }

  override async reloadData(): Promise<void> {
    this.setContentStatus(KIVNetworkPageContentStatus.loading);
    try {
      // The order is stored before the status changes to show_data, because renderContent shows
      // nothing without it.
      this.order = await InventoryReceptionAgent.getInventoryReceptionDetail(this.props.infoId);
      this.setContentStatus(KIVNetworkPageContentStatus.show_data);
    } catch (error) {
      this.setContentStatus(KIVNetworkPageContentStatus.error, error);
    }
  }

  override renderContent(): ReactNode {
    const { order } = this;
    // Also guarantees that the button below never pops the sheet with undefined, which the caller
    // would take for a cancelled choice.
    if (!order) return null;
    return (
      <>
        <KivScrollView style={{ flex: 1, backgroundColor: Colors.window_bg }}>
          <TakeOutLinesCard title={order.orderNo ?? ""} order={order} showsCosts={this.props.canViewPrice} />
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({ text: "选择退回药品", onClick: () => KIVNavigator.pop(order) })}
      </>
    );
  }
}
