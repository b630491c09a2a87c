/*
 * Tests sharing reports and inviting members by driving the blocs directly, without drawing their
 * pages. A manager is signed in before each test, while toasts, the navigator's pop and the
 * loading dialog are replaced by spies. Outcomes are therefore read from the toasts, the popped
 * value, the bloc's state and the service's own lists. The blocs' requests return nothing to wait
 * for, so the tests poll for an effect before they go on.
 */
import { examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { KIVNetworkError } from "@/net/api-errors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { AddClinicEmployeePageBloc } from "./add-clinic-employee-page-bloc";
import { modulesOfRoles } from "./data/invitation";
import { ReportAgent } from "./data/report-agent";
import { EmployeeRoleDialog } from "./employee-module-dialog";
import { SearchEmployeeDialog } from "./search-employee-dialog";
import { SearchEmployeeDialogBloc } from "./search-employee-dialog-bloc";
import { StatisticsShareEmployeePageBloc } from "./statistics-share-employee-page-bloc";

const { doctor, cashier, nurse, pharmacist, therapist } = examplePeople;
const names = (rows: readonly { name?: string }[]) => rows.map(({ name }) => name);
/**
 * The texts of all toasts so far, oldest first. The list grows during a test, so expectations name
 * the whole list, a position or a length.
 */
const toasts = () => vi.mocked(Toast.show).mock.calls.map(([text]) => text);
/**
 * The value given to the latest pop. It is undefined before the first pop and also after a pop
 * without a value.
 */
const popped = () => vi.mocked(KIVNavigator.pop).mock.lastCall?.[0] as any;

beforeEach(async () => {
  resetHost();
  vi.spyOn(Toast, "show").mockResolvedValue(true);
  // Closing a page only records the value, so a test can go on using the bloc after confirming.
  vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
  vi.spyOn(LoadingDialog.prototype, "show").mockImplementation(() => {});
  await signInAs("manager", "riverside");
});
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

test("the service ends with the latest list, also when an earlier save is slow", async () => {
  const bloc = new StatisticsShareEmployeePageBloc();
  await vi.waitFor(() => expect(names(bloc.currentState.employeeList)).toEqual([pharmacist.name, therapist.name]));
  // Fetched before the spy replaces it, so that the delayed version can still do the real save.
  const save = ReportAgent.postAddSharedMember;
  // Only the first save is held back; the next one uses the real method. If both were sent side by
  // side, the first, which still names the therapist, would arrive last and undo the second
  // deletion.
  vi.spyOn(ReportAgent, "postAddSharedMember").mockImplementationOnce(async (body) => {
    await new Promise((resolve) => setTimeout(resolve, 150));
    return save(body);
  });
  bloc.requestDeleteEmployee({ id: pharmacist.id });
  // Polled every millisecond, so that the second deletion comes while the first save is still
  // waiting out its 150 ms.
  await vi.waitFor(() => expect(ReportAgent.postAddSharedMember).toHaveBeenCalled(), { interval: 1 });
  bloc.requestDeleteEmployee({ id: therapist.id });
  await vi.waitFor(() => expect(toasts()).toEqual(["成员列表修改成功", "成员列表修改成功"]));
  expect(await ReportAgent.getSharedMemberList()).toEqual([]);

  // The service refuses an id it doesn't know, which makes this save fail. Its toast is the third,
  // after the two successes.
  vi.spyOn(SearchEmployeeDialog, "show").mockResolvedValue([{ id: "a stranger" }]);
  bloc.requestAddNewEmployee();
  await vi.waitFor(() => expect(toasts()[2]).toBe("成员列表修改失败"));
  bloc.dispose();
});

test("what another manager has changed meanwhile stays", async () => {
  const bloc = new StatisticsShareEmployeePageBloc();
  await vi.waitFor(() => expect(bloc.currentState.employeeList).toHaveLength(2));
  // Changes the list behind the bloc's back: the pharmacist goes and the nurse comes, while the
  // bloc still shows the pharmacist and the therapist.
  await ReportAgent.postAddSharedMember({ employeeIds: [therapist.id, nurse.id] });
  // The picker answers with the outdated two plus the cashier, so adding the cashier is the user's
  // only own change.
  vi.spyOn(SearchEmployeeDialog, "show").mockResolvedValue([...bloc.currentState.employeeList, { id: cashier.id }]);
  bloc.requestAddNewEmployee();
  await vi.waitFor(() => expect(toasts()).toEqual(["成员列表修改成功"]));
  const ids = (await ReportAgent.getSharedMemberList()).map(({ id }) => id);
  // The pharmacist isn't brought back and the nurse isn't dropped. Sets are compared because the
  // order doesn't matter here.
  expect(new Set(ids)).toEqual(new Set([therapist.id, nurse.id, cashier.id]));
  bloc.dispose();
});

test("a list that failed to load can't be replaced until it has come", async () => {
  vi.spyOn(ReportAgent, "getSharedMemberList").mockRejectedValueOnce(new Error("断网"));
  const pick = vi.spyOn(SearchEmployeeDialog, "show").mockResolvedValue(undefined);
  const bloc = new StatisticsShareEmployeePageBloc();
  await vi.waitFor(() => expect(bloc.currentState.loadError).toBeDefined());
  // Asked for while no list has been loaded. The picker mustn't open, since saving from an unknown
  // list could remove members nobody meant to remove.
  bloc.requestAddNewEmployee();
  bloc.requestReload();
  await vi.waitFor(() => expect(bloc.currentState.employeeList).toHaveLength(2));
  expect(pick).not.toHaveBeenCalled();
  bloc.dispose();
});

test("the picker moves no row at a tap, and answers with the selected ones that a search hides", async () => {
  const bloc = new SearchEmployeeDialogBloc([{ id: cashier.id }]);
  const shown = () => bloc.currentState.matchEmployees;
  await vi.waitFor(() => expect(shown()[0]?.name).toBe(cashier.name));
  // Remembered before the tap, because sorting again would place the newly selected nurse directly
  // after the cashier.
  const order = names(shown());
  bloc.requestSelectItem(shown().find(({ id }) => id === nurse.id)!);
  await vi.waitFor(() => expect(shown().filter(({ selected }) => selected)).toHaveLength(2));
  expect(names(shown())).toEqual(order);

  // The space and the capitals check that the keyword is normalised. Only the doctor matches, so
  // both selected employees are hidden when confirming.
  bloc.requestSearch(" LZY");
  bloc.requestConfirm();
  await vi.waitFor(() => expect(names(popped())).toEqual([cashier.name, nurse.name]));
  expect(names(shown())).toEqual([doctor.name]);
  bloc.dispose();
});

test("whoever invites a newcomer keeps his choice of the others", async () => {
  const bloc = new SearchEmployeeDialogBloc([{ id: cashier.id }]);
  // Looks the row up anew each time, because taps and loads replace the row objects. Before the
  // first load it finds nothing, and reading selected throws, which waitFor takes as a reason to
  // try again.
  const row = ({ id }: { id: string }) => bloc.currentState.allEmployees.find((one) => one.id === id)!;
  await vi.waitFor(() => expect(row(cashier).selected).toBe(true));
  // Drops the cashier, who was selected at first, and adds the nurse. Both changes have to outlast
  // the reload that follows the invitation.
  for (const person of [cashier, nurse]) bloc.requestSelectItem(row(person));
  vi.spyOn(KIVNavigator, "navigateToPage").mockResolvedValue(doctor.id);
  bloc.requestAddNewEmployee();
  await vi.waitFor(() => expect(row(doctor).selected).toBe(true));
  expect([cashier, nurse].map((person) => row(person).selected)).toEqual([false, true]);
  bloc.dispose();
});

test("roles bring each of their modules once, whether ids are numbers or texts", () => {
  const modules = [{ id: 1 }, { id: "2" }, { id: 3 }];
  // The role ids become 3, 9, 2, 3, 1 and, each once, 3, 9, 2, 1. No module has the id 9, so it is
  // left out, and the role without moduleIds adds nothing. The results are the clinic's own items,
  // so "2" stays a text.
  expect(modulesOfRoles([{ moduleIds: ["3", 9, 2] }, {}, { moduleIds: [3, 1] }], modules)).toEqual([
    { id: 3 },
    { id: "2" },
    { id: 1 },
  ]);
});

test("an invitation whose reply was lost isn't refused as a member's: the newcomer is there", async () => {
  const invite = ClinicAgent.addNewEmployee;
  const lost = new KIVNetworkError("网络错误", undefined, "", "");
  // The employee is really created before the error is thrown, so the bloc sees a failure although
  // the invitation took effect.
  vi.spyOn(ClinicAgent, "addNewEmployee").mockImplementationOnce(async (request) => {
    await invite(request);
    throw lost;
  });
  // The next reading of the staff list fails once as well, so the first attempt ends with a
  // failure toast.
  vi.spyOn(ClinicAgent, "getClinicEmployeesSimpleInfo").mockRejectedValueOnce(lost);
  const bloc = new AddClinicEmployeePageBloc();
  bloc.requestChangeEmployeeName("王小明");
  bloc.requestChangeEmployeePhone("13900001111");
  bloc.requestFinishTap();
  await vi.waitFor(() => expect(toasts()).toEqual([expect.stringContaining("邀请失败")]));
  bloc.requestFinishTap();
  await vi.waitFor(() => expect(popped()).toEqual(expect.any(String)));
  // One call for two taps: the second attempt answers with the newcomer's id without inviting
  // again.
  expect(ClinicAgent.addNewEmployee).toHaveBeenCalledTimes(1);
  bloc.dispose();
});

test("an invitation is checked, refused for a member, and makes an employee with the chosen rights", async () => {
  const bloc = new AddClinicEmployeePageBloc();
  // Fills in the form, taps finish and returns the toast that follows. Waiting for one more toast
  // than before keeps an earlier refusal from being taken for the new one.
  const refusal = async (name: string, mobile: string) => {
    const before = toasts().length;
    bloc.requestChangeEmployeeName(name);
    bloc.requestChangeEmployeePhone(mobile);
    bloc.requestFinishTap();
    await vi.waitFor(() => expect(toasts()).toHaveLength(before + 1));
    return toasts().at(-1);
  };
  // Each attempt breaks one rule: a name of nothing but spaces, a number that is too short, and a
  // complete number that already belongs to the nurse.
  expect(await refusal("  ", "13900001111")).toBe("请填写成员姓名");
  expect(await refusal("王小明", "139")).toBe("请输入正确的手机号");
  expect(await refusal(" 王小明 ", nurse.mobile)).toContain("该手机号已是诊所成员");
  expect(KIVNavigator.pop).not.toHaveBeenCalled();

  const roles = (await ClinicAgent.getClinicRolesList())!.rows!.filter(({ name }) => name === "护士");
  vi.spyOn(EmployeeRoleDialog, "show").mockResolvedValue(roles);
  bloc.requestChangeEmployeeRoleIds();
  // Choosing the role alone fills in its two modules; the module dialog is never opened here.
  await vi.waitFor(() => expect(bloc.currentState.moduleIds).toHaveLength(2));
  // Only the number is replaced. The name from the last refusal is still there with its spaces,
  // and the new employee is expected to have it trimmed.
  bloc.requestChangeEmployeePhone("13900001111");
  bloc.requestFinishTap();
  await vi.waitFor(() => expect(popped()).toBeDefined());
  const newcomer = expect.objectContaining({ id: popped(), employeeName: "王小明" });
  expect(await ClinicAgent.getClinicNurseList()).toContainEqual(newcomer);
  // Finds the newcomer through a module of the chosen role, which shows that the rights were saved
  // and not just the name.
  expect(await ClinicAgent.getClinicEmployeesByModuleIds([roles[0]!.moduleIds![0]!])).toContainEqual(newcomer);
  bloc.dispose();
});
