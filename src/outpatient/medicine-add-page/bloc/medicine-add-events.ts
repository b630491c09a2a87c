/*
 * Defines the messages between the editor's requests and its handlers. The abstract bases fix what
 * an event carries: nothing, a value, a group, a line, or one of these with a value. The concrete
 * classes add no members, so their identity is what selects a handler through `actionEvent`.
 * Classes on the same base have the same shape and the compiler accepts one for the other, so a
 * mix-up shows only at run time.
 */
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { BlocEvent } from "@/bloc/bloc";
import type { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { MedicineAddGroup } from "../../data/medicine-usage-params";

// What can happen in the editor. Views call the BLoC's requests, which raise these.

export abstract class _Event extends BlocEvent {}

/**
 * For changes that concern the prescription or the search as a whole, so neither group nor goods
 * is named.
 */
abstract class ValueEvent<Value> extends _Event {
  constructor(readonly value: Value) {
    super();
  }
}

abstract class GroupEvent extends _Event {
  constructor(readonly group: MedicineAddGroup) {
    super();
  }
}

/**
 * For a usage that the lines of a group share, such as the days of an infusion.
 */
abstract class GroupValueEvent<Value> extends _Event {
  constructor(
    readonly group: MedicineAddGroup,
    readonly value: Value,
  ) {
    super();
  }
}

/**
 * A line is named by group and goods together, because usages are kept per group in `inputUsages`.
 * Exported, as handlers also use it as a parameter type.
 */
export abstract class LineEvent extends _Event {
  constructor(
    readonly group: MedicineAddGroup,
    readonly medicine: GoodsInfo,
  ) {
    super();
  }
}

/**
 * Repeats the two fields of `LineEvent` instead of extending it, so `instanceof LineEvent` does
 * not hold for these events.
 */
abstract class LineValueEvent<Value> extends _Event {
  constructor(
    readonly group: MedicineAddGroup,
    readonly medicine: GoodsInfo,
    readonly value: Value,
  ) {
    super();
  }
}

// ------------------------------------------------------------ the editor

export class _EventInit extends _Event {}
export class _EventUpdate extends _Event {}
export class _EventSubmit extends _Event {}
export class _EventBackPage extends _Event {}
export class _EventCopyTemplate extends _Event {}
export class _EventSaveTemplate extends _Event {}
export class _EventChangeArrangement extends _Event {}

// ------------------------------------------------------------ search

export class _EventSearchGoods extends ValueEvent<string> {}
/**
 * Carries the input itself, not its text, so that it can be focused again later.
 */
export class _EventCacheSearchInput extends ValueEvent<KivTextInput> {}
export class _EventContinueSearch extends ValueEvent<boolean> {}

// ------------------------------------------------------------ lines and groups

export class _EventAddSelectList extends ValueEvent<GoodsInfo> {}
/**
 * Raised for herbs too; the request fills in the herbal group.
 */
export class _EventAddMedicinePrescription extends LineEvent {}
export class _EventDeleteMedicine extends LineEvent {}
export class _EventFocusItem extends LineEvent {}
/**
 * No payload: the handler creates the group itself.
 */
export class _EventAddMedicineGroup extends _Event {}
export class _EventDeleteGroup extends GroupEvent {}
export class _EventModifyEditGroupState extends ValueEvent<boolean> {}
/**
 * `group` is where the line is now. The target is not part of the event, because the handler asks
 * for it.
 */
export class _EventUpdateWesternMedicineGroupIndex extends LineEvent {}
/**
 * Concerns the numbered groups together, so it names none.
 */
export class _EventDeleteWesternMedicineGroupIndex extends _Event {}

// ------------------------------------------------------------ usage of a line

export class _EventUpdateWesternMedicineUsage extends LineValueEvent<string> {}
export class _EventUpdateWesternMedicineFreq extends LineValueEvent<string> {}
export class _EventUpdateWesternDosageCount extends LineValueEvent<number> {}
export class _EventUpdateDosageUnit extends LineValueEvent<string> {}
export class _EventUpdateWesternMedicineDays extends LineValueEvent<number> {}
/**
 * The empty text means that the doctor cleared the field, which differs from an amount of 0.
 */
export class _EventUpdateWesternAmountUnitCount extends LineValueEvent<number | ""> {}
export class _EventUpdateWesternAmountUnit extends LineValueEvent<string> {}
export class _EventUpdateWesternRemark extends LineValueEvent<string> {}
export class _EventDeleteWesternRemark extends LineEvent {}
export class _EventUpdateWesternMedicineAst extends LineValueEvent<number | undefined> {}

// ------------------------------------------------------------ usage of an infusion

export class _EventSelectInfusionPrescriptionUsage extends GroupValueEvent<string> {}
export class _EventSelectInfusionPrescriptionFreq extends GroupValueEvent<string> {}
export class _EventUpdateInfusionPrescriptionDays extends GroupValueEvent<number> {}
export class _EventUpdateInfusionPrescriptionIvgtt extends GroupValueEvent<number> {}

// ------------------------------------------------------------ herbs

export class _EventUpdateChineseMedicineAmount extends LineValueEvent<number | ""> {}
export class _EventSelectChineseMedicineBoilMethod extends LineEvent {}

/**
 * How many doses are made of the herbs, for instance 5; the amount of a herb is given per dose.
 */
export class _EventUpdateChinesePrescriptionDosageAmount extends ValueEvent<number> {}
/** The whole usage, at one of its tabs. */
export class _EventAddChineseMedicineUsage extends ValueEvent<number | undefined> {}
export class _EventChineseMedicineSpecType extends ValueEvent<ChineseMedicineSpecType> {}
export class _EventModifyProcess extends _Event {}

// ------------------------------------------------------------ where it is dispensed, and for whom

export class _EventModifyPharmacyType extends _Event {}
export class _EventUpdateMedicineStateScopedId extends _Event {}
export class _EventSelectAirExpress extends _Event {}
/**
 * The value is the chosen pharmacy as it stands in the clinic's list.
 */
export class _EventModifyMedicinePharmacy extends LineValueEvent<PharmacyListItem> {}
/**
 * Besides marking a line as not charged, the value `default` takes it back to the pharmacy of the
 * clinic's rules.
 */
export class _EventModifyMedicineSelfProvidedStatus extends LineValueEvent<DispensingFormItemsSourceItemType> {}
export class _EventModifyPrescriptionType extends _Event {}

// ------------------------------------------------------------ prices

export class _EventCheckGoodsBatchInfo extends _Event {}
