import { BaseLoadingState } from "@/bloc/base-loading-state";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { Patient } from "@/data/patient/patient";
import type { EmployeeRow } from "@/user-center/staff-records";
import { ExecuteEffectGroup, type ExecuteRecordItem } from "../data/execute-records";
import { ExecuteEffectGroupAddType, NeedHomeCareStatus } from "../data/nurse-codes";
import type { ExecuteEffectParams } from "../data/patient-order-data-agent";
import { chosenItems, type ExecuteProductMap } from "../execute-sheet/execute-choice";

export enum PatientOrderExecutePageMode {
  /** a new execution */
  normal = 0,
  /** what was written down of an earlier one; its items and executors stay */
  modify = 1,
}

export interface ExecuteFormOptions {
  mode?: PatientOrderExecutePageMode | undefined;
  /** what could be executed now, and what of it is chosen */
  executeProductMap?: ExecuteProductMap | undefined;
  /** the execution to modify */
  executeDetailInfo?: ExecuteRecordItem | undefined;
  patient?: Patient | undefined;
  /** The patient is in long-term care, which may be given at home. */
  isHospitalizationSheet?: boolean | undefined;
  /** the sheet's id */
  detailDataId: string;
}

export class State extends BaseLoadingState {
  executors: readonly Pick<EmployeeRow, "id" | "name">[] = [];
  /** Executors and items can be chosen. */
  shouldChange = true;
  executeProductMap: ExecuteProductMap = new Map();
  /** The effect is written down too. */
  effectStatus = false;
  effectVisibleForPatientStatus = false;
  showPatientVisibleSwitch = false;
  effectComment = "";
  executeEffectGroups: readonly ExecuteEffectGroup[] = [];
  /** for each photo on its way, the group that gets it */
  uploadingGroups: readonly ExecuteEffectGroup[] = [];
  needHomeCare = false;
  homeCareAddress = "";
  homeCareStartTime: Date | undefined;
  homeCareEndTime: Date | undefined;
  hasChange = false;

  clone(): State {
    return Object.assign(new State(), this);
  }
}

/** A group was added at the end of the form. */
export class ScrollToGroup extends State {
  static fromState(state: State): ScrollToGroup {
    return Object.assign(new ScrollToGroup(), state);
  }
}

/** The id is stored with the record, so it must not come again after a restart. */
export const newEffectGroup = (): ExecuteEffectGroup =>
  JsonMapper.deserialize(ExecuteEffectGroup, { id: UUIDGen.generate(), __type: ExecuteEffectGroupAddType.fromLocal });

/** The form as it was filled in for an execution. */
export function fieldsOf(record: ExecuteRecordItem): Partial<State> {
  const { effects = [], homeCareAddress = "", homeCareStartTime, homeCareEndTime, executorName: name } = record;
  const { executors = name ? [{ name }] : [] } = record;
  return {
    ...{ executors, homeCareAddress, homeCareStartTime, homeCareEndTime },
    shouldChange: false,
    effectStatus: !!record.needExecuteEffect,
    effectVisibleForPatientStatus: !!record.effectVisibleForPatient,
    effectComment: record.executeEffect ?? "",
    executeEffectGroups: effects.length > 0 ? effects.map((group) => JsonMapper.copy(group)) : [newEffectGroup()],
    needHomeCare: record.needHomeCare === NeedHomeCareStatus.homeCare,
  };
}

/** What a group says, without what makes it this one. */
export function contentOf(group: ExecuteEffectGroup): ExecuteEffectGroup {
  const { treatmentMethod, treatmentSite, treatmentResponse, etiologyPathogenesis, treatmentResult } = group;
  const texts = { treatmentMethod, treatmentSite, treatmentResponse, etiologyPathogenesis, treatmentResult };
  return { ...texts, attachments: [...(group.attachments ?? [])] };
}

export const isFilled = (group: ExecuteEffectGroup): boolean =>
  Object.values(contentOf(group)).some((value) => value?.length);

/** What a switch hides isn't sent. */
export function effectOf(state: State): ExecuteEffectParams {
  const { effectStatus, needHomeCare, homeCareAddress, homeCareStartTime, homeCareEndTime } = state;
  const groups = effectStatus ? state.executeEffectGroups.filter(isFilled) : [];
  return {
    comment: state.effectComment,
    needExecuteEffect: effectStatus,
    effectVisibleForPatient: state.effectVisibleForPatientStatus,
    effects: groups,
    needHomeCare: needHomeCare ? NeedHomeCareStatus.homeCare : NeedHomeCareStatus.none,
    ...(needHomeCare && { homeCareAddress, homeCareStartTime, homeCareEndTime }),
  };
}

/** What the nurse is asked for before the form is sent. */
export function missingOf(state: State): string | undefined {
  if (state.shouldChange && state.executors.length === 0) return "请选择执行人";
  if (state.shouldChange && chosenItems(state.executeProductMap).length === 0) return "请选择执行项目";
  const isUploading = state.executeEffectGroups.some((group) => state.uploadingGroups.includes(group));
  if (state.effectStatus && isUploading) return "图片正在上传，请稍候";
  if (!state.needHomeCare) return undefined;
  if (!state.homeCareAddress) return "请填写上门地址";
  return state.homeCareStartTime && state.homeCareEndTime ? undefined : "请选择上门的开始和结束时间";
}
