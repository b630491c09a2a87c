/*
 * Shows the addresses as a list in which a tap picks one and closes the page. The page holds no
 * data of its own: it draws the bloc's current state and passes taps, the back button and reloads
 * to the bloc as requests. Loading and errors reach the page's status through a subscription,
 * while the bloc alone decides the answer that `show` delivers.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { PositiveSelectView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { type AddressChoice, type AddressSelectOptions, AddressSelectPageBloc } from "./address-select-page-bloc";
import { AddressText } from "./address-text";

/** A patient's addresses, of which one gets the parcel. */
export class AddressSelectPage extends BaseBlocNetworkPage<AddressSelectPageBloc, AddressSelectOptions> {
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: AddressSelectOptions) {
    super(props);
    // Creating the bloc already starts the first load, so nothing here has to ask for it.
    this.bloc = new AddressSelectPageBloc(props);
  }

  /** Answers nothing when the choice stays as it was. */
  static show(options: AddressSelectOptions): Promise<AddressChoice | undefined> {
    // The promise settles with what the bloc passes to `closePageOf`. An object without an address
    // is an answer too and means that the former choice is gone, so callers must tell it from
    // undefined.
    return KIVNavigator.navigateToPage(<AddressSelectPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Translates the bloc's `loading` and `loadError` into the status of the page. The disposable
    // bag ties the subscription to the page's lifetime.
    this.bloc.state
      .subscribe(({ loading, loadError }) => this.followLoading(loading, loadError))
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return "收货地址";
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="add" text="新建" onClick={() => this.bloc.requestAddAddress()} />];
  }
  override reloadData(): void {
    this.bloc.requestLoad();
  }
  /**
   * Leaving goes through the bloc, because it may have to report that the chosen address was
   * changed, deleted or is out of reach.
   */
  override onBackClick(): void {
    this.bloc.requestBack();
  }
  /**
   * Addresses in reach come first. The heading about the delivery area only appears if at least
   * one address follows it.
   */
  override renderContent(): ReactNode {
    const { addresses, availableDeliverInfo, unAvailableDeliverInfo } = this.bloc.currentState;
    if (addresses.length === 0) return <KIVEmptyView tips="还没有收货地址" />;
    return (
      <KivScrollView style={{ flex: 1 }}>
        {availableDeliverInfo.map((address) => this.renderAddress(address))}
        {unAvailableDeliverInfo.length > 0 && (
          <View style={{ justifyContent: "center", height: Sizes.dp36, ...KIVStyles.listHorizontalPadding }}>
            <KivText style={TextStyles.t14NT2}>以下地址超出配送范围</KivText>
          </View>
        )}
        {unAvailableDeliverInfo.map((address) => this.renderAddress(address))}
      </KivScrollView>
    );
  }

  private renderAddress(address: DeliveryInfo): ReactNode {
    const { bloc } = this;
    // Group and usability are separate questions: without `type` 1, an address with `isAvailable`
    // 0 stands below the heading but keeps full opacity and can be picked. Where it can't be used,
    // only the pick is disabled. Editing and deleting still work, so the user can correct an
    // address that is out of reach.
    const canUse = bloc.canUse(address);
    return (
      <View
        key={address.id}
        style={{
          marginTop: Sizes.dp8,
          paddingTop: Sizes.dp12,
          backgroundColor: Colors.white,
          ...KIVStyles.listHorizontalPadding,
        }}
      >
        <KivView
          airTestKey={address.addressDetail}
          style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, opacity: canUse ? 1 : 0.5 }}
          onClick={canUse ? () => bloc.requestUseAddress(address) : undefined}
        >
          <View style={{ flex: 1 }}>
            <AddressText info={address} />
          </View>
          {bloc.isChosen(address) && <PositiveSelectView />}
        </KivView>
        <View style={{ flexDirection: "row", justifyContent: "flex-end", gap: Sizes.dp20 }}>
          <RowAction text="编辑" color={Colors.mainColor} onClick={() => bloc.requestModifyAddress(address)} />
          <RowAction text="删除" color={Colors.R2} onClick={() => bloc.requestDeleteAddress(address)} />
        </View>
      </View>
    );
  }
}

/**
 * The two actions sit outside the tappable address area, so pressing one of them doesn't pick the
 * address as well.
 */
const RowAction = ({ text, color, onClick }: { text: string; color: string; onClick: () => void }): ReactNode => (
  <KivView style={{ ...KIVStyles.centerChild, height: Sizes.dp44 }} onClick={onClick}>
    <KivText style={TextStyles.t14NM.copyWith({ color })}>{text}</KivText>
  </KivView>
);
