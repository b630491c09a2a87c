import { BaseLoadingState } from "@/bloc/base-loading-state";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { bothOnTopOf, listOnTopOf } from "@/common-base-module/merge";
import { UUIDGen } from "@/common-base-module/uuid";
import type { Patient } from "@/data/patient/patient";
import type { EmployeeRow } from "@/user-center/staff-records";
import { ExecuteEffectGroup, type ExecuteRecordItem } from "../data/execute-records";
import { ExecuteEffectGroupAddType, NeedHomeCareStatus } from "../data/nurse-codes";
import type { ExecuteEffectParams } from "../data/patient-order-data-agent";
import { chosenItems, type ExecuteProductMap } from "../execute-sheet/execute-choice";

export enum PatientOrderExecutePageMode {
  /** to record a new execution */
  normal = 0,
  /** to change the texts of an earlier one; items and executors can't be changed */
  modify = 1,
}

export interface ExecuteFormOptions {
  mode?: PatientOrderExecutePageMode | undefined;
  /** the items that can be executed now, and which are chosen */
  executeProductMap?: ExecuteProductMap | undefined;
  /** the execution to change */
  executeDetailInfo?: ExecuteRecordItem | undefined;
  patient?: Patient | undefined;
  /** Whether the patient is in long-term care, which may be given at home. */
  isHospitalizationSheet?: boolean | undefined;
  /** the sheet's id */
  detailDataId: string;
}

export class State extends BaseLoadingState {
  executors: readonly Pick<EmployeeRow, "id" | "name">[] = [];
  /** Whether executors and items can be chosen. */
  shouldChange = true;
  executeProductMap: ExecuteProductMap = new Map();
  /** Whether the effect is described. */
  effectStatus = false;
  effectVisibleForPatientStatus = false;
  showPatientVisibleSwitch = false;
  effectComment = "";
  executeEffectGroups: readonly ExecuteEffectGroup[] = [];
  /** the groups that are waiting for photos, once for each photo */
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

/** Published when a group was added at the end of the form. */
export class ScrollToGroup extends State {
  static fromState(state: State): ScrollToGroup {
    return Object.assign(new ScrollToGroup(), state);
  }
}

/** A new group. Its id is stored with the record, so it has to be unique forever. */
export const newEffectGroup = (): ExecuteEffectGroup =>
  JsonMapper.deserialize(ExecuteEffectGroup, { id: UUIDGen.generate(), __type: ExecuteEffectGroupAddType.fromLocal });

/** Converts an earlier execution to the fields of the form. */
export function fieldsOf(record: ExecuteRecordItem): Partial<State> {
  const { effects = [], homeCareAddress = "", homeCareStartTime, homeCareEndTime, executorName: name } = record;
  const { executors = name ? [{ name }] : [] } = record;
  return {
    executors,
    homeCareAddress,
    homeCareStartTime,
    homeCareEndTime,
    shouldChange: false,
    effectStatus: !!record.needExecuteEffect,
    effectVisibleForPatientStatus: !!record.effectVisibleForPatient,
    effectComment: record.executeEffect ?? "",
    executeEffectGroups: effects.length > 0 ? effects.map((group) => JsonMapper.copy(group)) : [newEffectGroup()],
    needHomeCare: record.needHomeCare === NeedHomeCareStatus.homeCare,
  };
}

/** The content of a group without its id, for copying it. */
export function contentOf(group: ExecuteEffectGroup): ExecuteEffectGroup {
  const { treatmentMethod, treatmentSite, treatmentResponse, etiologyPathogenesis, treatmentResult } = group;
  const texts = { treatmentMethod, treatmentSite, treatmentResponse, etiologyPathogenesis, treatmentResult };
  return { ...texts, attachments: [...(group.attachments ?? [])] };
}

export const isFilled = (group: ExecuteEffectGroup): boolean =>
  Object.values(contentOf(group)).some((value) => value?.length);

/** Converts the effect for the service. Hidden fields aren't sent. */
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

/**
 * The effect of an earlier execution as the nurse has changed it, with what colleagues have stored since she has
 * `opened` it.
 */
export function changedEffect(state: State, opened: ExecuteRecordItem, stored: ExecuteRecordItem): ExecuteEffectParams {
  const asShown = (record: ExecuteRecordItem) => effectOf(Object.assign(new State(), fieldsOf(record)));
  const [theirs, mine, former] = [asShown(stored), effectOf(state), asShown(opened)];
  const names = Object.keys({ ...theirs, ...mine }) as (keyof ExecuteEffectParams)[];
  const isOwn = (name: keyof ExecuteEffectParams) => JSON.stringify(mine[name]) !== JSON.stringify(former[name]);
  const effect: ExecuteEffectParams = Object.fromEntries(
    names.map((name) => [name, (isOwn(name) ? mine : theirs)[name]]),
  );
  const { comment } = bothOnTopOf({ comment: theirs.comment }, { comment: mine.comment }, { comment: former.comment });
  const groups = [theirs, mine, former].map(({ effects = [] }) => effects);
  const effects = listOnTopOf(groups[0]!, groups[1]!, groups[2]!, ({ id }) => id).map((group) => {
    const [known, own, earlier] = groups.map((list) => list.find(({ id }) => id === group.id));
    return known && own && earlier ? bothOnTopOf(known, own, earlier) : group;
  });
  return { ...effect, comment, effects: effect.needExecuteEffect ? effects : [] };
}

/** Tells what is missing before the form can be sent. */
export function missingOf(state: State): string | undefined {
  if (state.shouldChange && state.executors.length === 0) return "请选择执行人";
  if (state.shouldChange && chosenItems(state.executeProductMap).length === 0) return "请选择执行项目";
  const isUploading = state.executeEffectGroups.some((group) => state.uploadingGroups.includes(group));
  if (state.effectStatus && isUploading) return "图片正在上传，请稍候";
  if (!state.needHomeCare) return undefined;
  if (!state.homeCareAddress) return "请填写上门地址";
  return state.homeCareStartTime && state.homeCareEndTime ? undefined : "请选择上门的开始和结束时间";
}
