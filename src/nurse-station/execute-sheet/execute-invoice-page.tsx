/*
 * Shows a nurse one execution sheet and turns her taps into requests. The page keeps no sheet data
 * of its own: it creates a bloc from the order id and draws from the bloc's current state. Menu
 * choices, the modify button and the batch bar only call `request…` methods on the bloc, and the
 * state's flags decide which of them are offered. Loading and load errors arrive by a separate
 * subscription that starts once the page is mounted.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { AppBarMenu } from "@/base-ui/buttons/app-bar-icon";
import { MenuItem } from "@/base-ui/menu/pop-menu";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { OrderSections, PatientSection } from "./execute-cards";
import { ExecuteInvoicePageBloc, type State } from "./execute-invoice-page-bloc";

interface Props {
  orderId: string;
}

export enum ExecuteInvoiceMenuItemValue {
  /** sends the bill to the patient's phone */
  push = 1,
  delete = 2,
  history = 3,
}

/**
 * `delete` is a reserved word and can't name a constant, so it is bound as `remove`.
 */
const { push, delete: remove, history } = ExecuteInvoiceMenuItemValue;

/**
 * The history entry is there in every state, so the menu is never empty. Pushing the payment needs
 * both flags: a sheet that can be paid but not sent to the patient doesn't get the entry.
 */
const menuOf = (state: State): MenuItem<ExecuteInvoiceMenuItemValue>[] => [
  new MenuItem({ value: history, text: "执行历史" }),
  ...(state.canPay && state.canSendToPatient ? [new MenuItem({ value: push, text: "推送支付" })] : []),
  ...(state.executeSheetCanDelete ? [new MenuItem({ value: remove, text: "删除" })] : []),
];

const EmptyExecuteHistoryView = (): ReactNode => (
  <View style={{ alignItems: "center", paddingTop: pxToDp(100), gap: Sizes.dp24 }}>
    <AssetImageView name="image_dlg_fail" style={{ width: pxToDp(42), height: pxToDp(42) }} />
    <KivText style={TextStyles.t14NT3}>未参与过执行，无查看权限</KivText>
  </View>
);

/** The nurses' page of one execution sheet. */
export class ExecuteInvoicePage extends BaseBlocNetworkPage<ExecuteInvoicePageBloc, Props> {
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: Props) {
    super(props);
    // The bloc must exist before the first draw and before `componentDidMount`, as both read from
    // it.
    this.bloc = new ExecuteInvoicePageBloc(props.orderId);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe(({ loading, loadError }) => this.followLoading(loading, loadError))
      .addToDisposableBag(this);
  }

  protected override isNamedBy(url: string): boolean {
    return UrlUtils.names(url, URLProtocols.NURSE_STATION_EXECUTION_DETAIL, [this.props.orderId]);
  }

  override pageName(): string {
    return "执行单";
  }
  override getAppBarTitle(): string {
    return "执行单";
  }
  override getBottomSafeAreaColor(): string {
    // Goes by the same getter as the batch bar in `renderContent`, so the area below turns white
    // exactly when the white bar's condition holds.
    return this.canExecute ? Colors.white : Colors.window_bg;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }

  /**
   * One executable item is enough. Without items `some` gives false, so there is no batch bar
   * before the sheet has lines.
   */
  private get canExecute(): boolean {
    const state = this.bloc.currentState;
    return !state.isForbidden && state.items.some((item) => state.canExecute(item));
  }

  override getRightAppBarIcons(): ReactNode[] {
    const state = this.bloc.currentState;
    if (!state.detailData || state.isForbidden) return [];
    // The flag that puts the delete entry into the menu also decides about the modify button, so
    // the two appear and vanish together.
    const canModify = state.executeSheetCanDelete;
    return [
      <View key="menu" style={{ marginRight: canModify ? -Sizes.dp12 : 0 }}>
        <AppBarMenu items={menuOf(state)} onChoose={this.choose} />
      </View>,
      canModify && <AppBarButton key="modify" text="修改" onClick={() => this.bloc.requestModifyInvoice()} />,
    ];
  }

  /**
   * An arrow function, because it is passed on as a bare callback and still needs `this`. The last
   * branch takes whatever isn't push or remove, so a new enum value would open the history until
   * it gets a branch here.
   */
  private readonly choose = (choice: ExecuteInvoiceMenuItemValue): void => {
    if (choice === push) this.bloc.requestPushToScan();
    else if (choice === remove) this.bloc.requestDeleteInvoice();
    else this.bloc.requestViewExecuteRecord();
  };

  override renderContent(): ReactNode {
    const { detailData, isCross, isForbidden } = this.bloc.currentState;
    // Has to come before the check for missing data: a nurse without access should read the reason
    // even if no detail is there, and not see a blank page.
    if (isForbidden) return <EmptyExecuteHistoryView />;
    if (!detailData) return null;
    return (
      <>
        <HintBar text={isCross ? `开单门店：${detailData.clinicName ?? ""}` : ""} />
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <PatientSection />
          <OrderSections />
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this.canExecute &&
          BottomSheetHelper.createBottomBar({ text: "批量执行", onClick: () => this.bloc.requestBatchExecute() })}
      </>
    );
  }
}
