import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import { ChargeSourceFormType, DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { ChargeForm } from "@/charge/data/charge-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { isOn } from "@/data/settings/switches";
import { MedicineAddPageUtils } from "@/outpatient/data/medicine/medicine-add-page-utils";
import {
  ChinesePrescriptionUsage,
  type PrescriptionChineseForm,
  type PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { AirPharmacyUtils } from "../../air-pharmacy/air-pharmacy-utils";
import { refreshUsageDays } from "../../air-pharmacy/usage-days";
import { selfProvidedRemark } from "../../data/outpatient-codes";
import { editorPages as pages } from "../../medicine-add-page/editor/editor-pages";
import {
  chooseMedicineState,
  isPreparedOutside,
  leaveOutsidePharmacy,
  offeredCourse,
  placeOf,
  usageAfter,
} from "../../medicine-add-page/pharmacy/herbal-pharmacy";
import type { AirPharmacyDetail } from "../../medicine-add-page/pharmacy/pharmacy-choice";
import { nameNarcoticPeople } from "../../narcotic-info/narcotic-people";
import { countHerb } from "../../utils/herb-counts";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import * as events from "./editor-events";
import { dispense } from "./editor-lines";
import { completeBags, takeProcess, takeSupplied } from "./herbal-form";
import { rememberPharmacy, takeLastPharmacy } from "./last-pharmacy";
import { PrescriptionPriceBloc } from "./prescription-price-bloc";

/** The part of the editor for the pharmacy, the delivery and the people who fetch controlled medicines. */
export abstract class PrescriptionPharmacyBloc extends PrescriptionPriceBloc {
  /** Asks where the prescription is dispensed. */
  requestNewModifyPharmacyType(): void {
    void this.dispatch(new events._EventModifyPharmacyType());
  }
  /** Asks in which state an outside pharmacy hands the medicine over, and in how many bags. */
  requestUpdateMedicineStateScopedId(): void {
    void this.dispatch(new events._EventUpdateMedicineStateScopedId());
  }
  /** Asks where an outside pharmacy sends the medicine. */
  requestSelectAirExpress(): void {
    void this.dispatch(new events._EventSelectAirExpress());
  }
  /** Has one line dispensed by another of the clinic's pharmacies. */
  requestModifyMedicinePharmacy(formItem: PrescriptionFormItem, pharmacy: PharmacyListItem): void {
    void this.dispatch(new events._EventModifyMedicinePharmacy(formItem, pharmacy));
  }
  requestModifyMedicineSelfProvidedStatus(
    formItem: PrescriptionFormItem,
    status: DispensingFormItemsSourceItemType,
  ): void {
    void this.dispatch(new events._EventModifyMedicineSelfProvidedStatus(formItem, status));
  }
  /** Asks for the type of the prescription: 普通, 儿科, 麻醉 ... */
  requestSelectPrescriptionType(): void {
    void this.dispatch(new events._EventModifyPrescriptionType());
  }

  // ------------------------------------------------------------ the pharmacy of one line

  /** The pharmacy that dispenses a goods unless the doctor chooses another. */
  protected pharmacyFor(goods: GoodsInfo): PharmacyListItem | undefined {
    const { typeId: initGoodsTypeId = GoodsTypeId.medicineWest, customTypeId, cMSpec, pharmacyNo: stockedIn } = goods;
    const { pharmacyType, selectPharmacyInfo, isChinesePrescription, formDetail } = this.innerState;
    // an outside pharmacy dispenses the whole prescription
    if (pharmacyType === PharmacyType.air || pharmacyType === PharmacyType.virtual) return undefined;
    if (isChinesePrescription) {
      const spec = ChineseMedicineSpecType.typeFromName(cMSpec || formDetail?.specification);
      return this.herbalPharmacy(spec) ?? this.usualHerbalPharmacy(spec);
    }
    if (selectPharmacyInfo && pharmacyType !== PharmacyType.normal) return selectPharmacyInfo;
    const { departmentId } = this.sheet;
    return OutpatientUtils.initPrescriptionPharmacyInfo({ initGoodsTypeId, customTypeId, departmentId, stockedIn });
  }

  /** Where the clinic's rules have a type of medicine dispensed. */
  private usualPharmacy(initGoodsTypeId: GoodsTypeId): PharmacyListItem | undefined {
    return OutpatientUtils.initPrescriptionPharmacyInfo({ initGoodsTypeId, departmentId: this.sheet.departmentId });
  }

  private usualHerbalPharmacy(spec: ChineseMedicineSpecType): PharmacyListItem | undefined {
    const isPiece = spec === ChineseMedicineSpecType.chinesePiece;
    return this.usualPharmacy(isPiece ? GoodsTypeId.medicineChinesePiece : GoodsTypeId.medicineChineseGranule);
  }

  /**
   * The pharmacy for herbs of this kind. A clinic may keep pieces and granules in two places; one that the doctor has
   * chosen against the clinic's rules dispenses both.
   */
  protected herbalPharmacy(spec: ChineseMedicineSpecType): PharmacyListItem | undefined {
    const { selectPharmacyInfo: present, pharmacyType, chineseMedicineSpecType } = this.innerState;
    if (!present || pharmacyType !== PharmacyType.normal || spec === chineseMedicineSpecType) return present;
    const isUsual = present.no === this.usualHerbalPharmacy(chineseMedicineSpecType)?.no;
    return isUsual ? this.usualHerbalPharmacy(spec) : present;
  }

  /** Sets the pharmacy of a new prescription. */
  protected takePharmacy(): void {
    const { innerState } = this;
    takeLastPharmacy(innerState);
    if (innerState.formDetail?.pharmacyType !== undefined) return;
    innerState.selectPharmacyInfo = innerState.isChinesePrescription
      ? this.usualHerbalPharmacy(innerState.chineseMedicineSpecType)
      : this.usualPharmacy(GoodsTypeId.medicineWest);
  }

  /** Call it when the prescription has got another pharmacy. */
  protected dispenseAnew(items: readonly PrescriptionFormItem[]): void {
    for (const item of items) {
      if (!item.isSelfProvided) dispense(item, item.goodsInfo && this.pharmacyFor(item.goodsInfo));
    }
  }

  @actionEvent(events._EventModifyMedicinePharmacy)
  protected _mapEventModifyMedicinePharmacy({ formItem, value }: events._EventModifyMedicinePharmacy): void {
    this.edit([formItem], (item) => {
      if (item.specialRequirement === selfProvidedRemark) item.specialRequirement = undefined;
      dispense(item, value);
    });
  }

  @actionEvent(events._EventModifyMedicineSelfProvidedStatus)
  protected _mapEventModifyMedicineSelfProvidedStatus(event: events._EventModifyMedicineSelfProvidedStatus): void {
    const isBrought = event.value === DispensingFormItemsSourceItemType.noCharge;
    this.edit([event.formItem], (item) => {
      dispense(item, isBrought || !item.goodsInfo ? undefined : this.pharmacyFor(item.goodsInfo), event.value);
    });
  }

  // ------------------------------------------------------------ the pharmacy of the prescription

  @actionEvent(events._EventModifyPharmacyType)
  protected async _mapEventNewModifyPharmacyType(): Promise<void> {
    const { innerState } = this;
    const { medicineType, isChinesePrescription, isOpenCoClinic, chineseMedicineSpecType, virtualPharmacyConfig } =
      innerState;
    const { formDetail: form } = innerState;
    if (!form || this.options.ableChangePharmacyType === false) return;
    const { pharmacyType, pharmacyNo, specification } = form;
    // a prescription of a former partner can still come back to the clinic
    if (!isChinesePrescription && !isOpenCoClinic && !pharmacyType) return;
    const { doseCount, usageScopeId, medicineStateScopeId, vendorId, vendorName, vendorUsageScopeId } =
      innerState.chineseForm ?? {};
    const chosen = await pages.pharmacy({
      medicineType,
      chineseMedicineSpecType,
      showTotalPrice: innerState.showTotalPrice,
      showCoClinicPharmacy: isOpenCoClinic,
      ableUseAirPharmacy: isChinesePrescription && innerState.ableUseAirPharmacy,
      showVirtualPharmacy: isChinesePrescription && isOn(virtualPharmacyConfig?.isVirtualPharmacyOpen),
      prescriptInfo: {
        prescriptForms: innerState.items.map((item) => JsonMapper.copy(item)),
        goodsTypeId: AirPharmacyUtils.specificationToType(specification),
        medicineType,
        doseCount,
        pharmacyType,
        pharmacyNo,
        usageScopeId,
        medicineStateScopeId,
        vendorId,
        vendorName,
        vendorUsageScopeId,
      },
    });
    if (!chosen) return;
    try {
      if (innerState.chineseForm) this.moveHerbs(innerState.chineseForm, chosen);
      else await this.moveMedicines(form, chosen);
    } catch (error) {
      await showConfirmDialog("切换药房失败", errorSummary(error));
      return;
    }
    if (!this.options.isSale) rememberPharmacy(innerState);
    this.ordersChanged(innerState.items);
  }

  private moveHerbs(form: PrescriptionChineseForm, chosen: AirPharmacyDetail): void {
    const { innerState } = this;
    const { vendor, multiplePharmacyInfo: pharmacyInfo, prescriptFormType: spec, prescriptForms } = chosen;
    const usage = usageAfter(chosen, form);
    const wasOfPieces = innerState.chineseMedicineSpecType === ChineseMedicineSpecType.chinesePiece;
    leaveOutsidePharmacy(form);
    // only an outside pharmacy sends a parcel of its own
    if (isPreparedOutside(form) && !vendor) form.deliveryInfo = undefined;
    Object.assign(form, usage, placeOf(chosen), {
      pharmacyInfo,
      vendor,
      processPrice: vendor?.processPrice,
      ingredientPrice: vendor?.ingredientPrice,
    });
    if (spec !== undefined) form.specification = ChineseMedicineSpecType.fullNames()[spec];
    // only the clinic's own pharmacy converts between granules and herbs
    if (form.pharmacyType !== PharmacyType.normal) form.eqConversionRule = undefined;
    // a clinic with a single pharmacy has no choice
    if (!form.pharmacyType && form.pharmacyNo === undefined)
      innerState.selectPharmacyInfo = this.usualHerbalPharmacy(innerState.chineseMedicineSpecType);
    innerState.searchSpecType = innerState.chineseMedicineSpecType;
    // an outside pharmacy has its own ways to process herbs, and granules are ready to take
    if (vendor || (wasOfPieces && spec === ChineseMedicineSpecType.chineseGranule)) takeProcess(form, undefined);
    if (vendor) Object.assign(form, offeredCourse(form, vendor.businessScopeConfig));
    completeBags(form);
    if (prescriptForms) takeSupplied(form, prescriptForms);
    this.dispenseAnew(innerState.items);
    this.completeCounts();
    refreshUsageDays(form);
  }

  /** Granules are counted as herbs unless the doctor chooses otherwise. */
  protected completeCounts(): void {
    const { chineseForm: form, canCountAsHerbs, items } = this.innerState;
    if (!form) return;
    if (canCountAsHerbs) form.eqConversionRule ??= ChineseMedicineSpecType.chinesePiece;
    for (const item of items) countHerb(form, item);
  }

  /** Moves the medicines to another pharmacy, and reads their stock there. */
  private async moveMedicines(form: PrescriptionWesternForm, chosen: AirPharmacyDetail): Promise<void> {
    // without a partner it is the clinic's own pharmacy again
    const { multiplePharmacyInfo: pharmacyInfo = this.usualPharmacy(GoodsTypeId.medicineWest) } = chosen;
    const { pharmacyType, pharmacyNo, pharmacyName } = placeOf({ ...chosen, multiplePharmacyInfo: pharmacyInfo });
    const place = { pharmacyType, pharmacyNo, pharmacyName, pharmacyInfo };
    const moved = Object.assign(new PrescriptionWesternForm(), form, place);
    const readStock = () => MedicineAddPageUtils.computeFormGoodsItemStockInfoWithPharmacy(moved);
    if (!(await this.slowStep.complete("正在加载", readStock))) return;
    Object.assign(form, place);
    this.dispenseAnew(this.innerState.items);
  }

  @actionEvent(events._EventUpdateMedicineStateScopedId)
  protected async _mapEventUpdateMedicineStateScopedId(): Promise<void> {
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    try {
      const usage = ChinesePrescriptionUsage.fromPrescriptionForm(form);
      const chosen = await chooseMedicineState(usage, form.vendor?.vendorAvailableMedicalStates);
      if (!chosen) return;
      Object.assign(form, chosen);
      refreshUsageDays(form);
      this.ordersChanged();
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }

  @actionEvent(events._EventSelectAirExpress)
  protected async _mapEventSelectAirExpress(): Promise<void> {
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    const { DeliveryInfoEditPage } = await import("@/charge/delivery/delivery-info-edit-page");
    const { patient } = this.sheet;
    const { deliveryInfo, pharmacyType, vendorId, usageScopeId } = form;
    // the couriers depend on the order's later bill
    const chargeForm = Object.assign(new ChargeForm(), { pharmacyType, vendorId, usageScopeId });
    if (pharmacyType === PharmacyType.air) chargeForm.sourceFormType = ChargeSourceFormType.airPharmacy;
    const edited = await DeliveryInfoEditPage.show({
      chargeForm,
      ...(patient && { patient }),
      ...(deliveryInfo && { deliveryInfo }),
    });
    if (!edited?.deliverInfo) return;
    form.deliveryInfo = edited.deliverInfo;
    this.ordersChanged();
  }

  // ------------------------------------------------------------ the type of the prescription

  @actionEvent(events._EventModifyPrescriptionType)
  protected async _mapEventModifyPrescriptionNarcoticType(): Promise<void> {
    const { formDetail: form } = this.innerState;
    const type = form && (await pages.prescriptionType(form.psychotropicNarcoticType));
    if (type === undefined) return;
    form!.psychotropicNarcoticType = type;
    this.changed();
    if (form!.isNeedPsychotropicNarcoticEmployee) await this._updatePsychotropicNarcoticEmployee();
  }

  /** Asks for the people to whom controlled medicines may be handed out. */
  private async _updatePsychotropicNarcoticEmployee(): Promise<void> {
    if (await nameNarcoticPeople(this.sheet, pages.narcoticInfo)) this.changed();
  }
}
