import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogUtils } from "@/common-base-module/log";
import { KIVTrace } from "@/common-base-module/trace";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { MedicalRecord } from "@/data/medical-record/medical-record";

/** What can be added to a consultation sheet with an editor. */
export enum MedicineAddType {
  /** western and Chinese patent medicines */
  western = 0,
  /** herbs */
  chinese = 1,
  infusion = 2,
  /** laboratory tests */
  examination = 3,
  treatment = 4,
  goods = 5,
  medicalMaterial = 6,
  others = 7,
  mixProduct = 8,
  package = 9,
  external = 10,
  nurse = 11,
  examinationTest = 12,
  surgery = 13,
}

/** The folders for files of this area: consultations by clinic, chats by chain. */
export class OutpatientConst {
  static readonly kMaxPrescriptionPictures = 9;
  /** a dose that isn't measured; possible for every medicine */
  static readonly dosageUsageProperty = "适量";

  static getOutpatientDir(): Promise<string> {
    return PathUtils.getOutpatientDir();
  }

  /** Undefined if there is no folder, and so no drafts. */
  static async getDraftDir(clinicScope = true): Promise<string | undefined> {
    const dir = await PathUtils.getOutpatientDir(true, clinicScope);
    if (await FileUtils.createDir(`${dir}/draft`)) return dir;
    LogUtils.d("failed to create outpatient draft dir");
    return undefined;
  }

  static async getDraftFile(draftId: string, clinicScope = true): Promise<string | undefined> {
    const dir = await OutpatientConst.getDraftDir(clinicScope);
    return dir && `${dir}/${draftId}.dat`;
  }

  static async getSearchHistoryFile(sceneId: string | number): Promise<string> {
    const dir = await existing(`${await OutpatientConst.getOutpatientDir()}/history`);
    return `${dir}/history_${sceneId}.dat`;
  }

  static async getChatDir(): Promise<string> {
    return existing(`${await traced(() => PathUtils.getOutpatientDir(true, false))}/chat`);
  }

  static async getChatCacheDir(outpatientId: string): Promise<string> {
    return existing(`${await traced(OutpatientConst.getChatDir)}/${outpatientId}`);
  }

  static async getChatConversionDetailDir(): Promise<string> {
    return existing(`${await traced(OutpatientConst.getChatDir)}/conversionDetail`);
  }

  static async getChatAudioResCacheDir(outpatientId: string): Promise<string> {
    return existing(`${await OutpatientConst.getChatCacheDir(outpatientId)}/res/audio`);
  }
}

const traced = (dir: () => Promise<string>): Promise<string> => KIVTrace(dir, "获取门诊目录");

async function existing(dir: string): Promise<string> {
  if (!(await FileUtils.fileExists(dir))) await FileUtils.createDir(dir);
  return dir;
}

/** The preferences with the pharmacy last chosen in each editor. They are stored by clinic. */
export const SharedReferenceConstants = {
  LAST_SELECT_PHARMACY_INFO_WESTERN: "lastSelectVendorInfoWestern",
  LAST_SELECT_PHARMACY_INFO_INFUSION: "lastSelectVendorInfoWesternInfusion",
  LAST_SELECT_VENDOR_INFO: "lastSelectVendorInfo",
} as const;

/** The preference for showing the herbs of a prescription: 0 in two columns, 1 in one. */
export const CHINESE_ARRANGEMENT = "chineseArrangement";

/** The types of prescription that a doctor can choose. */
export const PsychotropicNarcoticTypeList: readonly { label: string; value: PsychotropicNarcoticTypeEnum }[] = [
  { label: "普通", value: PsychotropicNarcoticTypeEnum.PUTONG },
  { label: "儿科", value: PsychotropicNarcoticTypeEnum.ERKE },
  { label: "急诊", value: PsychotropicNarcoticTypeEnum.JIZHEN },
  { label: "慢病", value: PsychotropicNarcoticTypeEnum.MANBING },
  { label: "老年病", value: PsychotropicNarcoticTypeEnum.LAONIANBING },
  { label: "长期", value: PsychotropicNarcoticTypeEnum.CHANGQI },
  { label: "精一", value: PsychotropicNarcoticTypeEnum.JING1 },
  { label: "精二", value: PsychotropicNarcoticTypeEnum.JING2 },
  { label: "麻醉", value: PsychotropicNarcoticTypeEnum.MAZUI },
  { label: "毒性", value: PsychotropicNarcoticTypeEnum.DU },
];

/** The option "brought by the patient" in the list of pharmacies. */
export const SelfProvidedText = "自备";

/**
 * How the amount of granules is given, indexed by `ChineseMedicineSpecType`: by the weight of the raw herb or by their
 * own.
 */
export const conversionTypeList: readonly { label: string }[] = [{ label: "按饮片量开方" }, { label: "按颗粒量开方" }];

/** The parts of a medical record whose entries concern teeth, in the order on the page. */
export const DentistryMedicalRecordKey = [
  "dentistryExaminations",
  "auxiliaryExaminations",
  "extendDiagnosisInfos",
  "treatmentPlans",
  "disposals",
] as const satisfies readonly (keyof MedicalRecord)[];

/** The sections of the consultation sheet to which the page can scroll. */
export const OutpatientContentRefKey = {
  attachment: "attachment",
  patient: "patient",
  doctor: "doctor",
  products: "products",
  review: "review",
} as const;
