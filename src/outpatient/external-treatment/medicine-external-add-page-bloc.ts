import { firstValueFrom, Subject, switchMap, timer } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { sharedPreferences } from "@/base-business/preferences";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, Bloc, type EventHandler } from "@/bloc/bloc";
import type { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import { delayed } from "@/common-base-module/async";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { AcupunctureDialog } from "../acupoints/acupuncture-dialog";
import { CDSSAgent } from "../data/cdss-agent";
import type { AcupunctureNode } from "../data/cdss-records";
import { expectPrice } from "../data/line-bargaining";
import { OutpatientAgent } from "../data/outpatient-agent";
import { CHINESE_ARRANGEMENT } from "../data/outpatient-constants";
import type { AcuPointsItem, PrescriptionExternalForm, PrescriptionFormItem } from "../data/prescription-forms";
import { OutpatientTemplateType, PrescriptionTemplateInfo } from "../data/prescription-templates";
import { takePrices } from "../invoice/bloc/calculated-prices";
import { copiedForms } from "../invoice/bloc/copied-forms";
import { type ExternalEditorOptions, sheetPages } from "../invoice/bloc/sheet-pages";
import { editorPages as pages } from "../medicine-add-page/bloc/editor-pages";
import { HerbSearch } from "../medicine-add-page/bloc/herb-search";
import { MedicineTemplateAddType } from "../medicine-add-page/dialogs/medicine-template-add-type";
import { nameNarcoticPeople } from "../narcotic-info/narcotic-people";
import { refusesAntibiotic } from "../prescription-editor/bloc/antibiotic-rights";
import { newItem, orderOf } from "../prescription-editor/bloc/editor-lines";
import { findPoints } from "./acupoint-search";
import * as events from "./external-events";
import { countedByHand, countUnits, identify, mergePoints, plasterHerb, pointOf } from "./external-lines";
import { ExternalPrescriptionTypeDialog } from "./external-prescription-type-dialog";
import { ScrollToViewState, SearchMode, State } from "./external-state";

export { ScrollToViewState, SearchMode, State } from "./external-state";

/** Edits one external treatment of a consultation sheet: what is done, where, and how often. */
export class MedicineExternalAddPageBloc extends Bloc<State> {
  private readonly innerState: State;
  private hasChanged = false;
  private _searchInput: KivTextInput | undefined;
  /** `keyId` of a line or herb that waits to be filled in */
  private added: string | undefined;
  private readonly slowStep = new OneRequest();
  private readonly _calculatePriceTrigger = new Subject<void>();
  private readonly herbSearch: HerbSearch;
  private points: Promise<AcupunctureNode[]> | undefined;

  constructor(readonly pageProps: ExternalEditorOptions) {
    super();
    this.innerState = new State(pageProps.formDetail);
    const { clinicId } = pageProps.outpatientDetail;
    this.herbSearch = new HerbSearch(
      this.innerState,
      () => ({}),
      () => this.update(),
      clinicId,
    );
    this.herbSearch.start().addToDisposableBag(this);
    this._calculatePriceTrigger
      // an answer that a change has overtaken is dropped
      .pipe(switchMap(() => timer(300).pipe(switchMap(() => this.calculate()))))
      .subscribe((apply) => {
        apply();
        this.update();
      })
      .addToDisposableBag(this);
    void this.dispatch(new events._EventInit());
  }

  initialState(): State {
    return this.innerState.clone();
  }

  /** Handlers are bound by `actionEvent`. */
  createEventHandlers(): Map<any, EventHandler<State>> {
    return new Map<any, EventHandler<State>>([[events._EventUpdate, this._mapEventUpdate]]);
  }

  update(): void {
    void this.dispatch(new events._EventUpdate());
  }

  private async *_mapEventUpdate(): AsyncIterable<State> {
    yield this.innerState.clone();
  }

  // ------------------------------------------------------------ the whole form

  requestChangeExternalType(): void {
    void this.dispatch(new events._EventChangeExternalType());
  }
  /** Asks on which kind of form it is written: 普通, 儿科 ... */
  requestSelectPrescriptionLabel(): void {
    void this.dispatch(new events._EventSelectPrescriptionLabel());
  }
  requestUseTemplate(): void {
    void this.dispatch(new events._EventUseTemplate());
  }
  requestSaveTemplate(): void {
    void this.dispatch(new events._EventSaveTemplate());
  }
  /** Closes the editor with the form as it is. */
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    const { currentFocusItem, formDetail } = this.pageProps;
    innerState.arrangement = sharedPreferences.getInt(CHINESE_ARRANGEMENT) === 1;
    identify(formDetail);
    [innerState.pharmacyInfoConfig, innerState.employeesMeConfig] = await Promise.all([
      userCenter.getInventoryChainConfig().catchIgnore(),
      ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
    ]);
    if (currentFocusItem) this.openAt(currentFocusItem);
    else this.update();
    this._calculatePriceTrigger.next();
    // everything else depends on it
    if (formDetail.usageType === undefined) this.requestChangeExternalType();
  }

  /** What the line is still asked for can be typed at once. */
  private openAt(line: PrescriptionFormItem): void {
    const { innerState } = this;
    innerState.currentFocusItem = line;
    if (innerState.formDetail.isSelfPrepared) this.requestChangeToAddAcuPoint(line, SearchMode.chineseMedicine);
    else if (!this.pageProps.disableAddPrescription) innerState.searchMode = SearchMode.acuPoints;
    this.emitState(ScrollToViewState.fromState(innerState));
  }

  @actionEvent(events._EventChangeExternalType)
  protected async _mapEventChangeExternalType(): Promise<void> {
    const { formDetail } = this.innerState;
    const { usageType, usageSubType, specification } = formDetail;
    const chosen = await ExternalPrescriptionTypeDialog.show({ usageType, usageSubType, specification });
    if (!chosen) return;
    Object.assign(formDetail, chosen);
    if (!formDetail.isSelfPrepared) this.innerState.searchMode = SearchMode.goods;
    this.changed();
  }

  @actionEvent(events._EventSelectPrescriptionLabel)
  protected async _mapEventSelectPrescriptionLabel(): Promise<void> {
    const { formDetail } = this.innerState;
    const type = await pages.prescriptionType(formDetail.psychotropicNarcoticType);
    if (type === undefined) return;
    formDetail.psychotropicNarcoticType = type;
    this.changed();
    if (formDetail.isNeedPsychotropicNarcoticEmployee)
      await nameNarcoticPeople(this.pageProps.outpatientDetail, pages.narcoticInfo);
  }

  @actionEvent(events._EventSubmit)
  protected _mapEventSubmit(): void {
    const { formDetail, items } = this.innerState;
    // herbs that were chosen before the type was changed
    if (!formDetail.isSelfPrepared) for (const item of items) item.externalGoodsItems = undefined;
    KIVNavigator.pop(this.hasChanged ? formDetail : undefined);
  }

  @actionEvent(events._EventSaveTemplate)
  protected async _mapEventSaveTemplate(): Promise<void> {
    const { formDetail, items } = this.innerState;
    if (items.length === 0) {
      void Toast.show("未添加任何项目", { warning: true });
      return;
    }
    this.requestChangeToAddGoods();
    const prescriptionExternalForms = [JsonMapper.copy(formDetail)];
    await pages.saveTemplate(Object.assign(new PrescriptionTemplateInfo(), { prescriptionExternalForms }));
  }

  @actionEvent(events._EventUseTemplate)
  protected async _mapEventUseTemplate(): Promise<void> {
    const template = await sheetPages.template({
      ...{ templateType: OutpatientTemplateType.prescription, ableUseAirPharmacy: false, filterType: "external" },
    });
    if (!template) return;
    const { reset } = MedicineTemplateAddType;
    const how = this.innerState.items.length === 0 ? reset : await pages.templateAddType();
    if (!how) return;
    try {
      const { prescriptionExternalForms } = template;
      const { departmentId } = this.pageProps.outpatientDetail;
      const copy = await this.slowStep.run("正在加载", () => copiedForms({ prescriptionExternalForms }, departmentId));
      if (copy) this.takeTemplate(copy.prescriptionExternalForms ?? [], how === reset);
    } catch (error) {
      await showConfirmDialog("添加失败", errorSummary(error));
    }
  }

  private takeTemplate(forms: readonly PrescriptionExternalForm[], isReset: boolean): void {
    const { formDetail, items } = this.innerState;
    const [first] = forms;
    if (!first) return;
    if (isReset) {
      const { usageType, usageSubType, specification } = first;
      Object.assign(formDetail, { usageType, usageSubType, specification });
    }
    const added = forms.flatMap(({ prescriptionFormItems = [] }) => prescriptionFormItems);
    for (const line of added) line.sort = undefined;
    formDetail.prescriptionFormItems = isReset ? added : [...items, ...added];
    this.ordersChanged();
  }

  private changed(): void {
    this.hasChanged = true;
    this.update();
  }

  // ------------------------------------------------------------ prices

  /** `items`: whose prices don't hold any more. What was bargained was the price of another amount. */
  private ordersChanged(...items: PrescriptionFormItem[]): void {
    const { formDetail } = this.innerState;
    identify(formDetail);
    Object.assign(formDetail, { expectedTotalPrice: undefined, isTotalPriceChanged: undefined });
    for (const item of items) {
      expectPrice(item, {});
      Object.assign(item, { totalPrice: undefined, unitPrice: item.goodsInfo?.unitPriceWithUnit(item.unit) });
    }
    this.changed();
    this._calculatePriceTrigger.next();
  }

  private async calculate(): Promise<() => void> {
    const { innerState } = this;
    const { outpatientDetail: sheet } = this.pageProps;
    innerState.calculateFailed = undefined;
    if (innerState.items.length === 0) return () => {};
    if (sheet.expectedTotalPrice !== undefined) sheet.adjustmentFee = undefined;
    sheet.prescriptionExternalForms = [innerState.formDetail];
    try {
      const priced = await OutpatientAgent.chargeCalculate(sheet);
      return () => takePrices(sheet, priced);
    } catch (error) {
      return () => {
        innerState.calculateFailed = error;
      };
    }
  }

  // ------------------------------------------------------------ lines

  requestAddSelectGoods(goods: GoodsInfo): void {
    void this.dispatch(new events._EventAddSelectGoods(goods));
  }
  requestDeleteGoods(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventDeleteGoods(formItem));
  }
  /** `calculation`: the count is how often the treatment is given; otherwise it is the amount in all. */
  requestChangeGoodsInfoUnitCount(formItem: PrescriptionFormItem, count: string, calculation: boolean): void {
    if (calculation) this.edit(formItem, { dosage: count || undefined });
    else this.edit(formItem, { unitCount: count === "" ? undefined : Number(count) }, true);
  }
  /** For one point, each time. */
  requestChangeGoodsExternalUnitCount(formItem: PrescriptionFormItem, count: string): void {
    this.edit(formItem, { externalUnitCount: count === "" ? undefined : Number(count) });
  }
  requestChangeGoodsExternalUnit(formItem: PrescriptionFormItem, unit: string): void {
    this.edit(formItem, { unit });
  }
  requestChangeMedicineUsageFreq(formItem: PrescriptionFormItem, freq: string): void {
    if (freq) this.edit(formItem, { freq });
  }
  /** An empty text takes the remark away. */
  requestChangeRequirementText(formItem: PrescriptionFormItem, text: string): void {
    this.edit(formItem, { specialRequirement: text || undefined });
  }
  /** Whether the amount is typed, or follows from the points. */
  requestChangeMedicineUsageBizExtension(formItem: PrescriptionFormItem, isByHand: boolean): void {
    this.edit(formItem, { billingType: isByHand ? countedByHand : undefined, unitCount: undefined });
  }

  private edit(...change: ConstructorParameters<typeof events._EventChangeGoodsInfo>): void {
    void this.dispatch(new events._EventChangeGoodsInfo(...change));
  }

  @actionEvent(events._EventAddSelectGoods)
  protected _mapEventAddSelectGoods({ goods }: events._EventAddSelectGoods): void {
    if (refusesAntibiotic(goods, this.pageProps.allowAntibiotic)) return;
    const { formDetail, items } = this.innerState;
    const line = newItem(goods, undefined);
    countUnits(line);
    formDetail.prescriptionFormItems = [...items, line];
    this.innerState.currentFocusItem = line;
    this.added = line.keyId;
    this.ordersChanged();
    this.emitState(ScrollToViewState.fromState(this.innerState));
  }

  @actionEvent(events._EventDeleteGoods)
  protected _mapEventDeleteGoods({ formItem }: events._EventDeleteGoods): void {
    const { formDetail, items } = this.innerState;
    formDetail.prescriptionFormItems = items.filter(({ keyId }) => keyId !== formItem.keyId);
    Object.assign(this.innerState, { searchMode: SearchMode.goods, currentFocusItem: undefined });
    this.ordersChanged();
  }

  @actionEvent(events._EventChangeGoodsInfo)
  protected _mapEventChangeGoodsInfo({ formItem, details, isTyped }: events._EventChangeGoodsInfo): void {
    const before = orderOf(formItem);
    Object.assign(formItem, details);
    if (!isTyped) countUnits(formItem);
    if (orderOf(formItem) === before) this.changed();
    else this.ordersChanged(formItem);
  }

  // ------------------------------------------------------------ points

  requestModifyAcuPointList(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventModifyAcuPointList(formItem));
  }
  requestAddSelectAcuPoint(acuPoint: AcupunctureNode): void {
    void this.dispatch(new events._EventAddSelectAcuPoint(pointOf(acuPoint)));
  }
  requestDeleteAcuPoint(formItem: PrescriptionFormItem, acuPoint: AcuPointsItem): void {
    this.edit(formItem, { acupoints: formItem.acupoints?.filter((point) => point !== acuPoint) });
  }
  requestModifyAcuPointInfo(formItem: PrescriptionFormItem, point: AcuPointsItem, position: string): void {
    const changed = Object.assign(JsonMapper.copy(point), { position });
    this.edit(formItem, { acupoints: formItem.acupoints?.map((other) => (other === point ? changed : other)) });
  }

  @actionEvent(events._EventModifyAcuPointList)
  protected async _mapEventModifyAcuPointList({ formItem }: events._EventModifyAcuPointList): Promise<void> {
    const { acupoints = [] } = formItem;
    const picked = await AcupunctureDialog.show(acupoints);
    if (picked) this.edit(formItem, { acupoints: mergePoints(acupoints, picked) });
  }

  @actionEvent(events._EventAddSelectAcuPoint)
  protected _mapEventAddSelectAcuPoint({ acuPoint }: events._EventAddSelectAcuPoint): void {
    const { currentFocusItem: line } = this.innerState;
    const { acupoints = [] } = line ?? {};
    if (line && !acupoints.some(({ name }) => name === acuPoint.name)) {
      this.edit(line, { acupoints: [...acupoints, acuPoint] });
    }
    void this.searchAgain();
  }

  // ------------------------------------------------------------ herbs of a plaster

  requestAddSelectMedicine(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventAddSelectMedicine(medicine));
  }
  requestDeleteMedicine(formItem: PrescriptionFormItem, medicine: ExternalGoodsItem): void {
    this.edit(formItem, { externalGoodsItems: formItem.externalGoodsItems?.filter((herb) => herb !== medicine) });
  }
  requestModifyMedicineUnitCount(medicine: ExternalGoodsItem, count: string): void {
    void this.dispatch(new events._EventModifyMedicineUnitCount(medicine, count));
  }

  @actionEvent(events._EventAddSelectMedicine)
  protected _mapEventAddSelectMedicine({ medicine }: events._EventAddSelectMedicine): void {
    const { currentFocusItem: line } = this.innerState;
    if (!line) return;
    const { externalGoodsItems: herbs = [] } = line;
    const known = herbs.find(({ goodsId }) => goodsId === medicine.id);
    const herb = known ?? plasterHerb(medicine);
    this.added = herb.keyId;
    void this.search("");
    this.edit(line, { externalGoodsItems: known ? herbs : [...herbs, herb] });
  }

  @actionEvent(events._EventModifyMedicineUnitCount)
  protected _mapEventModifyMedicineUnitCount(event: events._EventModifyMedicineUnitCount): void {
    event.externalGoodsItem.unitCount = event.count === "" ? undefined : Number(event.count);
    this.changed();
  }

  // ------------------------------------------------------------ the search for points and herbs

  requestCacheSearchInput(searchInput: KivTextInput | undefined): void {
    this._searchInput = searchInput;
  }
  requestSearchGoodsList(keyword: string): void {
    void this.dispatch(new events._EventSearchGoodsList(keyword));
  }
  /** What is found comes onto this line. */
  requestChangeToAddAcuPoint(formItem: PrescriptionFormItem, searchMode: SearchMode): void {
    void this.dispatch(new events._EventChangeToAddAcuPoint(formItem, searchMode));
  }
  /** The next treatment is searched for. */
  requestChangeToAddGoods(): void {
    void this.dispatch(new events._EventChangeToAddAcuPoint(undefined, SearchMode.goods));
  }
  /** A herb's amount was typed: the next one follows. */
  requestContinueSearch(): void {
    void this.searchAgain();
  }

  /** Whether the line or herb has just been added. Answers so once: its first field takes the focus then. */
  takeAdded(keyId: string | undefined): boolean {
    if (!keyId || this.added !== keyId) return false;
    this.added = undefined;
    return true;
  }

  @actionEvent(events._EventChangeToAddAcuPoint)
  protected _mapEventChangeToAddAcuPoint({ formItem, searchMode }: events._EventChangeToAddAcuPoint): void {
    Object.assign(this.innerState, { currentFocusItem: formItem, searchMode });
    void this.search("");
    if (formItem) void this.searchAgain();
  }

  private async searchAgain(): Promise<void> {
    this._searchInput?.clear();
    // the field may still have to come, and another one to lose the focus
    await firstValueFrom(delayed(100));
    if (!this.isDisposed && !focusedInput.current) this._searchInput?.focus();
  }

  @actionEvent(events._EventSearchGoodsList)
  protected _mapEventSearchGoodsList({ keyword }: events._EventSearchGoodsList): Promise<void> {
    return this.search(keyword);
  }

  private async search(keyword: string): Promise<void> {
    const { innerState } = this;
    innerState.keyword = keyword;
    innerState.searchAcuPointsList = [];
    if (innerState.searchMode !== SearchMode.acuPoints) return this.herbSearch.again();
    Object.assign(innerState, { loading: keyword !== "", loadError: undefined });
    this.update();
    if (keyword) await this.searchPoints(keyword);
  }

  private async searchPoints(keyword: string): Promise<void> {
    const { innerState } = this;
    let found: Partial<State>;
    try {
      this.points ??= CDSSAgent.getAcupuncture();
      found = { searchAcuPointsList: findPoints(await this.points, keyword) };
    } catch (loadError) {
      this.points = undefined;
      found = { loadError };
    }
    // another one was typed meanwhile
    if (innerState.keyword !== keyword || innerState.searchMode !== SearchMode.acuPoints) return;
    Object.assign(innerState, found, { loading: false });
    this.update();
  }
}
