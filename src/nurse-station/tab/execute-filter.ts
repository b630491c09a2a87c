/*
 * Builds the filters of the nurse station's tabs and turns a selection into a query.
 * `ExecuteFilter` decides which groups a tab has and in which order, and `queryOf` reads them back
 * by position, so the two must be changed together. An item's `info` carries the value for the
 * query; the pickers for a person or department write it into the item along with the title.
 * `matchesDraft` applies the finished query to drafts, which the service doesn't filter.
 */
import { endOfDay, startOfDay } from "date-fns";
import { openLate } from "@/base-ui/toast/load-to-open";
import { CommonFilterId, type FilterGroupFields, type FilterItem, Filters } from "@/base-ui/widgets/filter/filters";
import { TimeFilterGroupConfig } from "@/base-ui/widgets/filter/time-filters";
import { SingleSelectionDialog } from "@/base-ui/widgets/selection/single-selection-dialog";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { ExecuteTabType, PatientOrderExecuteStatusType } from "../data/nurse-codes";
import type { PatientOrderListQuery } from "../data/patient-order-data-agent";

const { EUnExecuted, EExecuted, EAll } = PatientOrderExecuteStatusType;

/**
 * Each id is the base plus the status, so the ids differ as long as the statuses do. What is still
 * to be executed is selected at first.
 */
const statuses: FilterGroupFields = {
  name: "执行状态",
  filters: [
    { title: "待执行", info: EUnExecuted },
    { title: "已执行", info: EExecuted },
    { title: "全部状态", info: EAll },
  ].map(({ title, info }) => ({
    id: CommonFilterId.allStatus + info,
    title,
    info,
    exclusive: true,
    isDefault: info === EUnExecuted,
    select: info === EUnExecuted,
  })),
};

/** By default all periods are shown, because a treatment may take weeks. */
const periods = (name: string): FilterGroupFields => ({
  name,
  filters: [
    { id: CommonFilterId.all, title: "全部时间", exclusive: true, isDefault: true, select: true },
    ...TimeFilterGroupConfig().map((item) => Object.assign(item, { isDefault: false, select: false })),
  ],
});

/**
 * Writes the person's name and id into the item itself, so the filter shows the name and `queryOf`
 * finds the id. Without a choice the item stays as it was and the answer is undefined.
 */
async function pickEmployee(item: FilterItem): Promise<FilterItem | undefined> {
  const employee = await openLate(
    () => import("@/charge/employee-search/employee-search-page"),
    ({ EmployeeSearchPage }) => EmployeeSearchPage.show({ employeeId: item.info }),
  );
  return employee && Object.assign(item, { title: employee.name, info: employee.id });
}

/**
 * “全部人员” has no `info`, so `queryOf` leaves the employee out of the query. The items are made anew
 * on each call, because the picker changes them.
 */
const openers = (): FilterGroupFields => ({
  name: "开单人",
  filters: [
    { id: CommonFilterId.others + 1, title: "全部人员", exclusive: true, isDefault: true, select: true },
    { id: CommonFilterId.others + 2, title: "指定人员", exclusive: true, asyncChange: pickEmployee },
  ],
});

async function pickDepartment(item: FilterItem): Promise<FilterItem | undefined> {
  // If the doctors can't be loaded, the dialog gets an empty list.
  const doctors = (await ClinicAgent.getClinicAllDoctorsRegfee().catchIgnore()) ?? [];
  // The departments are gathered from the doctors, and the map keeps each id once: doctors of A, B
  // and A give A and B. Doctors without a department are passed over.
  const names = new Map(doctors.flatMap((one) => (one.departmentId ? [[one.departmentId, one.departmentName]] : [])));
  const departments = [...names].map(([id, name = ""]) => ({ id, name }));
  let chosen: (typeof departments)[number] | undefined;
  await SingleSelectionDialog({
    title: "科室",
    list: departments,
    filed: "name",
    initIndex: departments.findIndex(({ id }) => id === item.info),
    // The choice comes through this callback and not as the dialog's result, so `chosen` stays
    // undefined if nothing is selected.
    onSelected: (index) => {
      chosen = departments[index];
    },
  });
  return chosen && Object.assign(item, { title: chosen.name, info: chosen.id });
}

/**
 * Numbered on from the ids of `openers`, because both groups belong to the same filter and items
 * are looked up by id.
 */
const departments = (): FilterGroupFields => ({
  name: "开单科室",
  filters: [
    { id: CommonFilterId.others + 3, title: "全部科室", exclusive: true, isDefault: true, select: true },
    { id: CommonFilterId.others + 4, title: "指定科室", exclusive: true, asyncChange: pickDepartment },
  ],
});

/** The filters of a tab. */
export class ExecuteFilter extends Filters {
  constructor(tab: ExecuteTabType) {
    // “我的执行” has the period alone. The other tabs begin with status and period, and the tab of all
    // sheets adds opener and department.
    if (tab === ExecuteTabType.myExecute) super([periods("执行时间")]);
    else super([statuses, periods("开单时间"), ...(tab === ExecuteTabType.allBill ? [openers(), departments()] : [])]);
  }
}

/** Converts a selection to a query. Call it for each load, because a list may stay open overnight. */
export function queryOf(tab: ExecuteTabType, { filters }: Filters): PatientOrderListQuery {
  // Items in these groups exclude one another, so the first current one is the choice.
  const chosen = filters.map((group) => group.getCurrentItems()[0]);
  // The period is the first group of `myExecute`. The undefined in front moves it to the second
  // place; without that it would be read as the status.
  const [status, period, opener, department] = tab === ExecuteTabType.myExecute ? [undefined, ...chosen] : chosen;
  const { timeRange } = period ?? {};
  // Without a status group all statuses are asked for; other conditions without a value are left
  // out altogether.
  return {
    status: status?.info ?? EAll,
    ...(timeRange && { timeRange }),
    ...(opener?.info && { employeeId: opener.info }),
    ...(department?.info && { departmentId: department.info }),
  };
}

/** Whether a draft matches the query, which the service can't tell. */
export function matchesDraft(query: PatientOrderListQuery, draft: ChargeInvoiceDetailData): boolean {
  const { status, employeeId, departmentId, timeRange: { start, end } = {} } = query;
  // A draft without a creation time counts as created now.
  const { created = new Date(), therapySheet } = draft;
  // The bounds are widened to whole days: a period from Tuesday 14:00 still takes in a draft of
  // Tuesday 09:00. A missing bound leaves that side open.
  const isInTime = (!start || created >= startOfDay(start)) && (!end || created <= endOfDay(end));
  // A draft belongs to the doctor on its sheet as well as to the person signed in, so either one
  // as opener finds it.
  const isOpener = !employeeId || [therapySheet?.doctorId, userCenter.employee?.id].includes(employeeId);
  const isOfDepartment = !departmentId || therapySheet?.departmentId === departmentId;
  // A draft can't have been executed, so it is left out when executed sheets are asked for.
  return status !== EExecuted && isInTime && isOpener && isOfDepartment;
}
