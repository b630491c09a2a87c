import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { KivModuleTabPage, type ModuleTab } from "@/base-ui/list/module-tab-page";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Badge } from "@/base-ui/views/badge";
import { KivSearchBarWithFilter } from "@/base-ui/widgets/search/kiv-search-bar-with-filter";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { registrationChanges } from "@/registration/data/registration-changes";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { openCreatePage } from "../create/open-create-page";
import { ExecuteTabType } from "../data/nurse-codes";
import type { PatientOrderSearchResult } from "../data/nurse-lists";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteFilter } from "./execute-filter";
import { openExecutionSheet, PatientOrderListView } from "./patient-order-list-view";
import { PatientOrderSearchPage } from "./patient-order-search-page";
import { TherapyRegistrationPage } from "./therapy-registration-page";
import { getTherapists, getTherapyDay, ownOrFirst } from "./therapy-registration-page-bloc";

const { allBill, myBill, myExecute } = ExecuteTabType;

const search = (searchContent?: string): void =>
  void KIVNavigator.navigateToPage(<PatientOrderSearchPage searchContent={searchContent} />);

/** The nurse station: the treatments that patients need, and those that were carried out. */
export class ExecuteTabPage extends KivModuleTabPage<PatientOrderListView> {
  /** each tab has its own filters */
  private readonly tabsTimeFilterInfo = new Map(
    [allBill, myBill, myExecute].map((tab) => [tab, new ExecuteFilter(tab)]),
  );

  private enableOpenSheet = true;
  private canShowTherapyAppointmentPanel = false;
  /** the number of today's appointments */
  private therapyRegistrationCount: number | undefined;

  override pageName(): string {
    return "护士站";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    void this.loadSettings();
    void this.loadTherapies();
    registrationChanges.subscribe(() => void this.loadTherapies()).addToDisposableBag(this);
  }

  private async loadSettings(): Promise<void> {
    const config = await OnlinePropertyConfigProvider.instance.getNurseStationConfig();
    if (!config) return;
    this.enableOpenSheet = !!config.enableOpenSheet;
    this.requestRender();
  }

  /** Loads the therapists. Without any, the list of therapy appointments isn't offered. */
  private async loadTherapies(): Promise<void> {
    const therapist = ownOrFirst((await getTherapists().catchIgnore()) ?? []);
    if (!therapist) return;
    this.canShowTherapyAppointmentPanel = true;
    const today = await getTherapyDay(therapist, new Date()).catchIgnore();
    if (today) this.therapyRegistrationCount = today.todayTotalCount;
    this.requestRender();
  }

  override renderRightSuffix(): ReactNode {
    if (!this.enableOpenSheet || userCenter.clinic?.isDentistryClinic) return null;
    return <AppBarButton text="开单" onClick={() => void openCreatePage()} />;
  }

  private renderAppointmentBoardView(): ReactNode {
    if (!this.canShowTherapyAppointmentPanel) return null;
    const open = () => void KIVNavigator.navigateToPage(<TherapyRegistrationPage />);
    return (
      <View style={{ marginLeft: Sizes.dp4, marginRight: -Sizes.dp8 }}>
        <Badge value={this.therapyRegistrationCount || undefined} position={{ right: Sizes.dp12, top: Sizes.dp12 }}>
          <AppBarIcon name="calendar" label="理疗预约" onClick={open} />
        </Badge>
      </View>
    );
  }

  override createModuleTabList(): ModuleTab[] {
    const contentRender = ({ id }: ModuleTab) => this.renderTab(id);
    return [
      { id: allBill, title: "执行单", contentRender },
      { id: myBill, title: "我的开单", contentRender },
      { id: myExecute, title: "我的执行", contentRender },
    ];
  }

  override handleChangeTab(index: number): void {
    super.handleChangeTab(index);
    this.listViewRef?.reload();
    void this.loadTherapies();
  }

  private renderTab(id: ExecuteTabType): ReactNode {
    return (
      <>
        <KivSearchBarWithFilter
          placeholder="姓名/手机/项目/诊号"
          editable={false}
          onChange={() => search()}
          filters={this.tabsTimeFilterInfo.get(id)}
          showClear
          suffix={this.renderAppointmentBoardView()}
          onFilterChange={(filter) => this.listViewRefs.get(id)?.changeFilter(filter)}
          qrScanGenerator={(request) => PatientOrderDataAgent.getPatientOrderList(request)}
          qrScanRsp={(reply) => this._jumpRelativePage(reply)}
        />
        <PatientOrderListView
          ref={(list) => {
            if (list) this.listViewRefs.set(id, list);
            else this.listViewRefs.delete(id);
          }}
          tabType={id}
        />
      </>
    );
  }

  private _jumpRelativePage({ result = [], keyword }: PatientOrderSearchResult = {}): void {
    if (result.length === 1) openExecutionSheet(result[0]!);
    else search(keyword);
  }
}
