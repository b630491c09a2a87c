/*
 * Shows the state of the sheet's bloc: people and items in a scrolling middle part, actions in the
 * app bar and the total below. The page keeps no data of the sheet itself; taps and the back key
 * become requests to the bloc, and the page draws what its state then holds. `isEditDraft` decides
 * whether the main button submits a new sheet or saves one that is already on the service. Until a
 * sheet is loaded, neither content nor actions are shown.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { AppBarMenu } from "@/base-ui/buttons/app-bar-icon";
import { MenuItem } from "@/base-ui/menu/pop-menu";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { ToolBar, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import type { CreateOptions } from "./create-state";
import { ExecuteInvoiceCreatePageBloc } from "./execute-invoice-create-page-bloc";
import { ExecuteRegistrationDetailDialog } from "./execute-registration-detail-dialog";
import { ItemCards } from "./item-cards";
import { PeopleCard } from "./people-card";

/**
 * The menu has this one entry, so `onChoose` deletes without looking at the chosen value. A second
 * entry would need it to tell them apart.
 */
export enum ExecuteInvoiceMenuItemValue {
  deleteSheet = 1,
}

const title = "治疗理疗开单";

/** The page on which a nurse orders treatments without a consultation. */
export class ExecuteInvoiceCreatePage extends BaseBlocNetworkPage<ExecuteInvoiceCreatePageBloc, CreateOptions> {
  constructor(props: CreateOptions) {
    super(props);
    // The props of the page are the options of the bloc, which starts loading in its constructor,
    // before the page is mounted.
    this.bloc = new ExecuteInvoiceCreatePageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  protected override isNamedBy(url: string): boolean {
    const { detailData } = this.bloc.currentState;
    // Only a draft lends its id. Before loading, and for a sheet on the service, undefined is
    // passed on instead.
    const draftId = detailData?.isLocalDraft ? detailData.localDraftId : undefined;
    return UrlUtils.names(url, URLProtocols.NURSE_STATION_EXECUTION_DETAIL, [draftId]);
  }

  override pageName(): string {
    return title;
  }
  override getAppBarTitle(): string {
    return title;
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    void this.bloc.requestReload();
  }
  override onBackClick(): void {
    // The page doesn't close itself: the bloc may have to store the draft or ask first, and
    // ignores the request while the sheet is being sent.
    void this.bloc.requestBack();
  }

  override getAPPBarCustomTitle(): ReactNode {
    const source = this.bloc.currentState.detailData?.registrationDetail__;
    // Only a sheet written for an appointment gets the title with its source, which opens the
    // details when tapped.
    if (!source) return undefined;
    return (
      <KivView style={KIVStyles.centerChild} onClick={() => ExecuteRegistrationDetailDialog.show(source)}>
        <KivText style={TextStyles.t18MT1} numberOfLines={1}>
          {title}
        </KivText>
        <KivText style={TextStyles.t12NM} numberOfLines={1}>{`[来源：${source.typeDisplayName ?? ""}]`}</KivText>
      </KivView>
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { bloc } = this;
    const { detailData, isEditDraft, executeSheetCanDelete } = bloc.currentState;
    // The actions need a loaded sheet, so there are none while it is loading or after that has
    // failed.
    if (!detailData) return [];
    const remove = new MenuItem({
      value: ExecuteInvoiceMenuItemValue.deleteSheet,
      icon: <IconFontView name="trash" size={Sizes.dp20} color={Colors.T1} />,
      text: "删除执行单",
    });
    // The menu button stays in place even if the sheet can't be deleted; its list is then empty.
    // The second button is labelled and wired by the same flag, so the two choices have to change
    // together.
    return [
      <View key="menu" style={{ marginRight: -Sizes.dp12 }}>
        <AppBarMenu items={executeSheetCanDelete ? [remove] : []} onChoose={() => bloc.requestDelete()} />
      </View>,
      <AppBarButton
        key="finish"
        text={isEditDraft ? "完成" : "保存"}
        onClick={() => (isEditDraft ? bloc.requestSubmit() : bloc.requestSaveEditDetail())}
      />,
    ];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { detailData, isOutdated } = bloc.currentState;
    if (!detailData) return null;
    // The hint and the total lie outside the scroll view, so they stay visible in a long sheet.
    // Tapping the hint reloads the sheet, and the bloc asks first if changes would be lost.
    return (
      <>
        {isOutdated && <HintBar text="执行单已在别处修改，点击刷新" onClick={() => bloc.requestReload()} />}
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <PeopleCard bloc={bloc} />
          <ItemCards bloc={bloc} />
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this.renderSum()}
      </>
    );
  }

  /** The total. It is grey while it is being calculated. */
  private renderSum(): ReactNode {
    const { items, calculating, calculateError, projectAmountStatisticsStr } = this.bloc.currentState;
    // Grey marks a total such as "1项，¥196.00" that may be about to change. After a failure the
    // error style is used instead of this one.
    const style = TextStyles.t18MT1.copyWith({ color: calculating ? Colors.T3 : Colors.T1 });
    // The button sends the same request in both cases, because the bloc itself calculates again
    // when the last try has failed. It is left out while the sheet has no items, as there is
    // nothing to price.
    return (
      <ToolBar>
        <KivText style={[calculateError ? TextStyles.t16NR2 : style, { flex: 1, paddingLeft: Sizes.dp8 }]}>
          {calculateError ? "算费失败" : projectAmountStatisticsStr}
        </KivText>
        {items.length > 0 && (
          <ToolBarButtonStyle2
            text={calculateError ? "重新算费" : "费用预览"}
            style={{ width: pxToDp(128) }}
            onClick={() => this.bloc.requestPreviewPrice()}
          />
        )}
      </ToolBar>
    );
  }
}
