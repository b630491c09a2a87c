/*
 * Collects the name, phone number, roles and modules of a new clinic member and sends the
 * invitation. Field changes and taps arrive as events, whose handlers emit new states. Roles and
 * modules are chosen in dialogs, and choosing roles also sets the modules. Finishing checks the
 * name and the number, sends the request and closes the page with the new member's id, if it is
 * known.
 */
import { errorToStr } from "@/base-business/error-text";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { ValidatorUtils } from "@/base-ui/utils/validator-utils";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { AddClinicEmployeeReq } from "@/user-center/staff-records";
import { modulesOfRoles, type PermissionItem, type RoleItem } from "./data/invitation";
import { EmployeeModuleDialog, EmployeeRoleDialog } from "./employee-module-dialog";

export interface State {
  employeeInfo: AddClinicEmployeeReq;
  moduleIds: readonly PermissionItem[];
  roleIds: readonly RoleItem[];
}

class _EventInit extends BlocEvent {}
class _EventChangeEmployeeName extends BlocEvent {
  constructor(readonly name: string) {
    super();
  }
}
class _EventChangeEmployeePhone extends BlocEvent {
  constructor(readonly phone: string) {
    super();
  }
}
class _EventChangeEmployeeModuleIds extends BlocEvent {}
class _EventChangeEmployeeRoleIds extends BlocEvent {}
class _EventFinishTap extends BlocEvent {}

/**
 * The request carries numeric ids, so "12" becomes 12. Text that isn't a number would become NaN,
 * which JSON turns into null.
 */
const idsOf = (items: readonly PermissionItem[]) => items.map(({ id }) => Number(id));
const warn = (text: string) => void Toast.show(text, { warning: true });

export class AddClinicEmployeePageBloc extends Bloc<State> {
  /**
   * Needed to derive modules from roles. Empty until the list has loaded, and it stays empty if
   * that fails.
   */
  private modulesList: readonly PermissionItem[] = [];
  private readonly invitation = new SureRequest(this);

  constructor() {
    super();
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return { employeeInfo: {}, moduleIds: [], roleIds: [] };
  }

  /**
   * Roles and modules chosen without a name or number don't count as unsaved work.
   */
  override get hasUnsavedWork(): boolean {
    const { name, mobile } = this.currentState.employeeInfo;
    return !!(name || mobile);
  }

  requestChangeEmployeeName(name: string): void {
    void this.dispatch(new _EventChangeEmployeeName(name));
  }
  requestChangeEmployeePhone(phone: string): void {
    void this.dispatch(new _EventChangeEmployeePhone(phone));
  }
  requestChangeEmployeeModuleIds(): void {
    void this.dispatch(new _EventChangeEmployeeModuleIds());
  }
  requestChangeEmployeeRoleIds(): void {
    void this.dispatch(new _EventChangeEmployeeRoleIds());
  }
  requestFinishTap(): void {
    void this.dispatch(new _EventFinishTap());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // loaded early for the dialog, because the agent caches them
    ClinicAgent.getClinicRolesList().catchIgnore();
    this.modulesList = (await ClinicAgent.getClinicModulesList().catchIgnore())?.children ?? [];
  }

  @actionEvent(_EventChangeEmployeeName)
  protected _mapEventChangeEmployeeName({ name }: _EventChangeEmployeeName): void {
    // A name of nothing but spaces becomes empty here and is then refused on finishing.
    this.changeInfo({ name: name.trim() });
  }

  @actionEvent(_EventChangeEmployeePhone)
  protected _mapEventChangeEmployeePhone({ phone: mobile }: _EventChangeEmployeePhone): void {
    this.changeInfo({ mobile });
  }

  /**
   * Merges into employeeInfo, so a new name keeps the number already entered, and the other way
   * round.
   */
  private changeInfo(change: AddClinicEmployeeReq): void {
    this.emitState({ ...this.currentState, employeeInfo: { ...this.currentState.employeeInfo, ...change } });
  }

  @actionEvent(_EventChangeEmployeeModuleIds)
  protected async *_mapEventChangeEmployeeModuleIds(): AsyncIterable<State> {
    const moduleIds = await EmployeeModuleDialog.show({ selected: this.currentState.moduleIds });
    // A dismissed dialog gives no list and changes nothing, while an empty list is truthy and
    // clears the selection. currentState is read again after the wait, so that changes made
    // meanwhile aren't lost.
    if (moduleIds) yield { ...this.currentState, moduleIds };
  }

  @actionEvent(_EventChangeEmployeeRoleIds)
  protected async *_mapEventChangeEmployeeRoleIds(): AsyncIterable<State> {
    const roleIds = await EmployeeRoleDialog.show({ selected: this.currentState.roleIds });
    // Replaces the modules with those of the new roles. Modules picked by hand before are lost;
    // those picked afterwards stay until the roles change again.
    if (roleIds) yield { ...this.currentState, roleIds, moduleIds: modulesOfRoles(roleIds, this.modulesList) };
  }

  @actionEvent(_EventFinishTap)
  protected async _mapEventFinishTap(): Promise<void> {
    const { employeeInfo, roleIds, moduleIds } = this.currentState;
    if (!employeeInfo.name) return warn("请填写成员姓名");
    if (!ValidatorUtils.validatePhoneNumber(employeeInfo.mobile)) return;
    // Built before the first wait, so lookUp compares with the number that was sent, even if the
    // field changes meanwhile.
    const request = { ...employeeInfo, extendInfo: { roles: idsOf(roleIds), moduleIds: idsOf(moduleIds) } };
    // Finds the member by an exact match of the phone number, and gives undefined if nobody has
    // it.
    const lookUp = async () => {
      const member = (await ClinicAgent.getClinicEmployeesSimpleInfo()).find(({ mobile }) => mobile === request.mobile);
      return member && { employeeId: member.id };
    };
    try {
      // If the service accepts the invitation without returning a member, lookUp searches for the
      // id. The last fallback is an object without an id: it is still truthy, so the page closes
      // although the id is unknown. lookUp is also handed to once by itself, where finding nobody
      // stays undefined.
      const member = await this.invitation.once(
        "正在邀请",
        async () => (await ClinicAgent.addNewEmployee(request)) ?? (await lookUp()) ?? { employeeId: undefined },
        lookUp,
      );
      if (member) closePageOf(this, member.employeeId);
    } catch (error) {
      // After a failure the page stays open with its entries, so the user can try again.
      warn(`邀请失败：${errorToStr(error)}`);
    }
  }
}
