/*
 * Serves the nurse station: lists, sheets and their history, the recording and cancelling of
 * executions, skin test results, and sheets that nurses open themselves. Handlers find their sheet
 * or execution through the session's clinic, let the `Executions` and `Charges` stores make the
 * change, and answer through `ExecutionRecords`. Creating and editing share `save`; an edit has to
 * pass `ownSheet` first, as does a deletion.
 */
import { ChargeInvoiceType } from "../../../src/charge/data/charge-codes";
import {
  type ExecuteSourceType,
  ExecuteTabType,
  type PatientOrderExecuteStatusType,
} from "../../../src/nurse-station/data/nurse-codes";
import { ModuleIds } from "../../../src/user-center/clinic-codes";
import { area, body, found, type Json, ok, page, type ServiceContext, ServiceError } from "../../http";
import { type ChargeSheet, isUncharged, linesOf } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { Executions } from "../../world/nurse/executions";
import { PatientOrders } from "../../world/patients/patient-orders";
import { holdsModule, People } from "../../world/people/people";
import { Registrations } from "../../world/registration/registrations";
import type { World } from "../../world/world";
import { ChargeRequests } from "../charge/charge-requests";
import { permissionsOf } from "../people/data-permissions";
import { ExecutionRecords, therapyHead } from "./execution-records";

const missingSheet = "执行单不存在";
const missingItem = "执行项目不存在";

/** The nurse station: executes the items of charge sheets and creates sheets of its own. */
export function executions(world: World) {
  const store = world.store(Executions);
  const charges = world.store(Charges);
  const people = world.store(People);
  const records = new ExecutionRecords(world);
  const requests = new ChargeRequests(world);

  const ofOrder = ({ clinic }: ServiceContext["var"]["session"], orderId: string) => {
    const order = world.store(PatientOrders).find(clinic.chainId, orderId);
    const sheets = order ? charges.ofOrder(order) : [];
    // Leaves out sheets without an execution status and those that the store doesn't find for this
    // clinic. An unknown order gives an empty list, not an error.
    return sheets.filter((sheet) => store.statusOf(sheet) && store.find(clinic, sheet.id));
  };
  const sheetOf = (c: ServiceContext) => {
    const { session } = c.var;
    const id = c.req.param("id")!;
    // The id may be that of a sheet or of a patient order. A sheet takes precedence; for an order,
    // its first matching sheet is used.
    const sheet = found(store.find(session.clinic, id) ?? ofOrder(session, id)[0], missingSheet);
    if (!permissionsOf(session.member).nurse.historySheet && store.isFinishedByOthers(sheet, session.employee))
      throw new ServiceError(403, "未参与过执行，无查看权限");
    return sheet;
  };
  const executionOf = (c: ServiceContext) =>
    found(store.record(c.var.session.clinic, c.req.param("id")), "执行记录不存在");
  const executorsOf = (c: ServiceContext, ids: unknown[]) =>
    ids.map((id) => found(people.member(String(id), c.var.session.clinic.clinicId)?.employee, "执行人不存在"));
  const list = (c: ServiceContext, tab: ExecuteTabType | undefined) => {
    const { keyword, source, status, employeeId, departmentId, beginDate, endDate } = c.req.query();
    // Empty text has to become `undefined`, since `Number("")` is 0 and would look like a chosen
    // code. The text "0" still gives 0.
    const code = (text: string | undefined) => (text ? Number(text) : undefined);
    const matching = store.list(c.var.session.member, {
      tab,
      keyword,
      employeeId,
      departmentId,
      firstDay: beginDate,
      lastDay: endDate,
      source: code(source) as ExecuteSourceType | undefined,
      status: code(status) as PatientOrderExecuteStatusType | undefined,
    });
    const { items, offset, limit, total: totalCount } = page(c, matching);
    // Counted before paging, so the numbers are the same on each page: of 25 matches with 20 from
    // this clinic, the answer says 20 and 5 even if the page shows 10.
    const countInSelfClinic = matching.filter(({ clinic }) => clinic === c.var.session.clinic).length;
    const result = items.map((sheet) => records.row(sheet));
    const countInOtherClinics = totalCount - countInSelfClinic;
    return ok(c, { keyword, result, offset, limit, totalCount, countInSelfClinic, countInOtherClinics });
  };
  const requireUntouched = (sheet: ChargeSheet) => {
    if (store.isBegun(sheet)) throw new ServiceError(400, "单据已执行，不能修改");
  };
  /** A sheet from the nurse station that isn't paid yet, so nurses may change it. */
  const ownSheet = (c: ServiceContext) => {
    const sheet = requests.sheet(c);
    if (sheet.type !== ChargeInvoiceType.therapy) throw new ServiceError(400, "只能修改护士站开出的单据");
    if (!linesOf(sheet).every(isUncharged)) throw new ServiceError(400, "单据已收费，不能修改");
    requireUntouched(sheet);
    return sheet;
  };
  const save = (c: ServiceContext, json: Json, name: string) => {
    // One form with an item is enough; further forms may be empty. A body without `chargeForms` is
    // refused too.
    if (!json.chargeForms?.some(({ chargeFormItems = [] }: Json) => chargeFormItems.length > 0))
      throw new ServiceError(400, "请添加项目");
    const { clinic, employee } = c.var.session;
    if (!(json.patient?.id ?? json.patientId) && !json.patient?.name?.trim()) throw new ServiceError(400, "请选择患者");
    // The members of `therapySheet` are spread last, so they win over equal names at the top of
    // the body.
    const [known, next] = requests.revisedSale(c, { ...json, ...therapyHead(json.therapySheet) });
    requireUntouched(known);
    store.requireOrderable(known, next);
    // The appointment's order is used only if the appointment belongs to the same patient.
    // Otherwise the sheet keeps the order it has in `next`, so a wrong id can't tie it to another
    // patient's visit.
    const appointment = world.store(Registrations).find(clinic.clinicId, json.registrationId__);
    // The first seller stays: if one nurse opens the sheet and another edits it, the head still
    // names the first. Only a sheet without a seller gets the current employee, and the request
    // can't change this because both members are set after `next.head`.
    const { sellerId = employee.id, sellerName = employee.name } = known.head;
    const sheet = {
      ...next,
      type: ChargeInvoiceType.therapy,
      isNetworkDraft: false,
      ...(appointment && appointment.order.patient === next.patient && { order: appointment.order }),
      head: { ...next.head, sellerId, sellerName },
    };
    // The answer below is built from `known`, not from `sheet`, so the commit has to come first
    // and carry the new state into that object.
    charges.commit(known, sheet, { name, amount: 0, comment: "", createdByName: employee.name });
    return ok(c, records.sheet(known));
  };

  // The check for the nurse station must stay ahead of the routes, since Hono runs handlers in the
  // order in which they are added. It covers /nurse itself as well, but GET calls pass without it.
  // Fixed paths such as /nurse/my-executed likewise come before /nurse/:id, which would take
  // `my-executed` for an id.
  return (
    area()
      .on(["POST", "PUT", "DELETE"], "/nurse/*", (c, next) => {
        if (!holdsModule(c.var.session.member, ModuleIds.MODULE_ID_NURSE_STATION))
          throw new ServiceError(403, "您没有护士站的权限");
        return next();
      })
      .get("/charge/execute-records/charge-sheet/:id", (c) => ok(c, records.history(sheetOf(c))))

      .post("/nurse/execute-records", async (c) => {
        // Whatever the body holds besides items and executors is handed to the store as the
        // effect.
        const { items = [], executorIds = [], ...effect } = await body(c);
        const wanted = items.map(({ chargeFormItemId, count }: Json) => ({ id: String(chargeFormItemId), count }));
        const { id } = store.execute(c.var.session.member, wanted, executorsOf(c, executorIds), effect);
        return ok(c, { id });
      })
      .put("/nurse/execute-records/:id", async (c) => {
        const execution = executionOf(c);
        store.change(execution, await body(c), c.var.session.employee);
        return ok(c, { id: execution.id });
      })
      .put("/nurse/execute-records/:id/cancel", (c) => {
        const execution = executionOf(c);
        store.cancel(execution, c.var.session.employee);
        return ok(c, records.history(execution.sheet));
      })

      // single items
      .put("/nurse/execute/:id", async (c) => {
        const { count, executorId } = await body(c);
        const wanted = [{ id: c.req.param("id"), count }];
        const { sheet, items } = store.execute(c.var.session.member, wanted, executorsOf(c, [executorId]));
        return ok(c, records.item(sheet, items[0]!.item));
      })
      .put("/nurse/execute/:id/actions/undo", (c) => {
        const id = c.req.param("id");
        const sheet = found(store.sheetWith(c.var.session.clinic, id), missingItem);
        const latest = store.of(sheet).find((one) => !one.isCanceled && one.items.some(({ item }) => item.id === id));
        // Cancels the whole execution, not just this item: if three items were executed together,
        // undoing one undoes all three.
        store.cancel(found(latest, "没有可撤销的执行"), c.var.session.employee);
        return ok(c, records.history(sheet));
      })
      .put("/nurse/ast/:id", async (c) => {
        const id = c.req.param("id");
        const { result = "", description = "" } = await body(c);
        if (!result) throw new ServiceError(400, "请选择皮试结果");
        const sheet = found(store.sheetWith(c.var.session.clinic, id), missingItem);
        const line = found(
          linesOf(sheet).find((one) => one.id === id),
          missingItem,
        );
        // Must come before the answer, as `skinTest` reads the result back from the store by the
        // line's id.
        store.readSkinTest(sheet, line, { result, description });
        return ok(c, records.skinTest(line));
      })

      .get("/nurse", (c) => list(c, Number(c.req.query("tab") ?? ExecuteTabType.allBill)))
      .get("/nurse/my-executed", (c) => list(c, ExecuteTabType.myExecute))
      .get("/nurse/by-patient-order-id/:id", (c) =>
        ok(c, { rows: ofOrder(c.var.session, c.req.param("id")).map((sheet) => records.row(sheet)) }),
      )
      .post("/nurse", async (c) => {
        // The id is dropped so that this call can't edit an existing sheet and get round the
        // checks of `ownSheet`.
        const { id, ...json } = await body(c);
        if (!store.mayOpenSheets(c.var.session.clinic)) throw new ServiceError(403, "本店未开启护士站开单");
        return save(c, json, "护士开单");
      })
      .get("/nurse/:id", (c) => ok(c, records.sheet(sheetOf(c))))
      .put("/nurse/:id", async (c) => save(c, { ...(await body(c)), id: ownSheet(c).id }, "修改"))
      .delete("/nurse/:id", (c) => {
        charges.remove(ownSheet(c));
        return ok(c);
      })
  );
}
