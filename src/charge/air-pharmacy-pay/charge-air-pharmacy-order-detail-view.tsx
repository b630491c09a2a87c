/*
 * Reads the pharmacy orders that belong to one payment and lists patient, vendor, doses and price
 * of each. Loading starts on mount and again with `reloadData`; both end in `load`, which moves
 * the content status from loading to data or error. The dialog at the end puts this view under a
 * title bar in a bottom panel.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { NetworkView } from "@/base-ui/pages/network-view";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { AirPharmacyOrderDetail } from "../data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "../data/charge-agent";

/** The orders that are paid together. */
export class ChargeAirPharmacyOrderDetailView extends NetworkView<{ payOrderId: string }> {
  override contentStatus = KIVNetworkPageContentStatus.loading;
  private orders: AirPharmacyOrderDetail[] = [];

  override componentDidMount(): void {
    super.componentDidMount();
    void this.load();
  }

  /**
   * Unlike the first load, which starts with the status of the field above, this one must set the
   * loading status itself, because an error or old rows may be showing.
   */
  override reloadData(): void {
    this.setContentStatus(KIVNetworkPageContentStatus.loading);
    void this.load();
  }

  private async load(): Promise<void> {
    try {
      // A missing reply or one without orders counts as an empty list, not as an error.
      const { orders = [] } = (await ChargeAgent.getAirPharmacyOrders(this.props.payOrderId)) ?? {};
      this.orders = orders;
      // `orders` is a plain field, so assigning it renders nothing; it has to be filled before the
      // status changes.
      this.setContentStatus(KIVNetworkPageContentStatus.show_data);
    } catch (error) {
      this.setContentStatus(KIVNetworkPageContentStatus.error, `获取订单失败：${errorSummary(error)}`);
    }
  }

  override renderContent(): ReactNode {
    return (
      <KivScrollView style={{ flex: 1 }}>
        {this.orders.map(({ id, patientName, vendorName, doseCount, totalPrice = 0 }) => (
          <View
            key={id}
            style={{
              ...KIVStyles.rowAlignCenter,
              ...KIVStyles.bottomLine,
              gap: Sizes.dp12,
              marginHorizontal: Sizes.dp16,
              paddingVertical: Sizes.dp12,
            }}
          >
            <View style={{ flex: 1, gap: Sizes.dp4 }}>
              <KivText style={TextStyles.t16NT1}>{patientName || "匿名患者"}</KivText>
              <KivText style={TextStyles.t14NT2}>{joinTexts([vendorName, !!doseCount && `${doseCount}剂`])}</KivText>
            </View>
            <KivText style={TextStyles.t16NT1}>{KIVUtils.formatAmount(totalPrice)}</KivText>
          </View>
        ))}
      </KivScrollView>
    );
  }
}

export const ChargeAirPharmacyOrderDetailDialog = {
  show: (payOrderId: string): Promise<void> =>
    showBottomPanel(
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("订单详情")}
        <ChargeAirPharmacyOrderDetailView payOrderId={payOrderId} />
      </View>,
      { topMaskHeight: pxToDp(313) },
    ),
};
