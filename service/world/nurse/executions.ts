/*
 * Records what nurses have carried out on charge sheets and derives each sheet's progress from
 * these records. Progress isn't stored: the executable items of a sheet are computed afresh and
 * compared with the counts of executions that weren't cancelled, together with the skin tests that
 * were read. Executing checks everything first, then adds a record and publishes the sheet through
 * Charges; changing, cancelling and reading a skin test publish it as well. The clinic's nurse
 * settings decide which items count and whether payment must come first, and a chain setting
 * decides whether clinics see each other's sheets.
 */
import { ChargeInvoiceType, ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { EnableExecuteItemType } from "../../../src/data/settings/setting-codes";
import {
  ChargeExecuteStatus,
  ExecuteSourceType,
  ExecuteTabType,
  PatientOrderExecuteStatusType,
} from "../../../src/nurse-station/data/nurse-codes";
import { isWithin } from "../../dates";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import {
  afterWork,
  balance,
  type ChargeLine,
  type ChargeSheet,
  isTakenBack,
  isUncharged,
  linesOf,
} from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { Properties } from "../clinic/properties";
import { Catalogue } from "../goods/goods";
import { type Clinic, type Employee, type Member, People } from "../people/people";
import type { World } from "../world";
import { executeExamples } from "./example-executions";
import { type ExecutableItem, isIncluded, itemsOf, needsSkinTest } from "./executable-items";

/** Items of a sheet that were executed together. */
export interface Execution {
  id: string;
  /**
   * Compared by identity throughout, so it must be the very object that Charges returns, not a
   * copy.
   */
  sheet: ChargeSheet;
  /** the clinic where it was done */
  clinic: Clinic;
  executors: Employee[];
  createdBy: Employee;
  created: Date;
  /**
   * The item is kept as it was at the time of execution; later counts match it by its id only.
   */
  items: { item: ExecutableItem; count: number }[];
  /** remarks, effects and advice for home, in the client's form */
  effect: Json;
  changedBy: Employee;
  changed: Date;
  /**
   * Cancelled executions stay in the list but no longer count towards the progress.
   */
  isCanceled: boolean;
}

export interface ExecutionListQuery {
  tab?: ExecuteTabType | undefined;
  source?: ExecuteSourceType | undefined;
  keyword?: string | undefined;
  status?: PatientOrderExecuteStatusType | undefined;
  employeeId?: string | undefined;
  departmentId?: string | undefined;
  /**
   * The days limit the sheets, except on the myExecute tab, where they limit the employee's
   * executions.
   */
  firstDay?: string | undefined;
  lastDay?: string | undefined;
}

interface SkinTest {
  result: string;
  description: string;
}

const { EXECUTION_ORDER_STATUS_UNEXECUTED: open, EXECUTION_ORDER_STATUS_EXECUTED: done } = ChargeExecuteStatus;

/** The codes that `canOpenGoodsTypes` uses. */
const orderableExtras: Partial<Record<GoodsType, number>> = {
  [GoodsType.medicine]: 1,
  [GoodsType.goods]: 2,
  [GoodsType.material]: 2,
};

/** The executions at the nurse station and the progress of each sheet. */
export class Executions {
  private readonly executions: Execution[] = [];
  /**
   * The key is the id of the charge line. A line without an entry has no result yet.
   */
  private readonly skinTests = new Map<string, SkinTest>();

  /**
   * The examples get this object directly because they run while it is still being constructed.
   * The fields above are already initialized by then.
   */
  constructor(private readonly world: World) {
    executeExamples(world, this);
  }

  /** Finds a sheet of the clinic, or of the chain's other clinics if the chain allows them to execute it. */
  find({ clinicId, chainId }: Clinic, id: string | undefined): ChargeSheet | undefined {
    const charges = this.world.store(Charges);
    return this.clinicsFor(clinicId, chainId)
      .map((clinic) => charges.find(clinic.clinicId, id))
      .find(Boolean);
  }

  /** The latest first. */
  list(member: Pick<Member, "clinic" | "employee">, query: ExecutionListQuery): ChargeSheet[] {
    const { source, keyword, status, tab, employeeId, departmentId, firstDay, lastDay } = query;
    const { clinic, employee } = member;
    // what somebody executes may have been ordered in another clinic
    const isOfChain = source === ExecuteSourceType.chain || tab === ExecuteTabType.myExecute;
    const clinics = isOfChain ? this.clinicsFor(clinic.clinicId, clinic.chainId) : [clinic];
    // On the myBill tab the employee's own id replaces the employeeId of the query.
    const opener = tab === ExecuteTabType.myBill ? employee.id : employeeId;
    const isWanted = (sheet: ChargeSheet) => {
      const state = this.statusOf(sheet);
      // A sheet without a state has nothing to execute. A closed sheet is shown only if something
      // on it was executed, so that its history can still be found.
      if (!state || sheet.isNetworkDraft || (sheet.isClosed && !this.isBegun(sheet)) || !this.isListed(sheet))
        return false;
      if (status === PatientOrderExecuteStatusType.EExecuted && state !== done) return false;
      if (status === PatientOrderExecuteStatusType.EUnExecuted && state !== open) return false;
      if (tab === ExecuteTabType.myExecute && !this.hasExecuted(sheet, employee, firstDay, lastDay)) return false;
      if (departmentId && openerOf(sheet).department?.id !== departmentId) return false;
      // When a sheet has both a doctor and a seller, either of them matches.
      return !opener || [openerOf(sheet).id, sheet.head.sellerId].includes(opener);
    };
    // A sheet from last week that was executed today must appear among today's own executions, so
    // the days aren't passed on here; hasExecuted applies them instead.
    const days = tab === ExecuteTabType.myExecute ? {} : { firstDay, lastDay };
    return clinics
      .flatMap(({ clinicId }) => this.world.store(Charges).list(clinicId, { keyword, ...days }))
      .filter(isWanted)
      .sort((one, other) => other.created.getTime() - one.created.getTime());
  }

  /** The latest first. */
  of(sheet: ChargeSheet): Execution[] {
    // filter returns a new array, so sorting it doesn't reorder the shared list. Cancelled
    // executions are included.
    const own = this.executions.filter((one) => one.sheet === sheet);
    return own.sort((one, other) => other.created.getTime() - one.created.getTime());
  }

  isFinishedByOthers(sheet: ChargeSheet, employee: Employee): boolean {
    return this.statusOf(sheet) === done && !this.of(sheet).some(({ executors }) => executors.includes(employee));
  }

  /**
   * An execution whose sheet the clinic can't reach gives undefined, just like an unknown id.
   */
  record(clinic: Clinic, id: string | undefined): Execution | undefined {
    const execution = this.executions.find((one) => one.id === id);
    return execution && this.find(clinic, execution.sheet.id) ? execution : undefined;
  }

  itemsOf(sheet: ChargeSheet): ExecutableItem[] {
    // The settings of the clinic that owns the sheet apply, even if another clinic executes it.
    const setting = this.settingsOf(sheet.clinic).enableExecuteItemType;
    return itemsOf(sheet, this.world.store(Catalogue)).filter(
      // items that were refunded before the first execution are left out
      ({ id, kind, total }) => isIncluded(setting, kind) && (total > 0 || this.executedCount(sheet, id) > 0),
    );
  }

  /**
   * The total is summed over all executions of the sheet. After counts of 2 and 1, cancelling the
   * second brings it from 3 back to 2.
   */
  executedCount(sheet: ChargeSheet, itemId: string): number {
    const items = this.executions.flatMap((one) => (one.sheet === sheet && !one.isCanceled ? one.items : []));
    return items.reduce((sum, { item, count }) => sum + (item.id === itemId ? count : 0), 0);
  }

  /** The progress of a line, for the bill. */
  progressOf(sheet: ChargeSheet, line: ChargeLine): Json {
    // An ordinary line yields at most one item, a package deal one for each executable part.
    const items = this.itemsOf(sheet).filter((item) => item.line.id === line.id);
    const astResult = this.skinTests.get(line.id);
    const progress = ({ id, total }: ExecutableItem) => {
      const executedUnitCount = this.executedCount(sheet, id);
      return { needExecutive: 1, executeStatus: executedUnitCount >= total ? done : open, executedUnitCount };
    };
    if (line.productType !== GoodsType.package) {
      const [item] = items;
      const isPrescribed = item?.form.sourceFormType === ChargeSourceFormType.infusionPrescription;
      const usageInfo = isPrescribed && { usageInfo: { ...line.usageInfo, executedTotalCount: item.total } };
      // Spreading undefined or false adds nothing, so a line without an item or a test result
      // simply lacks those members.
      return { ...(item && { ...progress(item), ...usageInfo }), ...(astResult && { astResult }) };
    }
    if (items.length === 0) return {};
    const known: Json[] = line.composeChildren ?? [];
    const composeChildren = items.map((item) => {
      const { id, name, unit, productId, productType, productSubType, total } = item;
      const members = { id, name, unit, productId, productType, productSubType, unitCount: total };
      // The later spreads win: what the bill knows of the part comes first, then the item's own
      // data, then the progress.
      return { ...known.find((child) => child.productId === productId), ...members, ...progress(item) };
    });
    // Parts that aren't executed are kept, otherwise they would vanish from the bill.
    const others = known.filter(({ productId }) => !items.some((item) => item.productId === productId));
    return { composeChildren: [...others, ...composeChildren] };
  }

  /** The status of a sheet; undefined if it contains nothing to execute. */
  statusOf(sheet: ChargeSheet): ChargeExecuteStatus | undefined {
    const items = this.itemsOf(sheet);
    const tests = this.skinTestsOf(sheet);
    if (items.length === 0 && tests.length === 0) {
      // sheets from the nurse station are listed as long as nurses can change them
      return sheet.type === ChargeInvoiceType.therapy && linesOf(sheet).every(isUncharged) ? open : undefined;
    }
    // The comparison is >= because a refund can push the total below what was already executed. An
    // empty list passes every, so a sheet with nothing but skin tests is done once all of them are
    // read.
    const isDone =
      items.every(({ id, total }) => this.executedCount(sheet, id) >= total) &&
      tests.every(({ id }) => this.skinTests.has(id));
    return isDone ? done : open;
  }

  isBegun(sheet: ChargeSheet): boolean {
    return this.executions.some((one) => one.sheet === sheet && !one.isCanceled);
  }

  isPaidFirst(sheet: ChargeSheet): boolean {
    return !!this.settingsOf(sheet.clinic).onlyExecuteAfterPaid;
  }

  mayOpenSheets(clinic: Clinic): boolean {
    return !!this.settingsOf(clinic).enableOpenSheet;
  }

  /** Refuses goods that nurses may not order by the clinic's settings. Lines that are already on the sheet may stay. */
  requireOrderable(known: ChargeSheet, next: ChargeSheet): void {
    // Without this setting, medicines, goods and materials are all refused. Types missing from
    // orderableExtras are never restricted.
    const { canOpenGoodsTypes = [] } = this.settingsOf(known.clinic);
    for (const { productId, productType, name } of linesOf(next)) {
      const extra = orderableExtras[productType as GoodsType];
      // The product decides, not the line, so a larger quantity or a second line of a product
      // already on the sheet isn't refused.
      const isNew = !linesOf(known).some((line) => line.productId === productId);
      if (extra && isNew && !canOpenGoodsTypes.includes(extra)) throw new ServiceError(403, `护士站不能开${name}`);
    }
  }

  /** Finds the sheet that contains an item or a line. */
  sheetWith(clinic: Clinic, id: string): ChargeSheet | undefined {
    const sheets = this.clinicsFor(clinic.clinicId, clinic.chainId).flatMap(({ clinicId }) =>
      this.world.store(Charges).list(clinicId, {}),
    );
    return sheets.find((sheet) => linesOf(sheet).some((line) => line.id === id || id.startsWith(`${line.id}-`)));
  }

  /** Notes the execution of several items. If one of them isn't possible, nothing is changed. */
  execute(
    { clinic, employee }: Pick<Member, "clinic" | "employee">,
    wanted: { id: string; count: number }[],
    executors: Employee[],
    effect: Json = {},
    created = this.world.now(),
  ): Execution {
    const [first] = wanted;
    if (!first) throw new ServiceError(400, "请选择执行项目");
    if (executors.length === 0) throw new ServiceError(400, "请选择执行人");
    // The first item determines the sheet. Items of other sheets are then not found, so one
    // execution can't span two sheets.
    const sheet = this.sheetWith(clinic, first.id);
    if (!sheet) throw new ServiceError(404, "执行项目不存在");
    if (sheet.isClosed) throw new ServiceError(400, "单据已关闭，不能执行");
    // Each entry is checked on its own against what is left. With 1 left, the same item listed
    // twice with a count of 1 would pass both times.
    if (new Set(wanted.map(({ id }) => id)).size < wanted.length) throw new ServiceError(400, "执行项目重复");
    const known = this.itemsOf(sheet);
    // All entries are checked before the push below, so an error at the last one leaves no trace
    // of the others.
    const items = wanted.map(({ id, count }) => {
      const item = known.find((one) => one.id === id);
      // A line that is on the sheet but no longer among its executable items gets its own message
      // instead of "not found".
      const line = linesOf(sheet).find((one) => one.id === id);
      if (!item && line) throw new ServiceError(400, `${line.name}已退费，不能执行`);
      if (!item) throw new ServiceError(404, "执行项目不存在");
      if (!(Number.isInteger(count) && count > 0)) throw new ServiceError(400, "执行次数必须大于0");
      this.requirePaid(sheet, item.line, item.name, "执行");
      // If 2 of 3 were executed and a refund lowers the total to 1, this is -1; the message then
      // shows 0.
      const left = item.total - this.executedCount(sheet, id);
      if (count > left) throw new ServiceError(400, `${item.name}剩余可执行${Math.max(0, left)}次`);
      return { item, count };
    });
    const execution: Execution = {
      id: newId(),
      sheet,
      clinic,
      executors,
      createdBy: employee,
      created,
      items,
      effect,
      changedBy: employee,
      changed: created,
      isCanceled: false,
    };
    this.executions.push(execution);
    // a new signature, so that a refund that was prepared before is refused
    if (items.some(({ item }) => !isUncharged(item.line))) sheet.signature = afterWork(sheet.signature);
    this.world.store(Charges).publish(sheet);
    return execution;
  }

  /**
   * The new effect replaces the old one entirely, so members that are left out are lost.
   */
  change(execution: Execution, effect: Json, employee: Employee): void {
    if (execution.isCanceled) throw new ServiceError(400, "该执行已撤销");
    this.note(execution, { effect }, employee);
  }

  /**
   * The executions become available again, because executedCount skips cancelled records. A second
   * cancellation is refused, which keeps the first one's employee and time.
   */
  cancel(execution: Execution, employee: Employee, at = this.world.now()): void {
    if (execution.isCanceled) throw new ServiceError(400, "该执行已撤销");
    this.note(execution, { isCanceled: true }, employee, at);
  }

  skinTestOf(lineId: string): SkinTest | undefined {
    return this.skinTests.get(lineId);
  }

  /**
   * A further reading of the same line overwrites the earlier result. Payment is required just as
   * for an execution.
   */
  readSkinTest(sheet: ChargeSheet, line: ChargeLine, test: SkinTest): void {
    if (!needsSkinTest(line)) throw new ServiceError(400, "该药品无需皮试");
    this.requirePaid(sheet, line, "药品", "皮试");
    this.skinTests.set(line.id, test);
    this.world.store(Charges).publish(sheet);
  }

  /** Refuses what the clinic only does after the payment. A debt counts as paid, a part of the price doesn't. */
  private requirePaid(sheet: ChargeSheet, line: ChargeLine, name: string, doing: string): void {
    if (!this.isPaidFirst(sheet)) return;
    if (isUncharged(line)) throw new ServiceError(400, `${name}未收费，不能${doing}`);
    // The balance is that of the whole sheet, so an amount still due for one line holds up all the
    // others.
    const due = balance(sheet);
    if (due > 0) throw new ServiceError(400, `还有${due}元未收，收齐后才能${doing}`);
  }

  /**
   * Every later change to an execution passes through here, so changedBy and changed stay current
   * and the sheet is published.
   */
  private note(execution: Execution, change: Partial<Execution>, changedBy: Employee, changed = this.world.now()) {
    Object.assign(execution, change, { changedBy, changed });
    this.world.store(Charges).publish(execution.sheet);
  }

  private hasExecuted(sheet: ChargeSheet, employee: Employee, firstDay?: string, lastDay?: string): boolean {
    return this.of(sheet).some(
      ({ executors, created, isCanceled }) =>
        !isCanceled && executors.includes(employee) && isWithin(created, firstDay, lastDay),
    );
  }

  /**
   * Whether a sheet belongs in the list. The clinic chooses the items for which it does. Sheets that nurses have
   * created or started are always listed.
   */
  private isListed(sheet: ChargeSheet): boolean {
    // This comes before the settings, so a sheet doesn't drop out of the list halfway through when
    // the clinic narrows its choice.
    if (sheet.type === ChargeInvoiceType.therapy || this.isBegun(sheet)) return true;
    const setting = this.settingsOf(sheet.clinic).enterListSettings;
    // The setting is a bit mask with one bit for each kind, and skin tests have their own. An
    // unset or zero mask includes every kind.
    const hasTests = isIncluded(setting, EnableExecuteItemType.PI_SHI) && this.skinTestsOf(sheet).length > 0;
    return hasTests || this.itemsOf(sheet).some(({ kind }) => isIncluded(setting, kind));
  }

  private skinTestsOf(sheet: ChargeSheet): ChargeLine[] {
    const isWanted = isIncluded(this.settingsOf(sheet.clinic).enableExecuteItemType, EnableExecuteItemType.PI_SHI);
    return isWanted ? linesOf(sheet).filter((line) => needsSkinTest(line) && !isTakenBack(line)) : [];
  }

  /**
   * Without stored settings the result is empty: the yes-or-no settings then count as off, while
   * the masks include everything.
   */
  private settingsOf({ clinicId }: Clinic): Json {
    return (this.world.store(Properties).read("clinic", clinicId, "clinicNurseSettings") ?? {}) as Json;
  }

  /**
   * Without the chain's permission only the clinic itself remains. Finding, executing and the
   * chain-wide lists all rely on this restriction.
   */
  private clinicsFor(clinicId: string, chainId: string): Clinic[] {
    const isCross = !!this.world.store(Properties).read("chain", chainId, "nurseExecute.enableCross");
    return this.world
      .store(People)
      .chainClinics(chainId)
      .filter((clinic) => isCross || clinic.clinicId === clinicId);
  }
}

/** The employee who ordered what is on a sheet. */
export function openerOf({ head }: ChargeSheet): { id?: string; name?: string; department?: Json } {
  // The department belongs to the same person as the id. A doctor without a department doesn't get
  // the seller's instead.
  const isDoctor = !!head.doctorId;
  return {
    id: head.doctorId ?? head.sellerId,
    name: head.doctorName ?? head.sellerName,
    department: isDoctor
      ? { id: head.departmentId, name: head.departmentName }
      : { id: head.sellerDepartmentId, name: head.sellerDepartmentName },
  };
}
