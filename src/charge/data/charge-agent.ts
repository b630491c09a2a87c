/*
 * Sends the requests about bills, sales on hold and herb processing, and turns the answers into
 * typed records. A sheet is read, completed with key ids and sums, changed by the caller and
 * handed back to be priced or saved. A write that fails throws before its event is published, so
 * listeners hear only of accepted changes. The processing rules are kept in the clinic's cache
 * under one key, which the loading and the synchronous method share. Payments, locks and pushed
 * bills are reached through this class too, but are inherited.
 */
import { keptForClinic } from "@/base-business/clinic-cache";
import type { Range } from "@/base-ui/utils/collections";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { reached } from "@/net/refusal";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import {
  type ChargeCalculateOptions,
  ChargeCalculateRspData,
  calculateRequest,
  processInfoToSend,
} from "./charge-calculation";
import { type ChargeListViewTabId, ChargeSourceFormType, type ChargeStatus } from "./charge-codes";
import {
  ChargeEventClosed,
  ChargeEventDeleteNetworkDraft,
  ChargeEventSafeChargeInvoice,
  ChargeEventSafeDraft,
  chargeListTotalProvider,
  chargeStatusPublisher,
  SearchChargeInvoiceResult,
} from "./charge-events";
import { ChargeLockAgent } from "./charge-lock-agent";
import { type ChargeForm, ChargeInvoiceDetailData } from "./charge-records";
import { sheetToSave } from "./charge-requests";
import type { ProcessRule } from "./charge-settings";
import { fillSums } from "./sheet-sums";

/**
 * Each member is optional; without any, the first 20 rows are asked for.
 */
export interface ChargeListQuery {
  keyword?: string;
  tab?: ChargeListViewTabId;
  status?: ChargeStatus[];
  timeRange?: Range<Date>;
  offset?: number;
  limit?: number;
}

/**
 * The requests of the charge service. Changes to a sheet are reported to `chargeStatusPublisher` before the caller gets
 * the answer.
 */
export class ChargeAgent extends ChargeLockAgent {
  /** the cache key of the processing rules */
  static readonly key = "chargeProcessRules";
  /**
   * The same objects as in the events module, so subscribers here and there hear the same changes.
   */
  static readonly chargeStatusPublisher = chargeStatusPublisher;
  static readonly chargeListTotalProvider = chargeListTotalProvider;

  static async getChargeInvoiceList(query: ChargeListQuery = {}): Promise<SearchChargeInvoiceResult> {
    const { keyword = "", tab, status, timeRange, offset = 0, limit = 20 } = query;
    // Several statuses are sent as one text joined by commas. The time range is cut to whole days,
    // so times within a day make no difference.
    const queryParameters = {
      keyword,
      tab,
      status: status?.join(),
      beginDate: timeRange?.start?.format("yyyy-MM-dd"),
      endDate: timeRange?.end?.format("yyyy-MM-dd"),
      offset,
      limit,
    };
    const result = await KIVApiNetwork.get<SearchChargeInvoiceResult>("charge", {
      queryParameters,
      clazz: SearchChargeInvoiceResult,
      clearUndefined: true,
    });
    // An answer without totals leaves the last published ones in place.
    if (result.summary) chargeListTotalProvider.next(result.summary);
    return result;
  }

  /**
   * Besides reading, this fills in members that the other methods and the screens expect, so a
   * sheet should come from here before it is changed and saved.
   */
  static async getChargeInvoiceDetail(chargeId: string): Promise<ChargeInvoiceDetailData> {
    const options = { clazz: ChargeInvoiceDetailData };
    const sheet = await KIVApiNetwork.get<ChargeInvoiceDetailData | undefined>(`charge/${chargeId}`, options);
    // An empty answer becomes an error here, so callers never get undefined.
    if (!sheet) throw new Error("收费单不存在");
    sheet.fillKeyIds();
    // Derived from the presence of delivery data, since the choice itself is kept in a member of
    // its own.
    if (sheet.deliveryInfo) sheet.deliveryType__ = 1;
    fillSums(sheet);
    return sheet;
  }

  /**
   * Only calculates: nothing is saved and no event is published.
   */
  static postChargeInvoiceCalculate(options: ChargeCalculateOptions): Promise<ChargeCalculateRspData> {
    return KIVApiNetwork.post("charge/calculate", {
      body: calculateRequest(options),
      clazz: ChargeCalculateRspData,
    });
  }

  /** Saves changes of a sheet that the service already has. */
  static async saveChargeInvoice(detailData: ChargeInvoiceDetailData): Promise<void> {
    // Built once and used for both the request and the event, so listeners get exactly what was
    // sent.
    const newData = sheetToSave(detailData);
    await KIVApiNetwork.put(`charge/${detailData.id}`, { body: newData });
    chargeStatusPublisher.next(new ChargeEventSafeChargeInvoice(detailData, newData));
  }

  /** Puts a sale on hold on the service, so that any cashier can continue it. */
  static async saveNetworkDraft(detailData: ChargeInvoiceDetailData): Promise<void> {
    // Drafts with the same `localDraftId` are one sale for the service, so sending one again
    // doesn't create a second.
    await KIVApiNetwork.post("charge/draft", { body: sheetToSave(detailData) });
    chargeStatusPublisher.next(new ChargeEventSafeDraft(detailData));
  }

  static async deleteNetworkDraft(chargeId: string): Promise<void> {
    await KIVApiNetwork.delete(`charge/draft/${chargeId}`);
    chargeStatusPublisher.next(new ChargeEventDeleteNetworkDraft(chargeId));
  }

  static async closeChargeSheet(chargeId: string): Promise<void> {
    // The second function reads the sheet to find out whether it is closed. An open sheet gives
    // undefined instead of false, so that it doesn't count as an answer.
    const rsp = await reached<unknown>(
      () => KIVApiNetwork.put(`charge/${chargeId}/close`),
      async () => (await ChargeAgent.getChargeInvoiceDetail(chargeId)).isClosed || undefined,
    );
    chargeStatusPublisher.next(new ChargeEventClosed(rsp));
  }

  // processing of herbs

  /** Calculates the cost of processing a sheet's herbs. Doesn't change the sheet. */
  static calculateProcess(chargeData: ChargeInvoiceDetailData): Promise<ProcessFees> {
    // A separate object, because the next step overwrites the processing data. Without it the
    // caller's Date would turn into text.
    const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, chargeData);
    // Must come before the body is built, which takes `processInfo` from these forms.
    ChargeAgent.processWithdrawalTimeToChange(sheet.chargeForms);
    return KIVApiNetwork.post<ProcessFees>("charge/calculate/process", {
      body: {
        isRenew: sheet.reCharge__ ? 1 : 0,
        chargeSheetId: sheet.id,
        chargeForms: sheet.chargeForms?.filter(isAboutHerbs).map((form) => ({
          keyId: form.keyId,
          sourceFormType: form.sourceFormType,
          processInfo: form.processInfo,
          id: form.isDecoction ? undefined : form.id,
          chargeFormItems: form.chargeFormItems?.map(({ productInfo, usageInfo, ...item }) => item),
        })),
      },
    });
  }

  /**
   * The counterpart for prescriptions that the doctor is still writing: there is no sheet, so the
   * forms are built from the prescription, and its usage fields become the type and subtype of the
   * processing.
   */
  static outpatientCalculateProcess(chineseForms?: PrescriptionChineseForm[]): Promise<unknown> {
    const forms = chineseForms?.map((form) => ({
      doseCount: form.doseCount,
      keyId: form.keyId,
      items: (form.prescriptionFormItems ?? []).map((item) => ({
        name: item.displayName,
        productId: item.productId,
        productSubType: item.subType,
        productType: item.type,
        unit: item.unit,
        unitCount: item.unitCount,
        unitPrice: item.unitPrice,
      })),
      processInfo: {
        processBagUnitCount: form.processBagUnitCount,
        subType: form.usageSubType,
        type: form.usageType,
        totalProcessCount: form.totalProcessCount,
      },
    }));
    return KIVApiNetwork.post("charge/outpatient/calculate/process", { body: { forms } });
  }

  /** Converts the time of collection to local time, as the service expects it here. */
  static processWithdrawalTimeToChange(chargeForms: ChargeForm[] = []): void {
    // Changes the given forms in place, so pass a copy if the Date is still needed. Forms without
    // processing data are left alone.
    for (const { processInfo } of chargeForms.filter(isAboutHerbs)) {
      if (processInfo) Object.assign(processInfo, processInfoToSend(processInfo));
    }
  }

  /**
   * With `canUseCache` false the rules are loaded anew. An empty list counts as loaded, but an
   * answer without rules is asked for again next time.
   */
  static getProcessRules(canUseCache = true): Promise<ProcessRule[]> {
    return keptForClinic(ChargeAgent.key, canUseCache, () =>
      KIVApiNetwork.get<ProcessRule[]>("charge/rule/process/usages/available"),
    );
  }

  /** The cached rules; undefined if they haven't been loaded for this clinic. */
  static getProcessRulesSync(): ProcessRule[] | undefined {
    // Makes no request, so `getProcessRules` has to have finished before.
    return clinicScopeMemoryCache.get(ChargeAgent.key);
  }
}

/** `forms` identifies each form by its `keyId`. */
export interface ProcessFees {
  /**
   * Matches a fee to its form even if the form has no id, as is the case for processing forms.
   */
  forms?: { keyId?: string; processFee?: number }[];
  totalFee?: number;
}

/**
 * Used both for choosing the forms to send and for converting their times, so that no form is sent
 * unconverted.
 */
const isAboutHerbs = ({ sourceFormType }: ChargeForm): boolean =>
  sourceFormType === ChargeSourceFormType.chinesePrescription || sourceFormType === ChargeSourceFormType.decoction;
