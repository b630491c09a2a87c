/*
 * Collects page timings in memory and writes them to one file a day, with an index that lists the
 * days. Reading the index, saving, deleting and rewriting all go through one queue, which keeps
 * dataList and the files in step. At the start, files of earlier days are handed over one by one,
 * then deleted and marked in the index.
 */
import { environment } from "@/base-business/environment";
import { TaskQueue } from "@/common-base-module/async";
import { formatDateTokens } from "@/common-base-module/date-format";
import { FileUtils } from "@/common-base-module/file-utils";
import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { UUIDGen } from "@/common-base-module/uuid";

export interface KivStatManagerLogDetail {
  id: string;
  title: string;
  label?: string;
  /** milliseconds */
  value: number;
  createTime?: Date;
  moduleName: string;
}

/** A day's entry in the index. */
export class KivStatManagerLogListItem {
  @JsonProperty({ fromJson: fromJsonToDate }) date?: Date;
  @JsonProperty({ fromJson: fromJsonToDate }) createTime?: Date;
  appUA?: string;
  /** whether it has been uploaded and its file deleted */
  isUpload?: boolean;
}

/**
 * Milliseconds to wait before a file counts as handed over.
 */
const handOverTime = 3000;

/**
 * Serves both as file name and as the test for whether two dates fall on the same day.
 */
const nameOfDay = (date: Date) => formatDateTokens(date, "yyyy-MM-dd");

/** Records on the device how long pages take to appear: one file a day, with the figures of that day's last run. */
export class KivStatManager {
  dataList: KivStatManagerLogListItem[] = [];
  readonly detail: KivStatManagerLogDetail[] = [];
  readonly indexFileName = "index";
  /**
   * Fixed when the manager is created. It keeps the current day's file, which is still being
   * written, out of the hand-over.
   */
  readonly nowDateStr = nameOfDay(new Date());
  /** writes files one after the other, so that an older list never overwrites a newer one */
  private readonly writes = new TaskQueue();

  constructor() {
    // The index has to be first in the queue. A save that ran earlier would find dataList empty
    // and overwrite the index with today's entry alone.
    this.writes.schedule(() => this.initPerformanceFile());
  }

  /** Reads the index of earlier runs and uploads their files. */
  async initPerformanceFile(): Promise<void> {
    const text = await this.readFile(await this._getPerformanceLogIndexFile());
    if (!text) return;
    const rows: object[] = JSON.parse(text);
    this.dataList = rows.map((row) => JsonMapper.deserialize(KivStatManagerLogListItem, row));
    // Not awaited, since the queue would then stand still for three seconds per file and hold up
    // every save.
    void this.handOverEarlierDays();
  }

  async savePerformanceDetail(detail: Omit<KivStatManagerLogDetail, "id">): Promise<void> {
    this.detail.push({ ...detail, id: UUIDGen.generate() });
    // Taken before queueing, so a figure recorded just before midnight goes to the day on which it
    // was measured.
    const today = new Date();
    this.writes.schedule(async () => {
      const path = await this._getPerformanceLogFile(today);
      LogUtils.d("KivStatManager savePerformanceDetail detailDir", path);
      // Rewrites the whole list each time. It is turned into JSON when the task runs, so it may
      // already hold later figures.
      await FileUtils.writeAsString(path, JSON.stringify(this.detail));
      await this.listDay(today);
    });
  }

  /** Only waits so far: nobody receives the figures yet. */
  async uploadPerformanceFile(item: KivStatManagerLogListItem): Promise<void> {
    if (!item.date) return;
    const path = await this._getPerformanceLogFile(item.date);
    const text = await this.readFile(path);
    // A missing, unreadable or empty file leaves the entry unmarked, and the next start tries it
    // again.
    if (!text) return;
    LogUtils.d("KivStatManager uploadPerformanceFile Detail ===> \n", text);
    await new Promise((resolve) => setTimeout(resolve, handOverTime));
    LogUtils.d("KivStatManager uploadPerformanceFile Success ===> \n");
    item.isUpload = true;
    // Queued so that it can't run in the middle of a save. If the app stops after the deletion,
    // the next start finds no file and passes over the entry.
    this.writes.schedule(async () => {
      await this._deletePerformanceLogFile(path);
      await this.writeIndex();
    });
  }

  async _getPerformanceLogRootDirFile(): Promise<string> {
    const folder = `${await FileUtils.getDocPath()}/performance`;
    if (!(await FileUtils.fileExists(folder))) await FileUtils.createDir(folder);
    return folder;
  }

  async _getPerformanceLogIndexFile(): Promise<string> {
    return `${await this._getPerformanceLogRootDirFile()}/${this.indexFileName}.dat`;
  }

  async _getPerformanceLogFile(date = new Date()): Promise<string> {
    return `${await this._getPerformanceLogRootDirFile()}/${nameOfDay(date)}.dat`;
  }

  async _deletePerformanceLogFile(path: string): Promise<void> {
    // A failed deletion is ignored so that the index is still written afterwards.
    await FileUtils.deleteFile(path).catch(() => {});
  }

  private async handOverEarlierDays(): Promise<void> {
    for (const item of this.dataList)
      if (!item.isUpload && item.date && nameOfDay(item.date) !== this.nowDateStr)
        await this.uploadPerformanceFile(item);
  }

  private async listDay(date: Date): Promise<void> {
    const day = nameOfDay(date);
    // Only the first save of a day adds an entry and writes the index.
    if (this.dataList.some((item) => item.date && nameOfDay(item.date) === day)) return;
    this.dataList.push({ date, createTime: new Date(), appUA: environment.appUA(), isUpload: false });
    await this.writeIndex();
  }

  private async writeIndex(): Promise<void> {
    await FileUtils.writeAsString(await this._getPerformanceLogIndexFile(), JSON.stringify(this.dataList));
  }

  /**
   * Turns a failed read into an empty text, which both callers take as nothing to do.
   */
  private readFile(path: string): Promise<string> {
    return FileUtils.readAsString(path).catch(() => "");
  }
}

export const kivStatManager = new KivStatManager();
