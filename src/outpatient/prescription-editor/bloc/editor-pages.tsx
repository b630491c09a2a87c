import { openedOnce } from "@/base-ui/navigator/opened-once";
import type { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage-params";
import type {
  ChinesePrescriptionProcessingInfoRsp,
  InfusionPrescriptionUsage,
} from "@/outpatient/data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import type { MedicineBatchInfoList } from "../../data/consultation-sheet";
import type { MedicineAddType } from "../../data/outpatient-constants";
import type { NarcoticInfo, NarcoticInfoOptions } from "../../narcotic-info/jing-ma-prescription-required-page-bloc";
import type { Bags, BagsOptions } from "../dialogs/chinese-air-pharmacy-bags-dialog";
import type { MedicineTemplateAddType } from "../dialogs/medicine-template-add-type";
import type { HerbalUsage, HerbalUsageOptions } from "../page/medicine-chinese-prescription-edit-page";
import type { AirPharmacyDetail } from "../pharmacy/pharmacy-choice";
import type { SelectAirPharmacyDialogProps } from "../pharmacy/select-air-pharmacy-dialog";
import type { ProcessOptions } from "../processing/process-rows";
import type { GroupDialogOptions } from "../usage-dialogs/infusion-group-dialog";
import type { ItemDialogOptions } from "../usage-dialogs/item-dialogs";

/**
 * The dialogs that the editor opens. Each gets copies that it may change, and answers nothing when it is closed. They load
 * with their first use.
 */
export const editorPages = openedOnce({
  /** Leads through the usage of a western medicine, or of one in an infusion. */
  itemUsage: async (type: MedicineAddType, options: ItemDialogOptions): Promise<MedicineUsage | undefined> =>
    (await import("../usage-dialogs/item-dialogs")).PrescriptionEditPage.show({ type, ...options }),
  infusionUsage: async (options: GroupDialogOptions): Promise<InfusionPrescriptionUsage | undefined> =>
    (await import("../usage-dialogs/infusion-group-dialog")).MedicineInfusionPrescriptionGroupEditPage.show(options),
  /** Asks how herbs are taken and, unless an outside pharmacy prepares them, how they are processed. */
  chineseUsage: async (options: HerbalUsageOptions): Promise<HerbalUsage | undefined> =>
    (await import("../page/medicine-chinese-prescription-edit-page")).MedicineChinesePrescriptionEditPage.show(options),
  processing: async (options: ProcessOptions): Promise<ChinesePrescriptionProcessingInfoRsp | undefined> =>
    (await import("../processing/chinese-prescription-process-view")).ChinesePrescriptionProcessView.show(options),

  pharmacy: async (options: SelectAirPharmacyDialogProps): Promise<AirPharmacyDetail | undefined> =>
    (await import("../pharmacy/select-air-pharmacy-dialog")).SelectAirPharmacyDialog.show(options),
  bags: async (options: BagsOptions): Promise<Bags | undefined> =>
    (await import("../dialogs/chinese-air-pharmacy-bags-dialog")).ChineseAirPharmacyBagsDialog.show(options),

  batches: async (batchList: MedicineBatchInfoList[]): Promise<void> =>
    (await import("../dialogs/medicine-batch-info-dialog")).MedicineBatchInfoDialog.show(batchList),
  prescriptionType: async (
    current: PsychotropicNarcoticTypeEnum | undefined,
  ): Promise<PsychotropicNarcoticTypeEnum | undefined> =>
    (await import("../dialogs/prescription-type-dialog")).PrescriptionTypeDialog.show(current),
  /** Asks for what a prescription of controlled medicines must say about the patient and who fetches them. */
  narcoticInfo: async (options: NarcoticInfoOptions): Promise<NarcoticInfo | undefined> =>
    (await import("../../narcotic-info/jing-ma-prescription-required-page")).JingMaPrescriptionRequiredPage.show(
      options,
    ),
  /** Asks what to do with the lines that the prescription already has. */
  templateAddType: async (): Promise<MedicineTemplateAddType | undefined> =>
    (await import("../dialogs/template-add-type-dialog")).askTemplateAddType(),
  saveTemplate: async (template: PrescriptionTemplateInfo): Promise<void> =>
    (await import("../page/save-template-dialog")).SaveTemplateDialog.show(template),
});
