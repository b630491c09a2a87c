import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { MedicineAddGroup, MedicineUsageParams } from "../../data/medicine-usage-params";
import type { ChinesePrescriptionProcessingInfoRsp } from "../../data/prescription-forms";
import * as events from "./medicine-add-events";
import { UsageBloc } from "./usage-bloc";

export { ScrollToFocusItemState, State } from "./medicine-add-state";

export interface MedicineAddOptions {
  medicineUsageParams: MedicineUsageParams;
  /** whose goods are searched; absent: the current clinic */
  searchClinicId?: string | undefined;
  /** decides which pharmacy dispenses a medicine */
  departmentId?: string | undefined;
  /** how the herbs are processed */
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;
}

/** Edits the lines of one prescription: western medicines, infusions or herbs. */
export class MedicineAddPageBloc extends UsageBloc {
  constructor(protected readonly options: MedicineAddOptions) {
    super();
    void this.dispatch(new events._EventInit());
  }

  /** Closes the editor with a `MedicineUsageInput`. */
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }
  /** Leaves the editor without a result; asks first when something was changed. */
  requestBackPage(): void {
    void this.dispatch(new events._EventBackPage());
  }
  /** Has a template chosen, and adds its lines. */
  requestCopyTemplate(): void {
    void this.dispatch(new events._EventCopyTemplate());
  }
  requestSaveTemplate(): void {
    void this.dispatch(new events._EventSaveTemplate());
  }
  requestChangeArrangement(): void {
    void this.dispatch(new events._EventChangeArrangement());
  }

  // ------------------------------------------------------------ the search for herbs

  requestSearchGoods(keyword: string): void {
    void this.dispatch(new events._EventSearchGoods(keyword));
  }
  /** Searches for granules in place of pieces, or the other way round. */
  requestChineseSwitchType(): void {
    void this.dispatch(new events._EventChineseSwitchType());
  }
  /** The input gets the focus whenever the next goods can be added. */
  requestCacheSearchInput(searchInput: KivTextInput): void {
    void this.dispatch(new events._EventCacheSearchInput(searchInput));
  }
  /** Shows the search field. */
  requestAddChineseMedicine(): void {
    void this.dispatch(new events._EventAddChineseMedicine());
  }
  /** The amount of a herb has been confirmed; `focus`: the next one is searched for. */
  requestContinueSearch(focus: boolean): void {
    void this.dispatch(new events._EventContinueSearch(focus));
  }

  // ------------------------------------------------------------ lines and groups

  /** Adds a herb. */
  requestAddSelectList(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventAddSelectList(medicine));
  }
  /** Adds a western medicine, or one of an infusion. */
  requestAddMedicinePrescription(medicine: GoodsInfo, group: MedicineAddGroup): void {
    void this.dispatch(new events._EventAddMedicinePrescription(group, medicine));
  }
  /** The group is that of the herbs when none is given. */
  requestDeleteMedicine(group: MedicineAddGroup | undefined, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventDeleteMedicine(group ?? this.herbs, medicine));
  }
  requestFocusItem(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventFocusItem(group, medicine));
  }
  /** Adds an infusion. */
  requestAddMedicineGroup(): void {
    void this.dispatch(new events._EventAddMedicineGroup());
  }
  requestDeleteGroup(group: MedicineAddGroup): void {
    void this.dispatch(new events._EventDeleteGroup(group));
  }
  /** `status`: western lines can be put into groups. */
  requestModifyEditGroupState(status: boolean): void {
    void this.dispatch(new events._EventModifyEditGroupState(status));
  }
  /** Asks to which group a western line belongs. */
  requestUpdateWesternMedicineGroupIndex(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventUpdateWesternMedicineGroupIndex(group, medicine));
  }
  /** Takes all western lines out of their groups. */
  requestDeleteWesternMedicineGroupIndex(): void {
    void this.dispatch(new events._EventDeleteWesternMedicineGroupIndex());
  }
}
