/*
 * Shows what a visit costs, lets the total be bargained over, and serves the patient's payment
 * push and parcel tracking. An agreed price goes one of two ways: into the open sheet while it is
 * edited, or straight to the service when it isn't. While the preview is open, its prices reach
 * only the draft, and the sheet takes them after a check that its orders are still the same.
 */
import { errorSummary } from "@/base-business/error-text";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { showParcel } from "@/views/patient/show-parcel";
import { pushToPatient } from "@/views/push-to-pay/push-to-patient";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { sheetToSend } from "../../orders/copied-forms";
import { areOrdersSame } from "../../orders/merged-orders";
import { takeBargained } from "../../orders/sheet-orders";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import type { RegularFee } from "./regular-fee";
import { sheetPages as pages } from "./sheet-pages";
import { loadStored } from "./sheet-versions";
import { showSheet } from "./shown-sheet";
import { tellFailure } from "./stored-sheet";
import type { VisitDraft } from "./visit-draft";

/** What the visit costs, and how the patient pays and gets it. */
export class VisitFees {
  constructor(
    private readonly visit: OpenVisit,
    private readonly fee: RegularFee,
    private readonly draft: VisitDraft,
  ) {}

  @actionEvent(events._EventChargePreview)
  async preview(): Promise<void> {
    const { visit } = this;
    const { isEditing, outpatientLocking, orderIsLocking, disableAddPrescription, hospitalDetail } = visit.state;
    const { sheet } = visit;
    // The fee as it was before the page opened. It is compared later with the sheet, to see
    // whether the fee was taken meanwhile, and with the answer, to see whether the doctor changed
    // it.
    const { registrationFee } = sheet;
    // the total that was tapped may be marked as out of date
    if (visit.state.calculateFailed) visit.requestPrices();
    const isFree = !outpatientLocking && !orderIsLocking;
    const options = {
      detailData: sheet,
      // empty for an ordinary visit of a patient in care
      hospitalSheetId: hospitalDetail?.id,
      registrationFeeName: visit.state.registrationFeeName,
      registrationSheetId: visit.state.registrationSheetId,
      canBargain: isFree && (isEditing || sheet.isVisited) && !disableAddPrescription,
    };
    // The sheet can change while the page is open, so a copy is needed to compare with. Comparing
    // the sheet with itself would never show a difference.
    const opened = JsonMapper.copy(sheet);
    // `takePriced` serves twice: here it writes unfinished prices into the draft, and below it
    // writes the accepted ones into the sheet.
    const priced = await this.draft.whileWriting(() => pages.chargePreview(options), takePriced);
    if (!priced) return;
    // the front desk may have taken a part of what the total was agreed for
    const isTaken = !visit.sheet.registrationFee && !!registrationFee;
    // A fee taken meanwhile matters only if the total was changed as well: a total of 80 agreed
    // with a fee of 20 no longer fits once that 20 is gone. With an unchanged total the answer is
    // still used.
    const isAgreed = priced.expectedTotalPrice !== opened.expectedTotalPrice;
    if (!areOrdersSame(visit.sheet, opened) || (isTaken && isAgreed)) {
      void Toast.show("医嘱已在别处修改或收费，议价未保留，请重新议价", { warning: true });
      return;
    }
    if (!isEditing) return this.store(priced);
    // the patient's history and his regular fee may have come in meanwhile
    if (priced.registrationFee === registrationFee) priced.registrationFee = visit.sheet.registrationFee;
    else this.fee.settled();
    // With a fee of 20 at the opening, 20 in the answer and 30 on the sheet now, the 30 stays. An
    // answer of 15 is the doctor's own choice and replaces it.
    takePriced(visit.sheet, priced);
    visit.ordersChanged();
  }

  /** Stores the prices agreed for a finished visit, whose sheet is otherwise only read. */
  private async store(priced: OutpatientInvoiceDetail): Promise<void> {
    // The steps depend on their order: the lock is taken before the prices are sent, and the sheet
    // is loaded again only after they are stored, so the page shows the service's own result.
    const { visit } = this;
    const id = priced.id!;
    try {
      await visit.slowStep.run("正在保存", async () => {
        // the cashier waits meanwhile
        await visit.locks.take(PatientOrderLockType.chargeSheet);
        await visit.stored.change(priced, () => OutpatientAgent.putOutpatientAdjustmentPrice(sheetToSend(priced)));
        showSheet(visit, await loadStored(id));
      });
      visit.update();
      void Toast.show("议价已保存", { success: true });
    } catch (error) {
      // After a failure nothing more will be stored, so the cashier needn't wait any longer.
      visit.releaseLocks();
      await tellFailure(visit, "保存失败", error);
    }
  }

  @actionEvent(events._EventPushOrderToPatient)
  async pushToPatient({ chargeSheetId }: events._EventPushOrderToPatient): Promise<void> {
    await pushToPatient(chargeSheetId);
    this.visit.update();
  }

  @actionEvent(events._EventCheckExpressInfo)
  async viewParcel({ formId, companyInfo }: events._EventCheckExpressInfo): Promise<void> {
    const { slowStep } = this.visit;
    try {
      const parcel = await slowStep.run("正在查询", () => OutpatientAgent.getPrescriptionFormLogisticsTrace(formId));
      // The answer may come after the doctor has stopped waiting; then no page opens.
      if (slowStep.isAwaited) await showParcel(parcel, companyInfo?.name);
    } catch (error) {
      await showConfirmDialog("查询失败", errorSummary(error));
    }
  }
}

/**
 * Copies only what bargaining can change, so nothing else in `priced` overwrites newer contents of
 * the sheet. `Object.assign` also copies undefined values, so a total that was withdrawn
 * disappears from the sheet too.
 */
function takePriced(sheet: OutpatientInvoiceDetail, priced: OutpatientInvoiceDetail): void {
  const { registrationFee, expectedTotalPrice, adjustmentFee } = priced;
  Object.assign(sheet, { registrationFee, expectedTotalPrice, adjustmentFee });
  takeBargained(sheet, priced);
}
