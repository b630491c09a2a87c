import { firstValueFrom } from "rxjs";
import { isOnTop } from "@/base-ui/navigator/close-page-of";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { actionEvent } from "@/bloc/bloc";
import { delayed } from "@/common-base-module/async";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import * as events from "./editor-events";
import type { OpenPrescription } from "./open-prescription";

/** The search for herbs, and the field that finds the next goods. */
export class SearchField {
  constructor(private readonly prescription: OpenPrescription) {}

  @actionEvent(events._EventSearchGoods)
  search({ value }: events._EventSearchGoods): void {
    const { state } = this.prescription;
    state.keyword = value;
    // with several pharmacies, the next search is for the prescription's own kind of herbs again
    if (!value && state.pharmacyInfoConfig?.isOpenMultiplePharmacy)
      state.searchSpecType = state.chineseMedicineSpecType;
    this.prescription.search.again();
  }

  @actionEvent(events._EventChineseSwitchType)
  searchOtherKind(): void {
    const { state } = this.prescription;
    const { chinesePiece, chineseGranule } = ChineseMedicineSpecType;
    state.searchSpecType = state.searchSpecType === chinesePiece ? chineseGranule : chinesePiece;
    this.prescription.search.again();
  }

  @actionEvent(events._EventCacheSearchInput)
  takeField({ value }: events._EventCacheSearchInput): void {
    this.prescription.searchInput = value;
  }

  @actionEvent(events._EventContinueSearch)
  async goOn({ value: focus }: events._EventContinueSearch): Promise<void> {
    const { prescription } = this;
    Object.assign(prescription.state, { currentFocusItem: undefined, pendingActiveFocusItem: undefined });
    prescription.update();
    // wait, because the line's field loses the focus first, perhaps to another field
    await firstValueFrom(delayed(100));
    if (focus && isOnTop(prescription) && !focusedInput.current) prescription.searchInput?.focus();
  }
}
