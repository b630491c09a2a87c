import type { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { Patient, PsychotropicNarcoticEmployee } from "@/data/patient/patient";
import type { MedicineAddType } from "../outpatient-constants";
import type { ChinesePrescriptionProcessingInfoRsp } from "../prescription/prescription-forms";
import type { MedicineAddGroup } from "./medicine-add-group";

export { MedicineAddGroup } from "./medicine-add-group";
export { MedicineAddPageUtils } from "./medicine-add-page-utils";
export { MedicineDosageUsage, MedicineUsage, ProductSupportDays } from "./medicine-usage";

/** What an editor of prescriptions or products is opened with. It changes none of it. */
export class MedicineUsageParams {
  title = "";
  chiefComplaint?: string;
  diagnosis?: string;
  type?: MedicineAddType;
  /** in view when the editor opens */
  selectMedicine?: GoodsInfo;
  /** whose goods are offered; another clinic of the chain will do */
  clinicId?: string;
  patient?: Patient;
  /** what the edited form holds already */
  medicines?: MedicineAddGroup[];
  /** the prescription can go to another kind of pharmacy */
  ableChangePharmacyType = true;
  /** lines can ask for a skin test */
  showAstCheck?: boolean;
  psychotropicNarcoticType?: PsychotropicNarcoticTypeEnum;
  /** of western medicines and infusions */
  pharmacyInfo?: PharmacyListItem;
  /** the sheet's tooth positions, to choose from */
  canCopyToothList?: number[][];

  constructor(params: Partial<MedicineUsageParams> = {}) {
    Object.assign(this, params);
  }
}

/** What an editor hands back. Its groups are the caller's from then on. */
export class MedicineUsageInput {
  medicines?: MedicineAddGroup[];
  /** of herbs */
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;
  psychotropicNarcoticType?: PsychotropicNarcoticTypeEnum | undefined;
  pharmacyInfo?: PharmacyListItem | undefined;
  /** with what was completed for controlled medicines */
  patient?: Patient | undefined;
  psychotropicNarcoticEmployee?: PsychotropicNarcoticEmployee | undefined;

  constructor(input: Partial<MedicineUsageInput> = {}) {
    Object.assign(this, input);
  }
}
