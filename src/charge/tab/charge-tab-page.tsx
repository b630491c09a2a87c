/*
 * Shows the bills in tabs and leads from there to a sheet, a search or a new sale. The counts, the
 * clinic's settings and the ways to pay arrive separately after mounting; each is stored in a
 * field and followed by a render, which lets tabs, badge and button appear as soon as they are
 * known. The search bar of a tab passes a new period to the list of the same tab, while text
 * searches and scans leave this page.
 */
import type { ReactNode } from "react";
import { AppBarAddLink } from "@/base-ui/buttons/app-bar-button";
import { KivModuleTabPage, type ModuleTab } from "@/base-ui/list/module-tab-page";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { fetchSoon } from "@/base-ui/pages/late-page";
import { DefaultFiltersWithRecent } from "@/base-ui/widgets/filter/time-filters";
import { KivSearchBarWithFilter } from "@/base-ui/widgets/search/kiv-search-bar-with-filter";
import { readOnce } from "@/bloc/page-news";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { Colors } from "@/theme/colors";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId, PayMethod } from "../data/charge-codes";
import type { SearchChargeInvoiceResult, SummaryParams } from "../data/charge-events";
import { ChargeKivUrlUtils, loadSheetPage } from "./charge-kiv-url-utils";
import { ChargeListView, openChargeSheet } from "./charge-list-view";
import { ChargeSearchPage } from "./charge-search-page";

const { tabNormal, tabPending, tabOwe } = ChargeListViewTabId;

const search = (searchContent?: string): void =>
  void KIVNavigator.navigateToPage(<ChargeSearchPage searchContent={searchContent} />);

/** The cashier's list of bills. */
export class ChargeTabPage extends KivModuleTabPage<ChargeListView, { tabIndex?: number }> {
  /**
   * Field initializers run after the base constructor, so `this.props` is already set here.
   */
  override currentTabIndex = this.props.tabIndex ?? 0;
  /**
   * Kept for the life of the page, so that a render doesn't create new filters and lose the chosen
   * period.
   */
  private readonly periods = new DefaultFiltersWithRecent();
  /**
   * Empty until the first counts arrive: no badge is shown, and the counts don't yet ask for the
   * tab of debts.
   */
  private counts: SummaryParams = {};
  private isOpenDirectSale = false;
  /** Whether patients may pay later. */
  private isOpenOweWay = false;

  override pageName(): string {
    return "收费";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    ChargeAgent.chargeListTotalProvider
      .subscribe((counts) => {
        this.counts = counts;
        this.requestRender();
      })
      .addToDisposableBag(this);
    // This is the same import that opens a sheet later, so its code can already be there when the
    // cashier taps a row.
    fetchSoon(this, loadSheetPage);
    // load the clinic's current settings for the sheets that are opened from here
    void OnlinePropertyConfigProvider.instance.getChargeConfig(false).catchIgnore();
    readOnce(() => OnlinePropertyConfigProvider.instance.getClinicBasicSetting())
      .subscribe(({ charge }) => {
        // Anything but 1 leaves the button for a new sale hidden, and so does a clinic without
        // charge settings.
        this.isOpenDirectSale = charge?.directSaleEnable === 1;
        this.requestRender();
      })
      .addToDisposableBag(this);
    readOnce(() => ChargeAgent.getPayModes(false))
      .subscribe((modes) => {
        this.isOpenOweWay = modes.some(({ type }) => type === PayMethod.payOwe);
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  override createModuleTabList(): ModuleTab[] {
    const contentRender = ({ id }: ModuleTab) => this.renderTab(id);
    const tabs: ModuleTab[] = [
      { id: tabNormal, title: "待收", badge: !!this.counts.unchargedCount, contentRender },
      { id: tabPending, title: "挂单", contentRender },
    ];
    // Debts have to stay reachable after the clinic stops offering to pay later. With an
    // `owedCount` of 2 the tab is there even if `payOwe` isn't among the ways to pay.
    if (this.isOpenOweWay || this.counts.owedCount) tabs.push({ id: tabOwe, title: "欠费", contentRender });
    return tabs;
  }

  /**
   * Only `tabNormal` gets the filter, because the blocs of the other tabs start without a period.
   * The bar isn't editable: it serves as a button that opens the search page, where the text is
   * typed.
   */
  private renderTab(id: ChargeListViewTabId): ReactNode {
    return (
      <>
        <KivSearchBarWithFilter
          placeholder="姓名/手机/项目/诊号"
          editable={false}
          onChange={() => search()}
          filters={id === tabNormal ? this.periods : undefined}
          showClear
          onFilterChange={(filter) => this.listViewRefs.get(id)?.changeFilter(filter)}
          qrScanGenerator={(request) => ChargeAgent.getChargeInvoiceList(request)}
          qrScanRsp={(reply) => this._jumpRelativePage(reply)}
        />
        <ChargeListView ref={this.listRef(id)} tab={id} />
      </>
    );
  }

  /**
   * Exactly one hit opens its sheet at once. With none or several, the search page takes over the
   * keyword, so the cashier can choose or try another text. A missing reply counts as no hit and
   * opens the search without a keyword.
   */
  private _jumpRelativePage({ result = [], keyword }: SearchChargeInvoiceResult = {}): void {
    if (result.length === 1) void openChargeSheet(result[0]!);
    else search(keyword);
  }

  override renderRightSuffix(): ReactNode {
    if (!this.isOpenDirectSale) return super.renderRightSuffix();
    return <AppBarAddLink text="收费" airTestKey="createChargeInvoice" onClick={() => this.createChargeInvoice()} />;
  }

  private createChargeInvoice(): void {
    // Without `chargeId` or a draft's id, `actionToPage` falls through to the page for sales and
    // starts an empty one.
    const newSale = `${URLProtocols.CHARGE_SHEET}?directCharge=true`;
    void KIVNavigator.navigateToPage(ChargeKivUrlUtils.actionToPage(newSale));
  }
}
