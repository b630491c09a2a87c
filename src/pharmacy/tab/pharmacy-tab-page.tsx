/*
 * Shows the pharmacy's sheets in tabs, each with a search bar, its own filters and its own list.
 * The lists are held back until the pharmacies are known, so that their first load already asks
 * for the chosen one. From then on a changed filter goes to the list of its tab, while a changed
 * pharmacy is stored and goes to all lists. Scanning a code leads to the sheet or to the search
 * page.
 */
import type { ReactNode } from "react";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { KivModuleTabPage, type ModuleTab } from "@/base-ui/list/module-tab-page";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { fetchSoon } from "@/base-ui/pages/late-page";
import { DropDownFilterView } from "@/base-ui/widgets/filter/drop-down-filter-view";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { KivSearchBarWithFilter } from "@/base-ui/widgets/search/kiv-search-bar-with-filter";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { ModuleIds } from "@/user-center/clinic-codes";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import { PharmacyTabType } from "../data/pharmacy-codes";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import type { GetDrugInvoiceListRsp } from "../data/pharmacy-replies";
import { chosenPharmacy, type PharmacyChoice, PharmacyListFilters, pharmacyFilters } from "./pharmacy-filters";
import { loadSheetPage, openDispensingSheet, PharmacyListView } from "./pharmacy-list-view";
import { PharmacyPatientSearchPage } from "./pharmacy-patient-search-page";

const { tabNormal, tabOnline, tabExpress } = PharmacyTabType;

/** the key under which the chosen pharmacy is stored */
const _allPharmacyDropDownFilterNo = "pharmacyTab.pharmacyNo";

const keptPharmacy = (): PharmacyChoice | undefined => {
  const text = clinicSharedPreferences.getString(_allPharmacyDropDownFilterNo);
  // An empty text stands for all pharmacies, as `changePharmacy` stores it, and must not reach
  // `JSON.parse`, which would throw.
  return text ? JSON.parse(text) : undefined;
};

const search = (searchContent?: string): void =>
  void KIVNavigator.navigateToPage(<PharmacyPatientSearchPage searchContent={searchContent} />);

/** The list of sheets with paid medicines. */
export class PharmacyTabPage extends KivModuleTabPage<PharmacyListView> {
  /**
   * Created once for each tab, so that drawing the page again hands the search bar the same
   * object.
   */
  private readonly tabsTimeFilterInfo = new Map(
    [tabNormal, tabOnline, tabExpress].map((tab) => [tab, new PharmacyListFilters(tab)]),
  );
  /** in clinics that have several pharmacies */
  private _pharmacyFilters: Filters | undefined;
  /**
   * While this is false, the tabs' `contentRender` returns false, for which React draws nothing.
   */
  private isReady = false;
  /** the way to the therapists' board, for pharmacists who are nurses too */
  private therapyEntry: ReactNode;

  override pageName(): string {
    return "药房列表";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The same loader is used by `openDispensingSheet`, so the sheet's page can be there before
    // the first tap.
    fetchSoon(this, loadSheetPage);
    void this.loadPharmacies();
    if (mayEnter(userCenter.clinic, [ModuleIds.MODULE_ID_NURSE_STATION])) void this.followTherapies();
  }

  private async followTherapies(): Promise<void> {
    // Imported here, so that the board's code is loaded only for users who may enter the nurse
    // station.
    const { followTherapies, TherapyBoardEntry } = await import("@/nurse-station/tab/therapy-board-entry");
    followTherapies()
      .subscribe((therapies) => {
        // The entry is a plain field and not React state, so each new value has to ask for a
        // render itself.
        this.therapyEntry = <TherapyBoardEntry therapies={therapies} />;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  /** Loads the pharmacies. The lists wait for this, because their content depends on the chosen one. */
  private async loadPharmacies(): Promise<void> {
    const config = await userCenter.getInventoryChainConfig().catchIgnore();
    if (config?.isOpenMultiplePharmacy) {
      // Only the stored number is used; the names come from the config. If no pharmacy has that
      // number any more, `pharmacyFilters` selects the item for all.
      const chosenNo = keptPharmacy()?.no;
      this._pharmacyFilters = pharmacyFilters(config.filterNormalPharmacyList, chosenNo);
    }
    // This is set without a config too, or else the lists would never appear. There is then no
    // choice of pharmacy.
    this.isReady = true;
    this.requestRender();
  }

  override createModuleTabList(): ModuleTab[] {
    // The id is the tab's type and not its position. In a dental clinic 待加工 is left out, so 待快递 is
    // at index 1 there; filters and lists are therefore looked up by id.
    const contentRender = ({ id }: ModuleTab) => this.isReady && this.renderTab(id);
    const tabs: ModuleTab[] = [{ id: tabNormal, title: "待发药", contentRender }];
    if (!userCenter.clinic?.isDentistryClinic) tabs.push({ id: tabOnline, title: "待加工", contentRender });
    return [...tabs, { id: tabExpress, title: "待快递", contentRender }];
  }

  override handleChangeTab(index: number): void {
    super.handleChangeTab(index);
    // There may be no list yet, because none is drawn before `isReady`.
    this.listViewRef?.changeTabIndex();
  }

  private renderTab(id: PharmacyTabType): ReactNode {
    return (
      <>
        <KivSearchBarWithFilter
          placeholder="姓名/手机/药品/诊号"
          editable={false}
          onChange={() => search()}
          filters={this.tabsTimeFilterInfo.get(id)}
          showClear
          suffix={this.therapyEntry}
          onFilterChange={(filter) => this.listViewRefs.get(id)?.changeFilter(filter)}
          qrScanGenerator={(request) => PharmacyDataAgent.getDispensingList(request)}
          qrScanRsp={(reply) => this._jumpRelativePage(reply)}
        />
        <PharmacyListView
          ref={this.listRef(id)}
          tab={id}
          pharmacyInfo={this._pharmacyFilters && chosenPharmacy(this._pharmacyFilters)}
        />
      </>
    );
  }

  /**
   * One result is opened directly. None or several lead to the search page with the reply's
   * `keyword`, and a missing reply leads there without a text.
   */
  private _jumpRelativePage({ result = [], keyword }: GetDrugInvoiceListRsp = {}): void {
    if (result.length === 1) openDispensingSheet(result[0]!);
    else search(keyword);
  }

  override renderRightSuffix(): ReactNode {
    const filters = this._pharmacyFilters;
    // Without several pharmacies there is nothing to choose, so the base class decides what stands
    // here.
    if (!filters) return super.renderRightSuffix();
    return (
      <DropDownFilterView
        filters={filters}
        filterGroup={filters.filters[0]!}
        style={{ paddingHorizontal: Sizes.listHorizontalMargin }}
        onChange={(selection) => this.changePharmacy(selection)}
      />
    );
  }

  private changePharmacy(selection: Filters): void {
    const chosen = chosenPharmacy(selection);
    clinicSharedPreferences.setObject(_allPharmacyDropDownFilterNo, chosen ? JSON.stringify(chosen) : "");
    // The lists of the other tabs are told too, or they would still show the former pharmacy when
    // the user turns to them.
    for (const list of this.listViewRefs.values()) list.changePharmacy(selection);
  }
}
