import { filter, Subject } from "rxjs";
import { PathUtils } from "@/base-business/path-utils";
import { LogUtils } from "@/common-base-module/log";
import { UUIDGen } from "@/common-base-module/uuid";
import { DraftStore } from "@/data/drafts/draft-store";
import { Patient } from "@/data/patient/patient";
import { ChargeInvoiceType, ChargeStatus } from "./charge-codes";
import { ChargeEventDirectCharge, chargeStatusPublisher } from "./charge-events";
import { ChargeInvoiceDetailData } from "./charge-records";

abstract class DirectChargeDraftEvent {
  constructor(readonly localDraftId: string) {}
}

export class DirectChargeDraftEventUpdate extends DirectChargeDraftEvent {}

export class DirectChargeDraftEventDelete extends DirectChargeDraftEvent {}

/**
 * Drafts of sales that were created on this device, and neither charged nor put on hold yet. Each employee has his own
 * in each clinic.
 */
export class DirectChargeDraftManager {
  static readonly instance = new DirectChargeDraftManager();

  readonly changeListener = new Subject<DirectChargeDraftEvent>();
  private readonly store = new DraftStore({
    record: ChargeInvoiceDetailData,
    idOf: (sheet) => sheet.localDraftId,
    directory: () => PathUtils.getChargeInvoiceDir(),
  });

  constructor() {
    // the sale's page may have been closed before the answer came, and nobody should charge the same sale again
    chargeStatusPublisher
      .pipe(filter((event) => event instanceof ChargeEventDirectCharge))
      .subscribe(({ draftId, payRsp }) => payRsp.id && draftId && void this.removeDraft(draftId).catchIgnore());
  }

  /** Only creates the record; `saveDraft` stores it. */
  static createDraft(): ChargeInvoiceDetailData {
    const sheet = new ChargeInvoiceDetailData();
    sheet.patient = new Patient();
    sheet.patient.sex = "男";
    sheet.localDraftId = DirectChargeDraftManager.generateDraftId();
    sheet.status = ChargeStatus.draft;
    sheet.type = ChargeInvoiceType.retail;
    sheet.created = new Date();
    return sheet;
  }

  static generateDraftId(): string {
    return UUIDGen.generate();
  }

  async getAllDrafts(): Promise<readonly ChargeInvoiceDetailData[]> {
    const drafts = await this.store.all();
    LogUtils.d("DirectChargeDraftManager.getAllDrafts count = ", drafts.length);
    return drafts;
  }

  async loadDraftChargeDetailData(id: string): Promise<ChargeInvoiceDetailData> {
    const sheet = await this.store.load(id);
    sheet.fillKeyIds();
    LogUtils.d("DirectChargeDraftManager.loadDraftChargeDetailData id = ", id, sheet.patient?.name);
    return sheet;
  }

  async saveDraft(sheet: ChargeInvoiceDetailData): Promise<void> {
    // Remember the id now, because the page may remove it while the draft is being saved.
    const { localDraftId = "" } = sheet;
    await this.store.save(sheet);
    this.changeListener.next(new DirectChargeDraftEventUpdate(localDraftId));
  }

  async removeDraft(localDraftId: string): Promise<void> {
    await this.store.remove(localDraftId);
    this.changeListener.next(new DirectChargeDraftEventDelete(localDraftId));
  }
}
