/*
 * Shows the clinic's name, the quick operations and the areas, and puts the numbers of open tasks
 * on them. The constructor creates the item lists and the bloc; each state of the bloc then takes
 * two ways. `showCounts` passes the numbers to the items' own counters, while `renderContent` uses
 * the state to decide which items are offered and what the head says. A tap on an item goes
 * through `open`, and the two icons in the head load their code when they are tapped.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { loadToOpen, openLate } from "@/base-ui/toast/load-to-open";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { ModuleGrid, QuickOperations } from "@/views/home/module-grid";
import {
  GridItemId,
  HomeGridItem,
  type HomeGridItemParams,
  NAVI_MODULE_LIST,
  PHARMACY_NAV_MODULE_LIST,
  PHARMACY_QUICK_OPERATION_LIST,
  QUICK_OPERATION_LIST,
} from "./home-grid-items";
import { HomePageBloc } from "./home-page-bloc";
import type { State } from "./home-page-state";
import { isOffered } from "./offered-items";

/**
 * The label isn't drawn; it serves as the key by which tests find the icon.
 */
const BarIcon = ({ name, label, onClick }: { name: IconName; label: string; onClick: () => void }): ReactNode => (
  <KivView
    airTestKey={label}
    onClick={onClick}
    style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
  >
    <IconFontView name={name} color={Colors.black} />
  </KivView>
);

/**
 * Makes new items for each page, so the counters start at 0 while the descriptions are shared.
 */
const makeItems = (list: readonly HomeGridItemParams[]) => list.map((params) => new HomeGridItem(params));

/** The home page, with all areas and their open tasks. */
export class HomePage extends BaseBlocPage<HomePageBloc> {
  /**
   * Chosen once, when the page is created. A switch between a clinic and a drugstore needs a new
   * page, otherwise the old lists stay.
   */
  private readonly _naviModuleList = makeItems(this.isDrumelo ? PHARMACY_NAV_MODULE_LIST : NAVI_MODULE_LIST);
  private readonly _quickOperationList = makeItems(
    this.isDrumelo ? PHARMACY_QUICK_OPERATION_LIST : QUICK_OPERATION_LIST,
  );

  constructor(props: object) {
    super(props);
    this.bloc = new HomePageBloc();
    // Must come after the item lists have been set, because `showCounts` goes through them and the
    // first state may arrive at once. Class fields are set right after `super`, so this order
    // holds.
    this.bloc.state.subscribe((state) => this.showCounts(state)).addToDisposableBag(this);
  }

  get isDrumelo(): boolean {
    return !!userCenter.clinic?.isDrumelo;
  }

  override pageName(): string {
    return "HomePage";
  }
  override getAppBar(): ReactNode {
    return null;
  }
  override getStatusBarColor(): string {
    return Colors.window_bg;
  }
  /**
   * Within the tabs, the navigation bar lies below this page, so the page doesn't end at the edge
   * of the screen.
   */
  override getShowBottomSafeArea(): boolean {
    return false;
  }

  private showCounts(state: State): void {
    // Assigns numbers to items by id. Items that aren't named here show no number.
    const counts: Partial<Record<GridItemId, number | undefined>> = {
      [GridItemId.outpatient]: state.unReadOutpatientMsg,
      [GridItemId.onlineCommunication]: state.unReadRevisitMsg,
      [GridItemId.register]: state.regUnAuditMsgCount,
      [GridItemId.inventory]: state.inventoryTodoCount,
      [GridItemId.inventoryTask]: state.stockCheckTask,
    };
    // Both lists are needed, since the stock area is in one and the stock check in the other.
    // Items that aren't offered get their numbers too, so these are right as soon as the item
    // appears.
    for (const { params, newMessageCount } of [...this._naviModuleList, ...this._quickOperationList]) {
      // Turns a missing number into 0. `inventoryTodoCount` is undefined before its first answer,
      // so the stock area then starts without a badge.
      const count = counts[params.id] ?? 0;
      // Passes on real changes only, so a state that brings a new employee name doesn't disturb
      // the counters' listeners.
      if (count !== newMessageCount.value) newMessageCount.next(count);
    }
  }

  private readonly open = ({ params: { clickAction, clickUrl } }: HomeGridItem): void => {
    // The action comes first, and its result isn't awaited. An item without one must have a URL,
    // because the next line doesn't check it.
    if (clickAction) clickAction();
    else void KIVNavigator.navigateToPage(clickUrl!);
  };

  private readonly _onBarCodeTap = async (): Promise<void> => {
    const pages = await loadToOpen(() => import("../scan/home-scan-page"));
    // Set by the scan page's callback. As long as it is false, the loop opens the page again after
    // each `scan` that ends. If the page's code couldn't be loaded, `pages` is empty and the loop
    // doesn't run at all.
    let isReported = false;
    while (pages && !isReported) {
      await pages.HomeScanPage.scan({
        callback: () => {
          isReported = true;
        },
      });
    }
  };

  /**
   * The icon that calls this is drawn only if `canShowDoctorShare` is true, which the bloc sets
   * together with the card. Calling it from elsewhere needs a check of `doctorDetailInfo` first.
   */
  private readonly _onQRCodeTap = async (): Promise<void> => {
    await openLate(
      () => import("../me/doctor-share-dialog"),
      ({ DoctorShareDialog }) => DoctorShareDialog.show(this.bloc.currentState.doctorDetailInfo!),
    );
  };

  override renderContent(): ReactNode {
    const state = this.bloc.currentState;
    // Filters anew with each drawing, because the settings may arrive after the page has appeared.
    // The items themselves are reused, so an item that is hidden for a while keeps its counter.
    const offered = (items: readonly HomeGridItem[]) =>
      items.filter(({ params }) => isOffered(params, userCenter.clinic, state));
    return (
      <View style={{ flex: 1 }}>
        {this.renderHead(state)}
        <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          <QuickOperations items={offered(this._quickOperationList)} onOpen={this.open} />
          <ModuleGrid items={offered(this._naviModuleList)} onOpen={this.open} />
        </KivScrollView>
      </View>
    );
  }

  /**
   * Empty parts are left out before joining, so an employee without a role text appears with the
   * name alone and no comma.
   */
  private renderHead({ canShowDoctorShare, isOffline }: State): ReactNode {
    const { clinic, employee } = userCenter;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          paddingLeft: Sizes.dp20,
          paddingRight: Sizes.dp6,
          paddingTop: Sizes.dp10,
          paddingBottom: Sizes.dp4,
        }}
      >
        <View style={{ flex: 1 }}>
          <KivText style={TextStyles.t18MT1} numberOfLines={1}>
            {clinic?.displayName}
          </KivText>
          {/* replaces a line that is always there, so that the items below don't move */}
          <KivText style={isOffline ? TextStyles.t14NR2 : TextStyles.t14NT2} numberOfLines={1}>
            {isOffline ? "网络未连接，恢复后自动更新" : [employee?.name, clinic?.roleText].filter(Boolean).join("，")}
          </KivText>
        </View>
        {canShowDoctorShare && <BarIcon name="qr_code" label="我的二维码" onClick={this._onQRCodeTap} />}
        <BarIcon name="scan" label="扫码" onClick={this._onBarCodeTap} />
      </View>
    );
  }
}
