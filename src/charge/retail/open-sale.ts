import { distinctUntilChanged, filter, map, of, switchMap } from "rxjs";
import { Toast } from "@/base-ui/toast/toast";
import type { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { DraftKeeper } from "@/data/drafts/draft-keeper";
import { ShownDraft } from "@/data/drafts/shown-draft";
import { countsForSale } from "@/data/medicine/herb-amount";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeEventDirectCharge } from "../data/charge-events";
import type { ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import type { ChargePayData } from "../data/payment/payment-records";
import { DirectChargeDraftEventDelete, DirectChargeDraftManager } from "../data/retail-drafts";
import { firstUnfilled, resetGoodsPharmacyAndStock } from "../retail-editor/sale-rules";
import { OpenBill } from "../sheet/bloc/open-bill";
import type { State } from "../sheet/bloc/sheet-state";

export interface SaleOptions {
  /** id of a sale that was begun on this device */
  localDraftId?: string | undefined;
  /** id of a sale on hold */
  networkDraftChargeId?: string | undefined;
  /** the same sale, as another page has just read it */
  detailData?: ChargeInvoiceDetailData | undefined;
}

/**
 * A sale without a consultation, as a page has it open. It lives on this device until it is charged, put on hold or
 * sent to the patient.
 */
export class OpenSale extends OpenBill {
  readonly drafts = DirectChargeDraftManager.instance;
  protected override readonly tellsCalculationErrors = true;
  private requiresSeller = false;
  /** id of the sheet that the service has made of a draft */
  private saleId: string | undefined;

  readonly keeper = new DraftKeeper<ChargeInvoiceDetailData>(
    this,
    (isWriting) => {
      const { detailData: sheet } = this.state;
      const hasContent = isWriting || sheet?.hasContent();
      return sheet?.isLocalDraft && hasContent && !this.shownDraft.isGone ? sheet : undefined;
    },
    (sheet) => this.drafts.saveDraft(sheet),
  );
  readonly shownDraft = new ShownDraft(
    this,
    this.drafts.changeListener.pipe(
      filter((event) => event instanceof DirectChargeDraftEventDelete),
      map(({ localDraftId }) => localDraftId),
    ),
    () => (this.state.detailData?.isLocalDraft ? this.sheet.localDraftId : undefined),
  );

  constructor(
    page: DeferredUpdateBloc<State>,
    private readonly options: SaleOptions,
  ) {
    super(page, options.networkDraftChargeId ?? "");
    this.state.hasLineButtons = true;
    page.state.subscribe(this.keeper.touch).addToDisposableBag(this);
    this.followVisits(page);
    ChargeAgent.chargeStatusPublisher
      .pipe(filter((event) => event instanceof ChargeEventDirectCharge))
      .subscribe(({ draftId, payRsp }) => {
        const { detailData } = this.state;
        if (detailData?.isLocalDraft && draftId === detailData.localDraftId) this.saleId = payRsp.id;
      })
      .addToDisposableBag(this);
  }

  /** Loads how many visits the patient has had, whenever the patient changes and the cashier may see the history. */
  private followVisits(page: DeferredUpdateBloc<State>): void {
    page.state
      .pipe(
        map(({ canSeePatientHistory, detailData }) => (canSeePatientHistory ? detailData?.patient?.id : undefined)),
        distinctUntilChanged(),
        switchMap((id) => (id ? OutpatientAgent.getOutpatientHistoryList(id, 0, 1).catchIgnore() : of(undefined))),
      )
      .subscribe((visits) => {
        this.state.diagnoseCount = visits?.totalCount;
        this.update();
      })
      .addToDisposableBag(this);
  }

  override whileWriting<Answer>(
    open: () => Promise<Answer | undefined>,
    put: (sheet: ChargeInvoiceDetailData, answer: Answer) => void,
  ): Promise<Answer | undefined> {
    const putUnpriced = (sheet: ChargeInvoiceDetailData, answer: Answer) => {
      put(sheet, answer);
      // nobody has calculated what it costs with that
      const unknown = { needPayFee: undefined, afterRoundingDiscountedTotalFee: undefined };
      Object.assign(sheet.chargeSheetSummary ?? {}, unknown);
    };
    return this.keeper.whileWriting(open, putUnpriced, async () => {
      await this.drafts.removeDraft(this.sheet.localDraftId!);
      this.shownDraft.isGone = false;
    });
  }

  override get hasUnsavedWork(): boolean {
    return super.hasUnsavedWork && (!this.state.detailData?.isLocalDraft || this.keeper.isBehind);
  }

  // ------------------------------------------------------------ what follows a change

  override countsOf(item: ChargeFormItem, unitCount: number): ReturnType<typeof countsForSale> {
    return countsForSale(item.goodsInfo, unitCount);
  }

  /** The pharmacy of goods may depend on the department, and prices may depend on the doctor. */
  override doctorChanged(former: Pick<ChargeInvoiceDetailData, "doctorId" | "departmentId">): void {
    super.doctorChanged(former);
    const { sheet } = this;
    if (sheet.departmentId === former.departmentId && sheet.doctorId === former.doctorId) return;
    if (sheet.departmentId !== former.departmentId) resetGoodsPharmacyAndStock(sheet, userCenter.inventoryClinicConfig);
    this.pricesChanged();
  }

  // ------------------------------------------------------------ how it is charged

  override get payKind(): Pick<ChargePayData, "reCharge" | "directCharge"> {
    return { ...super.payKind, directCharge: !this.sheet.reCharge__ };
  }

  override async isReadyToCharge(): Promise<boolean> {
    const isComplete = this.isFilled() && this.hasSeller() && this.isPatientKnown();
    return isComplete && (await this.shownDraft.isNeeded("是否仍要收费？")) && super.isReadyToCharge();
  }

  /** Whether the lines are complete. If not, shows the first incomplete one. */
  isFilled(): boolean {
    const { sheet } = this;
    const item = firstUnfilled(sheet);
    if (item) this.state.focusMedicineItem = item;
    const missing = (!sheet.chargeForms?.length && "请添加收费项") || (item && `请填写${item.displayName}的数量`);
    if (!missing) return true;
    void Toast.show(missing, { warning: true });
    if (item) this.scrollTo(item.compareKey());
    return false;
  }

  /** Who was still being entered when the sale was left has no file yet. */
  isPatientKnown(): boolean {
    const { patient } = this.sheet;
    if (!patient?.name || patient.id) return true;
    void Toast.show(`${patient.name}还没有档案，请先保存患者资料`, { warning: true });
    return false;
  }

  private hasSeller(): boolean {
    if (!this.requiresSeller || this.sheet.sellerId) return true;
    void Toast.show("请选择开单人", { warning: true });
    this.state.showSellerRequiredHint = true;
    this.update();
    return false;
  }

  // ------------------------------------------------------------ the device's version, or the service's

  override async loadConfig(): Promise<void> {
    const [isRequired, outside] = await Promise.all([
      OnlinePropertyConfigProvider.instance.getChargeRequiredSeller().catchIgnore(),
      ClinicAgent.getAirPharmacyConfig(true).catchIgnore(),
      super.loadConfig(),
    ]);
    this.requiresSeller = !!isRequired;
    this.state.canOrderOutside = outside?.isOffered ?? true;
  }

  override async read(): Promise<ChargeInvoiceDetailData> {
    if (this.id) {
      const sheet = (!this.state.detailData && this.options.detailData) || (await super.read());
      sheet.fixAirPharmacyPrescriptionInfo();
      return sheet;
    }
    const { localDraftId } = this.options;
    return localDraftId ? this.drafts.loadDraftChargeDetailData(localDraftId) : DirectChargeDraftManager.createDraft();
  }

  override show(sheet: ChargeInvoiceDetailData): void {
    super.show(sheet);
    void this.refreshLines();
  }

  /** The service doesn't know the lines, or not their prices of today. A payment asks for these itself. */
  protected override async refreshLines(): Promise<void> {
    const { canEdit, isOperating, detailData } = this.state;
    if (canEdit && !isOperating && detailData?.chargeForms?.length) this.calculate();
    await super.refreshLines();
  }

  /** After a payment, or a possible one, loads the sale from the service. */
  override async reload(): Promise<void> {
    const { isLocalDraft, localDraftId } = this.sheet;
    if (isLocalDraft) {
      // the reply that names it may have been lost
      const list = this.saleId ? undefined : await this.told.run("正在刷新", () => ChargeAgent.getChargeInvoiceList());
      const found = list?.result?.find((sheet) => sheet.localDraftId === localDraftId);
      this.id = this.saleId ?? found?.id ?? "";
      // nothing was paid, perhaps since the goods cost something else by now
      if (!this.id) return this.calculate();
    }
    await super.reload();
    const { detailData: sheet } = this.state;
    if (!isLocalDraft || !sheet || sheet.isLocalDraft) return;
    this.shownDraft.isGone = false;
    await this.drafts.removeDraft(localDraftId!);
  }
}
