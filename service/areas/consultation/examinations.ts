/*
 * Serves the examinations of a visit, as lists or one by one with the report. Each request first
 * finds its order or examination within the session's chain, then reads from the shared store.
 * Both lists use `examinationRecord` for their rows, while a single examination has a form of its
 * own.
 */
import { area, found, ok, page, type ServiceContext } from "../../http";
import { matches } from "../../pinyin";
import { reportOf, reportVersionOf } from "../../world/consultation/examination-reports";
import { type Examination, Examinations } from "../../world/consultation/examinations";
import { PatientOrders } from "../../world/patients/patient-orders";
import type { World } from "../../world/world";

export function examinations(world: World) {
  const store = world.store(Examinations);
  // The search covers the whole chain, so a visit to one of its other clinics is found, too.
  const orderOf = (c: ServiceContext) =>
    found(world.store(PatientOrders).find(c.var.session.clinic.chainId, c.req.param("orderId")), "就诊单不存在");
  const examinationOf = (c: ServiceContext) =>
    found(store.find(c.var.session.clinic.chainId, c.req.param("examinationId")), "检查单不存在");

  return area()
    .get("/examinations/list/by-patient-order-id/:orderId", (c) => {
      const keyword = c.req.query("keyword");
      const wanted = store.of(orderOf(c)).filter((examination) => matches(keyword, examination));
      // The keyword filter runs before paging, so the range describes the matching examinations,
      // not all of the order's.
      const { items, ...range } = page(c, wanted);
      return ok(c, { ...range, keyword, rows: items.map(examinationRecord) });
    })
    .get("/examinations/outpatient/by-patient-order-id/:orderId", (c) => {
      const order = orderOf(c);
      // Only examinations that carry the id of an outpatient form item are listed here.
      const examItems = store.of(order).filter(({ outpatientFormItemId }) => outpatientFormItemId);
      return ok(c, { patientOrderId: order.id, examItems: examItems.map(examinationRecord) });
    })
    .get("/examinations/report-version/:examinationId", (c) => {
      const { id, name } = examinationOf(c);
      return ok(c, { id, examinationVersion: reportVersionOf(name) });
    })
    .get("/examinations/:examinationId", (c) => {
      const examination = examinationOf(c);
      const { id, name, order, created } = examination;
      const reportTime = store.reportedAt(examination);
      // Without a report time, the last spread adds nothing and the reply has no report members.
      // Once there is a time, the report for the examination's name is merged in.
      return ok(c, {
        id,
        name,
        patientOrderId: order.id,
        created,
        reportTime,
        ...(reportTime && reportOf(world, name)),
      });
    });
}

const examinationRecord = ({ id, order, name, type, outpatientFormItemId, created }: Examination) => ({
  examinationSheetId: id,
  examinationName: name,
  type,
  patientOrderId: order.id,
  outpatientFormItemId,
  created,
});
