/*
 * Carries the requests of the editor for external treatments to its handlers, one class for each
 * kind of change. An event only holds data; the handler is found by the class, so an event without
 * fields still says what to do. Line events hold the line object itself, not a copy.
 */
import { BlocEvent } from "@/bloc/bloc";
import type { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { AcuPointsItem, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import type { SearchMode } from "./external-state";

export class _Event extends BlocEvent {}

export class _EventInit extends _Event {}
export class _EventChangeExternalType extends _Event {}
export class _EventSelectPrescriptionLabel extends _Event {}
export class _EventUseTemplate extends _Event {}
export class _EventSaveTemplate extends _Event {}
export class _EventSubmit extends _Event {}
export class _EventBackPage extends _Event {}

export class _EventSearchGoodsList extends _Event {
  constructor(readonly keyword: string) {
    super();
  }
}

export class _EventAddSelectAcuPoint extends _Event {
  constructor(readonly acuPoint: AcuPointsItem) {
    super();
  }
}

/** A herb for a plaster. */
export class _EventAddSelectMedicine extends _Event {
  constructor(readonly medicine: GoodsInfo) {
    super();
  }
}

/** Adds a line for a treatment, or for something used in one. */
export class _EventAddSelectGoods extends _Event {
  constructor(readonly goods: GoodsInfo) {
    super();
  }
}

/**
 * Shared by events that need nothing but the line; abstract, so that a concrete kind has to be
 * dispatched.
 */
abstract class LineEvent extends _Event {
  constructor(readonly formItem: PrescriptionFormItem) {
    super();
  }
}

export class _EventDeleteGoods extends LineEvent {}
export class _EventModifyAcuPointList extends LineEvent {}

export class _EventChangeToAddAcuPoint extends _Event {
  /** missing when searching for the next treatment */
  constructor(
    readonly formItem: PrescriptionFormItem | undefined,
    readonly searchMode: SearchMode,
  ) {
    super();
  }
}

/**
 * Spells undefined out so that a field can be cleared: with { specialRequirement: undefined } the
 * key is present, and Object.assign overwrites the old remark.
 */
export type LineDetails = { [detail in keyof PrescriptionFormItem]?: PrescriptionFormItem[detail] | undefined };

export class _EventChangeGoodsInfo extends _Event {
  constructor(
    readonly formItem: PrescriptionFormItem,
    readonly details: LineDetails,
  ) {
    super();
  }
}

/**
 * The count is the text as typed; the handler turns it into a number.
 */
export class _EventModifyMedicineUnitCount extends _Event {
  constructor(
    readonly externalGoodsItem: ExternalGoodsItem,
    readonly count: string,
  ) {
    super();
  }
}
