/*
 * Takes a visit from the doctor's tap to the service, either as the whole sheet or as its medical
 * record alone. Finishing goes through a chain of checks, each of which can stop it, then sends
 * the sheet as a new visit or as an update and removes its draft. The actions that store only the
 * record share one saving step, which leaves edited orders in the draft. Both ways compare the
 * sheet with `visit.stored.found` to tell whether anything besides the record has changed.
 */
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { isOn } from "@/data/settings/switches";
import { OutpatientDraftManager } from "../../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { lacksNarcoticPeople } from "../../narcotic-info/narcotic-people";
import { sheetToSend } from "../../orders/copied-forms";
import { refusesAntibiotic } from "../../prescription-editor/bloc/antibiotic-rights";
import { isOpenLine } from "../../utils/expected-prices";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, linesOfForm } from "../../utils/sheet-forms";
import { confirmSignature } from "./ca-signature";
import * as events from "./invoice-events";
import { MedicalRecordCheckDialog } from "./medical-record-check-dialog";
import { NewVisit } from "./new-visit";
import type { OpenVisit } from "./open-visit";
import type { OthersChanges } from "./others-changes";
import { recordTexts, shownRows } from "./record-texts";
import type { RegularFee } from "./regular-fee";
import { lacksAge, missingField, problemOfOrders } from "./sheet-check";
import { asFound, besideRecord, writtenElsewhere } from "./sheet-merge";
import { review, signForRisks } from "./sheet-review";
import { followWithdrawal } from "./sheet-versions";
import { takePastHistory } from "./shown-sheet";
import { tellFailure } from "./stored-sheet";
import type { VisitDraft } from "./visit-draft";
import type { VisitPeople } from "./visit-people";
import { emptied } from "./written-record";

/** The sheet, or its record alone, is checked and sent to the service. */
export class VisitEnd {
  /**
   * One instance serves every attempt to send, so `isStoredAs` is asked of the same object that
   * created the visit.
   */
  private readonly newVisit: NewVisit;

  constructor(
    private readonly visit: OpenVisit,
    private readonly draft: VisitDraft,
    private readonly people: VisitPeople,
    private readonly fee: RegularFee,
    private readonly others: OthersChanges,
  ) {
    this.newVisit = new NewVisit(visit.slowStep);
  }

  /**
   * The order of the steps matters. Naming the people for controlled medicines may change the
   * patient, which takes the fee anew, so it comes before the fee is completed. The antibiotics
   * and the confirmation come after `catchUp`, so they judge the sheet as it will be sent.
   */
  @actionEvent(events._EventFinishTap)
  async finish(): Promise<void> {
    const { visit } = this;
    if (visit.isFinishing) return;
    // while somebody works on the bill, only the medical record can be saved
    if (visit.state.orderIsLocking && visit.sheet.isVisited && !this.isChangedBesideRecord) return this.storeRecord();
    // Nothing is awaited between the test of this flag and setting it, so a second tap can't start
    // a second submission.
    visit.isFinishing = true;
    try {
      if (!this.isComplete() || !(await this.hasNarcoticPeople())) return;
      await this.others.catchUp();
      await this.fee.complete();
      if (await this.hasForbiddenAntibiotic()) return;
      if (await this.isConfirmed()) await this.send();
    } finally {
      // Runs after early returns and errors too; otherwise each later tap would be ignored.
      visit.isFinishing = false;
    }
  }

  private async send(): Promise<void> {
    const { visit } = this;
    // Read before sending, so that the closing message tells a change of a finished visit from a
    // first completion.
    const { isVisited } = visit.sheet;
    // lets the service recognise the sheet if the answer is lost and it is sent again
    visit.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    const sent = sheetToSend(visit.sheet);
    // `hasChanged` is cleared before the draft is removed: `VisitDraft.save` does nothing for an
    // unchanged sheet, so a delayed save can't write the draft again.
    const stored = () => {
      visit.hasChanged = false;
      return this.draft.remove();
    };
    try {
      const finished = await (sent.id
        ? visit.slowStep.complete("正在提交", async () => {
            // `known` is a sheet handed over by `change`; what was written elsewhere is taken from
            // it into the sheet to be sent. Without it, `Object.assign` adds nothing.
            const update = (known?: OutpatientInvoiceDetail) => {
              Object.assign(sent, known && writtenElsewhere(known));
              return OutpatientAgent.updateOutpatientInvoice(sent, stored);
            };
            if (await visit.stored.change(sent, update)) return;
            // When `change` gives no truthy result, the draft is removed and the observers are
            // told from here.
            await stored();
            OutpatientAgent.changeObserver.next(undefined);
          })
        : this.newVisit.create(sent));
      // If the step didn't finish, the page stays open and nothing below claims success.
      if (!finished) return;
      // A sheet with an id had its draft handled in the update above; a sheet without one gets
      // that now.
      if (!sent.id) await stored();
      visit.leave(true);
      void Toast.show(isVisited ? "修改成功" : "接诊完成", { success: true });
      if (!sent.id && !this.newVisit.isStoredAs(sent))
        await showConfirmDialog("提示", "此前提交的接诊单已保存，之后的修改未包含在内，请打开该接诊单补充");
    } catch (error) {
      // A withdrawn visit isn't an ordinary failure: the sheet stays open as a walk-in with its
      // fee taken anew, and the doctor can submit it again. Other errors are told, and the changes
      // of others are followed again.
      if (!(await followWithdrawal(visit.sheet))) {
        await tellFailure(visit, "提交失败", error);
        return this.others.follow();
      }
      visit.state.isWalkIn = true;
      visit.changed();
      await this.fee.take();
      await showConfirmDialog("提交失败", "原就诊单已删除，再次提交时将新建");
    }
  }

  /** Checks the sheet; tells what is missing and marks it on the page. */
  private isComplete(): boolean {
    // Only the first problem is told, in the order patient, doctor, record, orders. With a patient
    // but no doctor, the message asks for the doctor even if the record has gaps too. The record
    // is skipped while the settings are absent or when it can't be edited.
    const { sheet, state, canEditRecord } = this.visit;
    const config = state.outpatientConfig;
    const row =
      config &&
      canEditRecord &&
      missingField(shownRows(recordTexts(config, sheet.medicalRecord), config), config, sheet);
    const [problem, place] = !sheet.patient?.name
      ? ["请选择患者", OutpatientContentRefKey.patient]
      : !sheet.doctorId
        ? ["请选择医生", OutpatientContentRefKey.doctor]
        : row
          ? [`请填写${row.title}`, row.field]
          : [
              problemOfOrders(sheet, state.canCheckWithoutStock, (form) => state.isFormOpen(form)),
              lacksAge(sheet) ? OutpatientContentRefKey.patient : undefined,
            ];
    // Set on success as well, so a passed check takes away the hint of an earlier one.
    state.showErrorHint = !!problem;
    this.visit.scrollTo(place);
    if (problem) void Toast.show(problem, { warning: true });
    return !problem;
  }

  /** Whether the people who take and fetch controlled medicines are named. If not, their page opens again. */
  private async hasNarcoticPeople(): Promise<boolean> {
    if (!lacksNarcoticPeople(this.visit.sheet)) return true;
    const isNamed = await this.people.nameNarcoticPeople();
    if (!isNamed) void Toast.show("请完善精麻处方必填项", { warning: true });
    return isNamed;
  }

  /** Asked again at the end, since another doctor may have been chosen after an antibiotic was added. */
  private async hasForbiddenAntibiotic(): Promise<boolean> {
    const { visit } = this;
    const allowed = await visit.allowedAntibiotics();
    // Lines that aren't open or carry no goods information don't count.
    return formsOf(visit.sheet).some((form) =>
      linesOfForm(form).some(
        (line) => isOpenLine(form, line) && line.goodsInfo && refusesAntibiotic(line.goodsInfo, allowed),
      ),
    );
  }

  /** Asks the doctor to confirm everything that needs a second look. */
  private async isConfirmed(): Promise<boolean> {
    // The questions run from the record to the signature, and the first refusal ends them. With no
    // prescription, only the question about the record is asked.
    const { visit } = this;
    const { sheet, state } = visit;
    const { clinicBasicSetting } = state;
    if (isOn(clinicBasicSetting?.outpatient?.settings?.covid19Detection)) {
      const answer = await MedicalRecordCheckDialog.show({ medicalRecord: sheet.medicalRecord });
      // The positive answer leads back to the record and stops the submission; any other answer
      // goes on.
      if (answer === DialogIndex.positive) {
        visit.scrollTo("chiefComplaint");
        return false;
      }
    }
    // what was confirmed when the visit ended isn't asked again for a change of the record
    if (!OutpatientUtils.hasPrescription(sheet) || (sheet.isVisited && !this.isChangedBesideRecord)) return true;
    // The review comes first because `needDoubleSign` is read only after it. If that is unset and
    // `isEnableCA` is off, a passed review is enough.
    if (!(await visit.slowStep.complete("正在审核处方", () => review(visit)))) return false;
    if (state.needDoubleSign && !(await signForRisks(visit))) return false;
    return !isOn(clinicBasicSetting?.isEnableCA) || confirmSignature(sheet);
  }

  @actionEvent(events._EventSaveMedical)
  async storeRecord(): Promise<void> {
    // `saveRecord` has told any failure itself, so `isMedicalChanged` just stays as it was.
    if (!(await this.saveRecord())) return;
    this.visit.state.isMedicalChanged = false;
    this.visit.update();
    void Toast.show("病历已保存", { success: true });
  }

  @actionEvent(events._EventPreOutpatient)
  async endPreDiagnosis(): Promise<void> {
    // The page is left only after a successful save, so a failure keeps the text in front of the
    // doctor.
    if (!(await this.saveRecord())) return;
    this.visit.leave();
    void Toast.show("预诊已完成", { success: true });
  }

  @actionEvent(events._EventPreOutpatientCancel)
  async cancelPreDiagnosis(): Promise<void> {
    const { visit } = this;
    const answer = await showQueryDialog("确认取消预诊？", "已填写的病历会清空", "取消预诊");
    if (answer !== DialogIndex.positive) return;
    // `emptied` works on a copy, so `before` keeps its contents and can be put back if saving
    // fails.
    const before = visit.sheet.medicalRecord;
    visit.sheet.medicalRecord = emptied(before);
    if (!(await this.saveRecord())) {
      visit.sheet.medicalRecord = before!;
      return;
    }
    visit.state.hasPreDiagnosis = false;
    visit.suggestAgain();
    visit.update();
    // Emptying the record removed the past history as well, so it is taken again. Nothing waits
    // for it.
    void takePastHistory(visit);
    void Toast.show("预诊已取消", { success: true });
  }

  /**
   * `!==` compares contents only as long as `besideRecord` gives a plain value such as a text; two
   * separate objects would always differ.
   */
  private get isChangedBesideRecord(): boolean {
    return besideRecord(this.visit.sheet) !== besideRecord(this.visit.stored.found);
  }

  /** Saves only the medical record, of a visit that the service knows. Other changes stay in the draft. */
  private async saveRecord(): Promise<boolean> {
    const { visit } = this;
    await this.others.catchUp();
    // Read after `catchUp`, so the record is sent as it stands then.
    const { medicalRecord } = visit;
    const { id } = visit.sheet;
    const medicalRecordId = medicalRecord.id ?? "";
    try {
      const saved = await visit.slowStep.run("正在保存", async () => {
        // Everything but the record comes from the sheet as found, so edited orders don't pass as
        // part of this change.
        const sent = Object.assign(asFound(visit.stored.found), { id, medicalRecord });
        await visit.stored.change(sent, () => OutpatientAgent.saveMedicalRecord({ medicalRecordId, medicalRecord }));
        // The record is already stored by now, so a failed reload is ignored and the save still
        // counts.
        const stored = id && (await OutpatientAgent.getOutpatientInvoiceDetail(id).catchIgnore());
        if (stored) visit.stored.opened(stored);
        return true;
      });
      if (!saved) return false;
      // If the doctor edited the record and also added a medicine, this stays true and the draft
      // is kept for the medicine. With only the record edited, it becomes false and the draft
      // goes.
      visit.hasChanged = this.isChangedBesideRecord;
      if (!visit.hasChanged) await this.draft.remove();
      return true;
    } catch (error) {
      await tellFailure(visit, "保存失败", error);
      return false;
    }
  }
}
