/*
 * Defines the messages that carry a request from the editor's views to the code that handles it. A
 * request method of the BLoC puts its arguments into an event, and the handler is found by the
 * event's class, so most classes here add nothing but their identity. Shared bases hold the
 * payload: one value, one line of the prescription, or a line together with a value. The fields
 * are readonly but hold references, so an event has the caller's own line and not a copy.
 */
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { BlocEvent } from "@/bloc/bloc";
import type { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type {
  InfusionPrescriptionUsage,
  PrescriptionChineseForm,
  PrescriptionFormItem,
} from "@/outpatient/data/prescription/prescription-forms";

// What can happen in the editor. Views call the BLoC's requests, which raise these.

/** How herbs are taken, as texts of the option lists. */
export type ChineseUsage = Pick<
  PrescriptionChineseForm,
  "usage" | "dailyDosage" | "freq" | "usageLevel" | "usageDays" | "requirement"
>;

/** The changed fields of an infusion, which all its lines have in common. */
export type InfusionChange = {
  /**
   * A change names just the fields it is about: { days: 3 } leaves out usage, freq and ivgtt. The
   * explicit undefined also lets a sender pass a key without a value, even if the compiler is set
   * to tell that from a missing key.
   */
  [field in "usage" | "freq" | "days" | "ivgtt"]?: InfusionPrescriptionUsage[field] | undefined;
};

export abstract class _Event extends BlocEvent {}

/**
 * Each subclass fixes `Value`, so its handler reads `value` with the right type and needs no cast.
 */
abstract class ValueEvent<Value> extends _Event {
  constructor(readonly value: Value) {
    super();
  }
}

export abstract class BaseUpdateMedicineEvent extends _Event {
  constructor(readonly formItem: PrescriptionFormItem) {
    super();
  }
}

/**
 * `formItem` is a plain parameter here because the base class already declares and sets that
 * field; `value` is the one field added.
 */
abstract class BaseEditMedicineUsageEvent<Value> extends BaseUpdateMedicineEvent {
  constructor(
    formItem: PrescriptionFormItem,
    readonly value: Value,
  ) {
    super(formItem);
  }
}

// ------------------------------------------------------------ the editor

export class _EventInit extends _Event {}
/**
 * The type checker compares structure alone, so events without fields are interchangeable to it.
 * Raising the wrong one of them compiles, and shows only when the wrong handler runs.
 */
export class _EventSubmit extends _Event {}
export class _EventBackPage extends _Event {}
export class _EventCopyTemplate extends _Event {}
export class _EventSaveTemplate extends _Event {}
export class _EventChangeArrangement extends _Event {}

// ------------------------------------------------------------ search

export class _EventSearchGoods extends ValueEvent<string> {}
export class _EventChineseSwitchType extends _Event {}
export class _EventCacheSearchInput extends ValueEvent<KivTextInput> {}
export class _EventContinueSearch extends ValueEvent<boolean> {}

// ------------------------------------------------------------ lines and groups

export class _EventAddMedicinePrescription extends _Event {
  /**
   * Takes a goods record and not a line, because the line doesn't exist yet. `group` stays
   * undefined if the sender names no group.
   */
  constructor(
    readonly goodsInfo: GoodsInfo,
    readonly group?: number,
  ) {
    super();
  }
}
export class _EventDeleteMedicine extends BaseUpdateMedicineEvent {}
export class _EventFocusItem extends BaseUpdateMedicineEvent {}
export class _EventAddMedicineGroup extends _Event {}
/**
 * A group is identified by its number, the `groupId` of its lines, whereas a line is passed as the
 * object itself.
 */
export class _EventDeleteGroup extends ValueEvent<number> {}
export class _EventModifyEditGroupState extends ValueEvent<boolean> {}
export class _EventUpdateWesternMedicineGroupIndex extends BaseUpdateMedicineEvent {}
export class _EventDeleteWesternMedicineGroupIndex extends _Event {}

// ------------------------------------------------------------ usage of a line

export class _EventUpdateWesternMedicineUsage extends BaseEditMedicineUsageEvent<string> {}
export class _EventUpdateWesternMedicineFreq extends BaseEditMedicineUsageEvent<string> {}
/**
 * The count travels as text, so the type also admits an empty or half-typed one such as "1."; the
 * event itself doesn't check or convert it.
 */
export class _EventUpdateWesternDosageCount extends BaseEditMedicineUsageEvent<string> {}
export class _EventUpdateDosageUnit extends BaseEditMedicineUsageEvent<string> {}
export class _EventUpdateWesternMedicineDays extends BaseEditMedicineUsageEvent<string> {}
export class _EventUpdateWesternAmountUnitCount extends BaseEditMedicineUsageEvent<string> {}
export class _EventUpdateWesternAmountUnit extends BaseEditMedicineUsageEvent<string> {}
export class _EventUpdateWesternRemark extends BaseEditMedicineUsageEvent<string> {}
export class _EventDeleteWesternRemark extends BaseUpdateMedicineEvent {}
/**
 * Undefined is one of the possible values here, not an omitted argument: the constructor still
 * requires it to be passed.
 */
export class _EventUpdateWesternMedicineAst extends BaseEditMedicineUsageEvent<number | undefined> {}
export class _EventModifyEditMedicineUsage extends BaseUpdateMedicineEvent {}
export class _EventModifyInfusionGroupUsage extends ValueEvent<number> {}
/**
 * Refers to the infusion by number and not through one of its lines, so it can also describe a
 * change to an infusion that has no lines yet.
 */
export class _EventUpdateInfusionPrescriptionUsage extends _Event {
  constructor(
    readonly groupId: number,
    readonly change: InfusionChange,
  ) {
    super();
  }
}

// ------------------------------------------------------------ herbs

export class _EventUpdateChineseMedicineAmount extends BaseEditMedicineUsageEvent<string> {}
export class _EventSelectChineseMedicineBoilMethod extends BaseUpdateMedicineEvent {}
export class _EventSelectChinesePrescriptionUsage extends ValueEvent<ChineseUsage> {}
/**
 * Already a number, unlike the amount of a single herb, which comes as text.
 */
export class _EventUpdateChinesePrescriptionDosageAmount extends ValueEvent<number> {}
/** Opens the dialog for the whole usage at one of its tabs. */
export class _EventAddChineseMedicineUsage extends ValueEvent<number | undefined> {}
export class _EventModifyProcess extends _Event {}
export class _EventChineseMedicineSpecType extends ValueEvent<ChineseMedicineSpecType> {}
export class _EventSelectChineseGranuleOptions extends _Event {}

// ------------------------------------------------------------ where it is dispensed, and for whom

export class _EventModifyPharmacyType extends _Event {}
export class _EventUpdateMedicineStateScopedId extends _Event {}
export class _EventSelectAirExpress extends _Event {}
export class _EventModifyMedicinePharmacy extends BaseEditMedicineUsageEvent<PharmacyListItem> {}
/**
 * Carries a source type and not a true or false, so a handler has to compare it with the enum's
 * members.
 */
export class _EventModifyMedicineSelfProvidedStatus extends BaseEditMedicineUsageEvent<DispensingFormItemsSourceItemType> {}
export class _EventModifyPrescriptionType extends _Event {}
export class _EventCheckGoodsBatchInfo extends _Event {}

// ------------------------------------------------------------ prices

/** In percent of the price. */
export class _EventAdjustDiscount extends BaseEditMedicineUsageEvent<number> {}
/** Without a value, removes the bargained price. */
export class _EventAdjustTotalPrice extends BaseEditMedicineUsageEvent<number | undefined> {}
