/*
 * Puts the visit queue and the online consultations in two tabs, each with a search bar above its
 * own list. After mounting, the page asks for the settings that decide whether a visit can begin
 * without registration, whether the online tab appears on OpenHarmony and what that tab shows;
 * each answer triggers a new render. Filters and list refs are kept by tab id, so choosing a day
 * in one tab leaves the other alone. Tapping the search bar opens the search page, while a scanned
 * code may lead straight to a sheet.
 */
import type { ReactNode } from "react";
import { errorToStr } from "@/base-business/error-text";
import { AppBarAddLink } from "@/base-ui/buttons/app-bar-button";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivModuleTabPage, type ModuleTab } from "@/base-ui/list/module-tab-page";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { fetchSoon } from "@/base-ui/pages/late-page";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { DefaultFilters } from "@/base-ui/widgets/filter/time-filters";
import { KivSearchBarWithFilter } from "@/base-ui/widgets/search/kiv-search-bar-with-filter";
import { readOnce } from "@/bloc/page-news";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isNotZero } from "@/data/settings/switches";
import { Colors } from "@/theme/colors";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { imService } from "../data/online/im-service";
import { OutpatientAgent } from "../data/outpatient-agent";
import { OutpatientInvoiceStatus, OutpatientTabId } from "../data/outpatient-codes";
import type { OutpatientListItem, OutpatientOrderSearchResult } from "../data/outpatient-replies";
import { SentVisit } from "../data/sent-visit";
import { untouchedVisits } from "../data/untouched-visits";
import { OnlineDoctorSwitchView } from "./online-doctor-switch-view";
import { OnlineOutpatientDisableView } from "./online-outpatient-disable-view";
import { openSheet, prepareSheet } from "./open-sheet";
import { OutpatientListView } from "./outpatient-list-view";
import { PatientSearchListPage } from "./patient-search-list-page";

/**
 * Without a text, as when the search bar is tapped, the search page opens empty.
 */
const search = (searchContent?: string): void =>
  void KIVNavigator.navigateToPage(<PatientSearchListPage searchContent={searchContent} />);

/** Whether it is a sheet that was begun without a patient. */
const isOwnDraft = ({ patient, status, doctorId }: OutpatientListItem): boolean =>
  !patient?.id && status === OutpatientInvoiceStatus.waitVisit && (!doctorId || doctorId === userCenter.employee?.id);

/** The doctor's queue: visits at the clinic and online consultations. */
export class OutpatientTabPage extends KivModuleTabPage<OutpatientListView> {
  /** each tab has its own day */
  private readonly tabsTimeFilterInfo = new Map<OutpatientTabId, Filters>([
    [OutpatientTabId.normal, new DefaultFilters("今天")],
    [OutpatientTabId.online, new DefaultFilters("今天")],
  ]);
  /** Whether a visit can begin without a registration. */
  private isOpenQuickDiagnosis = false;
  /**
   * Set while there are unread online messages; it becomes the badge of the online tab.
   */
  private onlineTabTips = false;
  private isOnlineDoctor = false;
  /**
   * True until the treatment rule arrives, so the online tab does not start with the notice that
   * the service is not offered.
   */
  private offersOnline = true;
  /**
   * Besides running the request, it tells whether the user is still waiting for the result, which
   * decides if anything may open afterwards.
   */
  private readonly reception = new SureRequest();
  private readonly newVisit = new SentVisit();

  override pageName(): string {
    return "门诊";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    imService.unReadOnlineOutpatientMsgObserver
      .subscribe((count) => {
        this.onlineTabTips = count > 0;
        this.requestRender();
      })
      .addToDisposableBag(this);
    // Fetches the sheet's page and settings ahead of the first tap on a row.
    fetchSoon(this, prepareSheet);
    void this.loadQuickDiagnosis();
    readOnce(() => ClinicAgent.getOnlineDoctorStatus())
      .subscribe(({ isOnlineDoctor, status }) => {
        // Either of the two fields is enough, and only the value 1 counts.
        this.isOnlineDoctor = isOnlineDoctor === 1 || status === 1;
        this.requestRender();
      })
      .addToDisposableBag(this);
    readOnce(() => OnlinePropertyConfigProvider.instance.getTreatRule())
      .subscribe(({ treatOnlineSwitch }) => {
        this.offersOnline = isNotZero(treatOnlineSwitch, 1);
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  private async loadQuickDiagnosis(): Promise<void> {
    // No reply counts as switched off, so the button for a new visit stays hidden until the
    // setting is known to be on.
    const { quickDiagnosis } = (await OutpatientAgent.getUsageConfig()) ?? {};
    this.isOpenQuickDiagnosis = !!quickDiagnosis;
    this.requestRender();
  }

  override createModuleTabList(): ModuleTab[] {
    const tabs: ModuleTab[] = [
      { id: OutpatientTabId.normal, title: "门诊", contentRender: ({ id }) => this.renderTab(id) },
    ];
    // On OpenHarmony the tab is added only after the doctor's online status has arrived, so the
    // number of tabs can grow from one to two while the page is open. Elsewhere it is there from
    // the start.
    if (!DeviceUtils.isOhos() || this.isOnlineDoctor)
      tabs.push({
        id: OutpatientTabId.online,
        title: "网诊",
        badge: this.onlineTabTips,
        // The doctor's online switch and the explanation exclude each other: the switch stands
        // above the list when online consultations are offered, and the explanation fills an empty
        // list when they are not.
        contentRender: ({ id }) =>
          this.offersOnline
            ? this.renderTab(id, <OnlineDoctorSwitchView />)
            : this.renderTab(id, undefined, <OnlineOutpatientDisableView />),
      });
    return tabs;
  }

  override handleChangeTab(index: number): void {
    super.handleChangeTab(index);
    // The ref is read after the base class has handled the change. It may be empty if no list has
    // been mounted yet, and then there is nothing to reload.
    this.listViewRef?.changeTab();
  }

  private renderTab(id: OutpatientTabId, aboveList?: ReactNode, emptyView?: ReactNode): ReactNode {
    // The bar cannot be typed in; it only opens the search page. Its filter and the list below use
    // the same tab id, and a chosen filter reaches the list through its ref.
    return (
      <>
        <KivSearchBarWithFilter
          placeholder="搜索门诊单"
          editable={false}
          onChange={() => search()}
          filters={this.tabsTimeFilterInfo.get(id)}
          showClear
          onFilterChange={(filter) => this.listViewRefs.get(id)?.changeFilter(filter)}
          qrScanGenerator={(request) => OutpatientAgent.getOutpatientList(request)}
          qrScanRsp={(reply) => this.openScanned(reply)}
        />
        {aboveList}
        <OutpatientListView ref={this.listRef(id)} tab={id} emptyView={emptyView} />
      </>
    );
  }

  private openScanned({ result = [], keyword }: OutpatientOrderSearchResult = {}): void {
    // Only a single match is clear enough to open at once. With none or several, the search page
    // shows the results for the scanned keyword, and a missing reply is treated like no match.
    if (result.length === 1) void openSheet(result[0]);
    else search(keyword);
  }

  override renderRightSuffix(): ReactNode {
    // Until quick visits are known to be allowed, the space keeps what the base class puts there.
    if (!this.isOpenQuickDiagnosis) return super.renderRightSuffix();
    return <AppBarAddLink text="接诊" airTestKey="createReception" onClick={() => void this._createOnlineDraft()} />;
  }

  /**
   * Begins a visit without registration. For dentists it only begins on this device, because they choose the patient
   * first.
   */
  private async _createOnlineDraft(): Promise<void> {
    // Without a row, `openSheet` starts a new sheet, and no visit is created on the service at
    // this point.
    if (userCenter.clinic?.isDentistryClinic) return openSheet();
    try {
      // The last function looks for a visit that may already have been created, so that it can be
      // used in place of a second one. `isOwnDraft` recognises it: no patient, still waiting, and
      // either no doctor or this one.
      const draft = await this.reception.once<{ id?: string }>(
        "正在接诊",
        () => this.newVisit.send(() => OutpatientAgent.postCreateOnlineDraft({ type: 0 })),
        () => this.newVisit.find(isOwnDraft),
      );
      if (!draft) return;
      // Noted before asking whether anybody still waits, because the visit exists on the service
      // even if the user has moved on and its sheet never opens.
      if (draft.id) untouchedVisits.add(draft.id);
      if (!this.reception.isAwaited) return;
      urlDispatcher.open(`${URLProtocols.OUTPATIENT_SHEET}?id=${draft.id}`);
    } catch (error) {
      // An error is also kept quiet when nobody waits any more, so no dialog appears over whatever
      // the user is doing by then. A test login gets a new sheet on this device instead of the
      // message.
      if (!this.reception.isAwaited) return;
      if (userCenter.isTestLogin) void openSheet();
      else void showConfirmDialog("提示", errorToStr(error));
    }
  }
}
