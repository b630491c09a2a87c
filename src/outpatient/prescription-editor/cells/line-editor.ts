/*
 * Declares, as types only, the part of the bloc that an editor has to offer to its cells. The
 * members are picked from the bloc's class, so their signatures follow it.
 */
import type { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";

/**
 * Each name must be a member of the bloc, or the Pick below doesn't compile.
 */
type Requests =
  | "requestFocusItem"
  | "requestContinueSearch"
  | "requestDeleteMedicine"
  | "requestDeleteGroup"
  | "requestSelectPrescriptionType"
  | "requestSelectChineseMedicineBoilMethod"
  | "requestModifyMedicinePharmacy"
  | "requestModifyMedicineSelfProvidedStatus"
  | "requestUpdateWesternMedicineGroupIndex"
  | "requestUpdateWesternMedicineUsage"
  | "requestUpdateWesternMedicineFreq"
  | "requestUpdateWesternMedicineDays"
  | "requestUpdateWesternMedicineAst"
  | "requestUpdateWesternDosageCount"
  | "requestUpdateDosageUnit"
  | "requestUpdateWesternAmountUnit"
  | "requestUpdateWesternAmountUnitCount"
  | "requestUpdateWesternRemark"
  | "requestDeleteWesternRemark"
  | "requestUpdateChineseMedicineAmount"
  | "requestUpdateInfusionPrescriptionUsage"
  | "requestUpdateInfusionPrescriptionIvgtt";

/** What the cells of a prescription need of the editor that they stand in. Both editors have it. */
export interface LineEditor extends Pick<BaseMedicineAddPageBloc, "currentState" | Requests> {
  /**
   * Narrowed to one option, so editors whose other options differ still fit.
   */
  options: Pick<BaseMedicineAddPageBloc["options"], "showAstCheck">;
}
