/*
 * Holds the state behind the page on which a doctor or a consultant is picked. Requests are
 * dispatched as events, whose handlers change the one inner state and publish it with update.
 * Loading fills one of two lists depending on the type, and a search merely sets the keyword by
 * which the getters filter. Picking ends the page: a consultant is returned as he is, a doctor is
 * first turned into a visit by changeDoctor.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { isFoundIn } from "@/base-ui/utils/text-search";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { ClinicDoctorInfo } from "@/data/employee";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import type { RegistrationsDoctorScheduleDoctors } from "@/registration/data/schedule-records";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ModuleRolesId } from "@/user-center/clinic-codes";
import type { ConsultantList } from "@/user-center/staff-records";
import { DoctorOrConsultantType } from "../data/outpatient-codes";
import { changeDoctor, type VisitOptions } from "./doctor-visit";

export interface PickerOptions extends VisitOptions {
  type: DoctorOrConsultantType;
}

export interface ScheduledDoctor extends ClinicDoctorInfo {
  /** today's shifts; missing if they couldn't be loaded */
  schedulePeriods?: RegistrationsDoctorScheduleDoctors["schedulePeriods"];
}

class State extends BaseLoadingState {
  keyword = "";
  doctorScheduleList: ScheduledDoctor[] = [];
  consultantList: ConsultantList[] = [];

  get matchDoctorScheduleList(): ScheduledDoctor[] {
    return this.doctorScheduleList.filter(({ doctorName, doctorNamePy, doctorNamePyFirst }) =>
      isFoundIn([doctorName, doctorNamePy, doctorNamePyFirst], this.keyword),
    );
  }

  get matchConsultantList(): ConsultantList[] {
    return this.consultantList.filter(({ employeeName, employeeNamePy, employeeNamePyFirst }) =>
      isFoundIn([employeeName, employeeNamePy, employeeNamePyFirst], this.keyword),
    );
  }

  /**
   * Copies fields, not lists: the copy shares the arrays, so replace them instead of changing them
   * in place.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventLoad extends BlocEvent {}
class _EventSearch extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventUpdateDoctor extends BlocEvent {
  constructor(readonly data: ClinicDoctorInfo) {
    super();
  }
}
class _EventUpdateConsultant extends BlocEvent {
  constructor(readonly data: ConsultantList) {
    super();
  }
}

export class SelectDoctorConsultantDialogBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  /**
   * Guards the lookup of a picked doctor; isPicking reads it, and the page refuses to go back
   * meanwhile.
   */
  private readonly picking = new OneRequest(this);

  constructor(private readonly options: PickerOptions) {
    super();
  }

  /** A doctor is picked, and the page is about to close with him. */
  get isPicking(): boolean {
    return this.picking.isRunning;
  }

  requestLoad(): Promise<void> {
    return this.dispatch(new _EventLoad());
  }
  requestSearch(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearch(keyword));
  }
  requestUpdateDoctor(doctor: ClinicDoctorInfo): Promise<void> {
    return this.dispatch(new _EventUpdateDoctor(doctor));
  }
  requestUpdateConsultant(consultant: ConsultantList): Promise<void> {
    return this.dispatch(new _EventUpdateConsultant(consultant));
  }

  @actionEvent(_EventLoad)
  protected async _mapEventLoad(): Promise<void> {
    const state = this.innerState;
    state.startLoading();
    // Published before the first await, so that the page can show the loading.
    this.update();
    try {
      // Assigned after the await, so a failed reload leaves the earlier list in place.
      if (this.options.type === DoctorOrConsultantType.doctor) state.doctorScheduleList = await scheduledDoctors();
      else state.consultantList = await ClinicAgent.updateEmployeesConsultant([ModuleRolesId.ROLE_CONSULTANT_ID]);
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
  }

  @actionEvent(_EventSearch)
  protected async _mapEventSearch({ keyword }: _EventSearch): Promise<void> {
    // Filters what is loaded already; no request is sent.
    this.innerState.keyword = keyword;
    this.update();
  }

  @actionEvent(_EventUpdateDoctor)
  protected async _mapEventUpdateDoctor({ data }: _EventUpdateDoctor): Promise<void> {
    // Details that can't be loaded are missing from the visit but don't stop the pick.
    const visit = await this.picking.run("正在查询", () => changeDoctor(this.options, data));
    if (visit) closePageOf(this, visit);
  }

  @actionEvent(_EventUpdateConsultant)
  protected async _mapEventUpdateConsultant({ data }: _EventUpdateConsultant): Promise<void> {
    closePageOf(this, data);
  }
}

/** A doctor has a row for each of his departments, and a schedule in each. */
async function scheduledDoctors(): Promise<ScheduledDoctor[]> {
  const doctors = await ClinicAgent.getClinicAllDoctorsRegfee();
  // One request per department, not per row: ten doctors of one department share a single request.
  const departmentIds = [...new Set(doctors.map(({ departmentId }) => departmentId))];
  const workingDate = new Date();
  // Keeps the order of departmentIds, on which the indexOf below relies. A failed department
  // becomes undefined without losing the others.
  const schedules = await Promise.all(
    departmentIds.map((departmentId) =>
      RegistrationAgent.getRegistrationDoctorScheduleStatus({ departmentId, workingDate }).catchIgnore(),
    ),
  );
  return doctors.map((doctor) => {
    const colleagues = schedules[departmentIds.indexOf(doctor.departmentId)]?.doctors;
    const own = colleagues?.find(({ doctorId }) => doctorId === doctor.doctorId);
    // Undefined means that the schedule is unknown, an empty list that the doctor isn't working:
    // if the department answered without him he gets [], if its request failed he gets undefined.
    return { ...doctor, schedulePeriods: colleagues && (own?.schedulePeriods ?? []) };
  });
}
