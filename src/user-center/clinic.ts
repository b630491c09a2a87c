import { JsonProperty } from "@/common-base-module/json-mapper";
import { ClinicNodeType, HisType, ModuleIds, ROLEID_MANAGER } from "./clinic-codes";

export {
  ClinicNodeType,
  HisType,
  ModuleIds,
  ModuleIdUtils,
  ModuleRolesId,
  ROLEID_MANAGER,
  RolesType,
} from "./clinic-codes";

export class ClinicRole {
  /** a `ModuleRolesId` */
  id?: number;
  name?: string;
}

/** A clinic as one of its employees sees it: with what the employee is and may do there. */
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
  /** joined by "," */
  moduleIds?: string;
  viewMode?: number;
  hisType?: HisType;
  @JsonProperty({ type: Array, clazz: ClinicRole })
  roles?: ClinicRole[];
  /** stands in for the modules that follow from `roleId` and `moduleIds` */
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
   * Whether the employee holds the module, or any of the modules. `MODULE_ID_NONE`, which stands for every module, is
   * an id like any other here: whoever honours it asks for it too.
   */
  can(moduleId: number | readonly number[]): boolean {
    const held = this.modulesIdList();
    return [moduleId].flat().some((id) => held.includes(id));
  }

  canOfRole(roleId: number | readonly number[]): boolean {
    const wanted = [roleId].flat();
    return !!this.roles?.some(({ id }) => id !== undefined && wanted.includes(id));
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

  /** the head office of a chain */
  get isChainAdminClinic(): boolean {
    return this.nodeType === ClinicNodeType.chainAdmin;
  }

  get isChainSubClinic(): boolean {
    return this.nodeType === ClinicNodeType.chainSub;
  }

  /** outside any chain */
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

  /** Whether one of the modules was given to the employee by name; being the administrator doesn't count. */
  isAssigned(...modules: number[]): boolean {
    return parseIds(this.moduleIds).some((id) => modules.includes(id));
  }
}

export class ClinicEmployee {
  id?: string;
  name?: string;
  mobile?: string;
  /** some replies name the employee only here */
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

/** An empty text holds no id: read as the number 0 it would grant every module. */
const parseIds = (text = "") =>
  text
    .split(",")
    .map((id) => Number.parseInt(id, 10))
    .filter(Number.isInteger);
