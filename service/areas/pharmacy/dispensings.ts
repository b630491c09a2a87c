/*
 * Serves the pharmacy's routes: lists and details of dispensing sheets, handing over and taking
 * back, and the steps before and after. A route with a sheet's id first finds it within the
 * session's clinic. Changes go to the handovers or the preparations together with the acting
 * employee, and the reply is then built from the same sheet, so it has to come after the change.
 * Records for the client are left to `DispensingRecords`.
 */
import type { DispensingStatus, PharmacyTabType } from "../../../src/pharmacy/data/pharmacy-codes";
import { area, body, found, ok, page, requireMembers, type ServiceContext, ServiceError } from "../../http";
import { Charges } from "../../world/charge/charges";
import { PatientOrders } from "../../world/patients/patient-orders";
import { stepsOf } from "../../world/pharmacy/dispensing-steps";
import { type Dispensing, Dispensings } from "../../world/pharmacy/dispensings";
import { Handovers } from "../../world/pharmacy/handovers";
import { Preparations } from "../../world/pharmacy/preparations";
import type { World } from "../../world/world";
import { DispensingRecords } from "./dispensing-records";

/** Members of a delivery that are sent as an empty text if they are unknown. */
const alwaysInDelivery = [
  ...["deliveryCompanyId", "deliveryCompanyName", "deliveryName", "deliveryMobile", "addressDetail"],
  ...["addressProvinceId", "addressProvinceName", "addressCityId", "addressCityName"],
  ...["addressDistrictId", "addressDistrictName"],
];

/** The pharmacies, which hand over paid medicines and take them back. */
export function dispensings(world: World) {
  const store = world.store(Dispensings);
  const handovers = world.store(Handovers);
  const preparations = world.store(Preparations);
  const records = new DispensingRecords(world);

  // The search is tied to the session's clinic, so an id from elsewhere is answered like an
  // unknown one.
  const sheetOf = (c: ServiceContext): Dispensing =>
    found(store.find(c.var.session.clinic.clinicId, c.req.param("id")), "发药单不存在");
  // Taken from the list row, so that the status and its text agree with what the lists show.
  const resultOf = (dispensing: Dispensing) => {
    const { id, status, statusName } = records.row(dispensing);
    return { id, status, statusName };
  };
  // The reply of the routes that finish, undo or send something: the sheet's id and the state of
  // its steps.
  const stepsReply = (dispensing: Dispensing) => ({ dispensingSheetId: dispensing.id, ...stepsOf(dispensing) });

  return area()
    .get("/pharmacy/dispensings", (c) => {
      // Query values are texts. A missing one stays undefined instead of becoming a number, while
      // "0" is a non-empty text and is kept as 0. Several statuses come separated by commas: "1,2"
      // becomes [1, 2].
      const { keyword, tab, status, pharmacyNo, beginDate, endDate } = c.req.query();
      const matching = store.list(c.var.session.clinic.clinicId, {
        keyword,
        firstDay: beginDate,
        lastDay: endDate,
        tab: tab ? (Number(tab) as PharmacyTabType) : undefined,
        statuses: status ? status.split(",").map((text) => Number(text) as DispensingStatus) : undefined,
        pharmacyNo: pharmacyNo ? Number(pharmacyNo) : undefined,
      });
      // Paging comes before the conversion, so records are built just for the rows on the page.
      const { items, offset, limit, total: totalCount } = page(c, matching);
      return ok(c, { keyword, result: items.map((one) => records.row(one)), offset, limit, totalCount });
    })
    .get("/pharmacy/dispensings/list/by-patient-order-id/:orderId", (c) => {
      const { clinic } = c.var.session;
      const order = found(world.store(PatientOrders).find(clinic.chainId, c.req.param("orderId")), "就诊单不存在");
      // The order is looked up in the whole chain, so its charge sheets are narrowed down to this
      // clinic. The comparison is by identity. One charge sheet can lead to several dispensings.
      const sheets = world
        .store(Charges)
        .ofOrder(order)
        .filter((sheet) => sheet.clinic === clinic);
      return ok(c, { result: sheets.flatMap((sheet) => store.of(sheet)).map((one) => records.row(one)) });
    })
    .get("/pharmacy/dispensings/:id", (c) => ok(c, records.sheet(sheetOf(c))))
    .get("/pharmacy/dispensings/:id/operation/record", (c) => {
      const dispensing = sheetOf(c);
      // `reverse` works in place, so without the copy each request would turn the stored log
      // around.
      const latestFirst = [...dispensing.operations].reverse();
      return ok(c, { records: latestFirst.map((operation) => records.operation(dispensing, operation)) });
    })

    .put("/pharmacy/dispensings/:id/dispense", async (c) => {
      const dispensing = sheetOf(c);
      const { employee } = c.var.session;
      // The delivery company and number are split off and don't reach the handover.
      const { deliveryCompanyId, deliveryOrderNo, dispensingForms, ...request } = await body(c);
      // Checked before anything is handed over. An empty list gets past this line.
      if (!Array.isArray(request.dispensedByIds)) throw new ServiceError(400, "缺少发药人");
      handovers.handOver(dispensing, { ...request, dispensingForms }, employee);
      return ok(c, resultOf(dispensing));
    })
    .put("/pharmacy/dispensings/:id/undispense", async (c) => {
      const dispensing = sheetOf(c);
      const { dispensingForms } = await body(c);
      handovers.takeBack(dispensing, dispensingForms, c.var.session.employee);
      return ok(c, resultOf(dispensing));
    })
    .post("/pharmacy/dispensings/:id/undispense/pre-check", async (c) => {
      const { list = [] } = await body(c);
      // Lists what is still missing from the choice and takes nothing back. The flag is also true
      // if the sheet needn't be refunded as a whole, because the list is empty then.
      const preCheckItems = records.insuredLeft(sheetOf(c), list);
      return ok(c, { preCheckItems, isAllMedicareItemsSelected: preCheckItems.length === 0 });
    })
    .post("/pharmacy/dispensings/:id/re-dispense/calculate", async (c) => {
      const dispensing = sheetOf(c);
      // Without an earlier result the proposal is made from the sheet alone. Request and reply use
      // the same key, so the client can change a result and send it in again.
      const { dispensingSheetCalculateResult: sent } = await body(c);
      const result = records.reDispensing(dispensing, sent?.dispensingForms ?? []);
      return ok(c, { id: dispensing.id, dispensingSheetCalculateResult: result });
    })

    .put("/pharmacy/dispensings/:id/audit", async (c) => {
      const dispensing = sheetOf(c);
      const { formIds = [], operatorId } = await body(c);
      // One operator is sent here, but the step takes a list, as compounding can have several.
      preparations.finish(dispensing, "audited", formIds, [operatorId], c.var.session.employee);
      return ok(c, stepsReply(dispensing));
    })
    .put("/pharmacy/dispensings/:id/audit/cancel", (c) => {
      const dispensing = sheetOf(c);
      // Undoing takes no form ids, unlike finishing.
      preparations.undo(dispensing, "audited", c.var.session.employee);
      return ok(c, stepsReply(dispensing));
    })
    .put("/pharmacy/dispensings/:id/compound", async (c) => {
      const dispensing = sheetOf(c);
      const { formIds = [], operatorIds = [] } = await body(c);
      preparations.finish(dispensing, "compounded", formIds, operatorIds, c.var.session.employee);
      return ok(c, stepsReply(dispensing));
    })
    .put("/pharmacy/dispensings/:id/compound/cancel", (c) => {
      const dispensing = sheetOf(c);
      preparations.undo(dispensing, "compounded", c.var.session.employee);
      return ok(c, stepsReply(dispensing));
    })
    .put("/pharmacy/dispensings/:id/processed", async (c) => {
      const dispensing = sheetOf(c);
      const { formIds = [], operatorId, additionalList = [] } = await body(c);
      preparations.finish(dispensing, "processed", formIds, [operatorId], c.var.session.employee);
      // Runs after the step is finished, so no time is stored if that throws. An entry without a
      // time leaves an earlier one in place.
      for (const { formId, takeMedicationTime } of additionalList) {
        if (takeMedicationTime) dispensing.pickUpTimes.set(formId, takeMedicationTime);
      }
      return ok(c, stepsReply(dispensing));
    })

    .put("/pharmacy/dispensings/:id/delivery", async (c) => {
      const dispensing = sheetOf(c);
      const sent = await body(c);
      // Runs before the change, so a request that fails here leaves the delivery as it was.
      requireMembers(sent, ...alwaysInDelivery);
      const changed = preparations.changeDelivery(dispensing, sent, c.var.session.employee);
      // The company is sent as two flat members instead of an object, and the way of paying is
      // left out of the reply.
      const { deliveryCompany, deliveryPayType, ...info } = changed;
      return ok(c, { ...info, deliveryCompanyId: deliveryCompany.id, deliveryCompanyName: deliveryCompany.name });
    })
    .put("/pharmacy/dispensings/:id/delivered", (c) => {
      const dispensing = sheetOf(c);
      preparations.send(dispensing, c.var.session.employee);
      return ok(c, stepsReply(dispensing));
    });
}
