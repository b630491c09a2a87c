/*
 * Runs the editing of a goods: each request dispatches an event, and its handler changes the goods
 * in the inner state and emits a copy of that state. Typed input, choices from sheets and the
 * result of the insurance search all end in `edit`, which applies the changes, adjusts the members
 * that depend on them and publishes once. A subclass supplies the state and the `follow` hook, and
 * it has to call `loadOptions` itself.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { SheBaoPayModeEnum } from "@/data/goods/goods-codes";
import { GoodsInfoShebao } from "@/data/goods/goods-records";
import { followRetailPrice, retailPriceOf } from "@/data/goods/member-discounts";
import { userCenter } from "@/user-center/user-center";
import { InventoryGoodsAgent } from "../data/inventory-goods-agent";
import { SheBaoSearchNationalCodeSearchPage } from "../search/shebao-national-code-search-page";
import { faultsOf, markupFault } from "./archive-checks";
import { type ChoiceName, choices } from "./archive-choices";
import { defaultTaxRates, type GoodsChanges, SpecType } from "./archive-rules";
import type { ArchiveState } from "./archive-state";

const feeTypesOfGoods = 1;

class _EventEdit extends BlocEvent {
  constructor(readonly changes: GoodsChanges) {
    super();
  }
}
class _EventChoose extends BlocEvent {
  constructor(readonly choice: ChoiceName) {
    super();
  }
}
class _EventUpdateMedicineSheBaoCode extends BlocEvent {}
class _EventCheckPriceModeRange extends BlocEvent {}
class _EventLeave extends BlocEvent {}

/** Edits the data of a goods. The subclasses load and save it. */
export abstract class ArchiveBloc<S extends ArchiveState> extends Bloc<S> {
  /**
   * Handlers change this object directly. Listeners learn of a change only when a copy is emitted.
   */
  protected abstract readonly innerState: S;

  /** Updates other members that depend on these changes, which are already made. */
  protected abstract follow(changes: GoodsChanges): void;

  initialState(): S {
    return this.innerState.clone() as S;
  }

  requestEdit(changes: GoodsChanges): Promise<void> {
    return this.dispatch(new _EventEdit(changes));
  }
  requestChoose(choice: ChoiceName): Promise<void> {
    return this.dispatch(new _EventChoose(choice));
  }
  /**
   * Scanning is treated as a choice, so the barcode takes the same way through `edit` as typed
   * input.
   */
  requestScanQRCode(): Promise<void> {
    return this.requestChoose("barCode");
  }
  requestSelectMarkupRate(priceMakeupPercent: number): Promise<void> {
    return this.requestEdit({ priceMakeupPercent });
  }
  /** Checks the percentage after the user has entered it. */
  requestCheckPriceModeRange(): Promise<void> {
    return this.dispatch(new _EventCheckPriceModeRange());
  }
  requestUpdateMedicineSheBaoCode(): Promise<void> {
    return this.dispatch(new _EventUpdateMedicineSheBaoCode());
  }
  requestLeave(): Promise<void> {
    return this.dispatch(new _EventLeave());
  }

  /** Checks all rows. If something is wrong, shows the reason and scrolls to the row. */
  validateForm(): boolean {
    const state = this.innerState;
    const { goodsInfo } = state;
    // A unit without a value means nothing, so it is dropped before the checks. A value of 0
    // counts as none.
    if (!goodsInfo.dddOfAntibiotic) goodsInfo.unitOfAntibiotic = undefined;
    // Only the first fault is announced. If the name and the package unit are both missing, the
    // toast speaks of the name, while `showErrorHint` lets the form mark both rows.
    const [fault] = faultsOf(state);
    if (!fault) return true;
    state.showErrorHint = true;
    state.focusKey = fault.row;
    void Toast.show(fault.message, { warning: true });
    // `focusKey` must be set by now, because the form reads it from the current state when it
    // scrolls.
    this.emitState(state.scrollingCopy() as S);
    return false;
  }

  update(): void {
    this.emitState(this.innerState.clone() as S);
  }

  /** Loads the lists of choices. The form also works without them. */
  protected async loadOptions(): Promise<void> {
    const state = this.innerState;
    // The requests run side by side. The defaults turn a missing list into an empty one, so the
    // filter below has something to work on. Nothing is emitted here, so the caller has to publish
    // the lists, for instance with `update`.
    const [config, feeTypes = [], tags = []] = await Promise.all([
      userCenter.getInventoryChainConfig().catchIgnore(),
      GoodsAgent.getGoodsFeeTypeList({ scopeId: feeTypesOfGoods }).catchIgnore(),
      InventoryGoodsAgent.getGoodsTagTypes().catchIgnore(),
      // tells whether granules are shown with the equal quantity of herbs
      userCenter.getClinicChainBasicConfig(),
    ]);
    state.pharmacyInfoConfig = config;
    state.feeTypesList = feeTypes.filter(({ disable }) => !disable);
    state.list = tags;
  }

  /**
   * Neither publishes nor adjusts dependent members. Object.assign also copies undefined, which is
   * how a member is cleared.
   */
  protected set(changes: GoodsChanges): void {
    Object.assign(this.innerState.goodsInfo, changes);
  }

  /**
   * The order matters: the former retail price is read before the goods changes, the dependent
   * members follow, and `followRetailPrice` comes last because it needs both the former price and
   * the finished goods.
   */
  protected edit(changes: GoodsChanges): void {
    const state = this.innerState;
    // Checked here and not in the request methods, so it also covers a choice whose sheet was
    // still open when editing became forbidden.
    if (!state.canEdit) return;
    const formerPrice = retailPriceOf(state.goodsInfo);
    this.set(changes);
    if (changes.isSell === 0) this.set({ dismounting: 0 });
    if (changes.specType === SpecType.dose)
      this.set({ componentContentNum: undefined, componentContentUnit: undefined });
    // `in` tells clearing from not touching: { antibiotic: undefined } drops the dose too, while {
    // name: "x" } leaves it alone.
    if ("antibiotic" in changes && changes.antibiotic === undefined) this.set({ dddOfAntibiotic: undefined });
    // The rates are worked out from the goods, so the new setting must already be in it.
    if ("defaultInOutTax" in changes) this.set(defaultTaxRates(state.goodsInfo, state.inOutTaxList));
    this.follow(changes);
    followRetailPrice(state.goodsInfo, formerPrice);
    this.update();
  }

  @actionEvent(_EventEdit)
  protected _mapEventEdit({ changes }: _EventEdit): void {
    this.edit(changes);
  }

  @actionEvent(_EventChoose)
  protected async _mapEventChoose({ choice }: _EventChoose): Promise<void> {
    const changes = await choices[choice](this.innerState);
    // Only the chosen members are written, so other edits made while the sheet was open survive.
    // Without a choice nothing is emitted.
    if (changes) this.edit(changes);
  }

  @actionEvent(_EventUpdateMedicineSheBaoCode)
  protected async _mapEventUpdateMedicineSheBaoCode(): Promise<void> {
    const { goodsInfo: goods } = this.innerState;
    const entry = await SheBaoSearchNationalCodeSearchPage.show({
      goodsType: goods.type,
      goodsSubType: goods.subType,
      name: goods.medicineCadn || goods.name,
      shebaoCode: goods.shebao?.nationalCode,
    });
    if (!entry) return;
    this.innerState.sheBaoCodeSearchGoodsSelectItem = entry;
    const { shebaoCode: nationalCode, shebaoCodeId: nationalCodeId, standardCode, medicalFeeGrade, priceLimit } = entry;
    const match = { nationalCode, nationalCodeId, standardCode, medicalFeeGrade, priceLimit, isDummy: 0 };
    // The entry is laid over the former insurance data in a new object. Its undefined values are
    // copied too, so the price limit of the former code doesn't linger if the new code has none. A
    // pay mode that was already chosen is kept.
    this.edit({
      shebao: Object.assign(new GoodsInfoShebao(), goods.shebao, match),
      shebaoPayMode: goods.shebaoPayMode ?? SheBaoPayModeEnum.OVERALL,
    });
  }

  @actionEvent(_EventCheckPriceModeRange)
  protected _mapEventCheckPriceModeRange(): void {
    const state = this.innerState;
    // An empty percentage isn't marked yet. `markupFault` counts it as 0, which would fail under a
    // minimum of 10 before the user has entered anything.
    if (state.goodsInfo.priceMakeupPercent !== undefined && markupFault(state)) state.showErrorHint = true;
    this.update();
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChanged;
  }

  @actionEvent(_EventLeave)
  protected async _mapEventLeave(): Promise<void> {
    const { hasChanged, isUploading } = this.innerState;
    // A request to leave during an upload is dropped, not postponed, so the user has to ask again
    // afterwards.
    if (isUploading) return;
    // The dialog opens only if there are changes. Any answer but the positive one keeps the page
    // open.
    if (hasChanged && (await showQueryDialog("放弃修改？", "填写的资料还没有保存", "放弃")) !== DialogIndex.positive)
      return;
    closePageOf(this);
  }
}
