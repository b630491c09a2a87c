/*
 * Settles which pharmacy dispenses each line, moves a whole herbal prescription to another
 * pharmacy, and records the prescription type with the person who fetches controlled medicines. A
 * change to one line goes through `dispense`, a change for all herbs through `moveTo`; both clear
 * the bargained fee of the lines they touch before the change is announced. Handlers that open a
 * page wait for the answer first and leave the state alone when nothing was chosen. The herbal
 * handlers need a first group with a herbal usage, which the start of the editor provides.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { needsAgentIdentity } from "@/data/clinical-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseGoodType, ChineseMedicineSpecType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { PsychotropicNarcoticEmployee } from "@/data/patient/patient";
import { isOn } from "@/data/settings/switches";
import type { MedicineAddGroup } from "../../data/medicine-usage-params";
import { MedicineAddType } from "../../data/outpatient-constants";
import { type ChinesePrescriptionUsage, PrescriptionChineseForm, VendorInfo } from "../../data/prescription-forms";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { linesOfForm } from "../../utils/sheet-forms";
import { _loadVendor, chooseMedicineState, placeOf, usageAfter } from "../pharmacy/herbal-pharmacy";
import type { AirPharmacyDetail } from "../pharmacy/pharmacy-choice";
import { editorPages as pages } from "./editor-pages";
import { _fillChineseUsage, computedAirPharmacyUSagDays, takeSupplied } from "./herbs";
import * as events from "./medicine-add-events";
import { toForm } from "./prescription-form";
import { PriceBloc } from "./price-bloc";

/** Where the medicines come from, and who may fetch them. */
export abstract class PharmacyBloc extends PriceBloc {
  /** Asks where the herbs are dispensed. */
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
  /**
   * Choosing a pharmacy also sets the self-provided status back to the default, so a line the
   * patient was going to bring is dispensed again.
   */
  requestModifyMedicinePharmacy(medicine: GoodsInfo, pharmacy: PharmacyListItem, group: MedicineAddGroup): void {
    void this.dispatch(new events._EventModifyMedicinePharmacy(group, medicine, pharmacy));
  }
  /**
   * A line the patient brings loses its pharmacy; with any other status it gets the pharmacy found
   * by the type of the goods.
   */
  requestModifyMedicineSelfProvidedStatus(
    medicine: GoodsInfo,
    status: DispensingFormItemsSourceItemType,
    group: MedicineAddGroup,
  ): void {
    void this.dispatch(new events._EventModifyMedicineSelfProvidedStatus(group, medicine, status));
  }
  /** Asks for the type of the prescription: 普通, 儿科, 麻醉 ... */
  requestSelectPrescriptionType(): void {
    void this.dispatch(new events._EventModifyPrescriptionType());
  }

  /**
   * The first group holds all herbs. Nothing is checked here, so call it only once the groups are
   * completed.
   */
  protected get herbs(): MedicineAddGroup {
    return this.innerState.groups[0]!;
  }
  /**
   * Only for herbal prescriptions: the usage is taken to exist, and in other groups it may be
   * undefined.
   */
  protected get herbalUsage(): ChinesePrescriptionUsage {
    return this.herbs.chinesePrescriptionUsage!;
  }

  // ------------------------------------------------------------ the pharmacy of one line

  /** Which pharmacy dispenses a goods as long as the doctor doesn't choose another. */
  protected initPrescriptionPharmacyInfo({
    pharmacyNo,
    typeId,
  }: Pick<GoodsInfo, "pharmacyNo" | "typeId">): PharmacyListItem | undefined {
    const { isChinesePrescription, chineseMedicineSpecType, selectPharmacyInfo } = this.innerState;
    // The fallback for goods without a type: in a herbal prescription of granules they count as
    // `medicineChineseGranule`, in a western one as `medicineWest`.
    const herbal =
      chineseMedicineSpecType === ChineseMedicineSpecType.chinesePiece
        ? GoodsTypeId.medicineChinesePiece
        : GoodsTypeId.medicineChineseGranule;
    const initGoodsTypeId = typeId ?? (isChinesePrescription ? herbal : GoodsTypeId.medicineWest);
    const { departmentId } = this.options;
    // A pharmacy chosen for the whole prescription wins; type, pharmacy number and department
    // matter only when there is none.
    return (
      selectPharmacyInfo ?? OutpatientUtils.initPrescriptionPharmacyInfo({ initGoodsTypeId, pharmacyNo, departmentId })
    );
  }

  /** The same for a new line. An outside pharmacy has all herbs of a prescription. */
  protected pharmacyFor(goods: GoodsInfo): PharmacyListItem | undefined {
    // Anything but air and virtual counts as normal here. For those two the line gets no pharmacy
    // of its own, since the herbal usage already says where it comes from.
    return this.innerState.pharmacy === PharmacyType.normal ? this.initPrescriptionPharmacyInfo(goods) : undefined;
  }

  @actionEvent(events._EventModifyMedicinePharmacy)
  protected _mapEventModifyMedicinePharmacy(event: events._EventModifyMedicinePharmacy): void {
    this.dispense(event, event.value, DispensingFormItemsSourceItemType.default);
  }

  @actionEvent(events._EventModifyMedicineSelfProvidedStatus)
  protected _mapEventModifyMedicineSelfProvidedStatus(event: events._EventModifyMedicineSelfProvidedStatus): void {
    const isBrought = event.value === DispensingFormItemsSourceItemType.noCharge;
    this.dispense(event, isBrought ? undefined : this.pharmacyByRule(event.medicine), event.value);
  }

  /** Not the one in which the goods is now. */
  private pharmacyByRule({ typeId }: GoodsInfo): PharmacyListItem | undefined {
    // Only the type is passed on, so the goods' own `pharmacyNo` has no say; without a type the
    // default for the prescription applies.
    return this.initPrescriptionPharmacyInfo(typeId === undefined ? {} : { typeId });
  }

  /**
   * The one place where a single line changes its source, whether by a chosen pharmacy or by the
   * self-provided status. A line without a usage is left alone, and no change is announced.
   */
  private dispense(
    { group, medicine }: events.LineEvent,
    pharmacyInfo: PharmacyListItem | undefined,
    selfProvidedStatus: DispensingFormItemsSourceItemType,
  ): void {
    const usage = group.inputUsages.get(medicine);
    if (!usage) return;
    this._clearAdjustmentFee(usage);
    // An undefined `pharmacyInfo` is written too, which takes the former pharmacy off a line the
    // patient brings.
    Object.assign(usage, { pharmacyInfo, selfProvidedStatus });
    this.ordersChanged();
  }

  // ------------------------------------------------------------ the pharmacy of a herbal prescription

  @actionEvent(events._EventModifyPharmacyType)
  protected async _mapEventNewModifyPharmacyType(): Promise<void> {
    const { innerState, herbalUsage: usage } = this;
    const { chineseMedicineSpecType, pharmacyInfoConfig, airPharmacyConfig, virtualPharmacyConfig } = innerState;
    const { pharmacyType, pharmacyNo, usageScopeId, medicineStateScopeId } = usage;
    const { vendorId, vendorName, vendorUsageScopeId, count: doseCount } = usage;
    // May be missing, in which case the page is opened with an empty list of lines.
    const form = toForm(innerState);
    const isPiece = chineseMedicineSpecType === ChineseMedicineSpecType.chinesePiece;
    const chosen = await pages.pharmacy({
      ...{ medicineType: MedicineAddType.chinese, chineseMedicineSpecType, showTotalPrice: innerState.showTotalPrice },
      ableUseAirPharmacy: !!airPharmacyConfig?.canUseAirPharmacy,
      showCoClinicPharmacy: !!pharmacyInfoConfig?.filterCoClinicNormalPharmacyList.length,
      showVirtualPharmacy: isOn(virtualPharmacyConfig?.isVirtualPharmacyOpen),
      prescriptInfo: {
        prescriptForms: form ? linesOfForm(form) : [],
        medicineType: MedicineAddType.chinese,
        goodsTypeId: isPiece ? ChineseGoodType.chinesePiece : ChineseGoodType.chineseGranule,
        ...{ doseCount, pharmacyType, pharmacyNo, usageScopeId, medicineStateScopeId },
        ...{ vendorId, vendorName, vendorUsageScopeId },
      },
    });
    if (!chosen) return;
    this.moveTo(chosen);
    this.ordersChanged();
  }

  /**
   * Carries a choice through the state in a fixed order. Place, usage and `selectPharmacyInfo` are
   * written first, because `pharmacyFor` in the loop reads them; set later, the lines would get
   * the pharmacy that fits the old place.
   */
  private moveTo(chosen: AirPharmacyDetail): void {
    const { herbs, herbalUsage } = this;
    const { vendor, multiplePharmacyInfo: pharmacy, prescriptForms } = chosen;
    const where = placeOf(chosen);
    Object.assign(herbalUsage, where);
    this.takeUsageFor(chosen);
    // Without a vendor in the choice the old one is dropped. Otherwise a new object is filled,
    // with the place last so that it wins over vendor fields of the same name.
    herbs.vendor = vendor && Object.assign(new VendorInfo(), vendor, where);
    // Assigned even when undefined, so a choice without such a pharmacy removes the earlier one
    // and lines are looked up by type again.
    this.innerState.selectPharmacyInfo = pharmacy;
    // an outside pharmacy has its own ways to process herbs
    if (vendor) this.innerState.process = undefined;
    // Done before the loop, which then works on the herbs as they stand after the exchange.
    if (prescriptForms) takeSupplied(herbs, prescriptForms);
    for (const goods of herbs.selectedMedicines) {
      const usage = herbs.inputUsages.get(goods)!;
      // what was bargained was another pharmacy's price
      this._clearAdjustmentFee(usage);
      usage.pharmacyInfo = this.pharmacyFor(goods);
    }
    // Runs last, when the place, the usage and the herbs are all those of the new pharmacy.
    computedAirPharmacyUSagDays(herbs);
  }

  private takeUsageFor(chosen: AirPharmacyDetail): void {
    const { innerState, herbalUsage } = this;
    // Reads the specification type before the next line may replace it, so `usageAfter` is given
    // the one from before the choice.
    _fillChineseUsage(herbalUsage, usageAfter(chosen, innerState.chineseMedicineSpecType));
    if (chosen.prescriptFormType !== undefined) herbalUsage.specificationType = chosen.prescriptFormType;
    // The getter now returns the type just written: after a move from pieces to granules, the
    // search looks for granules as well.
    innerState.searchSpecType = innerState.chineseMedicineSpecType;
  }

  /** What the opener doesn't know of an outside pharmacy. */
  protected async _loadVendor(): Promise<void> {
    const form = toForm(this.innerState);
    // Gives false when the prescription makes no herbal form, so nothing is loaded and the vendor
    // stays as it is.
    const offer = form instanceof PrescriptionChineseForm && (await _loadVendor(form));
    if (!offer) return;
    const { finishedRate, minimum, vendorAvailableMedicalStates, businessScopeConfig } = offer;
    // Only these four terms are merged in; whatever else a vendor already there holds is kept.
    const terms = { finishedRate, minimum, vendorAvailableMedicalStates, businessScopeConfig };
    this.herbs.vendor = Object.assign(this.herbs.vendor ?? new VendorInfo(), terms);
  }

  @actionEvent(events._EventUpdateMedicineStateScopedId)
  protected async _mapEventUpdateMedicineStateScopedId(): Promise<void> {
    const { herbs, herbalUsage } = this;
    try {
      const chosen = await chooseMedicineState(herbalUsage, herbs.vendor?.vendorAvailableMedicalStates);
      if (!chosen) return;
      Object.assign(herbalUsage, chosen);
      const { medicineStateScopeId } = chosen;
      // The vendor carries the same state id as the usage, so both have to change together.
      if (herbs.vendor) Object.assign(herbs.vendor, { medicineStateScopeId });
      // Comes after the new state is in the usage and before the change is announced.
      computedAirPharmacyUSagDays(herbs);
      this.ordersChanged();
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }

  @actionEvent(events._EventSelectAirExpress)
  protected async _mapEventSelectAirExpress(): Promise<void> {
    // Loaded only when the address is asked for, not with the editor.
    const { DeliveryInfoEditPage } = await import("@/charge/delivery/delivery-info-edit-page");
    const { patient } = this.innerState;
    const { prescriptionFormDelivery: deliveryInfo } = this.herbalUsage;
    // Patient and delivery are left out of the argument altogether when they are absent, instead
    // of being passed as undefined.
    const edited = await DeliveryInfoEditPage.show({
      ...(patient && { patient }),
      ...(deliveryInfo && { deliveryInfo }),
    });
    if (!edited?.deliverInfo) return;
    this.herbalUsage.prescriptionFormDelivery = edited.deliverInfo;
    this.ordersChanged();
  }

  // ------------------------------------------------------------ the type of the prescription

  @actionEvent(events._EventModifyPrescriptionType)
  protected async _mapEventModifyPrescriptionNarcoticType(): Promise<void> {
    const type = await pages.prescriptionType(this.innerState.psychotropicNarcoticType);
    // Compared with undefined, so that a type with a falsy value would still count as chosen.
    if (type === undefined) return;
    this.innerState.psychotropicNarcoticType = type;
    // Announced before the next question, so the new type holds even if the user names nobody.
    this.changed();
    if (needsAgentIdentity(type)) await this._updatePsychotropicNarcoticEmployee();
  }

  /** Controlled medicines are handed out only to whom the prescription names. */
  private async _updatePsychotropicNarcoticEmployee(): Promise<void> {
    const { patient, psychotropicNarcoticEmployee } = this.innerState;
    // Somebody already named is kept, also when the type changes from one controlled kind to
    // another.
    if (psychotropicNarcoticEmployee) return;
    const named = await pages.narcoticInfo({ patientInfo: patient });
    if (!named) return;
    const { patientInfo, agentInfo } = named;
    // The page may return other patient data than it was given; the state and the named person
    // then share that same object.
    this.innerState.patient = patientInfo;
    this.innerState.psychotropicNarcoticEmployee = Object.assign(new PsychotropicNarcoticEmployee(), agentInfo, {
      patient: patientInfo,
    });
    this.changed();
  }
}
