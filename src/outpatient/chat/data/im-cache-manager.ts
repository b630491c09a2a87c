import { clinicMark } from "@/base-business/clinic-cache";
import type { ChargeStatus } from "@/charge/data/charge-codes";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper, JsonProperty, type RecordClass } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { OutpatientConst } from "@/outpatient/data/outpatient-constants";
import { IMConversationDetail } from "./im-conversation";
import { IMMsg } from "./im-msg";

const kVersion = 1;
/** Milliseconds between a change of a chat's messages and its file, which takes all of them each time. */
const listPause = 1000;

/** A conversation's messages as they lie on this device. */
export class ConversionMsgCacheList {
  /** newest first */
  @JsonProperty({ type: Array, clazz: IMMsg })
  messages: IMMsg[] = [];
  /** The list reaches back to the first message. */
  historyFinish = false;
  /** Set while newer messages may be missing: the newest that was known when they couldn't be fetched. */
  @JsonProperty({ type: IMMsg })
  syncMessage?: IMMsg | undefined;
  version = kVersion;
}

export interface ChargeCacheStatus {
  status?: ChargeStatus | undefined;
  isClosed?: boolean | undefined;
}

interface ChargeStatusCacheItem {
  chargeSheetId: string;
  status: ChargeCacheStatus;
}

/** How the bills that chats name stood when this device saw them last. */
class ChargeStatusCacheData {
  items: ChargeStatusCacheItem[] = [];
}

/** What opens a chat at once, before the service has answered. Each employee has files of his own. */
export class ImCacheManager {
  private last: Promise<unknown> = Promise.resolve();
  private lastChargeUpdate = Promise.resolve();
  /** by conversation, how to write the list that isn't written yet */
  private readonly unwritten = new Map<string, () => void>();

  /** Writes after a pause: what is lost when the employee leaves meanwhile, the service sends again. */
  saveConversionMsgList(
    conversationId: string,
    messages: readonly IMMsg[],
    historyFinish: boolean,
    syncMessage?: IMMsg,
  ): void {
    const isSameClinic = clinicMark();
    if (!this.unwritten.has(conversationId)) setTimeout(() => this.writeList(conversationId), listPause);
    this.unwritten.set(conversationId, () => {
      if (!isSameClinic()) return;
      const own = messages.filter((message) => message.conversationId === conversationId);
      const list = Object.assign(new ConversionMsgCacheList(), { messages: own, historyFinish, syncMessage });
      void this.write(_conversionMsgListFile(conversationId), list);
    });
  }

  private writeList(conversationId: string): void {
    this.unwritten.get(conversationId)?.();
    this.unwritten.delete(conversationId);
  }

  async readConversionMsgList(conversationId: string): Promise<ConversionMsgCacheList | undefined> {
    this.writeList(conversationId);
    const list = await this.read(_conversionMsgListFile(conversationId), ConversionMsgCacheList);
    return list?.version === kVersion && Array.isArray(list.messages) ? list : undefined;
  }

  async saveOutpatientDetailData(sheet: OutpatientInvoiceDetail | undefined): Promise<void> {
    if (sheet?.id) await this.write(_detailDataFile(sheet.id), sheet);
  }

  readOutpatientDetailData(sheetId: string): Promise<OutpatientInvoiceDetail | undefined> {
    return this.read(_detailDataFile(sheetId), OutpatientInvoiceDetail);
  }

  async saveConversionDetail(detail: IMConversationDetail): Promise<void> {
    if (detail.id) await this.write(_conversionDetailFile(detail.id), detail);
  }

  readConversionDetail(conversationId: string): Promise<IMConversationDetail | undefined> {
    return this.read(_conversionDetailFile(conversationId), IMConversationDetail);
  }

  async getChargeStatus(id: string): Promise<ChargeCacheStatus | undefined> {
    const cache = await this.read(_chargeStatusCacheFile(), ChargeStatusCacheData);
    return cache?.items.find(({ chargeSheetId }) => chargeSheetId === id)?.status;
  }

  /** What is absent keeps its value. */
  updateChargeStatus(chargeSheetId: string, { status, isClosed }: ChargeCacheStatus): Promise<void> {
    // one after the other, since each writes the whole file
    this.lastChargeUpdate = this.lastChargeUpdate.then(async () => {
      const { items } =
        (await this.read(_chargeStatusCacheFile(), ChargeStatusCacheData)) ?? new ChargeStatusCacheData();
      const known = items.find((item) => item.chargeSheetId === chargeSheetId);
      const before = known?.status ?? {};
      const after = { status: status ?? before.status, isClosed: isClosed ?? before.isClosed };
      if (after.status === before.status && after.isClosed === before.isClosed) return;
      if (known) known.status = after;
      else items.push({ chargeSheetId, status: after });
      await this.write(_chargeStatusCacheFile(), { items });
    });
    return this.lastChargeUpdate;
  }

  /** Takes the record as it is now. A chat goes on without its copy, so a failure is only logged. */
  private write(file: Promise<string>, record: object): Promise<void> {
    const text = JSON.stringify(record);
    return this.inTurn(async () => FileUtils.writeAsString(await file, text)).catch((error) =>
      LogUtils.e("消息缓存失败:", error),
    );
  }

  /** Nothing when the file is missing or damaged. */
  private read<T>(file: Promise<string>, clazz: RecordClass<T>): Promise<T | undefined> {
    return this.inTurn(async () => {
      const path = await file;
      if (!(await FileUtils.fileExists(path))) return undefined;
      return JsonMapper.deserialize(clazz, JSON.parse(await FileUtils.readAsString(path)) as object | null);
    }).catch((error) => {
      LogUtils.w("ImCacheManager.read error = ", error);
      return undefined;
    });
  }

  /** Two quick writes of one file must not end with the older text. */
  private inTurn<T>(step: () => Promise<T>): Promise<T> {
    const turn = this.last.then(step);
    this.last = turn.catch(() => undefined);
    return turn;
  }
}

const _conversionMsgListFile = async (conversationId: string) =>
  `${await OutpatientConst.getChatCacheDir(conversationId)}/messageList.dat`;
const _detailDataFile = async (sheetId: string) => `${await OutpatientConst.getChatCacheDir(sheetId)}/detailData.dat`;
const _chargeStatusCacheFile = async () => `${await OutpatientConst.getChatDir()}/chargeStatusCache.dat`;
const _conversionDetailFile = async (conversationId: string) =>
  `${await OutpatientConst.getChatConversionDetailDir()}/${conversationId}.dat`;

export const imCacheManager = new ImCacheManager();
