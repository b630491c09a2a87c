/*
 * Lists the questionnaire forms and saves, reads and removes filled sheets. A sheet lives in the
 * QuestionSheets store, while its visit keeps a list of sheet ids and names, so saving and
 * removing have to update both places. visitOf connects the two and must run before either store
 * is written, because it is also where a request is refused.
 */
import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import { area, body, found, type Json, ok, page, type ServiceContext } from "../../http";
import { QuestionSheets } from "../../world/chat/question-sheets";
import { type Consultation, Consultations } from "../../world/consultation/consultations";
import { PatientOrderLocks } from "../../world/patients/patient-order-locks";
import type { World } from "../../world/world";
import { requireOwnVisit } from "../consultation/own-visits";

/** Questionnaires, and the answers given for a visit. */
export function questionSheets(world: World) {
  const store = world.store(QuestionSheets);
  const sheetOf = (c: ServiceContext) =>
    found(store.find(c.var.session.clinic.chainId, c.req.param("id")!), "问诊单不存在");

  /**
   * The visit of a question sheet, or undefined if only the doctor's device has it yet. Refuses if somebody else has
   * locked it.
   */
  const visitOf = (c: ServiceContext, { id, outpatientSheetId }: Json): Consultation | undefined => {
    const visits = world.store(Consultations);
    const { chainId } = c.var.session.clinic;
    // The visit named by the sheet comes first. If that finds nothing, the visit is sought by the
    // sheet's own id.
    const visit = visits.find(chainId, outpatientSheetId) ?? visits.findByQuestionSheet(chainId, id);
    const { outpatientSheet } = PatientOrderLockType;
    // Ownership is checked before the lock, and both only apply once a visit is found. The lock
    // belongs to the patient order, so a visit without one skips that check.
    if (visit) requireOwnVisit(c, visit);
    if (visit?.order) world.store(PatientOrderLocks).requireFree(visit.order, outpatientSheet, c.var.session.employee);
    return visit;
  };

  // A visit that has no list yet reads as an empty one, so callers can spread and filter it
  // directly.
  const listed = ({ sheet }: Consultation): Json[] => sheet.questionSheets ?? [];

  // The fixed forms path stands before the :id pattern, which would match the word "forms" as an
  // id too.
  return area()
    .get("/outpatients/question-sheets/forms", (c) => {
      const { items, ...range } = page(c, store.forms);
      // Drops fields and status from each form in the list; the route for a single form returns
      // the whole form.
      return ok(c, { ...range, rows: items.map(({ fields, status, ...form }) => form) });
    })
    .get("/outpatients/question-sheets/forms/:formId", (c) =>
      ok(
        c,
        found(
          store.forms.find(({ id }) => id === c.req.param("formId")),
          "问诊单模板不存在",
        ),
      ),
    )
    .get("/outpatients/question-sheets/:id", (c) => ok(c, sheetOf(c)))
    .post("/outpatients/question-sheets", async (c) => {
      const sent = await body(c);
      // Must come before save: if visitOf throws, no sheet has been written yet.
      const visit = visitOf(c, sent);
      const saved = store.save(c.var.session.clinic, sent);
      // Saving the same sheet again must not list it twice. When its id is already there, the
      // visit stays untouched, including the name it holds for the sheet.
      if (visit && !listed(visit).some(({ id }) => id === saved.id)) {
        const questionSheets = [...listed(visit), { id: saved.id, name: saved.form.name }];
        world.store(Consultations).change(visit, { questionSheets });
      }
      return ok(c, saved);
    })
    .delete("/outpatients/question-sheets/:id", (c) => {
      const sheet = sheetOf(c);
      // Looked up before the removal, so that a locked visit or one of another doctor keeps its
      // sheet.
      const visit = visitOf(c, sheet);
      store.remove(sheet.id);
      if (visit) {
        // Takes the removed sheet out of the visit's list as well, which would otherwise still
        // name an id that the store no longer has.
        const questionSheets = listed(visit).filter(({ id }) => id !== sheet.id);
        world.store(Consultations).change(visit, { questionSheets });
      }
      return ok(c);
    });
}
