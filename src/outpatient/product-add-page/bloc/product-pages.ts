/*
 * Opens dialogs on demand: each entry gives `openLate` a dynamic import and a function that calls
 * `show` on the loaded dialog, whose answer is passed on. The executor dialog's types come through
 * `import type`, which leaves nothing at run time, so that import doesn't load the dialog early.
 */
import { openLate } from "@/base-ui/toast/load-to-open";
import type { AcuPointsItem } from "@/outpatient/data/prescription/prescription-forms";
import {
  OutpatientTemplateType,
  type PrescriptionTemplateInfo,
} from "@/outpatient/data/prescription/prescription-templates";
import type { AcupunctureNode } from "@/outpatient/data/reference/cdss-records";
import type { ExecutorOptions, Executors } from "../executors/product-add-executor-dialog";

/** The dialogs that only this editor opens. Each answers nothing when it is closed, and loads with its first use. */
export const productPages = {
  acupoints: (points: readonly AcuPointsItem[]): Promise<AcupunctureNode[] | undefined> =>
    openLate(
      () => import("../../acupoints/acupuncture-dialog"),
      ({ AcupunctureDialog }) => AcupunctureDialog.show(points),
    ),
  executors: (options: ExecutorOptions): Promise<Executors | undefined> =>
    openLate(
      () => import("../executors/product-add-executor-dialog"),
      ({ ProductAddExecutorDialog }) => ProductAddExecutorDialog.show(options),
    ),
  // Fixes the template type to `diagnosisTreatment`, so callers can't save under another; its
  // promise carries no value.
  saveTemplate: (template: PrescriptionTemplateInfo): Promise<void> =>
    openLate(
      () => import("../../prescription-editor/page/save-template-dialog"),
      ({ SaveTemplateDialog }) => SaveTemplateDialog.show(template, OutpatientTemplateType.diagnosisTreatment),
    ),
};
