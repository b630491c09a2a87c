/*
 * Defines the events that the product editor's BLoC handles, with the data they carry. The
 * abstract bases differ in payload: a value, a product, or both; events without data extend _Event
 * directly. A handler is registered for a class through actionEvent, so the class itself says what
 * happened.
 */
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { BlocEvent } from "@/bloc/bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { MedicineAddType } from "../../data/outpatient-constants";

// What can happen in the editor. Views call the BLoC's requests, which raise these.

export abstract class _Event extends BlocEvent {}

/**
 * For events that concern the search or the whole editor and so name no product.
 */
abstract class ValueEvent<Value> extends _Event {
  constructor(readonly value: Value) {
    super();
  }
}

/**
 * The product is passed as an object, not as an id, so that handlers can look up its usage
 * directly.
 */
abstract class ProductEvent extends _Event {
  constructor(readonly medicine: GoodsInfo) {
    super();
  }
}

/**
 * Amounts, dosages and days arrive as text, such as "1.5", and are still to be parsed by the
 * handler.
 */
abstract class ProductValueEvent<Value> extends ProductEvent {
  constructor(
    medicine: GoodsInfo,
    readonly value: Value,
  ) {
    super(medicine);
  }
}

export class _EventInit extends _Event {}
export class _EventSubmit extends _Event {}
export class _EventBackPage extends _Event {}
export class _EventSaveTemplate extends _Event {}
export class _EventCopyTemplate extends _Event {}
export class _EventCheckGoodsBatchInfo extends _Event {}

export class _EventSearchGoods extends ValueEvent<string> {}
export class _EventUpdateSearchFocus extends ValueEvent<boolean> {}
export class _EventUpdateSearchType extends ValueEvent<MedicineAddType> {}
export class _EventReloadData extends _Event {}
export class _EventLoadMoreData extends _Event {}
export class _EventCacheSearchInput extends ValueEvent<KivTextInput> {}
export class _EventContinueSearch extends ValueEvent<boolean> {}

export class _EventAddMedicine extends ProductEvent {}
export class _EventDeleteMedicine extends ProductEvent {}
export class _EventFocusItem extends ProductEvent {}
export class _EventUpdateTreatmentAmount extends ProductValueEvent<string> {}
export class _EventModifyGoodsUnit extends ProductValueEvent<string> {}
export class _EventUpdateProductDailyDosage extends ProductValueEvent<string> {}
export class _EventUpdateProductDays extends ProductValueEvent<string> {}
export class _EventUpdateProductFreq extends ProductValueEvent<string> {}
export class _EventUpdateTreatmentRemark extends ProductValueEvent<string> {}
export class _EventSelectAcupuncturePoints extends ProductEvent {}
export class _EventModifyGoodsToothNos extends ProductValueEvent<number[]> {}
/**
 * The value may be undefined, so a handler can't rely on a pharmacy being given.
 */
export class _EventModifyGoodsPharmacy extends ProductValueEvent<PharmacyListItem | undefined> {}
export class _EventAdjustDiscount extends ProductValueEvent<number> {}
/**
 * Undefined takes the bargained total back, and the line returns to its normal price.
 */
export class _EventAdjustTotalPrice extends ProductValueEvent<number | undefined> {}
/**
 * Carries no product, because one dialog covers all products that somebody carries out.
 */
export class _EventChangeProductDoctorInfo extends _Event {}
