import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { UUIDGen } from "@/common-base-module/uuid";
import { countsForSale, HerbMeasure } from "@/data/medicine/herb-amount";
import { userCenter } from "@/user-center/user-center";
import { ChargeFormStatus, ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, type ChargeFormItem } from "../data/charge-records";
import { ChargeInvoicePageBloc } from "../sheet/bloc/charge-invoice-page-bloc";
import { sheetPages as pages } from "../sheet/bloc/sheet-pages";
import { setDoseCount } from "../sheet/bloc/sheet-rules";
import { fixAirPharmacyPrescription } from "../utils/air-pharmacy-orders";
import { ChargeItemModifyUtils } from "../utils/charge-item-modify-utils";
import { calcMinDosageCount } from "../utils/herbal-forms";
import { addMedicinesToChargeInvoice, toDirectChargeMedicineAddInfo } from "../utils/sheet-goods";
import { copyPrescriptions } from "./copy-prescriptions";
import * as events from "./edit-events";
import { editHerbs } from "./edit-herbs";
import { dropOrphanedProcessing, firstUnfilled, resetGoodsPharmacyAndStock } from "./sale-rules";

/** The part of a sale that changes its lines. The cashier enters them himself. */
export abstract class ChargeInvoiceEditViewBloc extends ChargeInvoicePageBloc {
  requestModifyGoodsToothNos(formItem: ChargeFormItem, teeth: number[]): void {
    this.edit(new events._EventModifyGoodsToothNos(formItem, teeth));
  }
  /** Edits the herbs of a formula and its pharmacy. Without `chargeForm`, begins a new formula. */
  requestEditHerbs(chargeForm?: ChargeForm): void {
    this.edit(new events._EventEditHerbs(chargeForm));
  }
  /** Adds an order for an outside pharmacy. */
  requestAddAirPharmacyPrescriptionForm(): void {
    this.edit(new events._EventEditHerbs(undefined, true));
  }
  requestDeleteChargeForm(chargeForm: ChargeForm): void {
    this.edit(new events._EventDeleteChargeForm(chargeForm));
  }

  // ------------------------------------------------------------ goods

  /** The cashier chooses from the whole catalogue, and can change earlier choices. */
  protected override async _mapEventAddNewChargeItem(): Promise<void> {
    const { sheet } = this;
    const medicineInfo = toDirectChargeMedicineAddInfo(sheet, false, HerbMeasure.herb);
    const picked = new Set(medicineInfo.goods.map(({ keyId }) => keyId));
    const lines = sheet.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
    const oldChargeFormItems = lines.filter((item) => picked.has(item.compareKey()));
    const medicines = await pages.pickGoods({
      medicineInfo,
      onDeleteItems: (goods) => ChargeItemModifyUtils.checkDeleteChargeItems([], goods, sheet),
      onPreSave: (goods) => ChargeItemModifyUtils.checkModifyChargeItemsUnitCount([], goods, sheet),
    });
    // the sale may have been loaded again meanwhile
    if (!medicines || sheet !== this.sheet) return;
    const { departmentId } = sheet;
    addMedicinesToChargeInvoice({
      detailData: sheet,
      medicines,
      oldChargeFormItems,
      ...(departmentId && { departmentId }),
    });
    this._medicineChanged();
  }

  /** Shows earlier prescriptions, which can be sold again. */
  protected override async _mapEventShowHistory(): Promise<void> {
    const { patient } = this.sheet;
    const chosen = await pages.history({
      patient: patient!,
      viewOnly: !this.innerState.canEdit,
      hideCopyHistory: true,
    });
    const visit = chosen?.outpatientData;
    const copy = visit && (await this.step("正在加载", () => copyPrescriptions(visit), "复制失败"));
    if (!copy || !this.innerState.canEdit) return;
    const { sheet: detailData } = this;
    for (const { medicines, usageInfo } of copy.picks) {
      addMedicinesToChargeInvoice({
        detailData,
        departmentId: detailData.departmentId,
        medicines,
        copyAddMedicine: true,
      });
      // each copied formula has its own form, which is now the last one
      if (usageInfo && medicines.goods.length > 0) detailData.chargeForms!.at(-1)!.usageInfo = usageInfo;
    }
    this._medicineChanged();
    if (copy.gone.length > 0) void Toast.show(`${copy.gone.join("、")}已停止销售，没有复制`, { warning: true });
  }

  @actionEvent(events._EventModifyGoodsToothNos)
  protected _mapEventModifyGoodsToothNos({ formItem, teeth }: events._EventModifyGoodsToothNos): void {
    formItem.toothNos = teeth;
    this.changed();
  }

  // ------------------------------------------------------------ herbs

  @actionEvent(events._EventEditHerbs)
  protected async _mapEventEditHerbs({ chargeForm, isAirPharmacy }: events._EventEditHerbs): Promise<void> {
    const { sheet } = this;
    const { patient, departmentId } = sheet;
    const form = chargeForm ?? newFormula();
    if (isAirPharmacy) {
      form.sourceFormType = ChargeSourceFormType.airPharmacy;
      // some ways of preparing herbs are only possible for pieces
      for (const specification of ["中药颗粒", "中药饮片"]) {
        if (form.vendorId) break;
        form.specification = specification;
        await this.step("正在加载", () => fixAirPharmacyPrescription(form));
      }
      if (!form.vendorId) return void Toast.show("没有可用的空中药房", { warning: true });
    }
    if (!(await editHerbs(form, { patient, departmentId, showFocus: !chargeForm })) || sheet !== this.sheet) return;
    const others = sheet.chargeForms?.filter((other) => other !== form) ?? [];
    if (!form.chargeFormItems?.length) sheet.chargeForms = others;
    else if (!chargeForm) sheet.chargeForms = [...others, form];
    else setDoseCount(sheet, form, form.doseCount ?? 1);
    this._medicineChanged();
    if (!chargeForm) this.scrollTo(form.compareKey());
  }

  @actionEvent(events._EventDeleteChargeForm)
  protected async _mapEventDeleteChargeForm({ chargeForm }: events._EventDeleteChargeForm): Promise<void> {
    if ((await showQueryDialog("确定删除", "")) !== DialogIndex.positive) return;
    this.sheet.chargeForms = this.sheet.chargeForms?.filter((form) => form !== chargeForm);
    this._medicineChanged();
  }

  // ------------------------------------------------------------ the whole sale

  protected override _medicineChanged(): void {
    dropOrphanedProcessing(this.sheet);
    super._medicineChanged();
  }

  protected override countsOf(item: ChargeFormItem, unitCount: number): ReturnType<typeof countsForSale> {
    return countsForSale(item.goodsInfo, unitCount);
  }

  protected override async isReadyToCharge(): Promise<boolean> {
    const lines = this.sheet.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
    // the nurse station may have carried out more than is charged now
    return (await ChargeItemModifyUtils.checkModifyChargeItemsUnitCount(lines)) && super.isReadyToCharge();
  }

  /** The pharmacy of goods may depend on the department, and prices may depend on the doctor. */
  protected override async _mapEventChangeChargeDoctor(): Promise<void> {
    const { departmentId, doctorId } = this.sheet;
    await super._mapEventChangeChargeDoctor();
    const { sheet } = this;
    if (sheet.departmentId === departmentId && sheet.doctorId === doctorId) return;
    if (sheet.departmentId !== departmentId) resetGoodsPharmacyAndStock(sheet, userCenter.inventoryClinicConfig);
    this._setHasChanged();
  }

  /** Whether the lines are complete. If not, shows the first incomplete one. */
  protected validate(): boolean {
    const { sheet } = this;
    const item = firstUnfilled(sheet);
    const order = sheet.chargeForms?.find((form) => (form.doseCount ?? 1) < calcMinDosageCount(form));
    const homeless = sheet.chargeForms?.find((form) => form.isAirPharmacy && !form.getDeliveryInfo()?.displayAddress());
    if (item) this.innerState.focusMedicineItem = item;
    const missing =
      (!sheet.chargeForms?.length && "请添加收费项") ||
      (item && `请填写${item.displayName}的数量`) ||
      (order && `${order.vendor__?.vendorName ?? "空中药房"}${calcMinDosageCount(order)}剂起煎`) ||
      (homeless && "收货地址不能为空");
    if (!missing) return true;
    void Toast.show(missing, { warning: true });
    const place = item ?? order ?? homeless;
    if (place) this.scrollTo(place.compareKey());
    return false;
  }
}

function newFormula(): ChargeForm {
  return Object.assign(new ChargeForm(), {
    keyId: UUIDGen.generate(),
    sourceFormType: ChargeSourceFormType.chinesePrescription,
    status: ChargeFormStatus.unCharged,
    specification: "中药饮片",
    chargeFormItems: [],
  });
}
