/*
 * Turns charge sheets and their executions into the JSON of the nurse station. Rows and sheets
 * start from what `ChargeRecords` produces and have the nurses' progress laid over it, so progress
 * wins where names coincide. A history passes each execution through `record`, which separates
 * prescription items from single ones and groups the former by form and by infusion. Counts and
 * statuses are asked of the `Executions` store on each call, so nothing here has to be refreshed
 * after a change.
 */
import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { ChargeExecuteStatus, ExecuteRecordItemStatus } from "../../../src/nurse-station/data/nurse-codes";
import type { Json } from "../../http";
import type { ChargeLine, ChargeSheet } from "../../world/charge/charge-sheets";
import type { ExecutableItem } from "../../world/nurse/executable-items";
import { type Execution, Executions, openerOf } from "../../world/nurse/executions";
import { HospitalStays } from "../../world/patients/hospital-stays";
import type { Employee } from "../../world/people/people";
import type { World } from "../../world/world";
import { ChargeRecords, shortened } from "../charge/charge-records";

/**
 * Also decides how an execution is laid out: `record` treats an item as prescribed if its form has
 * a name here. Adding a type moves its items from `items` to `prescriptionChargeExecuteForms`.
 */
const prescriptionNames: Partial<Record<ChargeSourceFormType, string>> = {
  [ChargeSourceFormType.infusionPrescription]: "输注处方",
  [ChargeSourceFormType.externalPrescription]: "外治处方",
};

/**
 * Works in both directions, so a member that isn't listed is neither shown in `therapySheet` nor
 * taken from it on saving.
 */
const therapyNames = ["doctorId", "doctorName", "departmentId", "departmentName", "diagnosis", "diagnosisInfos"];

/**
 * The members that nurses read and send as `therapySheet`. They are kept in the sheet's head, where cashiers change
 * them too.
 */
export const therapyHead = (source: Json | undefined): Json =>
  Object.fromEntries(Object.entries(source ?? {}).filter(([name]) => therapyNames.includes(name)));

/** Charge sheets and their executions, in the form in which the nurse station expects them. */
export class ExecutionRecords {
  private readonly charges: ChargeRecords;
  private readonly store: Executions;

  constructor(private readonly world: World) {
    this.charges = new ChargeRecords(world);
    this.store = world.store(Executions);
  }

  row(sheet: ChargeSheet): Json {
    const { chargeSheetSummary, patientOrderNo, lastModified, ...row } = this.charges.row(sheet);
    // only items that nurses execute, not medicine that the patient takes home
    const names = [...new Set(this.store.itemsOf(sheet).map(({ name }) => name))];
    // Two lines with the same name show up once. If nothing is left to name, the cashier's own
    // summary stays.
    return { ...row, ...this.progress(sheet), abstractInfo: shortened(names) || row.abstractInfo };
  }

  sheet(sheet: ChargeSheet): Json {
    const { patient, created, head } = sheet;
    const stays = patient ? this.world.store(HospitalStays).of(patient) : [];
    // A stay counts if it began no later than the sheet and hasn't ended by now. The flag
    // therefore turns false for old sheets too once the patient is discharged.
    return {
      ...this.charges.sheet(sheet),
      ...this.progress(sheet),
      therapySheet: therapyHead(head),
      isHospitalizationSheet: stays.some(({ registered, discharged }) => registered <= created && !discharged),
    };
  }

  history(sheet: ChargeSheet): Json {
    const { clinic, created } = sheet;
    const { id, name, department } = openerOf(sheet);
    // Cancelled executions stay in the history, and they count for `existCrossExecuteClinic` as
    // well. Clinics are compared as objects, not by id.
    const executions = this.store.of(sheet);
    return {
      chargeSheetCreateClinicId: clinic.clinicId,
      chargeSheetCreateClinicName: clinic.shortName || clinic.name,
      chargeSheetCreatedBy: id,
      chargeSheetCreatedByName: name,
      chargeSheetOwnerId: id,
      chargeSheetOwnerName: name,
      chargeSheetOwnerDepartmentId: department?.id,
      chargeSheetOwnerDepartmentName: department?.name,
      chargeSheetCreated: created,
      existCrossExecuteClinic: executions.some((one) => one.clinic !== clinic),
      executeRecords: executions.map((execution) => this.record(execution)),
    };
  }

  /** An item and its progress. */
  item(sheet: ChargeSheet, item: ExecutableItem): Json {
    const { id, name, unit, productId, productType, productSubType, total } = item;
    const executedCount = this.store.executedCount(sheet, id);
    // With a total of 3, two executions leave the item waiting and the third completes it. A total
    // of 0 is done from the start.
    const isDone = executedCount >= total;
    return {
      id,
      chargeFormItemId: id,
      productId,
      productType,
      productSubType,
      name,
      unit,
      unitCount: total,
      executedCount,
      executeStatus: isDone
        ? ChargeExecuteStatus.EXECUTION_ORDER_STATUS_EXECUTED
        : ChargeExecuteStatus.EXECUTION_ORDER_STATUS_UNEXECUTED,
      executeStatusName: isDone ? "已执行" : "待执行",
    };
  }

  skinTest(line: ChargeLine): Json {
    const { id, name, ast, status } = line;
    return { id, name, ast, chargeStatus: status, astResult: this.store.skinTestOf(id) };
  }

  private progress(sheet: ChargeSheet): Json {
    return { executeStatus: this.store.statusOf(sheet), onlyExecuteAfterPaid: this.store.isPaidFirst(sheet) };
  }

  private record(execution: Execution): Json {
    const { id, sheet, clinic, executors, createdBy, created, items, isCanceled, changedBy, changed } = execution;
    // The comment goes out under another name, `executeEffect`. The other members are spread
    // first, so that the record's own `id`, `count` and the like win over equal names.
    const { comment, ...effect } = execution.effect;
    const people = executors.map(named);
    const prescribed = items.filter(({ item }) => prescriptionNames[item.form.sourceFormType]);
    // `count` adds up both kinds of items: a single item executed twice and two infused medicines
    // executed once give 2 + 1 + 1 = 4. The display number of a form starts at 1 and counts only
    // forms of its type, so the second infusion form gets 2 even if an external one stands between
    // them. `group[0]` exists because `groupsOf` creates a group only together with an item.
    return {
      ...effect,
      id,
      count: items.reduce((sum, { count }) => sum + count, 0),
      chainId: clinic.chainId,
      clinicId: sheet.clinic.clinicId,
      clinicName: sheet.clinic.shortName || sheet.clinic.name,
      executeClinicId: clinic.clinicId,
      executeClinicName: clinic.shortName || clinic.name,
      chargeSheetId: sheet.id,
      executors: people,
      executorName: people.map(({ name }) => name).join("、"),
      createdByName: createdBy.name,
      executeEffect: comment,
      executeDate: created,
      lastModifiedDate: changed,
      lastModifiedByName: changedBy.name,
      ...(isCanceled && { canceledEmployeeName: changedBy.name }),
      items: items.filter((one) => !prescribed.includes(one)).map((one) => this.executed(execution, one)),
      prescriptionChargeExecuteForms: [...new Set(prescribed.map(({ item }) => item.form))].map((form) => ({
        chargeFormId: form.id,
        sourceFormTypeName: prescriptionNames[form.sourceFormType],
        sourceFormTypeChargeFormDisplayNo:
          sheet.forms.filter(({ sourceFormType }) => sourceFormType === form.sourceFormType).indexOf(form) + 1,
        chargeFormGroups: groupsOf(prescribed.filter(({ item }) => item.form === form)).map((group) => ({
          ...this.executed(execution, group[0]!),
          chargeFormId: form.id,
          groupId: group[0]!.item.line.groupId,
          usage: group[0]!.item.line.usageInfo?.usage,
          groupItems: group.map(({ item }) => ({ id: item.id, name: item.name })),
        })),
      })),
      status: isCanceled ? ExecuteRecordItemStatus.canceled : ExecuteRecordItemStatus.executed,
      canModify: !isCanceled,
    };
  }

  private executed({ id, sheet }: Execution, { item, count }: Execution["items"][number]): Json {
    // An item can appear in several executions, so its id alone wouldn't be unique. `count`
    // belongs to this execution, while `executeItemExecutedCount` covers the whole sheet.
    return {
      id: `${id}-${item.id}`,
      chargeFormItemId: item.id,
      executeRecordId: id,
      executeItemId: item.id,
      executeItemName: item.name,
      count,
      executeItemExecutedCount: this.store.executedCount(sheet, item.id),
      executeItemTotalUnitCount: item.total,
      // for medicines, executions are counted, not bottles
      unit: item.productType === GoodsType.medicine ? "次" : item.unit || "次",
      productType: item.productType,
      productSubType: item.productSubType,
    };
  }
}

const named = ({ id, name }: Employee) => ({ id, name });

/** Groups the items that are infused together. */
function groupsOf(items: Execution["items"]): Execution["items"][] {
  const groups = new Map<string, Execution["items"]>();
  for (const one of items) {
    const { id, line } = one.item;
    // A group is shown with the count of its first item, so items with different counts must not
    // share one. Three items of group 1 with counts 2, 2 and 1 give the keys "1 2", "1 2" and "1
    // 1", thus two groups. An item without a group stands alone under its id.
    const key = line.groupId ? `${line.groupId} ${one.count}` : id;
    groups.set(key, [...(groups.get(key) ?? []), one]);
  }
  return [...groups.values()];
}
