/*
 * Shows the registrations of a tab or of a search, as a paged list or as a board, depending on
 * `viewMode` in the bloc's state. The bloc is created from the props and holds the filter, the
 * keyword and the rows; a parent changes them through the public methods, which pass its wishes
 * on. In the other direction, the filter states that the bloc emits reach the parent through
 * `onFilterModify`. The booking rules are loaded after mounting, so the first rows may be drawn
 * without them.
 */
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { BookingRules } from "@/data/settings/dentistry-config";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { loadBookingRules } from "../data/booking-rules";
import { RegistrationTabType } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";
import { KanbanView } from "./kanban-view";
import { createRegistration, openRegistration } from "./open-registration";
import {
  FilterModifyState,
  type RegistrationListOptions,
  RegistrationListViewBloc,
} from "./registration-list-view-bloc";
import { descriptionOf, isByMinute, registrationStatusColor, reserveTimeText } from "./registration-rows";

interface DentistryListProps extends RegistrationListOptions {
  /** Called when the list of doctors or the day has changed. */
  onFilterModify?: ((state: FilterModifyState) => void) | undefined;
}

/** The registrations, or therapy appointments, of a tab or of a search. */
export class DentistryListView extends BaseBlocComponent<RegistrationListViewBloc, DentistryListProps> {
  /**
   * Undefined until `loadConfig` has an answer, so the rows and the board must be able to do
   * without it.
   */
  private config: BookingRules | undefined;

  constructor(props: DentistryListProps) {
    super(props);
    // The bloc starts with the first props; later changes of filter, view mode and keyword reach
    // it through the methods below.
    this.bloc = new RegistrationListViewBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe((state) => {
        // The handler is read from the props at each event, so the parent may pass a new function
        // on every render.
        if (state instanceof FilterModifyState) this.props.onFilterModify?.(state);
      })
      .addToDisposableBag(this);
    void this.loadConfig();
  }

  private async loadConfig(): Promise<void> {
    this.config = await loadBookingRules(this.props.type as number).catchIgnore();
    // `config` is a plain field, so setting it draws nothing by itself.
    this.requestRender();
  }

  changeFilter(selection: Filters): void {
    void this.bloc.requestChangeFilter(selection);
  }
  changeViewMode(isKanban: boolean): void {
    void this.bloc.requestChangeViewMode(isKanban);
  }
  search(keyword: string): void {
    void this.bloc.requestSearchPatient(keyword);
  }
  navToAddInvoiceDetail(): void {
    createRegistration(this.props.type);
  }

  /**
   * An arrow function, because it is handed to the list as a value and still needs `this`.
   */
  private readonly renderRow = (detail: RegistrationDetail): ReactNode => {
    const { patient, registrationFormItem: line } = detail;
    if (!line) return null;
    // The therapy tab passes true whatever the rules say; for registrations the loaded rules
    // decide.
    const time = reserveTimeText(line, this.props.type === RegistrationTabType.appointment || isByMinute(this.config));
    // a search shows registrations of all days, so name the day
    const day = this.props.searchMode ? `${TimeUtils.formatDate(line.reserveDate, "MM-dd")} ` : "";
    return (
      <PatientListItemView
        patient={patient}
        description={descriptionOf(line)}
        time={day + time}
        statusView={<StatusPill text={line.statusName ?? ""} color={registrationStatusColor(line.statusV2)} />}
        onClick={() => void openRegistration(this.props.type, detail)}
      />
    );
  };

  private emptyText(): string | undefined {
    const { searchMode, type } = this.props;
    // Before a keyword is given, an empty list doesn't mean that nothing was found, so it gets no
    // text.
    if (searchMode && !this.bloc.currentState.keyword) return undefined;
    return type === RegistrationTabType.registration ? "暂无挂号/预约记录" : "暂无理疗预约记录";
  }

  override renderContent(): ReactNode {
    if (this.bloc.currentState.viewMode)
      return <KanbanView bloc={this.bloc} type={this.props.type} config={this.config} />;
    // `id!` relies on each loaded row having an id, which serves as its key.
    return (
      <PagedListView
        list={this.bloc.currentState.list}
        renderRow={this.renderRow}
        keyOf={({ id }) => id!}
        emptyText={this.emptyText()}
      />
    );
  }
}
