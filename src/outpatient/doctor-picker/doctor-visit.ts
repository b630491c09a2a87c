import { TimeUtils } from "@/common-base-module/time-utils";
import type { ClinicDoctorInfo } from "@/data/employee";
import { AppointmentSettingsAgent } from "@/registration/data/appointment-settings-agent";
import type { DentistryConfig } from "@/registration/data/dentistry-config";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import {
  DEFAULT_DOCTOR_ID,
  RegistrationCategory,
  RegistrationRevisitStatus,
} from "@/registration/data/registration-codes";
import { RegistrationFormItem } from "@/registration/data/registration-records";
import { type GetDoctorOrderNoRsp, GetOutpatientRevisitStatusRsp } from "@/registration/data/registration-replies";
import type { RegistrationDesignatedTimeScheduleInterval as Interval } from "@/registration/data/schedule-records";
import { type AvailableOrderNo, availableOrderNos } from "@/registration/sheet/order-numbers";
import { ownFeeRules } from "@/registration/sheet/sheet-fee";
import { getReserveTime, handleRegistrationTimeOfDay, type ReserveTime } from "./reserve-time";
import { visitFee } from "./visit-fee";

/** The visit for which a doctor is looked for. */
export interface VisitOptions {
  /** nothing for whom nobody has named yet */
  patientId?: string | undefined;
  /** for whom the patient waits so far */
  doctorInfo?: ClinicDoctorInfo | undefined;
  /** what the front desk has booked, when it has */
  booking?: RegistrationFormItem | undefined;
}

/** A doctor, and what a visit to him would be today. What couldn't be asked for is absent. */
export interface DentistryDoctorInfo {
  doctorInfo: ClinicDoctorInfo;
  pay: { fee: number } | undefined;
  reserveTime: ReserveTime;
  revisitStatus: RegistrationRevisitStatus;
  reserveDate: Date;
  /** nothing, too, for a patient who stays with his doctor and so keeps his number */
  orderNoAndTime: Pick<GetDoctorOrderNoRsp, "orderNo" | "timeOfDay" | "reserveTime" | "isAdditional"> | undefined;
}

export const isCurrentCrm = ({ doctorInfo: current }: VisitOptions, doctor: ClinicDoctorInfo): boolean =>
  doctor.doctorId === current?.doctorId && doctor.departmentId === current?.departmentId;

/** Never fails: nobody has to wait because a detail can't be asked for. */
export async function changeDoctor(options: VisitOptions, doctorInfo: ClinicDoctorInfo): Promise<DentistryDoctorInfo> {
  const { doctorId = DEFAULT_DOCTOR_ID, departmentId = "" } = doctorInfo;
  const { reserveDate = new Date(), registrationCategory } = options.booking ?? {};
  const [config, shifts, history, categories] = await Promise.all([
    AppointmentSettingsAgent.queryDentistryRegistrationConfig().catchIgnore(),
    fetchDoctorShifts(doctorInfo, reserveDate),
    changeVisitStatus(options.patientId, doctorId),
    RegistrationAgent.getRegistrationDoctorEnableCategories({ doctorId, departmentId }).catchIgnore(),
  ]);
  const { revisitStatus = RegistrationRevisitStatus.first } = history;
  const offered = ownFeeRules(categories, { doctorId, departmentId }).map((fee) => fee.registrationCategory);
  const category = offered.includes(registrationCategory) ? registrationCategory : RegistrationCategory.ordinary;
  const priced = { doctorId, departmentId, revisitStatus, registrationCategory: category, day: reserveDate, history };
  const fee = await visitFee(priced, categories);
  const pay = fee === undefined ? undefined : { fee };

  const intervals = shifts?.getScheduleIntervals()?.filter(({ isStopDiagnose }) => !isStopDiagnose) ?? [];
  const places = freePlaces(intervals, config);
  const times = config?.isFlexibleMode ? laterStart(intervals) : places.map(({ start }) => start);
  const reserveTime = getReserveTime(times, shifts?.categoryScheduleIntervals?.[0]?.serviceMinMinutes || undefined);
  const visit = { doctorInfo, pay, reserveTime, revisitStatus, reserveDate, orderNoAndTime: undefined };
  if (isCurrentCrm(options, doctorInfo)) return visit;
  return { ...visit, orderNoAndTime: await orderNoOf(visit, places[0]) };
}

async function fetchDoctorShifts({ doctorId = DEFAULT_DOCTOR_ID, departmentId }: ClinicDoctorInfo, workingDate: Date) {
  if (!departmentId) return undefined;
  const query = { doctorId, departmentId, workingDate, forNormalRegistration: 1 };
  return RegistrationAgent.getRegistrationDesignatedTime(query).catchIgnore();
}

async function changeVisitStatus(patientId: string | undefined, doctorId: string | undefined) {
  const reply =
    patientId &&
    doctorId &&
    (await RegistrationAgent.getOutpatientRevisitStatus({ patientId, doctorId }).catchIgnore());
  return reply || new GetOutpatientRevisitStatusRsp();
}

function freePlaces(intervals: readonly Interval[], config: DentistryConfig | undefined): AvailableOrderNo[] {
  if (!config || config.isFlexibleMode) return [];
  const options = { isAccuratePart: true, isSignInGetOrderNo: config.isSignInGetOrderNo, isWalkIn: true };
  return intervals.flatMap((interval) => availableOrderNos(interval, options));
}

/** When the doctor comes, or comes back. Nothing while he is at work, and once his day is over. */
function laterStart(intervals: readonly Interval[]): string[] {
  const now = TimeUtils.formatDate(new Date(), "HH:mm")!;
  const start = intervals.find(({ end = "" }) => end > now)?.start;
  return start && start > now ? [start] : [];
}

async function orderNoOf(visit: DentistryDoctorInfo, place: AvailableOrderNo | undefined) {
  const { doctorInfo, reserveDate, reserveTime } = visit;
  const { doctorId, departmentId } = doctorInfo;
  const timeOfDay = place?.timeOfDay ?? handleRegistrationTimeOfDay();
  const wish = Object.assign(new RegistrationFormItem(), {
    doctorId,
    departmentId,
    reserveDate,
    reserveTime,
    timeOfDay,
  });
  const offer: GetDoctorOrderNoRsp | undefined = await RegistrationAgent.getDoctorOrderNo(wish, true).catchIgnore();
  return offer;
}
