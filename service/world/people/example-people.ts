/*
 * Defines the fixed clinics and employees from which the constructor of People fills its lists. It
 * makes the clinics and their departments first, then the employees, and joins each employee to
 * the clinics that his works name by key. The order of entries matters, because departments are
 * numbered in it and lookups in People return the first match. The compiler checks the clinic keys
 * in works, but not the department names, which are plain strings.
 */
import { ClinicNodeType, HisType, ModuleIds, ModuleRolesId } from "../../../src/user-center/clinic-codes";

// The people and clinics that tests, demonstration and development share.

interface ExampleClinic {
  /** The head office's id is the chain's id; a single clinic is a chain of its own. */
  clinicId: string;
  /**
   * Clinics with the same chainId form a chain: People.chainClinics compares nothing else.
   */
  chainId: string;
  chainName: string;
  /**
   * The pinyin of the name isn't given here, because People adds it when it makes the Clinic.
   */
  name: string;
  shortName: string;
  /**
   * Decides what People.clinicsUnder returns: for chainAdmin all clinics with the same chainId,
   * for any other type just the clinic itself.
   */
  nodeType: ClinicNodeType;
  hisType: HisType;
  /**
   * Names, not ids. People makes a Department from each one and leaves this list out of the
   * Clinic. It may be empty, as for the head office.
   */
  departments: string[];
  contactPhone: string;
  /**
   * Must be a district of 杭州市 (330100), such as 330108, because People gives all these clinics the
   * same province and city.
   */
  addressDistrictId: string;
  addressDistrictName: string;
  addressDetail: string;
}

/**
 * Spread into the head office and its two clinics, so that their chain can't differ. The chainId
 * must equal the head office's clinicId.
 */
const chain = { chainId: "chain-qinghe", chainName: "青禾中医" };

/**
 * People numbers departments through all clinics in the order written here. The head office has
 * none and riverside has three, so the one in lakeside gets the id clinic-lakeside-department-4.
 * One more department in riverside would make that 5 and shift all later ids too, so new clinics
 * belong at the end.
 */
export const exampleClinics = {
  headOffice: {
    ...chain,
    clinicId: "chain-qinghe",
    name: "青禾中医总部",
    shortName: "青禾总部",
    nodeType: ClinicNodeType.chainAdmin,
    hisType: HisType.normal,
    departments: [],
    contactPhone: "0571-00000001",
    addressDistrictId: "330108",
    addressDistrictName: "滨江区",
    addressDetail: "江畔路8号6楼",
  },
  riverside: {
    ...chain,
    clinicId: "clinic-riverside",
    name: "青禾中医滨江诊所",
    shortName: "滨江诊所",
    nodeType: ClinicNodeType.chainSub,
    hisType: HisType.normal,
    departments: ["中医科", "内科", "针灸推拿科"],
    contactPhone: "0571-00000002",
    addressDistrictId: "330108",
    addressDistrictName: "滨江区",
    addressDetail: "江畔路8号1楼",
  },
  lakeside: {
    ...chain,
    clinicId: "clinic-lakeside",
    name: "青禾中医湖滨诊所",
    shortName: "湖滨诊所",
    nodeType: ClinicNodeType.chainSub,
    hisType: HisType.normal,
    departments: ["中医科"],
    contactPhone: "0571-00000003",
    addressDistrictId: "330102",
    addressDistrictName: "上城区",
    addressDetail: "柳荫街20号",
  },
  single: {
    clinicId: "clinic-anping",
    chainId: "clinic-anping",
    chainName: "安平诊所",
    name: "安平诊所",
    shortName: "",
    nodeType: ClinicNodeType.single,
    hisType: HisType.normal,
    departments: ["全科"],
    contactPhone: "0571-00000004",
    addressDistrictId: "330106",
    addressDistrictName: "西湖区",
    addressDetail: "桂花巷3号",
  },
  dental: {
    clinicId: "clinic-dental",
    chainId: "clinic-dental",
    chainName: "白贝口腔诊所",
    name: "白贝口腔诊所",
    shortName: "白贝口腔",
    nodeType: ClinicNodeType.single,
    hisType: HisType.dentistry,
    departments: ["口腔科"],
    contactPhone: "0571-00000005",
    addressDistrictId: "330105",
    addressDistrictName: "拱墅区",
    addressDetail: "运河路66号",
  },
  hospital: {
    clinicId: "clinic-hospital",
    chainId: "clinic-hospital",
    chainName: "松溪医院",
    name: "松溪医院",
    shortName: "",
    nodeType: ClinicNodeType.single,
    hisType: HisType.normalHospital,
    departments: ["内科", "外科", "儿科", "妇科", "中医科", "康复科"],
    contactPhone: "0571-00000006",
    addressDistrictId: "330106",
    addressDistrictName: "西湖区",
    addressDetail: "松溪路12号",
  },
  drugstore: {
    clinicId: "clinic-drugstore",
    chainId: "clinic-drugstore",
    chainName: "杏林大药房",
    name: "杏林大药房",
    shortName: "",
    nodeType: ClinicNodeType.single,
    hisType: HisType.drumelo,
    departments: [],
    contactPhone: "0571-00000007",
    addressDistrictId: "330105",
    addressDistrictName: "拱墅区",
    addressDetail: "杏林街5号",
  },
} satisfies Record<string, ExampleClinic>;

/**
 * A union of the literal keys, because the table is checked with satisfies. A type annotation as
 * Record would widen this to string, and a misspelt clinic in works would then fail only when
 * People looks it up.
 */
export type ClinicKey = keyof typeof exampleClinics;

/**
 * One job in one clinic. People.join makes one Member from each.
 */
interface ExampleWork {
  clinic: ClinicKey;
  /**
   * Sets the member's roleId, which is what isManager reads. ROLE_ADMIN_ID in roles has no
   * influence on that, so the managers below have both. Without this flag, the employee is an
   * ordinary member.
   */
  manager?: boolean;
  /**
   * Can hold several roles: the owner of the single clinic has ROLE_ADMIN_ID and ROLE_DOCTOR_ID,
   * so isDoctor is true for him as well as isManager.
   */
  roles: ModuleRolesId[];
  modules: ModuleIds[];
  /**
   * Must be spelt as in the departments of the same clinic. People.join skips a name that the
   * clinic doesn't have, without an error: 全科 would give no department in riverside, but does in
   * single. Without this list, the member has no department.
   */
  departments?: string[];
}

interface ExamplePerson {
  /**
   * Must be unique, because People.employee returns the first match and Sessions remembers the
   * last clinic by this id. The password digest is also made with it.
   */
  id: string;
  name: string;
  /**
   * Must be unique, too. People stores it with the country code 86, and People.register returns
   * the person listed here when it gets one of these numbers, rather than creating another.
   */
  mobile: string;
  /** the job as shown when the service starts */
  job: string;
  /** codes for the type and title of the practice licence */
  practice?: { type: string; title: string };
  /**
   * May be empty: the employee then has an account but no Member, which Sessions.open needs, so he
   * can only get a sign-in without a clinic. People.worksOf returns the jobs in this order.
   */
  works: ExampleWork[];
}

/**
 * This needs ModuleRolesId as an object at run time, so it can't become a const enum.
 */
const { ROLE_ADMIN_ID, ROLE_DOCTOR_ID, ROLE_NURSE_ID, ROLE_PHYSIOTHERAPIST_ID } = ModuleRolesId;
/**
 * All members with this list share the one array, since People.join doesn't copy it. Changing the
 * moduleIds of one doctor in place would change those of the others; assign a new array instead.
 */
const doctorModules = [
  ModuleIds.MODULE_ID_OUTPATIENT,
  ModuleIds.MODULE_ID_REGISTER,
  ModuleIds.MODULE_ID_PATIENT,
  ModuleIds.MODULE_ID_STATISTICS_ACHIEVEMENT,
];
/**
 * Despite its name, MODULE_ID_NONE grants every module: holdsModule accepts it in place of
 * whichever module is asked for.
 */
const everything = [ModuleIds.MODULE_ID_NONE];

/**
 * The order decides who comes first in People.staffOf. Dispensings, for example, notes the first
 * member with the pharmacy module as the dispenser of goods that were already handed out. In
 * riverside, the doctor and the cashier lack that module, so it is the pharmacist. If the manager
 * stood before him, it would be the manager, who holds every module.
 */
export const examplePeople = {
  doctor: {
    id: "employee-lin",
    name: "林知远",
    mobile: "13800000001",
    job: "医生",
    practice: { type: "1|中医师", title: "232|副主任医师" },
    works: [{ clinic: "riverside", roles: [ROLE_DOCTOR_ID], modules: doctorModules, departments: ["中医科", "内科"] }],
  },
  cashier: {
    id: "employee-su",
    name: "苏晓雯",
    mobile: "13800000002",
    job: "收费员",
    works: [
      {
        clinic: "riverside",
        roles: [ModuleRolesId.ROLE_CASHIER_ID],
        modules: [ModuleIds.MODULE_ID_CHARGE, ModuleIds.MODULE_ID_REGISTER, ModuleIds.MODULE_ID_PATIENT],
      },
    ],
  },
  pharmacist: {
    id: "employee-chen",
    name: "陈柏年",
    mobile: "13800000003",
    job: "药师",
    works: [{ clinic: "riverside", roles: [ModuleRolesId.ROLE_DISPENSER_ID], modules: [ModuleIds.MODULE_ID_PHARMACY] }],
  },
  nurse: {
    id: "employee-zhao",
    name: "赵雨桐",
    mobile: "13800000004",
    job: "护士",
    works: [
      {
        clinic: "riverside",
        roles: [ROLE_NURSE_ID],
        modules: [ModuleIds.MODULE_ID_NURSE_STATION, ModuleIds.MODULE_ID_REGISTER],
        departments: ["内科"],
      },
    ],
  },
  stockKeeper: {
    id: "employee-zhou",
    name: "周建国",
    mobile: "13800000005",
    job: "库管",
    works: [
      {
        clinic: "riverside",
        roles: [ModuleRolesId.ROLE_STOCK_MANAGER_ID],
        modules: [ModuleIds.MODULE_ID_INVENTORY, ModuleIds.MODULE_ID_CLINIC_PURCHASE],
      },
    ],
  },
  manager: {
    id: "employee-shen",
    name: "沈若兰",
    mobile: "13800000006",
    job: "管理员，总部及两家门店",
    works: [
      { clinic: "riverside", manager: true, roles: [ROLE_ADMIN_ID], modules: everything },
      { clinic: "headOffice", manager: true, roles: [ROLE_ADMIN_ID], modules: everything },
      { clinic: "lakeside", manager: true, roles: [ROLE_ADMIN_ID], modules: everything },
    ],
  },
  /** works in three clinics, one of them of another owner */
  travellingDoctor: {
    id: "employee-zeng",
    name: "曾慕白",
    mobile: "13800000007",
    job: "医生，三家诊所",
    practice: { type: "1|中医师", title: "233|主治医师" },
    works: [
      { clinic: "lakeside", roles: [ROLE_DOCTOR_ID], modules: doctorModules, departments: ["中医科"] },
      { clinic: "riverside", roles: [ROLE_DOCTOR_ID], modules: doctorModules, departments: ["针灸推拿科"] },
      { clinic: "single", roles: [ROLE_DOCTOR_ID], modules: doctorModules, departments: ["全科"] },
    ],
  },
  therapist: {
    id: "employee-wu",
    name: "吴思源",
    mobile: "13800000008",
    job: "理疗师",
    works: [
      {
        clinic: "riverside",
        roles: [ROLE_PHYSIOTHERAPIST_ID],
        modules: [ModuleIds.MODULE_ID_NURSE_STATION, ModuleIds.MODULE_ID_REGISTER],
        departments: ["针灸推拿科"],
      },
    ],
  },
  visitingTherapist: {
    id: "employee-qiao",
    name: "乔一帆",
    mobile: "13800000018",
    job: "理疗师，两家单店诊所",
    works: [
      {
        clinic: "single",
        roles: [ROLE_PHYSIOTHERAPIST_ID],
        modules: [ModuleIds.MODULE_ID_REGISTER],
        departments: ["全科"],
      },
      {
        clinic: "dental",
        roles: [ROLE_PHYSIOTHERAPIST_ID],
        modules: [ModuleIds.MODULE_ID_REGISTER],
        departments: ["口腔科"],
      },
    ],
  },
  owner: {
    id: "employee-he",
    name: "何安平",
    mobile: "13800000009",
    job: "单店诊所的医生兼管理员",
    practice: { type: "2|西医师", title: "233|主治医师" },
    works: [
      {
        clinic: "single",
        manager: true,
        roles: [ROLE_ADMIN_ID, ROLE_DOCTOR_ID],
        modules: everything,
        departments: ["全科"],
      },
    ],
  },
  dentist: {
    id: "employee-bai",
    name: "白露",
    mobile: "13800000010",
    job: "口腔诊所的医生兼管理员",
    practice: { type: "3|口腔医师", title: "233|主治医师" },
    works: [
      {
        clinic: "dental",
        manager: true,
        roles: [ROLE_ADMIN_ID, ROLE_DOCTOR_ID],
        modules: everything,
        departments: ["口腔科"],
      },
    ],
  },
  dentalConsultant: {
    id: "employee-fang",
    name: "方哲",
    mobile: "13800000012",
    job: "口腔诊所的医生兼咨询师",
    practice: { type: "3|口腔医师", title: "234|医师" },
    works: [
      {
        clinic: "dental",
        roles: [ROLE_DOCTOR_ID, ModuleRolesId.ROLE_CONSULTANT_ID],
        modules: doctorModules,
        departments: ["口腔科"],
      },
    ],
  },
  director: {
    id: "employee-gu",
    name: "顾长青",
    mobile: "13800000020",
    job: "医院的院长兼医生",
    practice: { type: "2|西医师", title: "232|副主任医师" },
    works: [
      {
        clinic: "hospital",
        manager: true,
        roles: [ROLE_ADMIN_ID, ROLE_DOCTOR_ID],
        modules: everything,
        departments: ["内科", "外科", "康复科"],
      },
    ],
  },
  hospitalDoctor: {
    id: "employee-tang",
    name: "唐婉宁",
    mobile: "13800000021",
    job: "医院的医生",
    practice: { type: "1|中医师", title: "233|主治医师" },
    works: [
      { clinic: "hospital", roles: [ROLE_DOCTOR_ID], modules: doctorModules, departments: ["儿科", "妇科", "中医科"] },
    ],
  },
  shopkeeper: {
    id: "employee-du",
    name: "杜仲平",
    mobile: "13800000030",
    job: "药店的店长",
    works: [{ clinic: "drugstore", manager: true, roles: [ROLE_ADMIN_ID], modules: everything }],
  },
  shopAssistant: {
    id: "employee-xia",
    name: "夏小满",
    mobile: "13800000031",
    job: "药店的店员",
    works: [
      {
        clinic: "drugstore",
        roles: [ModuleRolesId.ROLE_CASHIER_ID],
        modules: [ModuleIds.MODULE_ID_CHARGE, ModuleIds.MODULE_ID_PHARMACY, ModuleIds.pharmacyStocktaking],
      },
    ],
  },
  /** has an account, but isn't in any clinic yet */
  newcomer: {
    id: "employee-jiang",
    name: "江南",
    mobile: "13800000011",
    job: "尚未加入诊所",
    works: [],
  },
} satisfies Record<string, ExamplePerson>;

export type PersonKey = keyof typeof examplePeople;
