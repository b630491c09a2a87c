/*
 * Declares the events of the execution form, one class for each action. A handler is bound to the
 * class itself, so events without data are empty classes and still can't be merged. Those about a
 * group carry the group, and some also what part of it is meant.
 */
import { BlocEvent } from "@/bloc/bloc";
import type { ExecuteEffectGroup } from "../data/execute-records";

export class _EventInit extends BlocEvent {}
export class _EventBack extends BlocEvent {}
export class _EventChangeExecutor extends BlocEvent {}
export class _EventChangeExecuteProduct extends BlocEvent {}
export class _EventSubmitEffectInfo extends BlocEvent {}
export class _EventSaveEffect extends BlocEvent {}
export class _EventUndoEffectInfo extends BlocEvent {}

export class _EventChangeEffectStatus extends BlocEvent {}
export class _EventEffectVisibleForPatient extends BlocEvent {}
export class _EventModifyEffectContent extends BlocEvent {}
export class _EventAddExecuteEffectGroup extends BlocEvent {}

/**
 * Carries the group by reference: handlers edit this very object or look for it by identity, so a
 * copy would have no effect.
 */
abstract class _ExecuteEffectGroup extends BlocEvent {
  constructor(readonly group: ExecuteEffectGroup) {
    super();
  }
}
export class _EventDeleteExecuteEffectGroup extends _ExecuteEffectGroup {}
export class _EventCopyExecuteEffectGroup extends _ExecuteEffectGroup {}
export class _EventUploadImage extends _ExecuteEffectGroup {}
/**
 * `index` is the photo's position in the group's attachments.
 */
export class _EventDeleteImage extends _ExecuteEffectGroup {
  constructor(
    group: ExecuteEffectGroup,
    readonly index: number,
  ) {
    super(group);
  }
}

/** The titles of an effect's texts, in the order of the form. */
export const effectTitles = {
  treatmentMethod: "治疗方法",
  treatmentSite: "治疗部位",
  treatmentResponse: "治疗反应",
  etiologyPathogenesis: "病因病机",
  treatmentResult: "治疗结果",
};
/**
 * Follows the keys of effectTitles. A new key gets its row in the form by itself, but contentOf
 * lists the texts by name and must be extended too.
 */
export type EffectText = keyof typeof effectTitles;

export class _EventModifyEffectText extends _ExecuteEffectGroup {
  constructor(
    group: ExecuteEffectGroup,
    readonly field: EffectText,
  ) {
    super(group);
  }
}

export class _EventChangeNeedHomeCareEffectStatus extends BlocEvent {}
export class _EventModifyHomeCareAddress extends BlocEvent {}
export class _EventModifyHomeCareStartTime extends BlocEvent {}
export class _EventModifyHomeCareEndTime extends BlocEvent {}
