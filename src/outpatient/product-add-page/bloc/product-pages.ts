import { openedOnce } from "@/base-ui/navigator/opened-once";
import type { AcuPointsItem } from "@/outpatient/data/prescription/prescription-forms";
import {
  OutpatientTemplateType,
  type PrescriptionTemplateInfo,
} from "@/outpatient/data/prescription/prescription-templates";
import type { AcupunctureNode } from "@/outpatient/data/reference/cdss-records";
import type { ExecutorOptions, Executors } from "../executors/product-add-executor-dialog";

/** The dialogs that only this editor opens. Each answers nothing when it is closed, and loads with its first use. */
export const productPages = openedOnce({
  acupoints: async (points: readonly AcuPointsItem[]): Promise<AcupunctureNode[] | undefined> =>
    (await import("../../acupoints/acupuncture-dialog")).AcupunctureDialog.show(points),
  executors: async (options: ExecutorOptions): Promise<Executors | undefined> =>
    (await import("../executors/product-add-executor-dialog")).ProductAddExecutorDialog.show(options),
  saveTemplate: async (template: PrescriptionTemplateInfo): Promise<void> =>
    (await import("../../prescription-editor/page/save-template-dialog")).SaveTemplateDialog.show(
      template,
      OutpatientTemplateType.diagnosisTreatment,
    ),
});
