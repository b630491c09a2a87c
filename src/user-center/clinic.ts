import { JsonProperty } from "@/common-base-module/json-mapper";
import { ClinicNodeType, HisType, ModuleIds, ROLEID_MANAGER } from "./clinic-codes";

export class ClinicRole {
  /** a `ModuleRolesId` */
  id?: number;
  name?: string;
}

/** A clinic as one of its employees sees it, with his role and rights there. */
export class Clinic {
  static readonly ROLEID_MANAGER = ROLEID_MANAGER;

  clinicType?: number;
  nodeType?: ClinicNodeType;
  chainId?: string;
  chainName?: string;
  clinicId?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
  shortName?: string;
  contactPhone?: string;
  roleId?: number;
  /** ids separated by "," */
  moduleIds?: string;
  viewMode?: number;
  hisType?: HisType;
  @JsonProperty({ type: Array, clazz: ClinicRole })
  roles?: ClinicRole[];
  /** replaces the modules that follow from `roleId` and `moduleIds` */
  _modulesIdList?: number[];
  addressProvinceId?: string;
  addressProvinceName?: string;
  addressCityId?: string;
  addressCityName?: string;
  addressDistrictId?: string;
  addressDistrictName?: string;
  addressDetail?: string;
  addressGeo?: string;

  modulesIdList(): number[] {
    if (this._modulesIdList) return this._modulesIdList;
    return this.isManager ? administratorModules : parseIds(this.moduleIds);
  }

  /**
   * Whether the employee has the module, or one of several. `MODULE_ID_NONE`, which means every module, has no special
   * effect here: callers that accept it must pass it too.
   */
  can(moduleId: number | readonly number[]): boolean {
    const held = this.modulesIdList();
    return [moduleId].flat().some((id) => held.includes(id));
  }

  canOfRole(roleId: number | readonly number[]): boolean {
    const wanted = [roleId].flat();
    return !!this.roles?.some(({ id }) => id !== undefined && wanted.includes(id));
  }

  /** The service doesn't name all roles. */
  get roleText(): string {
    return (this.roles ?? []).flatMap(({ name }) => name || []).join("、");
  }

  get isChargeEmployee(): boolean {
    return this.isAssigned(ModuleIds.MODULE_ID_CHARGE);
  }

  get isDispensingEmployee(): boolean {
    return this.isAssigned(ModuleIds.MODULE_ID_PHARMACY);
  }

  get isManagerModule(): boolean {
    return this.isAssigned(ModuleIds.MODULE_ID_NONE, ModuleIds.MODULE_ID_MANAGE);
  }

  get isPurchasing(): boolean {
    return this.isAssigned(ModuleIds.MODULE_ID_NONE, ModuleIds.MODULE_ID_CLINIC_PURCHASE);
  }

  get isPatientRights(): boolean {
    return this.isAssigned(ModuleIds.MODULE_ID_NONE, ModuleIds.MODULE_ID_PATIENT);
  }

  get hasStockCheckPermission(): boolean {
    return this.isAssigned(ModuleIds.MODULE_ID_NONE, ModuleIds.pharmacyInventory, ModuleIds.pharmacyStocktaking);
  }

  get isManager(): boolean {
    return this.roleId === ROLEID_MANAGER;
  }

  /** whether it is the head office of a chain */
  get isChainAdminClinic(): boolean {
    return this.nodeType === ClinicNodeType.chainAdmin;
  }

  get isChainSubClinic(): boolean {
    return this.nodeType === ClinicNodeType.chainSub;
  }

  /** whether it belongs to no chain */
  get isNormalClinic(): boolean {
    return this.nodeType === ClinicNodeType.single;
  }

  get isDentistryClinic(): boolean {
    return this.hisType === HisType.dentistry;
  }

  get isOphthalmologyClinic(): boolean {
    return this.hisType === HisType.ophthalmology;
  }

  get isDrumelo(): boolean {
    return this.hisType === HisType.drumelo;
  }

  get isNormalHospital(): boolean {
    return this.hisType === HisType.normalHospital;
  }

  get displayName(): string {
    return this.shortName || this.name || "";
  }

  /** Whether one of the modules is in the employee's own list; an administrator's general rights don't count. */
  isAssigned(...modules: number[]): boolean {
    return parseIds(this.moduleIds).some((id) => modules.includes(id));
  }
}

export class ClinicEmployee {
  id?: string;
  name?: string;
  mobile?: string;
  /** some replies have the employee's id only here */
  employeeId?: string;
  qrCodeJoin?: string;
  status?: number;
  headImgUrl?: string;
  createdBy?: string;
  created?: string;
  lastModifiedBy?: string;
  lastModified?: string;
}

const administratorModules = Array.from(
  { length: ModuleIds.MODULE_ID_OUTPATIENT_RECORD - ModuleIds.MODULE_ID_REGISTER },
  (_, index) => ModuleIds.MODULE_ID_REGISTER + index,
);

/** Skips empty texts: `Number("")` is 0, the id that means every module. */
const parseIds = (text = "") =>
  text
    .split(",")
    .map((id) => Number.parseInt(id, 10))
    .filter(Number.isInteger);
