import {
  DEFAULT_DOCTOR_ID,
  NO_DOCTOR_NAME,
  type OrderNoType,
  RegistrationMoveReason,
  RegistrationStatusV2,
  RegistrationType,
  ScheduleSelfStatusEnum,
} from "../../../src/registration/data/registration-codes";
import { NO_THERAPIST_NAME } from "../../../src/registration/data/therapy-codes";
import { toDay } from "../../dates";
import type { Json } from "../../http";
import type { ChargeSheet } from "../../world/charge/charge-sheets";
import { Patients } from "../../world/patients/patients";
import { People } from "../../world/people/people";
import { isFlexible, partOfDay } from "../../world/registration/free-places";
import { departmentOf, doctorOf, type Registration, type Registrations } from "../../world/registration/registrations";
import { bookingRules, type Place, Schedules, type Shift } from "../../world/registration/schedules";
import { visitSource } from "../../world/registration/visit-sources";
import type { World } from "../../world/world";
import { ChargeRecords } from "../charge/charge-records";
import { patientRecord } from "../patients/patient-records";

const statusNames: Record<RegistrationStatusV2, string> = {
  [RegistrationStatusV2.unknown]: "",
  [RegistrationStatusV2.waitingPay]: "待支付",
  [RegistrationStatusV2.reserved]: "待确认",
  [RegistrationStatusV2.waitPay]: "待支付",
  [RegistrationStatusV2.waitingSignIn]: "待签到",
  [RegistrationStatusV2.signed]: "已签到",
  [RegistrationStatusV2.waitingSignInContacted]: "已联系",
  [RegistrationStatusV2.waitingDiagnose]: "待诊",
  [RegistrationStatusV2.diagnosing]: "就诊中",
  [RegistrationStatusV2.diagnosed]: "已诊",
  [RegistrationStatusV2.continueDiagnose]: "回诊",
  [RegistrationStatusV2.refunded]: "已退号",
  [RegistrationStatusV2.expired]: "已过期",
  [RegistrationStatusV2.canceled]: "已取消",
};

type BookedTime = Pick<Registration, "clinic" | "type" | "doctor" | "day" | "timeOfDay" | "start" | "end">;

/** Registrations in the forms in which the client's records expect them. */
export class RegistrationRecords {
  private readonly charges: ChargeRecords;

  constructor(
    private readonly world: World,
    private readonly store: Registrations,
  ) {
    this.charges = new ChargeRecords(world);
  }

  /** A row of a list or board. */
  row(registration: Registration): Json {
    const { id, order, clinic, revisitStatus, details, preDiagnosis } = registration;
    const { visitSourceId, visitSourceFrom, visitSourceRemark } = details;
    const sender =
      this.world.store(Patients).find(clinic.chainId, visitSourceFrom) ??
      this.world.store(People).employee(visitSourceFrom ?? "");
    return {
      ...preDiagnosis,
      id,
      patient: patientRecord(this.world, order.patient),
      registrationFormItem: this.line(registration),
      revisitStatus,
      visitSourceId,
      visitSourceFrom,
      visitSourceRemark,
      referralSource: details.referralSource,
      visitSourceName: visitSource(visitSourceId)?.name,
      visitSourceFromName: sender?.name,
    };
  }

  detail(registration: Registration): Json {
    const sheet = this.store.bills.sheetOf(registration);
    const chargeSheet = sheet ? this.charges.sheet(sheet) : this.freeOfCharge(this.store.bills.preview(registration));
    return { ...this.row(registration), chargeSheet, chargeSheetQueryExceptionType: chargeSheet.queryExceptionType };
  }

  line(registration: Registration): Json {
    const { type, day, timeOfDay, orderNo, isReserved, isAdditional, details } = registration;
    const { created, signedIn } = registration;
    const doctor = doctorOf(registration);
    const department = departmentOf(registration);
    const statusV2 = this.store.statusOf(registration);
    const reserveTime = this.shownTime(registration);
    return {
      doctorId: doctor?.employee.id ?? DEFAULT_DOCTOR_ID,
      doctorName: doctor?.employee.name ?? nameOfAnybody(type),
      departmentId: department?.id,
      departmentName: department?.name,
      isReserved: isReserved ? 1 : 0,
      reserveDate: toDay(day),
      reserveStart: reserveTime.start,
      reserveEnd: reserveTime.end,
      timeOfDay,
      orderNo,
      orderNoStr: orderNo && String(orderNo).padStart(2, "0"),
      isAdditional: isAdditional ? 1 : 0,
      registrationCategory: registration.category,
      statusV2,
      statusName: statusNames[statusV2],
      payStatusV2: this.store.bills.payStatusOf(registration),
      typeDisplayName: typeName(type, isReserved),
      registrationProducts: details.registrationProducts,
      visitSourceRemark: details.visitSourceRemark,
      oldReserveInfo: this.movedFrom(registration),
      consultingRoomName: this.shiftOf({ ...registration, doctor })?.room,
      created,
      signInTime: signedIn,
      estimatedDiagnoseTime: new Date(`${toDay(day)}T${registration.start}:00`),
      currentTime: this.world.now(),
    };
  }

  /** A shift of a doctor with its places. */
  interval({ timeOfDay, start, end, isStopped, places }: Shift, free: ReadonlyMap<Place, Shift>): Json {
    const open = places.filter((place) => free.has(place));
    return {
      timeOfDay,
      start,
      end,
      isStopDiagnose: isStopped,
      list: places.map((place) => ({
        ...place,
        timeOfDay,
        available: free.has(place) ? 1 : 0,
        restCount: open.length,
        scheduleSelfStatus: selfStatus(isStopped),
      })),
      signInTimeFirstEnableUseOrderNo: open[0]?.orderNo,
      signInTimeFirstEnableUseOrderNoTimeOfDay: open[0] && timeOfDay,
      availableCellTypes: [...new Set(open.map(({ type }) => type))],
    };
  }

  /** A place of the board. */
  cell(place: Place, shift: Shift, existed: Registration | undefined): Json {
    return {
      orderNo: place.orderNo,
      // the codes of both agree: ordinary, for who comes to the clinic, for members
      orderNoType: place.type as number as OrderNoType,
      timeOfDay: shift.timeOfDay,
      start: place.start,
      end: place.end,
      existedRegistration: existed && this.row(existed),
      scheduleSelfStatus: selfStatus(shift.isStopped),
    };
  }

  /** The time to show. If the clinic doesn't show exact times, it is the doctor's whole shift. */
  shownTime(time: BookedTime) {
    const { clinic, type, start, end } = time;
    if (isFlexible(this.world, clinic, type) || bookingRules(this.world, clinic).isAccurate) return { start, end };
    const shift = this.shiftOf(time);
    return { start: shift?.start ?? start, end: shift?.end ?? end };
  }

  /** The original time of a moved registration; undefined if the shown time is still the same. */
  private movedFrom(registration: Registration): Json | undefined {
    const { moved, day } = registration;
    if (!moved) return undefined;
    const reserveDate = toDay(moved.day);
    const { timeOfDay } = partOfDay(moved.start);
    const reserveStart = this.shownTime({ ...registration, ...moved, timeOfDay }).start;
    const [before, now] = [`${reserveDate} ${reserveStart}`, `${toDay(day)} ${this.shownTime(registration).start}`];
    if (before === now) return undefined;
    const { earlier, later, signedInEarlier } = RegistrationMoveReason;
    return {
      reserveDate,
      reserveStart,
      reason: now > before ? later : moved.isBySignIn ? signedInEarlier : earlier,
    };
  }

  private shiftOf({ doctor, day, timeOfDay }: BookedTime): Shift | undefined {
    const shifts = doctor ? this.world.store(Schedules).of(doctor, day) : [];
    return shifts.find((one) => one.timeOfDay === timeOfDay);
  }

  /** The previewed charge sheet, without id and signature: it can't be paid yet, but its fee can be changed. */
  private freeOfCharge(preview: ChargeSheet): Json {
    const { id, dataSignature, ...sheet } = this.charges.sheet(preview);
    return sheet;
  }
}

export const nameOfAnybody = (type: RegistrationType): string =>
  type === RegistrationType.therapyAppointment ? NO_THERAPIST_NAME : NO_DOCTOR_NAME;

const selfStatus = (isStopped: boolean) =>
  isStopped ? ScheduleSelfStatusEnum.STOP_DIAGNOSE : ScheduleSelfStatusEnum.NORMAL;

function typeName(type: RegistrationType, isReserved: boolean): string {
  if (type === RegistrationType.therapyAppointment) return "理疗预约";
  return isReserved ? "门诊预约" : "现场挂号";
}
