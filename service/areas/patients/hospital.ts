/*
 * Read-only routes about a patient's stay: registration, fees, diagnoses and advices. Most find
 * the stay by the id of its order within the session's chain, then shape it for the client.
 * Whether a stay has a discharge decides its status name throughout, and the routes for
 * registration data share one helper so that they agree.
 */
import { HospitalDoctorDiagnosisTypeEnum } from "../../../src/data/hospital/hospital-codes";
import { area, found, ok, type ServiceContext } from "../../http";
import { HospitalStays, type Stay } from "../../world/patients/hospital-stays";
import { Patients } from "../../world/patients/patients";
import type { World } from "../../world/world";

const diagnosisTypeNames = {
  [HospitalDoctorDiagnosisTypeEnum.PRELIMINARY]: "初步诊断",
  [HospitalDoctorDiagnosisTypeEnum.ADMISSION]: "入院诊断",
  [HospitalDoctorDiagnosisTypeEnum.DISCHARGE]: "出院诊断",
};

/** Patients in long-term care: the data of their stay that is shown with their visits. */
export function hospital(world: World) {
  const stays = world.store(HospitalStays);
  const chainId = (c: ServiceContext) => c.var.session.clinic.chainId;
  const stayOf = (c: ServiceContext) => found(stays.find(chainId(c), c.req.param("orderId")), "没有住院登记");

  // `discharged` is absent while the patient is still in care, so the discharge time and reason
  // are then undefined.
  const registration = (stay: Stay) => {
    const { id, registered, discharged } = stay;
    return {
      id,
      statusDisplayName: discharged ? "已出院" : "在院",
      inpatientDays: stays.daysOf(stay),
      registerTime: registered,
      dischargeTime: discharged?.at,
      dischargeReason: discharged?.reason,
    };
  };

  return area()
    .get("/patientorders/hospital/:orderId", (c) => ok(c, registration(stayOf(c))))
    .get("/patientorders/hospital/patient/:patientId", (c) => {
      const patient = found(world.store(Patients).find(chainId(c), c.req.param("patientId")), "患者不存在");
      // Only the first stay in the store's order is shown, even if the patient has several.
      return ok(c, registration(found(stays.of(patient)[0], "没有住院登记")));
    })
    .get("/patientorders/his/:orderId/hospital", (c) => {
      const stay = stayOf(c);
      const { employee, departments } = stay.doctor;
      return ok(c, {
        ...registration(stay),
        doctorName: employee.name,
        departmentName: departments[0]?.name,
      });
    })
    .get("/charge/hospital/:id", (c) => {
      // Searches by `findById`, not by the order's id as `stayOf` does; the answer carries the
      // order's id separately.
      const stay = found(stays.findById(chainId(c), c.req.param("id")), "没有住院费用");
      // `needPay` also decides the settlement status: 0 reads as settled, any other amount as
      // outstanding.
      const { rows, totalPrice, needPay } = stays.feesOf(stay);
      return ok(c, {
        id: stay.sheet.id,
        hospitalOrderId: stay.order.id,
        patientId: stay.order.patient.id,
        rows,
        total: rows.length,
        hospitalSheetSummary: { totalPrice, needPayFee: needPay },
        statusName: stay.discharged ? "已出院" : "在院",
        settleStatusName: needPay ? "待结算" : "已结清",
      });
    })
    .get("/emr/diagnosis/list-patient-diagnosis", (c) => {
      // No `found` here: without a matching stay the client gets an empty list, not an error.
      const stay = stays.find(chainId(c), c.req.query("patientOrderId"));
      // The optional chaining skips the whole `map` without a stay, so the callback can rely on
      // `stay`. The flag for the primary diagnosis is sent as 10 or 0.
      const diagnoses = stay?.diagnoses.map(({ type, isPrimary, ...diagnosis }) => ({
        ...diagnosis,
        type,
        typeName: diagnosisTypeNames[type],
        isPrimary: isPrimary ? 10 : 0,
        patientOrderId: stay.order.id,
        doctorName: stay.doctor.employee.name,
      }));
      return ok(c, diagnoses ?? []);
    })
    .get("/advice/advices/patient-order/:orderId", (c) => {
      const { doctor, registered, advices } = stayOf(c);
      const { diagnosisTreatmentType, reqStatus } = c.req.query();
      // Both filters are optional and apply together. They are tested as text, so "0" is a real
      // filter that matches the code 0, and only then converted to numbers.
      const wanted = advices.filter(
        (advice) =>
          (!diagnosisTreatmentType || advice.diagnosisTreatmentType === Number(diagnosisTreatmentType)) &&
          (!reqStatus || advice.status === Number(reqStatus)),
      );
      // Every advice gets the stay's doctor and registration time; written after the spread, they
      // replace fields of the same name.
      const rows = wanted.map((advice) => ({ ...advice, doctorName: doctor.employee.name, startTime: registered }));
      return ok(c, { rows });
    });
}
