import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { type DepartmentDoctors, RegistrationDataProvider } from "../data/doctor-list";
import { RegistrationAgent } from "../data/registration-agent";
import { type DoctorShiftsListItem, DoctorShiftsWithTime } from "../data/schedule-records";
import { RegistrationDoctorSearchPage } from "../sheet/registration-doctor-search-page";
import { DoctorShiftTimeDialog } from "./doctor-shift-time-dialog";
import { RegistrationDoctorShiftPage } from "./registration-doctor-shift-page";
import { ShiftDaysBloc, ShiftDaysState } from "./shift-days-bloc";

type Department = Pick<DepartmentDoctors, "departmentId" | "departmentName">;

export class State extends ShiftDaysState<DoctorShiftsWithTime> {
  departments: readonly DepartmentDoctors[] = [];

  constructor(public department: Department) {
    super();
  }

  clone(): this {
    return Object.assign(new State(this.department), this);
  }
}

class _EventSearchDoctor extends BlocEvent {}
class _EventModifyDepartment extends BlocEvent {}
class _EventCheckDoctor extends BlocEvent {
  constructor(readonly doctor: DoctorShiftsWithTime) {
    super();
  }
}

/** Makes one row for each working day of each doctor. */
export const rowsOf = (doctors: readonly DoctorShiftsListItem[], department: Department): DoctorShiftsWithTime[] =>
  doctors.flatMap(({ shifts = [], ...doctor }) =>
    shifts.map((shift) => Object.assign(new DoctorShiftsWithTime(), department, doctor, shift)),
  );

/** Loads the doctors of a department, day by day. */
export class RegistrationAppointmentDoctorListPageBloc extends ShiftDaysBloc<DoctorShiftsWithTime, State> {
  /** `_registrationFormItem` is changed in place when another department is chosen. */
  constructor(private readonly _registrationFormItem: Department) {
    const { departmentId, departmentName } = _registrationFormItem;
    super(new State({ departmentId, departmentName }));
    this.requestReload();
  }

  requestSearchDoctor(): void {
    void this.dispatch(new _EventSearchDoctor());
  }
  requestModifyDepartment(): void {
    void this.dispatch(new _EventModifyDepartment());
  }
  requestCheckDoctor(doctor: DoctorShiftsWithTime): void {
    void this.dispatch(new _EventCheckDoctor(doctor));
  }

  @actionEvent(_EventModifyDepartment)
  protected async _mapEventModifyDepartment(): Promise<void> {
    const { departments, department } = this.innerState;
    const chosen = await showOptionsBottomSheet({
      title: "选择科室",
      options: departments.map(({ departmentName }) => departmentName || "其他"),
      initialSelectIndexes: [departments.findIndex(({ departmentId }) => departmentId === department.departmentId)],
    });
    const next = chosen && departments[chosen[0]!];
    if (!next) return;
    this.innerState.department = { departmentId: next.departmentId, departmentName: next.departmentName };
    Object.assign(this._registrationFormItem, this.innerState.department);
    this.requestReload();
  }

  @actionEvent(_EventSearchDoctor)
  protected async _mapEventSearchDoctor(): Promise<void> {
    const found = await RegistrationDoctorSearchPage.show();
    if (!found) return;
    const chosen = await RegistrationDoctorShiftPage.show(found);
    if (chosen) closePageOf(this, chosen);
  }

  @actionEvent(_EventCheckDoctor)
  protected async _mapEventCheckDoctor({ doctor }: _EventCheckDoctor): Promise<void> {
    const chosen = await DoctorShiftTimeDialog.show(doctor);
    if (chosen) closePageOf(this, chosen);
  }

  protected async loadWeek(start: Date): Promise<DoctorShiftsWithTime[]> {
    const { innerState } = this;
    if (innerState.departments.length === 0) innerState.departments = await RegistrationDataProvider.getDoctorList();
    const { departmentId, departmentName } = innerState.department.departmentId
      ? innerState.department
      : (innerState.departments[0] ?? {});
    const department = { departmentId, departmentName };
    innerState.department = department;
    return rowsOf(await RegistrationAgent.getDoctorShiftsList(departmentId, start), department);
  }
}
