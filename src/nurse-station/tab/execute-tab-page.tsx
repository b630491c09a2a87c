/*
 * Shows the nurse station as three tabs, each with a search bar and filters above its own list of
 * sheets. The filters are created with the page and kept by tab, so a selection outlasts a change
 * of tab. The bar takes no typing: a tap leads to the search page, and a scan opens either a sheet
 * or that page. Two subscriptions made on mounting fill plain fields, and each asks for a new
 * rendering.
 */
import type { ReactNode } from "react";
import { AppBarAddLink } from "@/base-ui/buttons/app-bar-button";
import { KivModuleTabPage, type ModuleTab } from "@/base-ui/list/module-tab-page";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivSearchBarWithFilter } from "@/base-ui/widgets/search/kiv-search-bar-with-filter";
import { readOnce } from "@/bloc/page-news";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { Colors } from "@/theme/colors";
import { userCenter } from "@/user-center/user-center";
import { openCreatePage } from "../create/open-create-page";
import { ExecuteTabType } from "../data/nurse-codes";
import type { PatientOrderSearchResult } from "../data/nurse-lists";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteFilter } from "./execute-filter";
import { openExecutionSheet, PatientOrderListView } from "./patient-order-list-view";
import { PatientOrderSearchPage } from "./patient-order-search-page";
import { followTherapies, type Therapies, TherapyBoardEntry } from "./therapy-board-entry";

const { allBill, myBill, myExecute } = ExecuteTabType;

/**
 * Used for a tap on the bar, without a text, and for a scan, with its keyword.
 */
const search = (searchContent?: string): void =>
  void KIVNavigator.navigateToPage(<PatientOrderSearchPage searchContent={searchContent} />);

/** The nurse station: the treatments that patients need, and those that were carried out. */
export class ExecuteTabPage extends KivModuleTabPage<PatientOrderListView> {
  /** each tab has its own filters */
  private readonly tabsTimeFilterInfo = new Map(
    [allBill, myBill, myExecute].map((tab) => [tab, new ExecuteFilter(tab)]),
  );

  /**
   * True until the setting is known, so the button for a new sheet may show at first and vanish
   * later.
   */
  private enableOpenSheet = true;
  private therapies: Therapies | undefined;

  override pageName(): string {
    return "护士站";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    readOnce(() => OnlinePropertyConfigProvider.instance.getNurseStationConfig())
      .subscribe(({ enableOpenSheet }) => {
        // A reply without this setting counts as switched off, unlike the time before the reply.
        this.enableOpenSheet = !!enableOpenSheet;
        // The field isn't observed, so without this call the button would keep its old state.
        this.requestRender();
      })
      .addToDisposableBag(this);
    followTherapies()
      .subscribe((therapies) => {
        this.therapies = therapies;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  override renderRightSuffix(): ReactNode {
    // Dentistry clinics don't get the button, whatever the setting says.
    if (!this.enableOpenSheet || userCenter.clinic?.isDentistryClinic) return null;
    return <AppBarAddLink text="开单" onClick={() => void openCreatePage()} />;
  }

  override createModuleTabList(): ModuleTab[] {
    // One renderer serves all three tabs; the id of the tab picks its filters and its list.
    const contentRender = ({ id }: ModuleTab) => this.renderTab(id);
    return [
      { id: allBill, title: "执行单", contentRender },
      { id: myBill, title: "我的开单", contentRender },
      { id: myExecute, title: "我的执行", contentRender },
    ];
  }

  override handleChangeTab(index: number): void {
    super.handleChangeTab(index);
    // Lists that were loaded before are loaded again when their tab is chosen. A list that has no
    // ref yet is skipped.
    this.listViewRef?.reload();
  }

  /**
   * A new selection goes to the list with the same id, so the other tabs keep theirs. `onChange`
   * opens the search page because the bar isn't editable.
   */
  private renderTab(id: ExecuteTabType): ReactNode {
    return (
      <>
        <KivSearchBarWithFilter
          placeholder="姓名/手机/项目/诊号"
          editable={false}
          onChange={() => search()}
          filters={this.tabsTimeFilterInfo.get(id)}
          showClear
          suffix={<TherapyBoardEntry therapies={this.therapies} />}
          onFilterChange={(filter) => this.listViewRefs.get(id)?.changeFilter(filter)}
          qrScanGenerator={(request) => PatientOrderDataAgent.getPatientOrderList(request)}
          qrScanRsp={(reply) => this._jumpRelativePage(reply)}
        />
        <PatientOrderListView ref={this.listRef(id)} tabType={id} />
      </>
    );
  }

  private _jumpRelativePage({ result = [], keyword }: PatientOrderSearchResult = {}): void {
    // A single hit is opened directly. None or several lead to the search page with the scanned
    // keyword, and a missing reply opens it without one.
    if (result.length === 1) void openExecutionSheet(result[0]!);
    else search(keyword);
  }
}
