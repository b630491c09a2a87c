import { catchError, EMPTY, filter, switchMap } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isRefused } from "@/net/refusal";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { canBargainItems, canBargainSheet } from "../../data/bargaining";
import { ChargeAgent } from "../../data/charge-agent";
import { ChargeStatus } from "../../data/charge-codes";
import type { ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";
import { currentBargainer } from "../../data/current-bargainer";
import {
  fixAirPharmacyMedicalState,
  fixAirPharmacyPrescription,
  refreshAirPharmacy,
} from "../../utils/air-pharmacy-orders";
import { closeChargeSheetWithUIAsk } from "../../utils/charge-ui-utils";
import { ChargeMoneyBloc } from "./charge-money-bloc";
import * as events from "./sheet-events";
import { chargesTheSame, knownAmounts } from "./sheet-rules";
import { lockOfOthers } from "./sheet-state";

export { ScrollToErrorViewState, State } from "./sheet-state";

/**
 * The page of one charge sheet, as long as it is open. Its chain, one subject each: `ChargeSheetBloc`,
 * `ChargeLinesBloc`, `ChargePeopleBloc`, `ChargeDetailsBloc`, `ChargeMoneyBloc`.
 */
export class ChargeInvoicePageBloc extends ChargeMoneyBloc {
  /** a newer version of the sheet that arrived while the cashier was editing */
  private news: ChargeInvoiceDetailData | undefined;

  /** `chargeId`: empty as long as the service doesn't know the sheet */
  constructor(protected chargeId: string) {
    super();
    onlineMessageManager
      .follow(onlineMessageManager.chargeMsgObserver, ({ chargeSheetId }) => chargeSheetId === this.chargeId)
      .pipe(
        filter(() => !!this.chargeId && !!this.innerState.detailData),
        switchMap(() =>
          ChargeAgent.getChargeInvoiceDetail(this.chargeId)
            .toObservable()
            .pipe(catchError(() => EMPTY)),
        ),
      )
      .subscribe((sheet) => this.takeNews(sheet))
      .addToDisposableBag(this);
    this.requestLoad();
  }

  /** Loads the page, also for another try after a failure. */
  requestLoad(): void {
    void this.dispatch(new events._EventInit());
  }
  requestBack(): void {
    void this.dispatch(new events._EventBack());
  }
  /** Saves the changes without charging the sheet. */
  requestSave(): void {
    void this.operate(new events._EventSave(), true);
  }
  requestCloseChargeSheet(): void {
    void this.operate(new events._EventCloseChargeSheet());
  }
  /** Deletes an unpaid sale completely. */
  requestDeleteDraft(): void {
    void this.operate(new events._EventDeleteDraft());
  }

  // ------------------------------------------------------------ loading

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    Object.assign(innerState, { loadingDetailData: true, loadingDetailError: undefined });
    this.update();
    try {
      const [sheet] = await Promise.all([this.readSheet(), this._initPageConfig()]);
      const isRepriced = await refreshOrders(sheet);
      this.show(sheet);
      if (isRepriced) this.requestCalculatePrice();
    } catch (error) {
      innerState.loadingDetailError = error;
    }
    innerState.loadingDetailData = false;
    this.update();
  }

  protected readSheet(): Promise<ChargeInvoiceDetailData> {
    return ChargeAgent.getChargeInvoiceDetail(this.chargeId);
  }

  /** Loads the settings. One that can't be loaded keeps its value, so that the patient doesn't have to wait. */
  protected async _initPageConfig(): Promise<void> {
    const provider = OnlinePropertyConfigProvider.instance;
    const [chargeConfig, employeesMeConfig, dataPermission, canSendToPatient, bargainer] = await Promise.all([
      provider.getChargeConfig().catchIgnore(),
      ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
      provider.getClinicDataPermission().catchIgnore(),
      ChargeAgent.canShowChargePush().catchIgnore(),
      currentBargainer().catchIgnore(),
      // from which pharmacies goods can come, and whether granules are counted as herbs
      userCenter.getInventoryChainConfig().catchIgnore(),
      userCenter.getClinicChainBasicConfig(),
    ]);
    Object.assign(this.innerState, {
      chargeConfig,
      employeesMeConfig,
      dataPermission,
      canSendToPatient: !!canSendToPatient,
      canBargain: !!bargainer && (canBargainItems(bargainer) || canBargainSheet(bargainer)),
      canBargainLines: !!bargainer && canBargainItems(bargainer),
    });
  }

  protected show(sheet: ChargeInvoiceDetailData): void {
    const { innerState } = this;
    this.news = undefined;
    sheet.fillKeyIds();
    this.knownAmounts = knownAmounts(sheet);
    const { id, reCharge__ } = innerState.detailData ?? {};
    if (reCharge__ && id === sheet.id && sheet.status === ChargeStatus.unCharged) sheet.reCharge__ = true;
    // the service only sends an address; `deliveryType__` is this device's switch for delivery
    if (sheet.deliveryInfo) sheet.deliveryType__ ??= 1;
    sheet.copyPatientOrderLocks = sheet.copyPatientOrderLocks?.flatMap(lockOfOthers) ?? [];
    Object.assign(innerState, {
      detailData: sheet,
      hasChanged: false,
      isOutdated: false,
      calculatingCharge: false,
      calculateChargeError: undefined,
      focusMedicineItem: undefined,
    });
    this.update();
    if (sheet.patientOrderId) void this.locks.follow(sheet.patientOrderId).catchIgnore();
    if (sheet.isSheBaoAbnormal) void this.getShebaoSettlementExceptionList();
    for (const form of sheet.chargeForms?.filter((one) => one.isAirPharmacy) ?? []) {
      void fixAirPharmacyPrescription(form).then(() => !this.isDisposed && this.update());
    }
  }

  private async getShebaoSettlementExceptionList(): Promise<void> {
    const list = ChargeAgent.getChargeSettlementExceptionList(this.chargeId);
    this.innerState.settlementExceptionList = await list.catchIgnore();
    this.update();
  }

  protected async reload(): Promise<void> {
    const sheet = await this.step("正在刷新", () => this.readSheet());
    if (sheet) this.show(sheet);
  }

  /** Shows a newer version of the sheet. While the cashier is editing, he decides when to load it. */
  private takeNews(sheet: ChargeInvoiceDetailData): void {
    const { innerState } = this;
    if (innerState.hasChanged || this.isEditing) {
      this.news = sheet;
      // the newer version may be what was saved here, although its reply was lost
      if (this.slowStep.isUnsure && chargesTheSame(sheet, this.sheet)) this.sheet.dataSignature = sheet.dataSignature;
      innerState.isOutdated ||= sheet.dataSignature !== this.sheet.dataSignature;
      this.sheet.lockStatus = sheet.lockStatus;
      this.update();
    } else this.show(sheet);
  }

  protected override edited(): void {
    if (this.news && !this.innerState.hasChanged) this.show(this.news);
  }

  // ------------------------------------------------------------ the end

  @actionEvent(events._EventSave)
  protected async _mapEventSave(): Promise<void> {
    const { sheet } = this;
    if (!(await this.keep("正在保存", ChargeAgent.saveChargeInvoice, "保存失败"))) return;
    void Toast.show("保存成功", { success: true });
    await this.reload();
    // the service doesn't know which lines the cashier has left out, so leave them out again
    const leftOut = new Set(linesOf(sheet).flatMap(({ id, checked }) => (id && checked === false ? [id] : [])));
    if (sheet === this.sheet || leftOut.size === 0) return;
    for (const item of linesOf(this.sheet)) if (leftOut.has(item.id!)) item.checked = false;
    this.requestCalculatePrice();
  }

  @actionEvent(events._EventCloseChargeSheet)
  protected async _mapEventCloseChargeSheet(): Promise<void> {
    await closeChargeSheetWithUIAsk(this.chargeId, !!this.sheet.isNetworkDraft);
  }

  @actionEvent(events._EventDeleteDraft)
  protected async _mapEventDeleteDraft(): Promise<void> {
    if (!this.sheet.canDelete()) return;
    if ((await showQueryDialog("删除挂单？", "删除后不能恢复", "删除")) !== DialogIndex.positive) return;
    const remove = () => ChargeAgent.deleteNetworkDraft(this.chargeId).then(() => true);
    const isGone = () =>
      ChargeAgent.getChargeInvoiceDetail(this.chargeId).then(
        () => undefined,
        (error) => isRefused(error) || Promise.reject(error),
      );
    if (await this.once("正在删除", remove, isGone, "删除失败")) KIVNavigator.pop();
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChanged;
  }

  @actionEvent(events._EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("确认退出编辑吗？", "你的修改内容还未保存，确定要离开 ？");
      if (answer !== DialogIndex.positive) return;
    }
    KIVNavigator.pop();
  }
}

const linesOf = ({ chargeForms = [] }: ChargeInvoiceDetailData): ChargeFormItem[] =>
  chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems);

/** Updates the prices of outside pharmacies. Answers whether the totals have to be calculated again. */
async function refreshOrders({ chargeForms, chargeSheetSummary }: ChargeInvoiceDetailData): Promise<boolean> {
  const [update] = await Promise.all([
    refreshAirPharmacy(chargeForms).catchIgnore(),
    fixAirPharmacyMedicalState(chargeForms).catchIgnore(),
  ]);
  const isRepriced = !!update && (update.priceChanged || update.deliveryUpdate);
  if (isRepriced && chargeSheetSummary) chargeSheetSummary.expectedTotalPrice__ = undefined;
  return isRepriced;
}
