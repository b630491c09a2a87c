/*
 * Asks the service for a clinic's staff, roles, modules and chain, and turns the replies into
 * records or plain rows. Most lists pass through the helpers below the class, which unwrap `rows`
 * and convert each row. Answers worth keeping go through `keptForClinic`, each under a name of its
 * own, and `useCache` decides whether a kept one will do. On the global host some requests take
 * other paths. The last methods of the class let a second employee approve an action, by SMS code,
 * QR code or password.
 */
import { keptForClinic } from "@/base-business/clinic-cache";
import { environment } from "@/base-business/environment";
import { session } from "@/base-business/session";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";
import { type ClinicDoctorInfo, Employee } from "@/data/employee";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import { EncryptUtils } from "@/net/encrypt-utils";
import { type ApiRequestOptions, type ApiRsp, KIVApiNetwork } from "@/net/kiv-api-network";
import {
  type EmployeeBusAuthorization,
  type EmployeeBusAuthParams,
  EmployeeBusAuthRsp,
  type EmployeeBusQrCodeStatus,
  type EmployeeBusScene,
} from "./business-auth";
import { Clinic } from "./clinic";
import { ModuleRolesId } from "./clinic-codes";
import { ClinicSettingsAgent } from "./clinic-settings-agent";
import {
  type AddClinicEmployeeReq,
  type AddClinicEmployeeRsp,
  ClinicConfig,
  type ConsultantList,
  DoctorDetailInfo,
  type EmployeeRow,
  GetClinicDoctorOwnRegfeeRsp,
  GetClinicModulesListRsp,
  GetClinicRolesList,
  GetEmployeesAssistDoctorRsp,
  RecentUsedClinicItem,
} from "./staff-records";

/** The clinic's departments and staff. If the service has none, lists are empty. */
export class ClinicAgent extends ClinicSettingsAgent {
  /**
   * By default it asks the service again; pass true where a list loaded earlier for this clinic is
   * good enough. The answer to a fresh request replaces the kept one.
   */
  static getClinicEmployeesV3(useCache = false): Promise<DoctorDetailInfo[]> {
    return keptForClinic("clinicEmployees", useCache, () =>
      getRecords(DoctorDetailInfo, "clinics/employees/clinic-employees"),
    );
  }

  /**
   * `employeeId` is set from the row's `id`, whatever the service sent in that field.
   */
  static getClinicEmployeesSimpleInfo(useCache = false): Promise<EmployeeRow[]> {
    return keptForClinic("clinicEmployeesSimpleInfo", useCache, () =>
      getEmployeeRows("clinics/employees/list-by-clinic"),
    );
  }

  /**
   * Kept under another name than the clinic's list, so that neither replaces the other.
   */
  static getChainEmployeesSimpleInfo(useCache = false): Promise<EmployeeRow[]> {
    return keptForClinic("chainEmployeesSimpleInfo", useCache, () =>
      getEmployeeRows("clinics/employees/list-by-chain"),
    );
  }

  /** Includes disabled employees. */
  static getClinicEmployeesByModuleIds(moduleIds: number[]): Promise<Employee[]> {
    return getRecords(Employee, "clinics/employees", { queryParameters: { moduleId: moduleIds, showDisable: 1 } });
  }

  /** Also sets `employeeId` and `employeeName`, by which pickers identify the nurses. */
  static async getClinicNurseList(): Promise<EmployeeRow[]> {
    const options = { queryParameters: { role: ModuleRolesId.ROLE_NURSE_ID } };
    const rows = await getRows<EmployeeRow>("clinics/employees", options);
    // Fills gaps only: a value that the service sent stays. A row with `id` "a", `name` "B" and
    // neither of the two fields gets `employeeId` "a" and `employeeName` "B".
    return rows.map((row) => ({
      ...row,
      employeeId: row.employeeId ?? row.id,
      employeeName: row.employeeName ?? row.name,
    }));
  }

  /**
   * The rows come as sent: unlike `getClinicNurseList`, nothing is filled in, so `employeeId` may
   * be missing.
   */
  static getClinicAllEmployeeList(): Promise<EmployeeRow[]> {
    return getRows("clinics/employees");
  }

  /** The employees with one of these roles (`ModuleRolesId`). */
  static async updateEmployeesConsultant(roles: number[]): Promise<ConsultantList[]> {
    const options = { body: { roles } };
    return (await KIVApiNetwork.post<Rows | undefined>("clinics/employees/list-by-condition", options))?.rows ?? [];
  }

  static getClinicEmployeesAssistDoctors(): Promise<GetEmployeesAssistDoctorRsp | undefined> {
    return KIVApiNetwork.get("clinics/employees/get-assist-doctors", { clazz: GetEmployeesAssistDoctorRsp });
  }

  /** The departments in which a doctor sees patients. */
  static getClinicDoctorOwnRegfee(
    id = session.employeeId ?? "",
    isAssistant = 1,
    isChildcare = 0,
  ): Promise<ClinicDoctorInfo[]> {
    // The id is part of the path, so leave it out only while an employee is signed in.
    return getDoctors(`clinics/employees/${id}/doctor-with-department`, { isAssistant, isChildcare });
  }

  static getClinicAllDoctorsRegfee(
    isAssistant = 1,
    isChildcare = 0,
    isAllEmployee = 1,
    allClinical = 1,
  ): Promise<ClinicDoctorInfo[]> {
    // The switches are sent as 1 or 0, and `isAllEmployee` goes out under the name `allEmployee`.
    const query = { isAssistant, isChildcare, allEmployee: isAllEmployee, allClinical };
    return getDoctors("clinics/employees/doctors-with-department", query);
  }

  static async getCurrentDoctors(useCache = false): Promise<DoctorDetailInfo[]> {
    // The empty list is put in only after the cache. A reply `{}` gives undefined here, which
    // isn't kept, while `{ rows: [] }` gives an empty list, which is. With `?? []` inside the
    // callback, one incomplete reply would leave the clinic without doctors for later cached
    // calls.
    const doctors = await keptForClinic("currentDoctors", useCache, async () => {
      const rsp = await KIVApiNetwork.get<Rows | undefined>("clinics/employees/clinic-doctors");
      // a reply without rows is incomplete, so don't cache it: the next call asks again
      return rsp?.rows?.map((row) => JsonMapper.deserialize(DoctorDetailInfo, row));
    });
    return doctors ?? [];
  }

  /** Undefined if the patients' online service doesn't list the doctor. */
  static async getCanShowMCDoctorDetailInfo(doctorId: string): Promise<DoctorDetailInfo | undefined> {
    // Only one id is asked for, so the first row is the answer.
    const body = { ids: [doctorId], chainId: session.clinic?.chainId, showInQuorin: 1 };
    const rsp = await KIVApiNetwork.post<Rows | undefined>("clinics/doctors", { body });
    return JsonMapper.deserialize(DoctorDetailInfo, rsp?.rows?.[0]);
  }

  /** The clinics that the employee has joined. */
  static async getClinicList(): Promise<Clinic[]> {
    if (environment.isGlobalEnv) {
      const rsp = await KIVApiNetwork.get<{ clinics?: { id?: string }[] } | undefined>("global-auth/clinic/joined");
      // The global host's rows have the clinic's id in `id`; it is copied to `clinicId`, so a row
      // with `id` "c1" also gets `clinicId` "c1".
      return (rsp?.clinics ?? []).map((row) => JsonMapper.deserialize(Clinic, { ...row, clinicId: row.id }));
    }
    const rsp = await KIVApiNetwork.get<{ clinicList?: object[] } | undefined>("usercenter/list-clinic");
    return (rsp?.clinicList ?? []).map((row) => JsonMapper.deserialize(Clinic, row));
  }

  /** The clinic that the employee used last; undefined before the first sign-in. */
  static async getRecentClinics(): Promise<RecentUsedClinicItem | undefined> {
    // The first row is taken as the latest. Nothing here sorts the logs, so this relies on the
    // order in which the service sends them.
    const logs = environment.isGlobalEnv
      ? getRecords(RecentUsedClinicItem, "global-auth/login-logs")
      : getRecords(RecentUsedClinicItem, "clinics/employees/login-logs", {
          queryParameters: { size: 1, chainFirst: 0 },
        });
    return (await logs)[0];
  }

  /**
   * With `displayChainAdminName` the head office is called "总部" (head office) in place of its own
   * name.
   */
  static async getChainClinics(displayChainAdminName = false): Promise<ChainClinicRow[]> {
    const rows = await getRows<ChainClinicRow>("clinics/chain/clinics");
    if (!displayChainAdminName) return rows;
    // Changes a copy, and only where `chainAdmin` is exactly 1; the other rows are passed on as
    // they are.
    return rows.map((row) => (row.chainAdmin === 1 ? { ...row, name: "总部", shortName: "总部" } : row));
  }

  /**
   * Unlike the staff lists, this uses the cache by default. Pass false to see a change made since
   * the first load.
   */
  static getClinicModulesList(useCache = true): Promise<GetClinicModulesListRsp | undefined> {
    return keptForClinic("clinicModules", useCache, () =>
      KIVApiNetwork.get("clinics/modules", { clazz: GetClinicModulesListRsp }),
    );
  }

  /**
   * Cached by default too, under its own name.
   */
  static getClinicRolesList(useCache = true): Promise<GetClinicRolesList | undefined> {
    return keptForClinic("clinicRoles", useCache, () =>
      KIVApiNetwork.get("clinics/roles", { clazz: GetClinicRolesList }),
    );
  }

  /** Invites a new member of the clinic. */
  static addNewEmployee(params: AddClinicEmployeeReq): Promise<AddClinicEmployeeRsp | undefined> {
    return KIVApiNetwork.post("clinics/employees/invite", { body: params });
  }

  /**
   * Asks the service at each call. `ClinicConfigurations.getClinicConfig` keeps the answer for
   * screens that need it at once.
   */
  static getClinicConfig(): Promise<ClinicConfig | undefined> {
    return KIVApiNetwork.get("clinics/current/config", { clazz: ClinicConfig });
  }

  static async getInventoryChainConfig(): Promise<InventoryClinicConfig | undefined> {
    // imported late, because this record uses the user center, which itself imports this file
    const { InventoryClinicConfig } = await import("@/data/goods/inventory-clinic-config");
    // The `import type` at the top exists only for the type checker, so it doesn't close that
    // circle; a normal import there would.
    return KIVApiNetwork.get("goods/config", { clazz: InventoryClinicConfig });
  }

  static async sendSMS(mobile: string, action = "", countryCode = "86"): Promise<boolean> {
    const path = environment.isGlobalEnv ? "global-auth/sendsms" : "clinics/employees/sendsms";
    // `useRsp` hands over the whole reply and not just its `data`, because `ok` is all that
    // matters here.
    const rsp = await KIVApiNetwork.post<ApiRsp>(path, { body: { mobile, action, countryCode }, useRsp: true });
    return rsp.ok;
  }

  // ------------------------------------------------------------ approval by a second employee

  /** Sends an SMS code to the approving employee's mobile. */
  static sendSmsCodeForEmployeeBusinessScene(params: EmployeeBusScene & { employeeId: string }): Promise<unknown> {
    return KIVApiNetwork.post(`${busAuthentication}/sendSmsVerifyCode`, { body: params });
  }

  static getChargeRefundAuditWechatQrCode(params: EmployeeBusScene): Promise<EmployeeBusAuthRsp> {
    return KIVApiNetwork.get(`${busAuthentication}/qrCode`, { queryParameters: params });
  }

  /**
   * Nothing is kept, so a page that waits for the code to be scanned has to call this repeatedly
   * with the same `qrCodeSceneKey`.
   */
  static getChargeRefundAuditWechatQrCodeStatus(params: { qrCodeSceneKey: string }): Promise<EmployeeBusAuthRsp> {
    const options = { queryParameters: params, clazz: EmployeeBusAuthRsp };
    return KIVApiNetwork.get(`${busAuthentication}/qrCode-status`, options);
  }

  /**
   * Uses the same path as the query above: GET reads the code's status, PUT changes it.
   */
  static updateChargeRefundAuditWechatQrCodeStatus(params: {
    qrCodeSceneKey?: string | undefined;
    status?: EmployeeBusQrCodeStatus | undefined;
  }): Promise<EmployeeBusAuthRsp> {
    const options = { body: params, clazz: EmployeeBusAuthRsp, clearUndefined: true };
    return KIVApiNetwork.put(`${busAuthentication}/qrCode-status`, options);
  }

  static async busAuthentication({ password, ...params }: EmployeeBusAuthParams): Promise<EmployeeBusAuthorization> {
    // The password is split off in the parameter list, so `params` no longer holds it and only the
    // encrypted text enters the body. If it is undefined or empty, the spread adds nothing and the
    // request has no `password` field.
    const body = { ...params, ...(password && { password: encryptedPassword(password) }) };
    return KIVApiNetwork.post(busAuthentication, { body, clearUndefined: true });
  }
}

/**
 * Inside the class this bare name means the path, not the static method of the same name. It may
 * stand below the class because the methods read it only when they are called.
 */
const busAuthentication = "clinics/employees/bus-authentication";
const encryptedPassword = (password: string) => EncryptUtils.aesEncrypt(password, EncryptUtils.passwordKey);

export interface ChainClinicRow {
  id?: string;
  clinicId?: string;
  name?: string;
  shortName?: string;
  /** 1: the clinic is the head office */
  chainAdmin?: number;
}

/**
 * The wrapper in which the service sends lists. `rows` can be missing, so every reader needs a
 * fallback.
 */
interface Rows<T = object> {
  rows?: T[];
}

/**
 * A missing reply and a reply without `rows` both become an empty list, so callers can't tell them
 * from a real empty one. `getCurrentDoctors` needs that difference and therefore sends its request
 * itself.
 */
async function getRows<T>(path: string, options?: ApiRequestOptions): Promise<T[]> {
  const rsp = await KIVApiNetwork.get<Rows<T> | undefined>(path, options as ApiRequestOptions<Rows<T> | undefined>);
  return rsp?.rows ?? [];
}

/**
 * Converts row by row, since the wrapper has no record class of its own. The order of the rows is
 * kept.
 */
async function getRecords<T>(clazz: RecordClass<T>, path: string, options?: ApiRequestOptions): Promise<T[]> {
  return (await getRows<object>(path, options)).map((row) => JsonMapper.deserialize(clazz, row));
}

/**
 * `employeeId` stands after the spread and so wins: `{ id: "a", employeeId: "other" }` gets
 * `employeeId` "a". Swapping the two would let the service's value through.
 */
async function getEmployeeRows(path: string): Promise<EmployeeRow[]> {
  return (await getRows<EmployeeRow>(path)).map((row) => ({ ...row, employeeId: row.id }));
}

async function getDoctors(path: string, queryParameters: Record<string, number>): Promise<ClinicDoctorInfo[]> {
  // This wrapper does have a record class, so the network layer converts the whole reply, rows
  // included.
  const options = { queryParameters, clazz: GetClinicDoctorOwnRegfeeRsp };
  return (await KIVApiNetwork.get<GetClinicDoctorOwnRegfeeRsp | undefined>(path, options))?.rows ?? [];
}
