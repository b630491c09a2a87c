/*
 * Opens the editor's dialogs and returns what the user enters as a promise. Every entry gives
 * openLate two functions: one imports the dialog's module, the other takes the dialog out of it
 * and shows it. The dialogs' types come in through type imports, which leave nothing at run time,
 * so loading the editor doesn't load the dialogs. A plain import of a dialog here would undo that.
 * As the calls sit together in one object, a test can replace this module and answer in the user's
 * place.
 */
import { openLate } from "@/base-ui/toast/load-to-open";
import type { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import type {
  ChinesePrescriptionProcessingInfoRsp,
  InfusionPrescriptionUsage,
} from "@/outpatient/data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import type { MedicineAddType } from "../../data/outpatient-constants";
import type { MedicineBatchInfoList } from "../../data/sheet-records";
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
export const editorPages = {
  /** Leads through the usage of a western medicine, or of one in an infusion. */
  itemUsage: (type: MedicineAddType, options: ItemDialogOptions): Promise<MedicineUsage | undefined> =>
    openLate(
      () => import("../usage-dialogs/item-dialogs"),
      ({ PrescriptionEditPage }) => PrescriptionEditPage.show({ type, ...options }),
    ),
  // Asks for the usage of a whole infusion, not of a single line. State keeps the same type by
  // group number in infusionFormUsageGroup, where an entry can exist before the group has a line.
  infusionUsage: (options: GroupDialogOptions): Promise<InfusionPrescriptionUsage | undefined> =>
    openLate(
      () => import("../usage-dialogs/infusion-group-dialog"),
      ({ MedicineInfusionPrescriptionGroupEditPage }) => MedicineInfusionPrescriptionGroupEditPage.show(options),
    ),
  /** Asks how herbs are taken and, unless an outside pharmacy prepares them, how they are processed. */
  chineseUsage: (options: HerbalUsageOptions): Promise<HerbalUsage | undefined> =>
    openLate(
      () => import("../page/medicine-chinese-prescription-edit-page"),
      ({ MedicineChinesePrescriptionEditPage }) => MedicineChinesePrescriptionEditPage.show(options),
    ),
  // Asks about the processing alone, without how the herbs are taken. An undefined answer means
  // that the dialog was closed, not that the herbs need no processing.
  processing: (options: ProcessOptions): Promise<ChinesePrescriptionProcessingInfoRsp | undefined> =>
    openLate(
      () => import("../processing/chinese-prescription-process-view"),
      ({ ChinesePrescriptionProcessView }) => ChinesePrescriptionProcessView.show(options),
    ),

  // Despite the names of its types, the clinic's own pharmacy is chosen here too: the tests move
  // prescriptions back to PharmacyType.normal through this entry.
  pharmacy: (options: SelectAirPharmacyDialogProps): Promise<AirPharmacyDetail | undefined> =>
    openLate(
      () => import("../pharmacy/select-air-pharmacy-dialog"),
      ({ SelectAirPharmacyDialog }) => SelectAirPharmacyDialog.show(options),
    ),
  bags: (options: BagsOptions): Promise<Bags | undefined> =>
    openLate(
      () => import("../dialogs/chinese-air-pharmacy-bags-dialog"),
      ({ ChineseAirPharmacyBagsDialog }) => ChineseAirPharmacyBagsDialog.show(options),
    ),

  // Shows the batches and asks nothing, so the promise carries no value. State.hasBatches tells
  // beforehand whether there are any to show.
  batches: (batchList: MedicineBatchInfoList[]): Promise<void> =>
    openLate(
      () => import("../dialogs/medicine-batch-info-dialog"),
      ({ MedicineBatchInfoDialog }) => MedicineBatchInfoDialog.show(batchList),
    ),
  // A prescription without a type passes undefined. The same value as an answer means that the
  // dialog was closed, so it must not be taken as a request to clear the type.
  prescriptionType: (
    current: PsychotropicNarcoticTypeEnum | undefined,
  ): Promise<PsychotropicNarcoticTypeEnum | undefined> =>
    openLate(
      () => import("../dialogs/prescription-type-dialog"),
      ({ PrescriptionTypeDialog }) => PrescriptionTypeDialog.show(current),
    ),
  /** Asks for what a prescription of controlled medicines must say about the patient and who fetches them. */
  narcoticInfo: (options: NarcoticInfoOptions): Promise<NarcoticInfo | undefined> =>
    openLate(
      () => import("../../narcotic-info/jing-ma-prescription-required-page"),
      ({ JingMaPrescriptionRequiredPage }) => JingMaPrescriptionRequiredPage.show(options),
    ),
  /** Asks what to do with the lines that the prescription already has. */
  templateAddType: (): Promise<MedicineTemplateAddType | undefined> =>
    openLate(
      () => import("../dialogs/template-add-type-dialog"),
      ({ askTemplateAddType }) => askTemplateAddType(),
    ),
  // Resolves without a value, so the caller can't read from it whether a template was saved or the
  // dialog was just closed.
  saveTemplate: (template: PrescriptionTemplateInfo): Promise<void> =>
    openLate(
      () => import("../page/save-template-dialog"),
      ({ SaveTemplateDialog }) => SaveTemplateDialog.show(template),
    ),
};
