/*
 * Decides where the medicines of a prescription come from, how they are delivered and which
 * controlled type the prescription has. A single line is changed through `edit`. For the whole
 * prescription a dialog is answered first, then herbs or western medicines are moved in their own
 * way, and at the end all lines are priced again. While a dialog is open the prescription stays as
 * it was, and closing it without an answer changes nothing. The order of steps within a move
 * matters, because later ones read what earlier ones wrote to the form.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { openLate } from "@/base-ui/toast/load-to-open";
import { actionEvent } from "@/bloc/bloc";
import { ChargeSourceFormType, DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { ChargeForm } from "@/charge/data/charge-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChineseMedicineSpecType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import { isOn } from "@/data/settings/switches";
import { MedicineAddPageUtils } from "@/outpatient/data/medicine/medicine-add-page-utils";
import {
  ChinesePrescriptionUsage,
  type PrescriptionChineseForm,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { AirPharmacyUtils } from "../../air-pharmacy/air-pharmacy-utils";
import { refreshUsageDays } from "../../air-pharmacy/usage-days";
import { selfProvidedRemark } from "../../data/outpatient-codes";
import { nameNarcoticPeople } from "../../narcotic-info/narcotic-people";
import {
  chooseMedicineState,
  isPreparedOutside,
  leaveOutsidePharmacy,
  offeredCourse,
  placeOf,
  usageAfter,
} from "../pharmacy/herbal-pharmacy";
import type { AirPharmacyDetail } from "../pharmacy/pharmacy-choice";
import { dispenseAnew, pharmacyFor, usualHerbalPharmacy, usualPharmacy } from "./dispensing";
import * as events from "./editor-events";
import { dispense } from "./editor-lines";
import { editorPages as pages } from "./editor-pages";
import { completeBags, completeCounts, takeProcess, takeSupplied } from "./herbal-form";
import { rememberPharmacy } from "./last-pharmacy";
import type { OpenPrescription } from "./open-prescription";

/** The pharmacy, the delivery, and the people to whom controlled medicines are handed out. */
export class PharmacyAndPeople {
  constructor(private readonly prescription: OpenPrescription) {}

  @actionEvent(events._EventModifyMedicinePharmacy)
  changeLine({ formItem, value }: events._EventModifyMedicinePharmacy): void {
    // Once a pharmacy is chosen for the line, the remark that the patient brings the medicine no
    // longer holds. Other remarks are kept.
    this.prescription.edit([formItem], (item) => {
      if (item.specialRequirement === selfProvidedRemark) item.specialRequirement = undefined;
      dispense(item, value);
    });
  }

  @actionEvent(events._EventModifyMedicineSelfProvidedStatus)
  changeWhoBrings({ formItem, value }: events._EventModifyMedicineSelfProvidedStatus): void {
    const { prescription } = this;
    const isBrought = value === DispensingFormItemsSourceItemType.noCharge;
    prescription.edit([formItem], (item) => {
      // A medicine that the patient brings has no pharmacy, and neither has a line without goods.
      // Otherwise the line returns to the pharmacy found for its goods.
      const pharmacy = isBrought || !item.goodsInfo ? undefined : pharmacyFor(prescription, item.goodsInfo);
      dispense(item, pharmacy, value);
    });
  }

  // ------------------------------------------------------------ the pharmacy of the prescription

  @actionEvent(events._EventModifyPharmacyType)
  async change(): Promise<void> {
    const { prescription } = this;
    const { state, options } = prescription;
    const { medicineType, isChinesePrescription, isOpenCoClinic, chineseMedicineSpecType } = state;
    const { airPharmacyConfig, virtualPharmacyConfig } = state;
    const { formDetail: form } = state;
    // An option that is left out permits the change; just an explicit false forbids it.
    if (!form || options.ableChangePharmacyType === false) return;
    const { pharmacyType, pharmacyNo, specification } = form;
    // a prescription of a former partner can still come back to the clinic
    if (!isChinesePrescription && !isOpenCoClinic && !pharmacyType) return;
    // A western prescription has none of these, so they are passed to the dialog as undefined.
    const { doseCount, usageScopeId, medicineStateScopeId, vendorId, vendorName, vendorUsageScopeId } =
      state.chineseForm ?? {};
    // The dialog gets copies of the lines, so it can try out pharmacies without touching the
    // prescription. Outside and virtual pharmacies are offered for herbs alone, a partner's for
    // western medicines too.
    const chosen = await pages.pharmacy({
      medicineType,
      chineseMedicineSpecType,
      showTotalPrice: state.showTotalPrice,
      showCoClinicPharmacy: isOpenCoClinic,
      ableUseAirPharmacy: isChinesePrescription && !!airPharmacyConfig?.canUseAirPharmacy,
      showVirtualPharmacy: isChinesePrescription && isOn(virtualPharmacyConfig?.isVirtualPharmacyOpen),
      prescriptInfo: {
        prescriptForms: state.items.map((item) => JsonMapper.copy(item)),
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
    // After an error the method ends here, so the pharmacy isn't remembered and no new prices are
    // asked for.
    try {
      if (state.chineseForm) this.moveHerbs(state.chineseForm, chosen);
      else await this.moveMedicines(form, chosen);
    } catch (error) {
      await showConfirmDialog("切换药房失败", errorSummary(error));
      return;
    }
    if (!options.isSale) rememberPharmacy(state);
    // With all lines passed, their bargained prices and a bargained total are dropped, as they
    // were agreed for the former pharmacy.
    prescription.ordersChanged(state.items);
  }

  private moveHerbs(form: PrescriptionChineseForm, chosen: AirPharmacyDetail): void {
    const { prescription } = this;
    const { state } = prescription;
    const { vendor, multiplePharmacyInfo: pharmacyInfo, prescriptFormType: spec, prescriptForms } = chosen;
    // Worked out while the form still has its former usage and place, which are overwritten below.
    const usage = usageAfter(chosen, form);
    // Noted before the specification changes, to recognise a switch from pieces to granules
    // further down.
    const wasOfPieces = state.chineseMedicineSpecType === ChineseMedicineSpecType.chinesePiece;
    // This and the check of the parcel come before the new place is written, since afterwards the
    // form would no longer tell where it came from.
    leaveOutsidePharmacy(form);
    // only an outside pharmacy sends a parcel of its own
    if (isPreparedOutside(form) && !vendor) form.deliveryInfo = undefined;
    // Without a vendor, the vendor and both fees are set to undefined, so no fee of a former
    // outside pharmacy stays in the form.
    Object.assign(form, usage, placeOf(chosen), {
      pharmacyInfo,
      vendor,
      processPrice: vendor?.processPrice,
      ingredientPrice: vendor?.ingredientPrice,
    });
    // If the dialog names no type, the prescription keeps its specification.
    if (spec !== undefined) form.specification = ChineseMedicineSpecType.fullNames()[spec];
    // only the clinic's own pharmacy converts between granules and herbs
    if (form.pharmacyType !== PharmacyType.normal) form.eqConversionRule = undefined;
    // a clinic with a single pharmacy has no choice
    if (!form.pharmacyType && form.pharmacyNo === undefined)
      state.selectPharmacyInfo = usualHerbalPharmacy(prescription, state.chineseMedicineSpecType);
    // Follows the new specification; otherwise the search would go on finding pieces after a move
    // to granules.
    state.searchSpecType = state.chineseMedicineSpecType;
    // an outside pharmacy has its own ways to process herbs, and granules are ready to take
    if (vendor || (wasOfPieces && spec === ChineseMedicineSpecType.chineseGranule)) takeProcess(form, undefined);
    // Comes after usage and place, because the offered course is derived from the form as it is by
    // now.
    if (vendor) Object.assign(form, offeredCourse(form, vendor.businessScopeConfig));
    completeBags(form);
    // The dialog may return lines as the pharmacy supplies them. They are taken over before the
    // lines are dispensed anew, so that this works on the goods of the new place.
    if (prescriptForms) takeSupplied(form, prescriptForms);
    dispenseAnew(prescription, state.items);
    completeCounts(state);
    // Comes last, when doses, bags and lines have their new values.
    refreshUsageDays(form);
  }

  /** Moves the medicines to another pharmacy, and reads their stock there. */
  private async moveMedicines(form: PrescriptionWesternForm, chosen: AirPharmacyDetail): Promise<void> {
    const { prescription } = this;
    // without a partner it is the clinic's own pharmacy again
    const { multiplePharmacyInfo: pharmacyInfo = usualPharmacy(prescription, GoodsTypeId.medicineWest) } = chosen;
    // The default pharmacy is put into the choice as well, so that type, number and name agree
    // with `pharmacyInfo`.
    const { pharmacyType, pharmacyNo, pharmacyName } = placeOf({ ...chosen, multiplePharmacyInfo: pharmacyInfo });
    const place = { pharmacyType, pharmacyNo, pharmacyName, pharmacyInfo };
    // The stock is read for a second form at the new place, so the open one keeps its pharmacy
    // while this loads. The copy is shallow: nested objects are shared by both.
    const moved = Object.assign(new PrescriptionWesternForm(), form, place);
    const readStock = () => MedicineAddPageUtils.computeFormGoodsItemStockInfoWithPharmacy(moved);
    // If the loading isn't completed, the place isn't written and the lines aren't dispensed anew.
    if (!(await prescription.slowStep.complete("正在加载", readStock))) return;
    Object.assign(form, place);
    dispenseAnew(prescription, prescription.state.items);
  }

  @actionEvent(events._EventUpdateMedicineStateScopedId)
  async changePreparation(): Promise<void> {
    const { chineseForm: form } = this.prescription.state;
    if (!form) return;
    try {
      const usage = ChinesePrescriptionUsage.fromPrescriptionForm(form);
      // An outside pharmacy limits the choice to the preparations it has available; without a
      // vendor no list is passed.
      const chosen = await chooseMedicineState(usage, form.vendor?.vendorAvailableMedicalStates);
      if (!chosen) return;
      Object.assign(form, chosen);
      refreshUsageDays(form);
      // No lines are passed, so they keep their bargained prices. The preparation is part of what
      // an outside pharmacy's offer depends on, and its fees are asked for again on the way to the
      // new prices.
      this.prescription.ordersChanged();
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }

  @actionEvent(events._EventSelectAirExpress)
  async changeDelivery(): Promise<void> {
    const { state, sheet } = this.prescription;
    const { chineseForm: form } = state;
    if (!form) return;
    const { patient } = sheet;
    const { deliveryInfo, pharmacyType, vendorId, usageScopeId } = form;
    // the couriers depend on the order's later bill
    const chargeForm = Object.assign(new ChargeForm(), { pharmacyType, vendorId, usageScopeId });
    if (pharmacyType === PharmacyType.air) chargeForm.sourceFormType = ChargeSourceFormType.airPharmacy;
    // The page's module is loaded when it is needed. A missing patient or address is left out of
    // the arguments instead of being passed as undefined.
    const edited = await openLate(
      () => import("@/charge/delivery/delivery-info-edit-page"),
      ({ DeliveryInfoEditPage }) =>
        DeliveryInfoEditPage.show({
          chargeForm,
          ...(patient && { patient }),
          ...(deliveryInfo && { deliveryInfo }),
        }),
    );
    if (!edited?.deliverInfo) return;
    form.deliveryInfo = edited.deliverInfo;
    // The delivery belongs to the order, so the total is calculated again, while the lines keep
    // their prices.
    this.prescription.ordersChanged();
  }

  // ------------------------------------------------------------ the type of the prescription

  @actionEvent(events._EventModifyPrescriptionType)
  async changeType(): Promise<void> {
    const { prescription } = this;
    const { formDetail: form } = prescription.state;
    // Gives undefined both without a form and for a closed dialog, so one check covers the two,
    // and `form` is certain to exist after it. The check is for undefined and not for falsy, so a
    // type of 0 is accepted.
    const type = form && (await pages.prescriptionType(form.psychotropicNarcoticType));
    if (type === undefined) return;
    form!.psychotropicNarcoticType = type;
    // Recorded before the people are asked for, so the new type stands even if that dialog is
    // closed. Prices aren't asked for, because no line has changed.
    prescription.changed();
    if (!form!.isNeedPsychotropicNarcoticEmployee) return;
    // The people are entered on the sheet; the second call shows them in the editor.
    if (await nameNarcoticPeople(prescription.sheet, pages.narcoticInfo)) prescription.changed();
  }
}
