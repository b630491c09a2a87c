/*
 * Checks the list bloc together with the agents and the example service, signed in as a nurse. The
 * spy on the list request has no answer of its own: calls pass through and are merely recorded.
 * Each test opens its bloc with `open`, changes the filter, the keyword or the data, and compares
 * the ids of the loaded rows.
 */
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CommonFilterId } from "@/base-ui/widgets/filter/filter-ids";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ExecuteTabType } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteFilter } from "./execute-filter";
import { type ExecuteListOptions, ExecuteListViewBloc } from "./execute-list-view-bloc";

failOnLeaks();
let bloc: ExecuteListViewBloc;
/**
 * Created once for all tests, so its calls are cleared before each of them.
 */
const query = vi.spyOn(PatientOrderDataAgent, "getPatientOrderList");

beforeEach(async () => {
  resetHost();
  await signInAs("nurse");
  query.mockClear();
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

/**
 * Gives work queued by the constructor a turn first, so that a list which hasn't begun to load
 * isn't taken for a loaded one.
 */
const open = async (options: ExecuteListOptions) => {
  bloc = new ExecuteListViewBloc(options);
  await Promise.resolve();
  await vi.waitFor(() => expect(bloc.innerState.list.loading).toBe(false));
};
/**
 * Reads the service's rows without the drafts, which `rows` of the state would put in front.
 */
const ids = () => bloc.currentState.list.rows.map(({ id }) => id);

test("a sheet leaves the list of what is to be done once all of it is executed", async () => {
  await open({ tabType: ExecuteTabType.allBill });
  // The tab starts with “待执行”, so the first row still has something to execute.
  const [id] = ids();
  const { chargeForms = [] } = await PatientOrderDataAgent.getPatientOrderDetailInfo(id!);
  // Works out what is left of each item: 2 units in 3 doses with 1 executed leave 2 × 3 − 1 = 5.
  // Finished items are dropped, and the rest completes the sheet.
  const items = chargeForms
    .flatMap(({ chargeFormItems = [] }) => chargeFormItems)
    .filter((item) => item.needExecutive)
    .map((item) => ({
      chargeFormItemId: item.id!,
      count: item.unitCount! * (item.doseCount || 1) - (item.executedUnitCount ?? 0),
    }))
    .filter(({ count }) => count > 0);
  const executorIds = [examplePeople.nurse.id];
  expect(await PatientOrderDataAgent.chargeBatchExecute({ items, executorIds })).toBe(true);
  // No reload is requested here; the row has to go because the list follows the published change.
  await vi.waitFor(() => expect(ids()).not.toContain(id));

  const filters = new ExecuteFilter(ExecuteTabType.allBill);
  const check = (title: string) =>
    filters.check(filters.filters.flatMap((group) => group.filters).find((item) => item.title === title)!);
  check("已执行");
  await bloc.requestChangeFilter(filters.getSelection());
  expect(ids()).toContain(id);
  // The status checked before stays, so this asks for executed sheets of yesterday. The test looks
  // only at whether a period was sent.
  check("昨天");
  await bloc.requestChangeFilter(filters.getSelection());
  expect(query.mock.lastCall![0]!.timeRange).toBeDefined();

  // `open` replaces the variable, and the cleanup after the test disposes only the last bloc.
  bloc.dispose();
  await open({ tabType: ExecuteTabType.myExecute });
  expect(ids()).toContain(id);
});

test("the sheets of one department are those that its doctors have ordered", async () => {
  await open({ tabType: ExecuteTabType.allBill });
  const all = bloc.currentState.list.rows;
  const filters = new ExecuteFilter(ExecuteTabType.allBill);
  // This is “指定科室”. Its title and info are filled in below as `pickDepartment` would do after a
  // choice, without the dialog.
  const item = filters.getFilterItemById(CommonFilterId.others + 4)!;
  const { departmentId } = (await ClinicAgent.getClinicAllDoctorsRegfee()).find(
    (one) => one.departmentName === "中医科",
  )!;
  filters.check(Object.assign(item, { title: "中医科", info: departmentId }));
  await bloc.requestChangeFilter(filters.getSelection());
  // The expected rows are worked out from the details of the unfiltered sheets, where the ordering
  // department is found.
  const sheets = await Promise.all(all.map(({ id }) => PatientOrderDataAgent.getPatientOrderDetailInfo(id!)));
  const ordered = sheets.filter(({ therapySheet }) => therapySheet?.departmentId === departmentId);
  // Two empty lists would be equal too, so this makes sure that the comparison below means
  // something.
  expect(ordered.length).toBeGreaterThan(0);
  expect(ids()).toEqual(ordered.map(({ id }) => id));
});

test("a search asks for what was typed only", async () => {
  await open({ initialValue: "" });
  expect(query).not.toHaveBeenCalled();
  await bloc.requestSearchPatient("张伟");
  expect(ids().length).toBeGreaterThan(0);
  await bloc.requestSearchPatient("");
  expect(ids()).toEqual([]);
  // The empty texts before and after caused no request; the single call is the one for the name.
  expect(query).toHaveBeenCalledTimes(1);
});
