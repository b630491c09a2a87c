/*
 * Serves a doctor's chat consultations: reading them, sending question forms, giving extra time,
 * ending, refunding and showing the plan. Two lookups start every change: sheetOf goes by the id
 * of the visit, consultationOf by the consultation number. Both search within the chain of the
 * session and then pass through own, so a change reaches the store only after the doctor has been
 * checked. Question sheets leave through questionRecord, which gives the read and the send route
 * the same shape.
 */
import { area, body, found, ok, type ServiceContext, ServiceError } from "../../http";
import { OnlineConsultations, type PatientQuestion, statusOf } from "../../world/chat/online-consultations";
import { questionFormsFor } from "../../world/chat/question-forms";
import type { Consultation } from "../../world/consultation/consultations";
import { Consultations } from "../../world/consultation/consultations";
import type { World } from "../../world/world";
import { ConsultationRecords } from "../consultation/consultation-records";

/** Consultations by chat. */
export function onlineConsultations(world: World) {
  const store = world.store(OnlineConsultations);
  const records = new ConsultationRecords(world);
  const chainId = (c: ServiceContext) => c.var.session.clinic.chainId;

  /** A consultation of the employee. Only the doctor whom the patient paid may end, refund or prolong it. */
  const own = (c: ServiceContext, consultation: Consultation): Consultation => {
    // Compares with the doctor on the sheet, so a colleague from the same clinic gets the 403 too.
    if (consultation.sheet.consultationSheet.doctorId !== c.var.session.employee.id)
      throw new ServiceError(403, "只有接诊医生可以操作");
    return consultation;
  };
  const sheetOf = (c: ServiceContext): Consultation => {
    const consultation = world.store(Consultations).find(chainId(c), c.req.param("id"));
    // A visit that exists but isn't online goes to found as undefined, so it gets the same answer
    // as an unknown id.
    return own(c, found(consultation?.sheet.isOnline ? consultation : undefined, "网诊单不存在"));
  };
  const consultationOf = (c: ServiceContext) =>
    own(c, found(store.findByNumber(chainId(c), c.req.param("consultationId")), "网诊单不存在"));

  return area()
    .get("/outpatients/consultation/conversation/:conversationId/outpatient", (c) => {
      const consultation = store.findByConversation(chainId(c), c.req.param("conversationId"));
      return ok(c, records.sheet(found(consultation, "网诊单不存在")));
    })
    .get("/outpatients/consultation/question/forms", (c) => {
      const rows = questionFormsFor(c.req.query("sex")).map(({ id, name }) => ({ id, name }));
      return ok(c, { rows });
    })
    .get("/outpatients/consultation/question/:questionId", (c) =>
      ok(c, questionRecord(found(store.findQuestion(chainId(c), c.req.param("questionId")), "问诊单不存在"))),
    )
    .post("/outpatients/consultation/:consultationId/question/:formId/send", (c) =>
      ok(c, questionRecord(store.send(consultationOf(c), c.req.param("formId")))),
    )
    .put("/outpatients/consultation/:consultationId/promotion", async (c) => {
      const { promotionServiceTime: minutes } = await body(c);
      // Number.isInteger doesn't convert, so the text "30" is refused along with 0, -5, 1.5 and a
      // missing value.
      if (!Number.isInteger(minutes) || minutes <= 0) throw new ServiceError(400, "请选择赠送时长");
      return ok(c, { promotionServiceTime: store.give(consultationOf(c), minutes) });
    })
    .put("/outpatients/:id/consultation/finish", (c) => {
      const consultation = sheetOf(c);
      store.end(consultation);
      return ok(c, consultation.sheet.consultationSheet);
    })
    .put("/outpatients/:id/consultation/refund", (c) => {
      store.refund(sheetOf(c));
      return ok(c);
    })
    .put("/outpatients/:id/consultation/planvisible", async (c) => {
      // The flag is stored and returned as 1 or 0; a request without the field counts as 0.
      const planVisible = (await body(c)).planVisible ? 1 : 0;
      store.change(sheetOf(c), { planVisible });
      return ok(c, { planVisible });
    });
}

function questionRecord(question: PatientQuestion) {
  const { id, consultation, formDetail, chiefComplaint, answers, attachments = [] } = question;
  const { doctor, order } = consultation;
  // Wraps each answer for the client: { q1: "yes" } becomes { q1: { formatValue: "yes" } }. Before
  // the patient has answered, the list is empty.
  const values = Object.entries(answers ?? {}).map(([asked, formatValue]) => [asked, { formatValue }]);
  // The formDataDetail key is absent, not empty, as long as there are no answers. An empty answers
  // object does count as answered and gives empty values.
  return {
    id,
    status: statusOf(question),
    doctor: { id: doctor?.employee.id, name: doctor?.employee.name },
    chiefComplaint,
    attachments,
    formDetail,
    ...(answers && {
      formDataDetail: { formId: formDetail.formId, patientId: order?.patient.id, values: Object.fromEntries(values) },
    }),
  };
}
