import {
  DEFAULT_DOCTOR_ID,
  RegistrationCategory,
  RegistrationRevisitStatus,
  type RegistrationStatus,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { fromDay, minutesOf } from "../../dates";
import { found, type Json, type ServiceContext, ServiceError } from "../../http";
import { type Member, People } from "../../world/people/people";
import {
  type Booking,
  type Registration,
  type RegistrationFilter,
  Registrations,
} from "../../world/registration/registrations";
import type { World } from "../../world/world";
import { permissionsOf } from "../people/data-permissions";

const promotionNames = [
  ...["promotions", "couponPromotions", "giftRulePromotions", "patientCardPromotions", "patientPointsInfo"],
];

/** Finds the records that a request about registrations names. Records of other clinics count as missing. */
export class RegistrationRequests {
  constructor(private readonly world: World) {}

  registration(c: ServiceContext): Registration {
    const registration = this.world.store(Registrations).find(c.var.session.clinic.clinicId, c.req.param("id"));
    return found(registration, "挂号单不存在");
  }

  /** A registration that the employee may change. */
  changeable(c: ServiceContext): Registration {
    if (!permissionsOf(c.var.session.member).registration.isCanSeeModifyRegistration)
      throw new ServiceError(403, "您没有修改挂号的权限");
    return this.registration(c);
  }

  /** The doctor that a request names; undefined means any doctor. */
  doctor(c: ServiceContext, id: unknown): Member | undefined {
    if (!id || id === DEFAULT_DOCTOR_ID) return undefined;
    return found(this.world.store(People).member(String(id), c.var.session.clinic.clinicId), "医生不存在");
  }

  type(c: ServiceContext): RegistrationType {
    return Number(c.req.query("registrationType")) || RegistrationType.outpatientRegistration;
  }

  filter(c: ServiceContext): RegistrationFilter {
    const { doctorId, keyword, displayStatus } = c.req.query();
    return {
      type: this.type(c),
      ...(doctorId && { doctor: this.doctor(c, doctorId) ?? null }),
      keyword: keyword?.trim(),
      status: Number(displayStatus) as RegistrationStatus,
    };
  }

  /** A line as clients send it. */
  wish(c: ServiceContext, line: Json) {
    const doctor = this.doctor(c, line.doctorId);
    const { clinicId } = c.var.session.clinic;
    const isNamed = (one: { id: string; clinicId: string }) =>
      one.id === line.departmentId && one.clinicId === clinicId;
    const department = this.world.store(People).departments.find(isNamed) ?? doctor?.departments[0];
    const { start, end } = line.reserveTime ?? { start: line.reserveStart, end: line.reserveEnd };
    return {
      doctor,
      department,
      departmentId: department?.id,
      day: fromDay(line.reserveDate) ?? this.world.now(),
      isReserved: Number(line.isReserved) === 1,
      orderNo: Number(line.orderNo) || undefined,
      timeOfDay: line.timeOfDay || undefined,
      start: timeIn(start),
      end: timeIn(end),
    };
  }

  /** The booking in a request. Members that are missing there are taken from `before`. */
  booking(c: ServiceContext, json: Json, before?: Registration): Booking {
    const line = json.registrationFormItem;
    if (!/^\d{4}-\d{2}-\d{2}$/.test(line?.reserveDate)) throw new ServiceError(400, "请选择就诊日期");
    const wish = this.wish(c, line);
    const details = {
      visitSourceId: json.visitSourceId,
      visitSourceFrom: json.visitSourceFrom,
      visitSourceRemark: json.visitSourceRemark ?? line.visitSourceRemark,
      registrationProducts: line.registrationProducts,
    };
    const promotions = promotionNames.filter((name) => json[name] !== undefined).map((name) => [name, json[name]]);
    return {
      ...wish,
      category: codeIn(RegistrationCategory, line.registrationCategory) ?? before?.category ?? 0,
      revisitStatus: codeIn(RegistrationRevisitStatus, json.revisitStatus) ?? before?.revisitStatus ?? 1,
      details: Object.fromEntries(Object.entries(details).filter(([, value]) => value !== undefined)),
      pay: json.pay && { fee: json.pay.fee, memberId: json.pay.memberId, ...Object.fromEntries(promotions) },
    };
  }
}

const codeIn = (codes: object, value: unknown): number | undefined =>
  typeof value === "number" && Object.hasOwn(codes, value) ? value : undefined;

/** Checks a time in a request. If it is missing, the doctor's schedule decides. */
function timeIn(time: unknown): string | undefined {
  if (!time) return undefined;
  if (minutesOf(time) === undefined) throw new ServiceError(400, "时间格式不正确");
  return String(time);
}
