/*
 * Keeps the state of a goods that is being created and carries it from the defaults of its first
 * type to the saved record. User actions are dispatched as events, whose handlers change the one
 * `innerState` in place. Edits of the goods are completed by `follow`, which derives prices, units
 * and defaults; quantity and cost of a first delivery take their own path and may set prices too.
 * Saving has two ways in: `requestFinishCreate` checks, adds and closes the page, while
 * `requestCreateMedicine` leaves checking, error display and closing to its caller.
 */
import { Subject, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { type GoodsTypeEntry, type GoodsTypeId, goodsTypeIds } from "@/data/goods/goods-types";
import { userCenter } from "@/user-center/user-center";
import { InventoryAgent } from "../../../data/inventory-agent";
import { InventoryGoodsAgent } from "../data/inventory-goods-agent";
import { CreateDirectoryTypeEnum } from "../data/inventory-goods-bean";
import { ArchiveBloc } from "../form/archive-bloc";
import { chooseOption } from "../form/archive-choices";
import {
  defaultFeeType,
  defaultTaxRates,
  type GoodsChanges,
  pricesFromCost,
  twoDecimalPiecePrice,
} from "../form/archive-rules";
import { createGoodsOnce } from "./create-goods-once";
import { type FirstDelivery, State } from "./create-state";
import { changesOfType, typeName, typesOf } from "./goods-kinds";

export interface CreateOptions {
  barcode?: string | undefined;
  /** undefined means a medicine */
  createDirectoryType?: CreateDirectoryTypeEnum | undefined;
}

/** If only one of these was changed, the user can leave without being asked. */
const minorMembers: (keyof GoodsInfo)[] = [
  "typeId",
  "specType",
  "medicineDosageForm",
  "position",
  "feeTypeId",
  "medicineNmpnStartExpiryDate",
  "multiPriceList",
];

class _EventInit extends BlocEvent {}
class _EventUpdateMedicineGoodsTypeId extends BlocEvent {}
class _EventUpdateMedicineSubtype extends BlocEvent {
  constructor(
    readonly subType: GoodsTypeEntry["subType"],
    readonly typeId: GoodsTypeId,
  ) {
    super();
  }
}
class _EventUpdateDelivery extends BlocEvent {
  constructor(readonly changes: FirstDelivery) {
    super();
  }
}
class _EventFinishCreate extends BlocEvent {}

/** Creates a goods, on its own page or while it is scanned into a stock-in order. */
export class InventoryInMedicineCreateViewBloc extends ArchiveBloc<State> {
  protected readonly innerState = new State();
  private readonly _loadCustomTypesTrigger = new Subject<void>();
  private readonly saving = new SureRequest(this);

  constructor({ barcode, createDirectoryType = CreateDirectoryTypeEnum.CreateMedicine }: CreateOptions = {}) {
    super();
    const state = this.innerState;
    state.createDirectoryType = createDirectoryType;
    this.set(changesOfType(state.goodsInfo, typesOf(createDirectoryType)[0]!));
    this.set({ barCode: barcode, isSell: 1, dismounting: 0, priceType: SubClinicPricePriceMode.sellingPrice });
    // A Subject doesn't replay, so this subscription must exist before the init event fires the
    // trigger. `switchMap` drops the reply for an earlier type, and catching inside it keeps the
    // stream alive after a failed load.
    this._loadCustomTypesTrigger
      .pipe(
        switchMap(() =>
          InventoryGoodsAgent.getGoodsSecondaryClassificationCustomTypes(state.goodsInfo.typeId!).catchIgnore(),
        ),
      )
      .subscribe((types) => {
        // A failed load keeps the old list; `secondaryClassification` filters out the rows of
        // other types.
        state.customTypesList = types ?? state.customTypesList;
        this.update();
      })
      .addToDisposableBag(this);
    void this.dispatch(new _EventInit());
  }

  /** Lets the user choose the type. */
  requestUpdateMedicineGoodsTypeId(): Promise<void> {
    return this.dispatch(new _EventUpdateMedicineGoodsTypeId());
  }
  requestUpdateMedicineSubType(subType: GoodsTypeEntry["subType"], typeId: GoodsTypeId): Promise<void> {
    return this.dispatch(new _EventUpdateMedicineSubtype(subType, typeId));
  }
  requestUpdateDelivery(changes: FirstDelivery): Promise<void> {
    return this.dispatch(new _EventUpdateDelivery(changes));
  }
  requestUpdateUseNum(useCount: number | undefined): Promise<void> {
    return this.requestUpdateDelivery({ useCount });
  }
  requestUpdateUseUnit(useUnit: string): Promise<void> {
    return this.requestUpdateDelivery({ useUnit });
  }
  /** Checks, saves and closes the page. */
  requestFinishCreate(): Promise<void> {
    return this.dispatch(new _EventFinishCreate());
  }

  get isSaving(): boolean {
    return this.saving.isRunning;
  }

  /** Only saves. The caller has to call `validateForm` before, and to show errors. */
  async requestCreateMedicine(): Promise<GoodsInfo | undefined> {
    const { goodsInfo } = this.innerState;
    const update = () => this.saving.run("正在保存", () => GoodsAgent.updateGoodsInfo(goodsInfo));
    // An id means that the goods was saved before, so a repeated call changes it instead of adding
    // a twin. The id gets into the state below, with the saved goods.
    const saved = await (goodsInfo.id ? update() : this.create());
    if (!saved) return undefined;
    this.innerState.goodsInfo = saved;
    this.update();
    return saved;
  }

  private async create(): Promise<GoodsInfo | undefined> {
    const created = await createGoodsOnce(this.saving, this.innerState.goodsInfo);
    if (created) InventoryAgent.tellGoodsChange();
    return created;
  }

  /**
   * Expects the changes to be in `goodsInfo` already. The order counts: the piece price is worked
   * out (10 / 3 gives 3.33) before a goods that isn't for sale loses its package price, and the
   * units are read after that.
   */
  protected follow(changes: GoodsChanges): void {
    const state = this.innerState;
    const { goodsInfo } = state;
    // Tests for presence, so a member that is being cleared to undefined counts as changed.
    const has = (...members: (keyof GoodsInfo)[]) => members.some((member) => member in changes);
    if (has("packagePrice", "pieceNum")) goodsInfo.piecePrice = twoDecimalPiecePrice(goodsInfo);
    if (changes.isSell === 0) goodsInfo.packagePrice = undefined;
    if (has("typeId")) this.takeDefaultsOfType();
    const units = goodsInfo.stockInUnits;
    if (has("packageUnit", "pieceUnit") || (state.useUnit && !units.includes(state.useUnit))) state.useUnit = units[0];
    // One minor member exempts the whole change: choosing another type clears many members, yet
    // contains `typeId` and so doesn't set the flag.
    if (!has(...minorMembers)) state.hasChanged = true;
  }

  /**
   * Runs on a change of type and again after loading, when the fee types and tax rates to choose
   * from have arrived.
   */
  private takeDefaultsOfType(): void {
    const { goodsInfo, feeTypesList, inOutTaxList } = this.innerState;
    this.set({ ...defaultFeeType(goodsInfo, feeTypesList), ...defaultTaxRates(goodsInfo, inOutTaxList) });
    this._loadCustomTypesTrigger.next();
  }

  private changeType(entry: GoodsTypeEntry | undefined): void {
    const state = this.innerState;
    // Choosing the current type again must not run `changesOfType`, which would clear members such
    // as the custom type.
    if (!entry || entry.id === state.goodsInfo.typeId) return;
    state.sheBaoCodeSearchGoodsSelectItem = undefined;
    this.edit(changesOfType(state.goodsInfo, entry));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const [clinicConfig] = await Promise.all([userCenter.getClinicConfig().catchIgnore(), this.loadOptions()]);
    if (this.isDisposed) return;
    const { manageTaxRat, medicineInTaxRat: inTaxRat, medicineOutTaxRat: outTaxRat } = clinicConfig ?? {};
    // Must precede `takeDefaultsOfType`, which hands the goods with this flag to
    // `defaultTaxRates`. If the configuration couldn't be loaded, the flag is 1.
    this.set(manageTaxRat ? { defaultInOutTax: 0, inTaxRat, outTaxRat } : { defaultInOutTax: 1 });
    this.takeDefaultsOfType();
    this.update();
  }

  @actionEvent(_EventUpdateMedicineGoodsTypeId)
  protected async _mapEventUpdateMedicineGoodsTypeId(): Promise<void> {
    const { createDirectoryType, goodsInfo, createGoodsTypeSettingItemTitleStr: titles } = this.innerState;
    const types = typesOf(createDirectoryType);
    const current = types.findIndex(({ id }) => id === goodsInfo.typeId);
    const index = await chooseOption(types.map(typeName), current, { title: `请选择${titles.goodsTypeTitle}` });
    // A cancelled sheet gives undefined, and index -1 finds nothing, so the type stays.
    const chosen = types[index ?? -1];
    if (chosen) await this.requestUpdateMedicineSubType(chosen.subType, chosen.id);
  }

  @actionEvent(_EventUpdateMedicineSubtype)
  protected _mapEventUpdateMedicineSubtype({ subType, typeId }: _EventUpdateMedicineSubtype): void {
    // Both codes must match; an unknown pair gives undefined, which `changeType` ignores.
    this.changeType(goodsTypeIds.find((entry) => entry.id === typeId && entry.subType === subType));
  }

  @actionEvent(_EventUpdateDelivery)
  protected _mapEventUpdateDelivery({ changes }: _EventUpdateDelivery): void {
    const state = Object.assign(this.innerState, changes);
    const units = state.goodsInfo.stockInUnits;
    // Switching to the first of several units cuts the quantity to a whole number, 12.7 to 12, and
    // turns a missing one into 0.
    if (units.length > 1 && changes.useUnit === units[0]) state.useCount = Math.trunc(state.useCount ?? 0);
    // The cost refers to the unit, so a change of either recalculates: 2 per piece at 4 pieces a
    // box is 8 per box, and a 12.5% markup makes 9.
    if ("costPrice" in changes || "useUnit" in changes)
      this.set(pricesFromCost(state.goodsInfo, state.costPrice, state.useUnit));
    this.update();
  }

  @actionEvent(_EventFinishCreate)
  protected async _mapEventFinishCreate(): Promise<void> {
    const state = this.innerState;
    // No await stands between this check and setting the flag, so a second tap can't slip in.
    if (state.isUploading || !this.validateForm()) return;
    state.isUploading = true;
    try {
      if (await this.create()) closePageOf(this, true);
    } catch (error) {
      // Not awaited, so `isUploading` is reset while the message is still open.
      void showConfirmDialog("", `添加药品失败:${errorSummary(error)}`);
    } finally {
      state.isUploading = false;
    }
  }
}
