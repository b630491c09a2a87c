/*
 * Keeps the working state behind the choice of a pharmacy and turns the final choice into the
 * dialog's answer. The `request…` methods dispatch events, whose handlers change the shared
 * `innerState` and then call `update`. The clinic's and partners' tabs are filled from the
 * inventory configuration, which the init event awaits before it shows a tab. The outside tabs go
 * through `askForOffers` and a subject to `loadOffers`, which works out category, offers and
 * preselected vendor in that order. Confirming converts the prescription's lines to what the
 * chosen pharmacy supplies and closes the page with them.
 */
import { from, Subject, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { AirPharmacyVendor, UsageScopesItem } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { ChineseGoodType, ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { userCenter } from "@/user-center/user-center";
import { MedicineAddType } from "../../data/outpatient-constants";
import type { AirPharmacyDetail, SelectAirPharmacy } from "./pharmacy-choice";
import { linesFromClinic, linesFromVendor, linesToAskFor, linesToOffer } from "./supplied-lines";

export interface PharmacyChoiceOptions {
  /**
   * Its lines are what gets priced and converted; its pharmacy number, vendor and category ids
   * decide what is preselected.
   */
  prescriptInfo: SelectAirPharmacy;
  /** pieces or granules, of herbs */
  chineseMedicineSpecType: ChineseMedicineSpecType;
  /**
   * Any value other than `MedicineAddType.chinese` gets the western treatment: no choice among the
   * clinic's own pharmacies, and lines sent out as they are.
   */
  medicineType: MedicineAddType;
}

export class SelectAirPharmacyDialogState {
  isChinesePrescription = true;
  /** the chosen tab */
  pharmacyType = PharmacyType.normal;
  /**
   * Pieces or granules on the clinic's own tab. It also guides the outside tabs, where
   * `categoryIn` falls back to a category of this kind.
   */
  localPharmacyType = ChineseMedicineSpecType.chinesePiece;
  /**
   * Absent until the init event has read it; `pharmacies` is empty as long as it is.
   */
  pharmacyInfoConfig?: InventoryClinicConfig | undefined;
  /** one of the clinic's own, or a partner's */
  selectMultiplePharmacy?: PharmacyListItem | undefined;

  /** What outside pharmacies can make from the herbs; absent until it is loaded. */
  usageList?: UsageScopesItem[];
  /**
   * Kept when the tab changes, so the next tab opens on the same category if its list has it.
   */
  selectCategory?: UsageScopesItem | undefined;
  /** The outside pharmacies' offers; absent while they are loading. */
  vendorsList?: AirPharmacyVendor[] | undefined;
  /**
   * An element of `vendorsList` itself, not a copy: the dialog marks the selected row by identity.
   * The two are therefore cleared and replaced together.
   */
  selectVendor?: AirPharmacyVendor | undefined;
  /**
   * Set instead of the offers when loading fails, and cleared when the next load begins.
   */
  loadError?: unknown;

  /**
   * The copy is shallow and shares its lists with the working state, so handlers must replace a
   * list, not change it in place. The getters keep working because they compute from the copied
   * fields.
   */
  clone(): SelectAirPharmacyDialogState {
    return Object.assign(new SelectAirPharmacyDialogState(), this);
  }

  get isOutside(): boolean {
    return this.pharmacyType === PharmacyType.air || this.pharmacyType === PharmacyType.virtual;
  }

  get isPartner(): boolean {
    return this.pharmacyType === PharmacyType.coClinic;
  }

  /**
   * The pharmacies to choose from: the clinic's own, or its partners'. Western medicines have no choice, since they
   * follow the clinic's rules.
   */
  get pharmacies(): PharmacyListItem[] {
    const { pharmacyInfoConfig: config, isChinesePrescription } = this;
    if (this.isPartner) return config?.filterCoClinicNormalPharmacyList ?? [];
    // With a single pharmacy the list is empty; nothing is then selected and the answer carries no
    // pharmacy number.
    return config?.isOpenMultiplePharmacy && isChinesePrescription ? config.filterNormalPharmacyList : [];
  }
}

class _EventInit extends BlocEvent {}
/**
 * Sent when a tab is opened, and again with the same type to retry after an error.
 */
class _EventLoadVendorList extends BlocEvent {
  constructor(readonly type: PharmacyType) {
    super();
  }
}
class _EventChangeCategory extends BlocEvent {
  constructor(readonly usageScopes: UsageScopesItem) {
    super();
  }
}
class _EventChangeVendor extends BlocEvent {
  constructor(readonly vendor: AirPharmacyVendor) {
    super();
  }
}
class _EventChangeMultiplePharmacyType extends BlocEvent {
  constructor(readonly specType: ChineseMedicineSpecType) {
    super();
  }
}
class _EventChangePharmacy extends BlocEvent {
  constructor(readonly pharmacyInfo: PharmacyListItem) {
    super();
  }
}
class _EventConfirmVendor extends BlocEvent {}

/**
 * The kind is read from the category's name, with `moxDisplayName` going first, so a renamed
 * category can change how its herbs are looked up and priced.
 */
const specOf = ({ moxDisplayName, name }: UsageScopesItem) =>
  ChineseMedicineSpecType.typeFromName(moxDisplayName ?? name);
const goodsTypeOf = (type: ChineseMedicineSpecType) =>
  type === ChineseMedicineSpecType.chineseGranule ? ChineseGoodType.chineseGranule : ChineseGoodType.chinesePiece;

/** Loads the pharmacies that can dispense a prescription, and keeps the choice. */
export class SelectAirPharmacyDialogBloc extends WorkingStateBloc<SelectAirPharmacyDialogState> {
  /**
   * The one object that the handlers change. Listeners start from a clone of it.
   */
  protected readonly innerState = new SelectAirPharmacyDialogState();
  private readonly slowStep = new OneRequest(this);
  /**
   * Carries no value: `loadOffers` reads the tab and the category from `innerState` when it
   * starts, so both must be set before `next` is called.
   */
  private readonly _loadVendorList = new Subject<void>();
  /** the virtual pharmacies, loaded only once because their offer is the same for every prescription */
  private virtualVendors?: AirPharmacyVendor[];

  constructor(private readonly options: PharmacyChoiceOptions) {
    super();
    const { prescriptInfo, chineseMedicineSpecType, medicineType } = options;
    this.innerState.isChinesePrescription = medicineType === MedicineAddType.chinese;
    this.innerState.pharmacyType = prescriptInfo.pharmacyType ?? PharmacyType.normal;
    this.innerState.localPharmacyType = chineseMedicineSpecType;
    // `loadOffers` catches its own errors, so a failed load doesn't end this stream and the next
    // one still works. It also leaves `innerState` alone and returns a function that writes the
    // result. A load that `switchMap` has dropped never gets that function called, so a slow old
    // answer can't overwrite a newer one.
    this._loadVendorList
      // `switchMap` drops the answer for a category that was left
      .pipe(switchMap(() => from(this.loadOffers())))
      .subscribe((apply) => {
        apply();
        this.update();
      })
      .addToDisposableBag(this);
    // Comes after the subscription, because a `Subject` doesn't replay what was sent before
    // somebody listened.
    void this.dispatch(new _EventInit());
  }

  override initialState(): SelectAirPharmacyDialogState {
    return this.innerState.clone();
  }

  requestLoadVendorList(type: PharmacyType): void {
    void this.dispatch(new _EventLoadVendorList(type));
  }
  requestChangeCategory(usageScopes: UsageScopesItem): void {
    void this.dispatch(new _EventChangeCategory(usageScopes));
  }
  requestChangeVendor(vendor: AirPharmacyVendor): void {
    void this.dispatch(new _EventChangeVendor(vendor));
  }
  requestChangeMultiplePharmacyType(specType: ChineseMedicineSpecType): void {
    void this.dispatch(new _EventChangeMultiplePharmacyType(specType));
  }
  requestChangePharmacy(pharmacyInfo: PharmacyListItem): void {
    void this.dispatch(new _EventChangePharmacy(pharmacyInfo));
  }
  /** Closes the dialog with the choice. */
  requestConfirmVendor(): void {
    void this.dispatch(new _EventConfirmVendor());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // Must come before `showTab`, which picks the pharmacy from this configuration.
    this.innerState.pharmacyInfoConfig = await userCenter.getInventoryChainConfig().catchIgnore();
    this.showTab();
  }

  @actionEvent(_EventLoadVendorList)
  protected _mapEventLoadVendorList({ type }: _EventLoadVendorList): void {
    // A western prescription closes the dialog when its local tab is picked, with an empty object
    // as the answer. Opening on that tab doesn't, because the init event calls `showTab` directly.
    this.innerState.pharmacyType = type;
    // there is nothing more to choose
    if (type === PharmacyType.normal && !this.innerState.isChinesePrescription) closePageOf(this, {});
    else this.showTab();
  }

  private showTab(): void {
    const { innerState } = this;
    if (innerState.isOutside) this.askForOffers();
    else {
      const { pharmacyNo } = this.options.prescriptInfo;
      // Starts from the prescription's pharmacy each time, so a pick made by hand is not kept when
      // the doctor leaves the tab and comes back.
      const present = innerState.pharmacies.find(({ no }) => no === pharmacyNo);
      innerState.selectMultiplePharmacy = present ?? this.defaultPharmacy;
      this.update();
    }
  }

  private get defaultPharmacy(): PharmacyListItem | undefined {
    const { pharmacies, pharmacyInfoConfig: config, localPharmacyType, isPartner } = this.innerState;
    // For an empty list `pharmacies[0]` is undefined, so the configuration's rule is asked only
    // when there is a real choice among the clinic's own pharmacies.
    if (isPartner || pharmacies.length === 0) return pharmacies[0];
    return config?.filterPharmacyListWithGoodsType(goodsTypeOf(localPharmacyType))[0];
  }

  // ------------------------------------------------------------ pharmacies outside the clinic

  private askForOffers(): void {
    // Clearing the vendor disables the confirm button until new offers are there. `usageList` and
    // `selectCategory` stay, so the categories remain visible meanwhile.
    Object.assign(this.innerState, { vendorsList: undefined, selectVendor: undefined, loadError: undefined });
    this.update();
    this._loadVendorList.next();
  }

  /**
   * Returns the change to the state instead of making it; the subscription in the constructor
   * applies it.
   */
  private async loadOffers(): Promise<() => void> {
    const { innerState } = this;
    try {
      const scopes = await ChargeAgent.getUsageScopes(true);
      const usageList = innerState.pharmacyType === PharmacyType.virtual ? await this.virtualScopes(scopes) : scopes;
      // Undefined only if there are no categories at all, which then gives an empty list of offers
      // rather than an error.
      const selectCategory = this.categoryIn(usageList);
      const vendorsList = selectCategory ? await this.offersFor(selectCategory) : [];
      const { vendorId, vendorUsageScopeId } = this.options.prescriptInfo;
      const present = vendorsList.filter((vendor) => vendor.vendorId === vendorId);
      // A vendor may have several offers. If the prescription's vendor offers scopes 7 and 9 and
      // the prescription says 9, the second is selected; if it says 5, the first of the two.
      // Without an offer from that vendor it is the first checked one, or a sole offer even if
      // unchecked. Otherwise nothing is selected and the doctor has to pick.
      const selectVendor =
        present.find((offer) => offer.vendorUsageScopeId === vendorUsageScopeId) ??
        present[0] ??
        vendorsList.find(({ checked }) => checked || vendorsList.length === 1);
      return () => Object.assign(innerState, { usageList, selectCategory, vendorsList, selectVendor });
    } catch (loadError) {
      // `vendorsList` stays absent, so a failure isn't mistaken for an empty result.
      return () => Object.assign(innerState, { loadError });
    }
  }

  private async virtualScopes(scopes: readonly UsageScopesItem[]): Promise<UsageScopesItem[]> {
    // Assigned only after the request succeeded, so a failed one is repeated at the next load. An
    // empty list counts as loaded.
    this.virtualVendors ??= (await ChargeAgent.getVirtualVendorList()).vendors ?? [];
    return scopes.filter((scope) => this.virtualVendors?.some((vendor) => makes(vendor, scope)));
  }

  /** The category that the doctor has chosen; before that, the prescription's. */
  private categoryIn(usageList: readonly UsageScopesItem[]): UsageScopesItem | undefined {
    const { selectCategory, localPharmacyType } = this.innerState;
    // An id from another tab may be missing in this list. The search then goes on to a category of
    // the kind in `localPharmacyType`, and last to the first one.
    const id = selectCategory?.id ?? this.options.prescriptInfo.usageScopeId;
    return (
      usageList.find((scope) => scope.id === id) ??
      usageList.find((scope) => specOf(scope) === localPharmacyType) ??
      usageList[0]
    );
  }

  private async offersFor(category: UsageScopesItem): Promise<AirPharmacyVendor[]> {
    // Needs no request of its own: `virtualScopes` has filled the list earlier in the same load.
    if (this.innerState.pharmacyType === PharmacyType.virtual)
      return this.virtualVendors?.filter((vendor) => makes(vendor, category)) ?? [];
    const { prescriptForms = [], doseCount, vendorId, pharmacyNo, goodsTypeId } = this.options.prescriptInfo;
    const { medicineStateScopeId } = this.options.prescriptInfo;
    const { isChinesePrescription } = this.innerState;
    // Everything but the lines is fixed here, so a second request differs from the first only in
    // its quantities.
    const ask = (airPharmacyFormItems: PrescriptionFormItem[]) =>
      ChargeAgent.getVendors({
        doseCount,
        vendorId,
        pharmacyNo,
        usageScopeId: category.id,
        airPharmacyFormItems,
        goodsTypeId: isChinesePrescription ? goodsTypeOf(specOf(category)) : (goodsTypeId ?? goodsTypeOf(0)),
        medicineStateScopeId: category.children?.find(({ id }) => id === medicineStateScopeId)?.id,
      });
    if (!isChinesePrescription) return ask(prescriptForms);
    // Lines that lost their goods at the present pharmacy get the clinic's back first, otherwise
    // they would be asked for without any.
    const wanted = await linesToAskFor(prescriptForms, specOf(category));
    const lines = linesToOffer(wanted, specOf(category));
    const offers = await ask(lines);
    // Items of all the vendors together; for each herb the first one with the same name supplies
    // the strength.
    const known = offers.flatMap(({ orderItems = [] }) => orderItems);
    const weighed = linesToOffer(wanted, specOf(category), known);
    // Both lists are mapped from `wanted`, so the same index means the same line. If a line went
    // out as 10 and the offered goods make it 2, the prices are for the wrong quantity and a
    // second request follows. If all counts agree, the first offers stand.
    const isPriced = weighed.every(({ unitCount }, index) => unitCount === lines[index]!.unitCount);
    return isPriced ? offers : ask(weighed);
  }

  @actionEvent(_EventChangeCategory)
  protected _mapEventChangeCategory({ usageScopes }: _EventChangeCategory): void {
    // Set before the load starts, because `categoryIn` prefers it to the prescription's category.
    this.innerState.selectCategory = usageScopes;
    this.askForOffers();
  }

  @actionEvent(_EventChangeVendor)
  protected _mapEventChangeVendor({ vendor }: _EventChangeVendor): void {
    this.innerState.selectVendor = vendor;
    this.update();
  }

  // ------------------------------------------------------------ the clinic's own pharmacies, and its partners

  @actionEvent(_EventChangeMultiplePharmacyType)
  protected _mapEventChangeMultiplePharmacyType({ specType }: _EventChangeMultiplePharmacyType): void {
    // Must precede the next line, since `defaultPharmacy` depends on the kind. A pharmacy picked
    // for the other kind is replaced.
    this.innerState.localPharmacyType = specType;
    this.innerState.selectMultiplePharmacy = this.defaultPharmacy;
    this.update();
  }

  @actionEvent(_EventChangePharmacy)
  protected _mapEventChangePharmacy({ pharmacyInfo }: _EventChangePharmacy): void {
    this.innerState.selectMultiplePharmacy = pharmacyInfo;
    this.update();
  }

  // ------------------------------------------------------------ the answer

  @actionEvent(_EventConfirmVendor)
  protected async _mapEventConfirmVendor(): Promise<void> {
    try {
      // The lines are converted only now, for the final choice. If this fails, the dialog stays
      // open with the choice intact.
      const answer = await this.slowStep.run("正在加载", () => this.chosen());
      if (answer) closePageOf(this, answer);
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }

  private async chosen(): Promise<AirPharmacyDetail> {
    const { prescriptForms = [], medicineStateScopeId } = this.options.prescriptInfo;
    const { pharmacyType, isOutside, selectVendor: vendor, selectCategory: category } = this.innerState;
    // On an outside tab the dialog allows confirming only with a vendor selected, and a vendor
    // comes from offers loaded for a category, so both are present here.
    if (isOutside && vendor && category) {
      return {
        pharmacyType,
        vendor,
        usageScopeId: category.id,
        medicineStateScopeId: stateIn(category, medicineStateScopeId),
        usageScopeName: category.moxDisplayName ?? category.name,
        prescriptFormType: this.innerState.isChinesePrescription ? specOf(category) : undefined,
        prescriptForms: await this.linesFrom(vendor, specOf(category)),
      };
    }
    const { selectMultiplePharmacy: pharmacy, localPharmacyType, isPartner } = this.innerState;
    const where = { pharmacyType, pharmacyNo: pharmacy?.no, multiplePharmacyInfo: pharmacy };
    // Western lines are left out of the answer, as nothing in them is converted.
    if (!this.innerState.isChinesePrescription) return where;
    // partners have pieces only
    const prescriptFormType = isPartner ? ChineseMedicineSpecType.chinesePiece : localPharmacyType;
    const lines = await linesFromClinic(prescriptForms, prescriptFormType, pharmacy?.no);
    return { ...where, prescriptFormType, prescriptForms: lines };
  }

  /** The lines as the pharmacy supplies them. A pharmacy without herbs of its own uses the clinic's. */
  private async linesFrom(vendor: AirPharmacyVendor, spec: ChineseMedicineSpecType): Promise<PrescriptionFormItem[]> {
    const { prescriptForms = [] } = this.options.prescriptInfo;
    const { pharmacyType, isChinesePrescription } = this.innerState;
    // A virtual pharmacy that lists items is treated like an air pharmacy: its items replace the
    // goods. One without items would leave each line with just its name, so Chinese herbs are
    // looked up at the clinic instead.
    const isAir = pharmacyType === PharmacyType.air || !!vendor.orderItems?.length;
    return isAir || !isChinesePrescription
      ? linesFromVendor(prescriptForms, vendor)
      : linesFromClinic(prescriptForms, spec);
  }
}

/** Whether the pharmacy makes what the category is about. If it doesn't say what it makes, the answer is yes. */
const makes = ({ vendorAvailableMedicalStates: states }: AirPharmacyVendor, { children }: UsageScopesItem): boolean =>
  !states || !!children?.some(({ id }) => states.some((state) => state === id));

/** The state in which the medicine is handed over: the chosen one if the category has it, otherwise the first. */
const stateIn = ({ children }: UsageScopesItem, chosen: string | undefined): string | undefined =>
  (children?.find(({ id }) => id === chosen) ?? children?.[0])?.id;
