/*
 * Derives the title and the menu of an outpatient sheet from the current state, without changing
 * that state. Each menu entry stands behind its own condition, and entries whose condition fails
 * are dropped at the end, so the order in the list is the order on screen. Without a sheet both
 * the title and the menu are empty.
 */
import { MenuItem } from "@/base-ui/menu/pop-menu";
import { Colors } from "@/theme/colors";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf } from "../../utils/sheet-forms";
import type { State } from "../bloc/invoice-bloc";
import { canAddTo } from "./add-sheet";

/** The actions in the sheet's menu. */
export enum OutpatientMenuItemValue {
  deleteSheet = 1,
  setting = 2,
  preview = 3,
  preDiagnosis = 4,
  pushPayment = 5,
  preDiagnosisCancel = 6,
  visit = 7,
  addPrescription = 8,
  deleteDraft = 9,
}

/** The actions that are possible now. Deleting comes last, away from the thumb. */
export function menuOf(state: State): MenuItem<OutpatientMenuItemValue>[] {
  const { detailData, isEditing, notLockingIsEditing, orderIsLocking } = state;
  if (!detailData) return [];
  const { deleteSheet, deleteDraft, setting, preview, preDiagnosis, preDiagnosisCancel, pushPayment, visit } =
    OutpatientMenuItemValue;
  // An online sheet never counts as waiting here, so it gets no pre-diagnosis and no deletion,
  // whatever its status.
  const isWaiting = detailData.isWaitVisit && detailData.isOnline !== 1;
  const isInQueue = !!detailData.patientOrderId;
  const forms = formsOf(detailData);
  // Without forms a sheet isn't settled, so a visited one still offers payment. With a single form
  // whose chargeStatus is 1 it is settled, and 扫码支付 goes.
  const isSettled =
    forms.length > 0 &&
    !forms.some((form) => OutpatientUtils.canEditWithChargeStatus(form.chargeStatus) || form.isPartChargeFee);
  const danger = { color: Colors.R2 };
  const items: (MenuItem<OutpatientMenuItemValue> | false | undefined)[] = [
    // while editing, the patient would get the bill without the changes
    detailData.isVisited &&
      isInQueue &&
      !isEditing &&
      !isSettled &&
      new MenuItem({ value: pushPayment, text: "扫码支付" }),
    detailData.isVisited && !!detailData.patient?.id && new MenuItem({ value: visit, text: "预约复诊" }),
    state.showTotalPrice && new MenuItem({ value: preview, text: "费用预览" }),
    canAddTo(state) && new MenuItem({ value: OutpatientMenuItemValue.addPrescription, text: "添加处方" }),
    isWaiting && isInQueue && notLockingIsEditing && new MenuItem({ value: preDiagnosis, text: "完成预诊" }),
    isWaiting &&
      isInQueue &&
      notLockingIsEditing &&
      state.hasPreDiagnosis &&
      new MenuItem({ value: preDiagnosisCancel, text: "取消预诊" }),
    notLockingIsEditing && new MenuItem({ value: setting, text: "门诊设置" }),
    isWaiting &&
      isInQueue &&
      !!detailData.draftId &&
      new MenuItem({ value: deleteDraft, text: "删除草稿", textStyle: danger }),
    // only the front desk can cancel a registration
    isWaiting &&
      state.isWalkIn &&
      notLockingIsEditing &&
      !orderIsLocking &&
      new MenuItem({ value: deleteSheet, text: "删除接诊", textStyle: danger }),
  ];
  // A failed condition leaves false or undefined in its place; the menu must get none of these.
  return items.filter((item) => !!item);
}

export function titleOf({ detailData: sheet, isEditing }: State): string {
  if (!sheet) return "";
  // Being online wins over editing, so this check has to come first.
  if (sheet.isOnline === 1) return "网络接诊";
  if (!isEditing) return "门诊单";
  // A local draft counts as a new visit, even when the sheet isn't waiting.
  return sheet.isLocalDraft || sheet.isWaitVisit ? "接诊" : "编辑门诊单";
}
