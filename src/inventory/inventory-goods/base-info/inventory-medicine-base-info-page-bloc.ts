/*
 * Loads an existing goods, keeps dependent prices in step while it is edited, and saves it.
 * Requests become events, whose handlers change the inner state; an edit reaches follow, which
 * recalculates what hangs on the changed members. A save that the service refuses because the spec
 * changed leads to a question, and a positive answer sends the same goods again with a force flag.
 * Loading must be complete before edits make sense, since follow and save compare against the
 * loaded goods.
 */
import { failedChange } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { KIVApiError } from "@/net/api-errors";
import { InventoryAgent } from "../../data/inventory-agent";
import { InventoryApiErrorCode } from "../../data/inventory-codes";
import { MedicineSpecChangeDetail } from "../archive/data/archive-records";
import { InventoryGoodsAgent } from "../archive/data/inventory-goods-agent";
import { CreateDirectoryTypeEnum, SheBaoCodeTypeEnum } from "../archive/data/inventory-goods-bean";
import { ArchiveBloc } from "../archive/form/archive-bloc";
import { defaultFeeType, type GoodsChanges } from "../archive/form/archive-rules";
import { pricesWithPiece } from "../price/goods-price-utils";
import { State } from "./base-info-state";
import { MedicineSpecChangeDialog } from "./medicine-spec-change-dialog";

export interface BaseInfoOptions {
  id: string;
  /** the branch whose prices a head office looks at; undefined means the own clinic */
  branchId?: string | undefined;
  /** if true, nothing can be changed */
  disable?: boolean | undefined;
  /** if false, prices can't be changed */
  hasPriceRight?: boolean | undefined;
}

class _EventInit extends BlocEvent {}
class _EventSaveMedicineInfo extends BlocEvent {}
class _EventContinuePutMedicineInfo extends BlocEvent {
  constructor(readonly detail: MedicineSpecChangeDetail) {
    super();
  }
}

/**
 * Material is tested first, and whatever is neither material, goods nor glasses counts as
 * medicine.
 */
function kindOf(goods: GoodsInfo): CreateDirectoryTypeEnum {
  if (goods.isMaterial) return CreateDirectoryTypeEnum.CreateSupplies;
  return goods.isGoods || goods.isGlasses
    ? CreateDirectoryTypeEnum.CreateGoods
    : CreateDirectoryTypeEnum.CreateMedicine;
}

/**
 * Gives a value only for the one refusal that the user can confirm. Any other error yields
 * undefined and is reported as a plain failure.
 */
function specChangeOf(error: unknown): MedicineSpecChangeDetail | undefined {
  const refusal = error instanceof KIVApiError ? error.detail?.error : undefined;
  if (refusal?.code !== InventoryApiErrorCode.goodsSpecChanged) return undefined;
  return JsonMapper.deserialize(MedicineSpecChangeDetail, refusal.detail ?? {});
}

/** Adds the name of the goods' category, because the service may only send its id. */
async function nameCategory(goods: GoodsInfo): Promise<void> {
  const { pharmacologicId, pharmacologicsName } = goods;
  // No request is made if there is no id to look up or the name is already there.
  if (!pharmacologicId || pharmacologicsName) return;
  const { pharmacologicSourceType } = goods.displayPharmacologicSource();
  const medicineCategory = await InventoryGoodsAgent.getMedicineCategories(pharmacologicSourceType);
  goods.pharmacologicsName = goods._pharmacologicDisplay({ medicineCategory, pharmacologicId });
}

/** Shows and edits an existing goods. */
export class InventoryMedicineBaseInfoPageBloc extends ArchiveBloc<State> {
  protected readonly innerState = new State();
  private readonly _goodsId: string;
  private readonly saving = new OneRequest(this);

  constructor({ id, branchId, disable, hasPriceRight = true }: BaseInfoOptions) {
    super();
    this._goodsId = id;
    this.innerState.branchId = branchId;
    this.innerState.canEdit = !disable;
    // The default of true applies only when the option is left out or undefined; an explicit false
    // locks the prices.
    this.innerState.hasPriceRight = hasPriceRight;
    // Set before the first event is handled, so the page doesn't start out looking loaded but
    // empty.
    this.innerState.startLoading();
    void this.requestReload();
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  /** Checks and saves the goods, then closes the page with the saved one. */
  requestSaveMedicineInfo(): Promise<void> {
    return this.dispatch(new _EventSaveMedicineInfo());
  }

  /**
   * Tests with "in" also react to a member that was cleared to undefined, while the truthy test of
   * pieceNum avoids dividing by zero. The chain's piece price comes first because a branch's rules
   * read it: 12.8 for 32 pieces gives 0.4. The reset for isSell comes last so that no earlier step
   * can refill the prices.
   */
  protected follow(changes: GoodsChanges): void {
    const state = this.innerState;
    const { detail } = state;
    // the chain's price of a piece, which limits a branch's price, has to be calculated for the new package too
    if (changes.pieceNum && detail.chainPackagePrice !== undefined)
      detail.chainPiecePrice = Number(KIVUtils.formatPrice(detail.chainPackagePrice / changes.pieceNum));
    // For some goods the piece price also sets the package price: the herb in the tests gets 0.35
    // for both.
    if ("piecePrice" in changes) this.set(pricesWithPiece(state._detail ?? detail, detail.piecePrice));
    // When the rules derive no piece price, the present one is kept.
    if ("packagePrice" in changes || "pieceNum" in changes)
      detail.piecePrice = state.priceRules.derivedPiecePrice() ?? detail.piecePrice;
    // Drops a typed piece price, but a goods without one doesn't gain one here.
    if ("dismounting" in changes && detail.piecePrice !== undefined) detail.piecePrice = this.untypedPiecePrice();
    if ("isSell" in changes) detail.resetPrice();
    state.hasChanged = true;
  }

  /** The price of a piece that the user hasn't entered. The loaded price only fits the loaded package. */
  private untypedPiecePrice(): number | undefined {
    const { detail, _detail } = this.innerState;
    // With a loaded 12.8 for 24 pieces the loaded 0.53 is used; once the package price is 12, the
    // rules derive 0.5 instead.
    const isSamePackage = detail.packagePrice === _detail?.packagePrice && detail.pieceNum === _detail?.pieceNum;
    return (isSamePackage ? _detail?.piecePrice : undefined) ?? this.innerState.priceRules.derivedPiecePrice();
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    state.startLoading();
    this.update();
    try {
      await this.load();
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
  }

  /**
   * Works in two rounds, because the second needs the goods from the first. Reloading replaces
   * goodsInfo and so discards unsaved edits.
   */
  private async load(): Promise<void> {
    const state = this.innerState;
    // Classification and highest cost are optional, so their failure doesn't stop the page; a
    // failure of the goods or of the options does. The options are awaited here because the fee
    // types are needed at the end.
    const [goods, types = [], maxCostInfo] = await Promise.all([
      GoodsAgent.getGoodsInfo(this._goodsId, { clinicId: state.branchId }),
      GoodsAgent.getGoodsClassification().catchIgnore(),
      GoodsAgent.getGoodsInfoMaxCost(this._goodsId).catchIgnore(),
      this.loadOptions(),
    ]);
    if (!goods) throw new Error("商品不存在");
    const { shebao, type: goodsType, subType: goodsSubType } = goods;
    // The first result is skipped, as nameCategory writes into the goods itself. It has to finish
    // before the goods is copied below, so that both copies carry the name. A failed price
    // adjustment request isn't ignored: it fails the load.
    [, state.adjustPriceInfo, state.sheBaoCodeSearchGoodsSelectItem] = await Promise.all([
      nameCategory(goods).catchIgnore(),
      InventoryAgent.getPriceAdjustment(goods),
      shebao?.nationalCode
        ? InventoryGoodsAgent.getSheBaoCodeDetail({
            code: shebao.nationalCode,
            codeId: shebao.nationalCodeId,
            goodsType,
            goodsSubType,
            shebaoCodeType: SheBaoCodeTypeEnum.nationalCode,
          }).catchIgnore()
        : undefined,
    ]);
    state.primaryClassification = types;
    state.maxCostInfo = maxCostInfo;
    state.createDirectoryType = kindOf(goods);
    state._detail = goods;
    // A separate copy takes the edits, so _detail keeps the loaded values for comparison.
    state.goodsInfo = JsonMapper.copy(goods);
    // Comes after goodsInfo is in place, and only fills a gap: a fee type that the goods already
    // has is kept.
    if (!goods.feeTypeId) this.set(defaultFeeType(goods, state.feeTypesList));
  }

  @actionEvent(_EventSaveMedicineInfo)
  protected async _mapEventSaveMedicineInfo(): Promise<void> {
    const { canEdit, isUploading } = this.innerState;
    // A read-only page, a running upload or an invalid form ends the request without sending
    // anything.
    if (canEdit && !isUploading && this.validateForm()) await this.save(false);
  }

  @actionEvent(_EventContinuePutMedicineInfo)
  protected async _mapEventContinuePutMedicineInfo({ detail }: _EventContinuePutMedicineInfo): Promise<void> {
    // Any answer but the positive one leaves the edits in the form and sends nothing.
    if ((await MedicineSpecChangeDialog.show(detail)) === DialogIndex.positive) await this.save(true);
  }

  /** `force` only applies to the changes that the user has confirmed, not to later ones. */
  private async save(force: boolean): Promise<void> {
    const state = this.innerState;
    // Object.assign ignores false, so an unconfirmed save carries no force member at all. The flag
    // goes on a copy and never reaches the edited goods.
    const goods = Object.assign(JsonMapper.copy(state.detail), force && { force });
    state.isUploading = true;
    let specChange: MedicineSpecChangeDetail | undefined;
    try {
      const saved = await this.saving.run("正在保存", () => GoodsAgent.updateGoodsInfo(goods, state._detail));
      // Closes with the service's version of the goods, or with what was sent if none came back.
      closePageOf(this, saved ?? goods);
      void Toast.show("保存成功", { success: true });
    } catch (error) {
      // A spec refusal shows no failure message; it is kept until the upload has ended.
      specChange = specChangeOf(error);
      if (!specChange) void showConfirmDialog(...failedChange("保存失败", error));
    } finally {
      // Reset on failure too, or the next save would be ignored.
      state.isUploading = false;
      InventoryAgent.tellGoodsChange();
    }
    // Asked after the finally block, so the dialog doesn't count as an upload. Awaiting it makes
    // the original save request last until the question and a second save are over.
    if (specChange) await this.dispatch(new _EventContinuePutMedicineInfo(specChange));
  }
}
