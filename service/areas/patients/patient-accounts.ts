/*
 * Answers who among the patients is bound on WeChat, shows their families, and opens
 * conversations. Patients are resolved within the session's chain through one lookup, for ids in
 * the path, in a body or in a family alike. Family members are returned with their own role and
 * bind status.
 */
import { WxBindStatus } from "../../../src/data/patient/patient-codes";
import { area, body, found, ok, type ServiceContext, ServiceError } from "../../http";
import { Conversations } from "../../world/chat/conversations";
import { familyOf, familyRoleOf, wxBindStatusOf } from "../../world/patients/patient-accounts";
import { type Patient, Patients } from "../../world/patients/patients";
import type { World } from "../../world/world";
import { patientRecord } from "./patient-records";

/**
 * Any other bind status counts as not reachable for a chat.
 */
const isBound = (patient: Patient) => wxBindStatusOf(patient) === WxBindStatus.SUBSCRIBE_AND_BIND;

/** The patients who can be reached on WeChat, directly or through a family member. */
export function patientAccounts(world: World) {
  const store = world.store(Patients);
  // The id defaults to the one in the path; callers with ids from elsewhere pass them in.
  const patientOf = (c: ServiceContext, id = c.req.param("patientId")) =>
    found(store.find(c.var.session.clinic.chainId, id), "患者不存在");
  const familyRecords = (c: ServiceContext, patient: Patient) =>
    familyOf(patient)
      .map((id) => patientOf(c, id))
      .map((one) => ({
        ...patientRecord(world, one),
        patientId: one.id,
        familyRole: familyRoleOf(one),
        wxBindStatus: wxBindStatusOf(one),
      }));

  return area()
    .get("/crm/online/chat/patients/basic/query", (c) => {
      const keyword = c.req.query("key");
      // Unbound patients are dropped here, so the search offers only those whom the conversation
      // route accepts.
      const patients = store.search(c.var.session.clinic, keyword).filter(isBound);
      const rows = patients.map((patient) => ({ patient: patientRecord(world, patient) }));
      return ok(c, { rows, total: rows.length, keyword });
    })
    .post("/crm/online/chat/:patientId/conversation", (c) => {
      const patient = patientOf(c);
      // Tested before the conversation is opened, so a refused request leaves none behind.
      if (!isBound(patient)) throw new ServiceError(400, "患者未绑定微信，无法沟通");
      return ok(c, { id: world.store(Conversations).open(c.var.session.member, patient).id });
    })
    .post("/crm/patients/get/family/wx/status", async (c) => {
      const { patientIds } = await body(c);
      if (!Array.isArray(patientIds)) throw new ServiceError(400, "请选择患者");
      // Ids in a JSON body may be numbers, hence the conversion to text. One unknown id fails the
      // whole request rather than being left out of the list.
      const wxStatusList = patientIds
        .map((id) => patientOf(c, String(id)))
        .map((patient) => ({
          patientId: patient.id,
          wxStatus: wxBindStatusOf(patient),
          isWxUser: Number(isBound(patient)),
          isPush: Number(isBound(patient)),
          bindWxList: familyRecords(c, patient),
        }));
      return ok(c, { wxStatusList });
    })
    .get("/crm/patients/family/relevance/:patientId", (c) => {
      const patient = patientOf(c);
      // The first id of the family is reported as the parent, which depends on the order in which
      // `familyOf` lists them.
      return ok(c, {
        patientId: patient.id,
        familyRole: familyRoleOf(patient),
        parentPatientId: familyOf(patient)[0],
        familyPatients: familyRecords(c, patient),
      });
    });
}
