/*
 * Builds the page with a tab for registrations and, where available, one for therapy appointments,
 * each with a filter bar above a `DentistryListView`. Two maps hold the filters and the board mode
 * of each tab. A choice in the bar goes to the list through its ref; the list answers with its
 * filter and doctors, from which the bar's filters are built anew. The modes are read from the
 * employee's preferences at the start and written back on each switch.
 */
import type { ReactNode } from "react";
import { employeeSharedPreferences } from "@/base-business/preferences";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { KivModuleTabPage, type ModuleTab } from "@/base-ui/list/module-tab-page";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TransitionType } from "@/base-ui/navigator/route";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { SearchBarWithDropDownFilter } from "@/base-ui/widgets/search/search-bar-with-drop-down-filter";
import { readOnce } from "@/bloc/page-news";
import { Colors } from "@/theme/colors";
import { userCenter } from "@/user-center/user-center";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationStatus, RegistrationTabType, RegistrationType } from "../data/registration-codes";
import { DentistryListView } from "./dentistry-list-view";
import { DentistrySearchPage } from "./dentistry-search-page";
import { PatientApplyAuditButton } from "./patient-apply-audit";
import { createTabFilters, dayItem } from "./tab-filters";

export interface DentistryTabProps {
  tab?: RegistrationTabType | undefined;
  /** If given, the page begins with this doctor's appointments. */
  doctorId?: string | undefined;
  day?: Date | undefined;
  /** whether to begin with the board instead of the view chosen last */
  kanban?: boolean | undefined;
}

/**
 * The value is JSON made of pairs of tab and mode, so changed enum values would no longer match
 * what employees have stored.
 */
const employeeSharedPreferencesKanbanMode = "registrationKanbanMode";
const { registration, appointment } = RegistrationTabType;

/** For each tab, whether it was last shown as a board. */
function storedModes(): Map<RegistrationTabType, boolean> {
  // With nothing stored, "[]" gives an empty map. Text that can't be parsed, or that isn't a list
  // of pairs, ends in the same way instead of breaking the page.
  try {
    return new Map(JSON.parse(employeeSharedPreferences.getString(employeeSharedPreferencesKanbanMode) ?? "[]"));
  } catch {
    return new Map();
  }
}

/** The registrations and therapy appointments, day by day. */
export class DentistryTabPage extends KivModuleTabPage<DentistryListView, DentistryTabProps> {
  /**
   * Field initialisers run right after `super(props)`, so the props are there already, and the tab
   * and the maps are ready for the rest of the constructor.
   */
  override currentTabIndex = this.props.tab ?? registration;
  private readonly hasKanbanMode = storedModes();
  private readonly tabsFilterInfo = new Map<RegistrationTabType, Filters>();
  /** whether therapy appointments can be booked */
  private enableAppointment = this.props.tab === appointment;

  constructor(props: DentistryTabProps) {
    super(props);
    // Overrides the stored mode of the first tab for this page, without saving it here.
    if (props.kanban) this.hasKanbanMode.set(this.currentTabIndex, true);
    // Both tabs get filters even while the therapy tab is hidden, because
    // `_renderSearchFilterView` counts on an entry for the tab it draws.
    for (const type of [registration, appointment]) {
      const own = this.ownDoctor(type);
      const filter = { day: dayItem(props.day), displayStatus: RegistrationStatus.all, doctorId: own?.id ?? "" };
      this.tabsFilterInfo.set(type, createTabFilters(type, filter, own ? [own] : []));
    }
  }

  /** The doctor to whom a tab is limited at first. The other tab has none, because it lists therapists. */
  private ownDoctor(type: RegistrationTabType) {
    // With a `doctorId` and no `tab`, the registration tab gets the doctor and the therapy tab
    // gets undefined. The name is that of the signed-in employee, so `doctorId` has to be the
    // employee's own id.
    const { doctorId, tab = registration } = this.props;
    return doctorId && type === tab ? { id: doctorId, name: userCenter.employee?.name ?? "" } : undefined;
  }

  override pageName(): string {
    return "挂号预约";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    readOnce(() => DentistryAgent.getExistAvailableTherapyRegistration(RegistrationType.therapyAppointment))
      .subscribe((isOpen) => {
        // The reply can only add the therapy tab: if the page was opened on it, `||=` keeps it
        // even when the answer is no.
        this.enableAppointment ||= !!isOpen;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  override createModuleTabList(): ModuleTab[] {
    const contentRender = ({ id }: ModuleTab) => this.renderTab(id);
    const title = userCenter.clinic?.isDentistryClinic ? "预约" : "门诊挂号";
    // A `doctorId` decides the title first; the kind of clinic only matters without one.
    const tabs: ModuleTab[] = [{ id: registration, title: this.props.doctorId ? "我的预约" : title, contentRender }];
    if (this.enableAppointment) tabs.push({ id: appointment, title: "理疗预约", contentRender });
    return tabs;
  }

  private renderTab(type: RegistrationTabType): ReactNode {
    return (
      <>
        {this._renderSearchFilterView(type)}
        <DentistryListView
          ref={this.listRef(type)}
          type={type}
          viewMode={this.hasKanbanMode.get(type)}
          doctor={this.ownDoctor(type)}
          day={this.props.day}
          onFilterModify={({ filter, doctorList }) => {
            // The list can change its day or doctor by itself, for example to follow a new
            // registration, so the bar takes over what the list reports. The map isn't part of the
            // state, hence the request to render.
            this.tabsFilterInfo.set(type, createTabFilters(type, filter, doctorList));
            this.requestRender();
          }}
        />
        {!this.props.doctorId && <PatientApplyAuditButton />}
      </>
    );
  }

  /**
   * The bar's `onChange` doesn't search here but opens the search page for the same tab.
   * `onSwitchMode` passes a flag that is negated to get the mode wanted. The list may not be
   * mounted yet, so its ref is optional.
   */
  private _renderSearchFilterView(type: RegistrationTabType): ReactNode {
    return (
      <SearchBarWithDropDownFilter
        placeholder="搜索患者"
        filters={this.tabsFilterInfo.get(type)!}
        hasKanbanMode={this.hasKanbanMode.get(type)}
        onChange={() =>
          void KIVNavigator.navigateToPage(<DentistrySearchPage type={type} />, {
            transitionType: TransitionType.inFromBottom,
          })
        }
        onFilterChange={(selection) => this.listViewRefs.get(type)?.changeFilter(selection)}
        onSwitchMode={(isKanban) => this._switchMode(type, !isKanban)}
      />
    );
  }

  /**
   * The map is changed before it is written, because the modes of both tabs are stored together.
   * The list is then told directly, and the new render brings the bar into line.
   */
  private _switchMode(type: RegistrationTabType, isKanban: boolean): void {
    this.hasKanbanMode.set(type, isKanban);
    employeeSharedPreferences.setString(employeeSharedPreferencesKanbanMode, JSON.stringify([...this.hasKanbanMode]));
    this.listViewRefs.get(type)?.changeViewMode(isKanban);
    this.requestRender();
  }

  override renderRightSuffix(): ReactNode {
    // Goes through the list, because the list's `type` decides which form opens.
    return <AppBarIcon name="plus_line" label="新建" onClick={() => this.listViewRef?.navToAddInvoiceDetail()} />;
  }
}
