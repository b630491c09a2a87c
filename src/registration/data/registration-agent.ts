import { keptForClinic } from "@/base-business/clinic-cache";
import type { Range } from "@/base-ui/utils/collections";
import { KIVError } from "@/common-base-module/errors";
import { assignPresent } from "@/common-base-module/merge";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { AppointmentRequestsAgent } from "./appointment-requests-agent";
import { GetRegistrationKanbanDetailRsp } from "./board-records";
import {
  GetClinicAllDoctorRegFeeListRsp,
  RegistrationDoctorEnableCategories,
  RegistrationsDoctorFeeItemsRsp,
} from "./fee-records";
import { announced, registrationChanges, reported } from "./registration-changes";
import { RegistrationCategory, type RegistrationStatus, RegistrationType } from "./registration-codes";
import { RegistrationDetail, type RegistrationFormItem } from "./registration-records";
import {
  GetDoctorOrderNoRsp,
  GetOutpatientRevisitStatusRsp,
  GetRegistrationListRsp,
  GetRegistrationsDoctorList,
  type PatientOrderRegistration,
} from "./registration-replies";
import { dayOf, type RegistrationDetailReq } from "./registration-requests";
import {
  DoctorShiftsListItem,
  GetDoctorShiftsListRsp,
  RegistrationDesignatedTime,
  RegistrationDoctorSchedule,
  RegistrationsAppointmentConfig,
} from "./schedule-records";
import type { TherapyStatus } from "./therapy-codes";
import { GetPatientOrdersVisitSourceListRsp, type RegistrationVisitSource } from "./visit-source";

/** Filters for lists and boards; an absent member doesn't filter. */
export interface RegistrationQuery {
  /** the first day, and the last one if there are several */
  date?: Date | undefined;
  end?: Date | undefined;
  displayStatus?: RegistrationStatus | undefined;
  /** `DEFAULT_DOCTOR_ID` finds registrations without a doctor */
  doctorId?: string | undefined;
  /** the patient's name, mobile or file number */
  keyword?: string | undefined;
  offset?: number | undefined;
  limit?: number | undefined;
}

export interface TherapyQuery extends Omit<RegistrationQuery, "date" | "displayStatus"> {
  /** null: all days */
  date?: Date | null | undefined;
  displayStatus?: TherapyStatus | undefined;
}

interface DoctorOfDepartment {
  doctorId?: string | undefined;
  departmentId?: string | undefined;
}

/** Loads registrations and everything needed to create one. `DentistryAgent` has the calls that change them later. */
export class RegistrationAgent extends AppointmentRequestsAgent {
  static readonly changeObserver = registrationChanges;

  // ------------------------------------------------------------ registrations

  /** The registrations of one day. */
  static getRegistrationList({
    date,
    end: _,
    displayStatus,
    ...filter
  }: RegistrationQuery): Promise<GetRegistrationListRsp> {
    const queryParameters = {
      offset: 0,
      limit: 20,
      date: TimeUtils.formatDate(date),
      displayStatus: displayStatus || "",
      ...filter,
    };
    const options = { queryParameters, clearUndefined: true, clazz: GetRegistrationListRsp };
    return KIVApiNetwork.get("registrations/itemlist", options);
  }

  /** The therapy appointments of one day, by default today. */
  static getTherapyRegistrationList({
    date = new Date(),
    end: _,
    ...filter
  }: TherapyQuery = {}): Promise<GetRegistrationListRsp> {
    const queryParameters = { limit: 20, date: TimeUtils.formatDate(date ?? undefined), ...filter };
    const options = { queryParameters, clearUndefined: true, clazz: GetRegistrationListRsp };
    return KIVApiNetwork.get("nurse/therapy-registrations", options);
  }

  /** The schedules of all doctors side by side. */
  static getRegistrationKanban({
    date = new Date(),
    end = date,
    registrationType = RegistrationType.outpatientRegistration,
    ...filter
  }: Pick<RegistrationQuery, "date" | "end" | "displayStatus" | "doctorId" | "keyword"> & {
    registrationType?: RegistrationType | undefined;
  }): Promise<GetRegistrationKanbanDetailRsp> {
    const days = { start: TimeUtils.formatDate(date), end: TimeUtils.formatDate(end) };
    const options = { queryParameters: { ...days, registrationType, ...filter }, clearUndefined: true };
    return KIVApiNetwork.get("registrations/kan-ban", { ...options, clazz: GetRegistrationKanbanDetailRsp });
  }

  static async getRegistrationDetail(id: string): Promise<RegistrationDetail> {
    const options = { clazz: RegistrationDetail };
    const detail = await KIVApiNetwork.get<RegistrationDetail | undefined>(`registrations/${id}`, options);
    if (!detail?.patient) throw new KIVError("挂号单不完整，请稍后再试");
    // use the same record, so that a change of the patient also shows on the charge sheet
    if (detail.chargeSheet) detail.chargeSheet.patient ??= detail.patient;
    return detail;
  }

  /** Creates a registration in clinics that use order numbers. */
  static async createRegistration(data: RegistrationDetailReq): Promise<RegistrationDetail> {
    const options = { body: { ...data, registrationFormItem: dayOf(data.registrationFormItem) } };
    return announced(await KIVApiNetwork.post("registrations", { ...options, clazz: RegistrationDetail }), data);
  }

  static async updateRegistration(id: string, data: RegistrationDetailReq): Promise<void> {
    const body = { ...data, registrationFormItem: dayOf(data.registrationFormItem) };
    await reported(() => KIVApiNetwork.put(`registrations/${id}`, { body }));
  }

  /** Includes all types if none is given. */
  static async queryRegistrationListByPatientOrderId(
    patientOrderId: string,
    registrationType?: RegistrationType,
  ): Promise<PatientOrderRegistration[]> {
    const rsp = await KIVApiNetwork.get<{ rows?: PatientOrderRegistration[] } | undefined>(
      `registrations/query/list/patientOrder/${patientOrderId}`,
      { queryParameters: { registrationType }, clearUndefined: true },
    );
    return rsp?.rows ?? [];
  }

  // ------------------------------------------------------------ doctors and their schedules

  /** The doctors who have registrations on the day or can get some. */
  static getRegistrationsDoctorList(
    date = new Date(),
    registrationType = RegistrationType.outpatientRegistration,
  ): Promise<GetRegistrationsDoctorList> {
    return KIVApiNetwork.get("registrations/doctorlist", {
      queryParameters: { date: TimeUtils.formatDate(date), limit: 99_999, offset: 0, registrationType },
      clazz: GetRegistrationsDoctorList,
    });
  }

  static getClinicRegistrationAppointmentConfig(useCache = false): Promise<RegistrationsAppointmentConfig | undefined> {
    return keptForClinic("registrationAppointmentConfig", useCache, () =>
      KIVApiNetwork.get("registrations/appointment", { clazz: RegistrationsAppointmentConfig }),
    );
  }

  /** The doctors of a department (by default of all), with their working days from `start` on. */
  static async getDoctorShiftsList(departmentId = "", start = new Date()): Promise<DoctorShiftsListItem[]> {
    const queryParameters = { departmentId, start: TimeUtils.formatDate(start) };
    const options = { queryParameters, clazz: GetDoctorShiftsListRsp };
    const path = "registrations/doctor/shifts";
    return (await KIVApiNetwork.get<GetDoctorShiftsListRsp | undefined>(path, options))?.rows ?? [];
  }

  /** The working days of one doctor. */
  static getDoctorShiftsListForApp(params: {
    doctorId: string;
    departmentId: string;
    timeRange: Range<Date>;
  }): Promise<DoctorShiftsListItem | undefined> {
    const { doctorId, departmentId, timeRange } = params;
    const start = TimeUtils.formatDate(timeRange.start);
    const end = TimeUtils.formatDate(timeRange.end);
    const options = { queryParameters: { start, end, departmentId }, clazz: DoctorShiftsListItem };
    return KIVApiNetwork.get(`registrations/doctor/shifts/${doctorId}/for-app`, options);
  }

  /** The places in a doctor's schedule on one day. */
  static async getRegistrationDesignatedTime(params: {
    doctorId: string;
    departmentId: string;
    workingDate: Date;
    registrationType?: RegistrationType;
    registrationCategory?: RegistrationCategory | undefined;
    /** 1: for a patient who is already here, not for an appointment */
    forNormalRegistration?: number;
  }): Promise<RegistrationDesignatedTime | undefined> {
    const { doctorId, workingDate, ...others } = params;
    const { registrationType = RegistrationType.outpatientRegistration } = params;
    const { registrationCategory = RegistrationCategory.ordinary } = params;
    const day = TimeUtils.formatDate(workingDate);
    const queryParameters = { ...others, workingDate: day, registrationType, registrationCategory };
    const options = { queryParameters, clazz: RegistrationDesignatedTime };
    const path = `registrations/doctor/shifts/${doctorId}`;
    const time = await KIVApiNetwork.get<RegistrationDesignatedTime | undefined>(path, options);
    // the answer may also contain the doctor's other categories
    const asked = time?.categoryScheduleIntervals?.filter((one) => one.registrationCategory === registrationCategory);
    if (asked?.length) time!.categoryScheduleIntervals = asked;
    return time;
  }

  /** Which doctors work on a day, and whether the given doctor does. */
  static getRegistrationDoctorScheduleStatus(
    params: DoctorOfDepartment & { workingDate: Date },
  ): Promise<RegistrationDoctorSchedule | undefined> {
    const queryParameters = { ...params, workingDate: TimeUtils.formatDate(params.workingDate) };
    const options = { queryParameters, clearUndefined: true, clazz: RegistrationDoctorSchedule };
    return KIVApiNetwork.get("registrations/doctor/schedule/status", options);
  }

  /**
   * Stores in `item` the number and time that the registration would get, and answers it. A specific number is only
   * requested if `ignoreOrderNo` is false. Outside dental clinics `item` keeps its own `reserveTime`, and the offered
   * one is stored in `_registrationReserveTime`.
   */
  static async getDoctorOrderNo(
    item: RegistrationFormItem,
    isDentistryClinic = false,
    registrationType?: RegistrationType,
    ignoreOrderNo = true,
  ): Promise<RegistrationFormItem> {
    const { reserveTime } = item;
    const registrationFormItem = {
      ...item,
      isReserved: item.isReserved ?? 0,
      reserveDate: TimeUtils.formatDate(item.reserveDate ?? new Date()),
      orderNo: ignoreOrderNo ? "" : item.orderNo,
    };
    const options = { body: { registrationFormItem, registrationType }, clazz: GetDoctorOrderNoRsp };
    const offer = await KIVApiNetwork.post<GetDoctorOrderNoRsp | undefined>("registrations/orderno", options);
    assignPresent(item, offer as Partial<RegistrationFormItem>);
    if (!isDentistryClinic) {
      item.reserveTime = reserveTime;
      item._registrationReserveTime = offer?.reserveTime;
    }
    return item;
  }

  // ------------------------------------------------------------ fees

  /** By default for the ordinary category. */
  static getRegistrationReturnVisitFee(params: Required<DoctorOfDepartment>): Promise<RegistrationsDoctorFeeItemsRsp> {
    const path = "registrations/employee-registration-fees/clinic/doctor/registration-fee";
    return KIVApiNetwork.get(path, { queryParameters: params, clazz: RegistrationsDoctorFeeItemsRsp });
  }

  static getClinicAllDoctorRegFeeList(): Promise<GetClinicAllDoctorRegFeeListRsp> {
    return KIVApiNetwork.get("registrations/employee-registration-fees", { clazz: GetClinicAllDoctorRegFeeListRsp });
  }

  /** Without a doctor, answers the categories of the clinic. */
  static getRegistrationDoctorEnableCategories(
    params: DoctorOfDepartment = {},
  ): Promise<RegistrationDoctorEnableCategories | undefined> {
    const path = "registrations/employee-registration-fees/clinic/doctor/enable-categories";
    const options = { queryParameters: params, clearUndefined: true, clazz: RegistrationDoctorEnableCategories };
    return KIVApiNetwork.get(path, options);
  }

  static getOutpatientRevisitStatus(queryParameters: {
    patientId: string;
    doctorId: string;
  }): Promise<GetOutpatientRevisitStatusRsp> {
    const path = `outpatients/patients/${queryParameters.patientId}/revisit-status`;
    return KIVApiNetwork.get(path, { queryParameters, clazz: GetOutpatientRevisitStatusRsp });
  }

  static async getPatientOrdersVisitSourceList(): Promise<RegistrationVisitSource[]> {
    const options = { clazz: GetPatientOrdersVisitSourceListRsp };
    const rsp = await KIVApiNetwork.get<GetPatientOrdersVisitSourceListRsp>("patientorders/visit-source/", options);
    return rsp?.rows ?? [];
  }
}
