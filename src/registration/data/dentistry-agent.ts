/*
 * Creates and edits registrations at the service and reads back lists, booking counts and bookable
 * days. Dates go out as formatted days, and the lookups by doctor or employee replace an absent or
 * empty id with DEFAULT_DOCTOR_ID. Signing in and setting a status share `change`, which pairs the
 * write with a look at the present sheet, while the simple lists share `getRows`. Screens that
 * listen to `registrationChanges` depend on the writing methods here to tell them when to load
 * again.
 */
import { TimeUtils } from "@/common-base-module/time-utils";
import { AppointmentSettingsAgent } from "@/data/settings/appointment-settings-agent";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { reached } from "@/net/refusal";
import { RegistrationAgent, type RegistrationQuery } from "./registration-agent";
import { announced, registrationChanges, reported } from "./registration-changes";
import { DEFAULT_DOCTOR_ID, RegistrationStatusV2, type RegistrationType } from "./registration-codes";
import { RegistrationDetail, type RegistrationProduct } from "./registration-records";
import { GetRegistrationListRsp } from "./registration-replies";
import {
  dayOf,
  type RegistrationEntranceReq,
  type RegistrationInfoModifyReq,
  RegistrationInfoModifyRsp,
  type RegistrationPreDiagnosisReq,
} from "./registration-requests";
import {
  QueryDailyReserveStatusByDoctorDepartmentRsp,
  type RegistrationDailyReserveStatusRsp,
  type RegistrationLocalTimeCountRsp,
} from "./schedule-records";

/** A phrase for the remark of a registration. */
export interface DentistryRemarkInfo {
  id?: string;
  registrationType?: RegistrationType;
  content?: string;
  sort?: number;
}

/**
 * The envelope of list replies. `rows` may be absent, which `getRows` turns into an empty array.
 */
interface Rows<T> {
  rows?: T[];
}

/** Creates and changes registrations, and finds the days on which doctors can be booked. */
export class DentistryAgent extends AppointmentSettingsAgent {
  // ------------------------------------------------------------ creating and changing

  static async saveRegistrationManage(data: RegistrationEntranceReq): Promise<RegistrationDetail> {
    const { registrationFormItem } = data;
    // `||` rather than `??`, because forms may hold an empty string for "no doctor": both "" and
    // undefined become DEFAULT_DOCTOR_ID. The finished line must come after `...data` in the body
    // below, or the unconverted line would replace it.
    const line = { ...dayOf(registrationFormItem), doctorId: registrationFormItem?.doctorId || DEFAULT_DOCTOR_ID };
    const options = { body: { ...data, registrationFormItem: line }, clazz: RegistrationDetail };
    const saved = await KIVApiNetwork.post<RegistrationDetail>("registrations/manage", options);
    return announced(saved, data);
  }

  static async modifyRegistrationManage(
    registrationSheetId: string,
    data: RegistrationInfoModifyReq,
  ): Promise<RegistrationInfoModifyRsp | undefined> {
    // In contrast to saving, no default doctor is filled in here: an empty `doctorId` is sent as
    // an empty string.
    const body = { ...data, registrationFormItem: dayOf(data.registrationFormItem) };
    const options = { body, clazz: RegistrationInfoModifyRsp };
    const rsp = await KIVApiNetwork.put<RegistrationInfoModifyRsp | undefined>(
      `registrations/manage/${registrationSheetId}`,
      options,
    );
    // Listeners are told only if the reply confirms the change. An empty reply, or one without
    // `isSuccess`, causes no notice but is still returned, so the caller has to look at it.
    if (rsp?.isSuccess === 1) registrationChanges.next(undefined);
    return rsp;
  }

  static modifyRegistrationPreDiagnosis(
    registrationSheetId: string,
    data: RegistrationPreDiagnosisReq,
  ): Promise<RegistrationInfoModifyRsp> {
    const options = { body: data, clazz: RegistrationInfoModifyRsp };
    return KIVApiNetwork.put(`registrations/manage/${registrationSheetId}/pre-diagnosis`, options);
  }

  /** Records that the patient has arrived. */
  static completeSignInRegistration(registrationSheetId: string): Promise<RegistrationDetail> {
    // A patient counts as arrived when signed in or at any later stage from `waitingDiagnose` up
    // to, but not including, `refunded`. The comparison relies on the numeric order of the status
    // codes, so a new code has to fit into that order.
    const { signed, waitingDiagnose, refunded } = RegistrationStatusV2;
    const isHere = (status: RegistrationStatusV2) =>
      status === signed || (status >= waitingDiagnose && status < refunded);
    return change(registrationSheetId, "signin", undefined, isHere);
  }

  static putManageRegistrationStatus(id: string, status: RegistrationStatusV2): Promise<RegistrationDetail> {
    // Only the very status asked for counts as reached. A sheet in some other status, even a later
    // one, doesn't.
    return change(id, "status-v2", { targetStatus: status }, (present) => present === status);
  }

  // ------------------------------------------------------------ lists

  /** The registrations from `date` to `end`, by default of a single day. */
  static queryQuickList({
    date,
    end = date,
    displayStatus,
    ...filter
  }: RegistrationQuery & { registrationType?: RegistrationType | undefined }): Promise<GetRegistrationListRsp> {
    const day = TimeUtils.formatDate(date);
    // `filter` is spread last, so a `limit` or `offset` from the caller replaces the defaults. A
    // `displayStatus` of undefined, 0 or -1 is sent as an empty string, which `clearUndefined`
    // leaves in the address, while undefined filters are dropped.
    const queryParameters = {
      offset: 0,
      limit: 20,
      date: day,
      // therapy appointments use -1 for "all"
      displayStatus: (displayStatus ?? 0) > 0 ? displayStatus : "",
      start: day,
      end: TimeUtils.formatDate(end),
      ...filter,
    };
    const options = { queryParameters, clearUndefined: true, clazz: GetRegistrationListRsp };
    return KIVApiNetwork.get("registrations/query/quick-list", options);
  }

  /** The services that can be booked with a doctor. */
  static getDentistryClinicProduct(params: {
    employeeId?: string | undefined;
    registrationType?: RegistrationType;
  }): Promise<RegistrationProduct[]> {
    return getRows("registrations/product/clinic", { ...params, employeeId: params.employeeId || DEFAULT_DOCTOR_ID });
  }

  static queryDentistryRemarkTemplates(registrationType: RegistrationType): Promise<DentistryRemarkInfo[]> {
    return getRows("registrations/remark-templates", { registrationType });
  }

  // ------------------------------------------------------------ when doctors can be booked

  /** How many patients are booked at each time of a day. */
  static queryLocalTimeCountByDoctorDepartment(params: {
    doctorId?: string | undefined;
    departmentId: string;
    reserveDate: Date;
    /** "HH:mm" */
    start: string;
    end: string;
    registrationType: RegistrationType;
  }): Promise<RegistrationLocalTimeCountRsp[]> {
    const { doctorId, reserveDate, ...others } = params;
    const path = `registrations/query/doctor/${doctorId || DEFAULT_DOCTOR_ID}/department/local-time-count`;
    return getRows(path, { reserveDate: TimeUtils.formatDate(reserveDate), ...others });
  }

  /** The booking status of each day from `start` to `end`, for a calendar. */
  static async queryDailyReserveStatusByDoctorDepartment(params: {
    doctorId?: string | undefined;
    departmentId: string;
    start: Date;
    end: Date;
    registrationType: RegistrationType;
    isRevisited: number;
  }): Promise<RegistrationDailyReserveStatusRsp[]> {
    // `others` still contains the caller's `doctorId`. In the query the defaulted id therefore has
    // to follow the spread, so that path and query name the same doctor.
    const { start, end, ...others } = params;
    const doctorId = params.doctorId || DEFAULT_DOCTOR_ID;
    const days = { start: TimeUtils.formatDate(start), end: TimeUtils.formatDate(end) };
    const rsp = await KIVApiNetwork.get<QueryDailyReserveStatusByDoctorDepartmentRsp | undefined>(
      `registrations/query/doctor/${doctorId}/department/daily-reserve-status`,
      { queryParameters: { ...others, doctorId, ...days }, clazz: QueryDailyReserveStatusByDoctorDepartmentRsp },
    );
    return rsp?.rows ?? [];
  }

  /** The shortest booking with the employee, in minutes. */
  static queryEmployeeServiceMinMinutes(params: {
    employeeId?: string | undefined;
    departmentId: string;
    workingDate: Date;
    registrationType: RegistrationType;
  }): Promise<{ serviceMinMinutes?: number } | undefined> {
    // `employeeId` and `workingDate` are taken out first. `others` is spread last into the query
    // and would otherwise overwrite the default id and the formatted day.
    const { employeeId, workingDate, ...others } = params;
    const day = TimeUtils.formatDate(workingDate);
    const queryParameters = { workingDate: day, employeeId: employeeId || DEFAULT_DOCTOR_ID, ...others };
    return KIVApiNetwork.get("registrations/schedule/employee/service-min-minutes", { queryParameters });
  }

  /** Whether anybody can be booked for this type of registration. */
  static async getExistAvailableTherapyRegistration(registrationType: RegistrationType): Promise<boolean> {
    const path = "registrations/query/clinic/exist-available";
    const options = { queryParameters: { registrationType } };
    // Anything but 1, an empty reply included, counts as no.
    return (await KIVApiNetwork.get<{ isYes?: number } | undefined>(path, options))?.isYes === 1;
  }
}

/**
 * Moves a registration one step on and resolves to its sheet. `write` and `lookUp` are passed to
 * `reached` as functions, so nothing is sent until it calls them. `isReached` tells whether a
 * sheet already has the status that the step leads to.
 */
async function change(
  id: string,
  step: string,
  body: object | undefined,
  isReached: (status: RegistrationStatusV2) => boolean,
): Promise<RegistrationDetail> {
  const options = { body, clazz: RegistrationDetail };
  const write = () => KIVApiNetwork.put<RegistrationDetail>(`registrations/manage/${id}/${step}`, options);
  const lookUp = async () => {
    const present = await RegistrationAgent.getRegistrationDetail(id);
    // A sheet without a status is judged as `unknown`. Undefined means that the step hasn't been
    // reached.
    return isReached(present.registrationFormItem?.statusV2 ?? RegistrationStatusV2.unknown) ? present : undefined;
  };
  return reported(() => reached(write, lookUp));
}

async function getRows<T>(path: string, queryParameters: Record<string, unknown>): Promise<T[]> {
  return (await KIVApiNetwork.get<Rows<T> | undefined>(path, { queryParameters }))?.rows ?? [];
}
