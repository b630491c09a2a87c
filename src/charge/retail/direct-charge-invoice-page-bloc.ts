import { distinctUntilChanged, filter, map, of, switchMap } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { DraftKeeper } from "@/data/drafts/draft-keeper";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeEventDirectCharge } from "../data/charge-events";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type { ChargePayData } from "../data/payment/payment-records";
import { DirectChargeDraftManager } from "../data/retail-drafts";
import { ChargeInvoiceEditViewBloc } from "../retail-editor/charge-invoice-edit-view-bloc";
import { isPatientBound, pushChargeOrder } from "../utils/charge-ui-utils";
import { checkDeliveryAndDecoctionForCharge } from "../utils/delivery";

export interface SaleOptions {
  /** id of a sale that was begun on this device */
  localDraftId?: string | undefined;
  /** id of a sale on hold */
  networkDraftChargeId?: string | undefined;
}

/** A sale without a consultation. It lives on this device until it is charged, put on hold or sent to the patient. */
export class DirectChargeInvoicePageBloc extends ChargeInvoiceEditViewBloc {
  private readonly drafts = DirectChargeDraftManager.instance;
  protected override readonly tellsCalculationErrors = true;
  private chargeRequiredSeller = false;
  /** id of the sheet that the service has made of a draft */
  private saleId: string | undefined;

  private readonly keeper = new DraftKeeper(
    this,
    () => {
      const { detailData: sheet } = this.innerState;
      return sheet?.isLocalDraft && sheet.hasContent() ? sheet : undefined;
    },
    (sheet) => this.drafts.saveDraft(sheet),
  );

  constructor(private readonly options: SaleOptions) {
    super(options.networkDraftChargeId ?? "");
    this.state.subscribe(this.keeper.touch).addToDisposableBag(this);
    this.followVisits();
    ChargeAgent.chargeStatusPublisher
      .pipe(filter((event) => event instanceof ChargeEventDirectCharge))
      .subscribe(({ draftId, payRsp }) => {
        const { detailData } = this.innerState;
        if (detailData?.isLocalDraft && draftId === detailData.localDraftId) this.saleId = payRsp.id;
      })
      .addToDisposableBag(this);
  }

  /** Loads how many visits the patient has had, whenever the patient changes and the cashier may see the history. */
  private followVisits(): void {
    this.state
      .pipe(
        map(({ canSeePatientHistory, detailData }) => (canSeePatientHistory ? detailData?.patient?.id : undefined)),
        distinctUntilChanged(),
        switchMap((id) => (id ? OutpatientAgent.getOutpatientHistoryList(id, 0, 1).catchIgnore() : of(undefined))),
      )
      .subscribe((visits) => {
        this.innerState.diagnoseCount = visits?.totalCount;
        this.update();
      })
      .addToDisposableBag(this);
  }

  // ------------------------------------------------------------ loading

  protected override async readSheet(): Promise<ChargeInvoiceDetailData> {
    if (this.chargeId) {
      const sheet = await super.readSheet();
      sheet.fixAirPharmacyPrescriptionInfo();
      return sheet;
    }
    const { localDraftId } = this.options;
    return localDraftId ? this.drafts.loadDraftChargeDetailData(localDraftId) : DirectChargeDraftManager.createDraft();
  }

  protected override async _initPageConfig(): Promise<void> {
    const [isRequired, outside] = await Promise.all([
      OnlinePropertyConfigProvider.instance.getChargeRequiredSeller().catchIgnore(),
      ClinicAgent.getAirPharmacyConfig(true).catchIgnore(),
      super._initPageConfig(),
    ]);
    this.chargeRequiredSeller = !!isRequired;
    this.innerState.canOrderOutside = outside?.isOffered ?? true;
  }

  /** Calculates the prices again, because they may have changed since the sale was saved. */
  protected override show(sheet: ChargeInvoiceDetailData): void {
    super.show(sheet);
    if (this.innerState.canEdit && sheet.chargeForms?.length) this.requestCalculatePrice();
  }

  // ------------------------------------------------------------ money

  protected override async isReadyToCharge(): Promise<boolean> {
    return this.validate() && this.hasSeller() && super.isReadyToCharge();
  }

  protected override get payKind(): Pick<ChargePayData, "reCharge" | "directCharge"> {
    return { ...super.payKind, directCharge: !this.sheet.reCharge__ };
  }

  private hasSeller(): boolean {
    if (!this.chargeRequiredSeller || this.sheet.sellerId) return true;
    void Toast.show("请选择开单人", { warning: true });
    this.innerState.showSellerRequiredHint = true;
    this.update();
    return false;
  }

  /** After a payment, or a possible one, loads the sale from the service. */
  protected override async reload(): Promise<void> {
    const { isLocalDraft, localDraftId } = this.sheet;
    if (isLocalDraft) {
      // the reply that names it may have been lost
      const list = this.saleId ? undefined : await this.step("正在刷新", () => ChargeAgent.getChargeInvoiceList());
      const found = list?.result?.find((sheet) => sheet.localDraftId === localDraftId);
      this.chargeId = this.saleId ?? found?.id ?? "";
      // nothing was paid, perhaps since the goods cost something else by now
      if (!this.chargeId) return this.requestCalculatePrice();
    }
    await super.reload();
    if (isLocalDraft && !this.sheet.isLocalDraft) await this.drafts.removeDraft(localDraftId!);
  }

  protected override async _mapEventSendChargeInvoice(): Promise<void> {
    const { sheet } = this;
    if (!this.validate() || !checkDeliveryAndDecoctionForCharge(sheet) || !(await this.hasPrices())) return;
    if (await pushChargeOrder(sheet, await isPatientBound(sheet))) await this.leave();
  }

  // ------------------------------------------------------------ the end

  /** Puts the sale on hold: any cashier can go on with it. */
  protected override async _mapEventSavePendingOrder(): Promise<void> {
    if (!this.sheet.chargeForms?.length) {
      void Toast.show("请添加收费项", { warning: true });
      return;
    }
    if (await this.keep("正在挂单", ChargeAgent.saveNetworkDraft, "挂单失败")) await this.leave("挂单成功");
  }

  protected override async _mapEventSave(): Promise<void> {
    if (!checkDeliveryAndDecoctionForCharge(this.sheet)) return;
    if (!(await this.keep("正在保存", ChargeAgent.saveChargeInvoice, "保存失败"))) return;
    void Toast.show("保存成功", { success: true });
    await KIVNavigator.popUntil(URLProtocols.CHARGE_TAB, URLProtocols.CHARGE_TAB);
  }

  protected override async _mapEventDeleteDraft(): Promise<void> {
    if (!this.sheet.isLocalDraft) return super._mapEventDeleteDraft();
    if ((await showQueryDialog("删除草稿？", "", "删除")) === DialogIndex.positive) await this.leave();
  }

  /** Removes the draft and closes the page. */
  private async leave(message?: string): Promise<void> {
    const { isLocalDraft, localDraftId } = this.sheet;
    this.keeper.dispose();
    if (isLocalDraft && localDraftId) await this.drafts.removeDraft(localDraftId).catchIgnore();
    if (message) void Toast.show(message, { success: true });
    KIVNavigator.pop();
  }

  override get hasUnsavedWork(): boolean {
    return super.hasUnsavedWork && (!this.innerState.detailData?.isLocalDraft || this.keeper.isBehind);
  }

  /** Saves the draft without asking. */
  protected override async _mapEventBack(): Promise<void> {
    const { detailData: sheet } = this.innerState;
    if (!sheet?.isLocalDraft) return super._mapEventBack();
    try {
      if (sheet.hasContent()) await this.drafts.saveDraft(sheet);
      else await this.drafts.removeDraft(sheet.localDraftId!);
    } catch (error) {
      const answer = await showQueryDialog("草稿保存失败，仍然离开？", errorSummary(error), "离开");
      if (answer !== DialogIndex.positive) return;
    }
    KIVNavigator.pop();
  }
}
