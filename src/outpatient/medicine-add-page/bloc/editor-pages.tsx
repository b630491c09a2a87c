import type { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { Patient } from "@/data/patient/patient";
import type { MedicineBatchInfoList } from "../../data/consultation-sheet";
import type { MedicineUsage } from "../../data/medicine-usage-params";
import type { MedicineAddType } from "../../data/outpatient-constants";
import type {
  ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
  InfusionPrescriptionUsage,
} from "../../data/prescription-forms";
import type { PrescriptionTemplateInfo } from "../../data/prescription-templates";
import { notBuiltYet } from "../../invoice/bloc/not-built-yet";
import type { MedicineTemplateAddType } from "../dialogs/medicine-template-add-type";
import type { AirPharmacyDetail, SelectAirPharmacy } from "../pharmacy/pharmacy-choice";

interface PharmacyOptions {
  prescriptInfo: SelectAirPharmacy;
  chineseMedicineSpecType: ChineseMedicineSpecType;
  medicineType: MedicineAddType;
  showCoClinicPharmacy: boolean;
  ableUseAirPharmacy: boolean;
  showVirtualPharmacy: boolean;
}

interface BagsOptions {
  chinesePrescriptionUsage: ChinesePrescriptionUsage;
  medicalStateList: { medicalStatId: string; medicalStatName: string }[];
}

interface Bags {
  /** in `medicalStateList` */
  selectIndex?: number;
  /** for one dose */
  processBagUnitCount?: number;
  totalProcessCount?: number;
  processRemark?: string;
}

/**
 * The dialogs that the editor opens. Each gets copies that it may change, and answers nothing when it is closed. They load
 * with their first use.
 */
export const editorPages = {
  /** Answers the usage of one line. */
  lineUsage: (_options: {
    type: MedicineAddType;
    medicine: GoodsInfo;
    medicineUsage: MedicineUsage;
  }): Promise<MedicineUsage | undefined> => notBuiltYet("编辑用法"),
  /** Answers what the lines of an infusion have in common. */
  infusionUsage: (_usage: InfusionPrescriptionUsage): Promise<InfusionPrescriptionUsage | undefined> =>
    notBuiltYet("输注用法"),

  chineseUsage: (_options: {
    tabType?: number | undefined;
    chinesePrescriptionUsage: ChinesePrescriptionUsage;
    process?: ChinesePrescriptionProcessingInfoRsp | undefined;
  }): Promise<
    { medicine: ChinesePrescriptionUsage; process?: ChinesePrescriptionProcessingInfoRsp | undefined } | undefined
  > => notBuiltYet("中药用法"),
  processing: (_options: {
    chinesePrescriptionUsage: ChinesePrescriptionUsage;
    process: ChinesePrescriptionProcessingInfoRsp;
  }): Promise<ChinesePrescriptionProcessingInfoRsp | undefined> => notBuiltYet("加工"),

  pharmacy: (_options: PharmacyOptions): Promise<AirPharmacyDetail | undefined> => notBuiltYet("选择药房"),
  bags: (_options: BagsOptions): Promise<Bags | undefined> => notBuiltYet("药态"),

  batches: (_batchList: MedicineBatchInfoList[]): Promise<void> => notBuiltYet("批次信息"),
  prescriptionType: (
    _current: PsychotropicNarcoticTypeEnum | undefined,
  ): Promise<PsychotropicNarcoticTypeEnum | undefined> => notBuiltYet("处方类型"),
  /** Asks for what a prescription of controlled medicines must say about the patient and who fetches them. */
  narcoticInfo: (_options: {
    patientInfo: Patient | undefined;
  }): Promise<{ patientInfo: Patient; agentInfo: Patient } | undefined> => notBuiltYet("精麻毒处方信息"),
  /** Asked when the prescription has lines already. */
  templateAddType: (): Promise<MedicineTemplateAddType | undefined> => notBuiltYet("处方模板"),
  saveTemplate: (_template: PrescriptionTemplateInfo): Promise<void> => notBuiltYet("保存为模板"),
};
