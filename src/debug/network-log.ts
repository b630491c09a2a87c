import { LogUtils } from "@/common-base-module/log";
import { UrlUtils } from "@/url-dispatcher/url-utils";

const TAG = "KIVApiNetwork._doRequest";
const API_ROOT = "/v2/mobile";

/** The latest exchange with one address. */
export class NetworkLogEntry {
  /** the address without its query */
  readonly path: string;
  readonly params: Record<string, string>;
  methods?: string;
  body?: unknown;
  status = true;
  statusNum = "200";
  response: unknown = {};

  constructor(readonly fullPath: string) {
    this.path = UrlUtils.getUrlPath(fullPath);
    this.params = Object.fromEntries(UrlUtils.getUrlParams(fullPath));
  }
}

/** Reads requests from the REST client's log. The lines for request, body and reply of an address are combined. */
export class NetworkLog {
  private readonly networkLogList = new Map<string, NetworkLogEntry>();

  /** The entries, the latest first. */
  get list(): NetworkLogEntry[] {
    return [...this.networkLogList.values()].reverse();
  }

  clear(): void {
    this.networkLogList.clear();
  }

  /** Reads a log line and returns whether it belongs to a request. Unreadable lines are ignored. */
  read(line: string): boolean {
    if (!line.includes(TAG)) return false;
    // replies are checked first, because they may contain the marks of the others
    if (line.includes(`${TAG} rsp`)) return this.change(line, this.handleRSPNetworkText);
    if (line.includes(", headers = ")) return this.change(line, this.handleREQNetworkText);
    return line.includes(", body = ") && this.change(line, this.handleBodyNetworkText);
  }

  private change(line: string, handle: (entry: NetworkLogEntry, line: string) => void): boolean {
    try {
      const url = UrlUtils.httpString(segments(line, 2)[0]!)!;
      const entry = this.networkLogList.get(url) ?? new NetworkLogEntry(url);
      handle(entry, line);
      this.networkLogList.set(url, entry);
      return true;
    } catch (error) {
      LogUtils.d(`AppLogPage.${handle.name} error => `, error);
      return false;
    }
  }

  private handleREQNetworkText(entry: NetworkLogEntry, line: string): void {
    entry.methods = valueIn(segments(line, 3)[1]) ?? "";
  }

  private handleBodyNetworkText(entry: NetworkLogEntry, line: string): void {
    const text = valueIn(segments(line, 2)[1]);
    entry.body = text && text !== "undefined" ? JSON.parse(text) : {};
  }

  private handleRSPNetworkText(entry: NetworkLogEntry, line: string): void {
    const [, ok, status, response] = segments(line, 4);
    entry.status = valueIn(ok) === "true";
    entry.statusNum = valueIn(status) ?? "500";
    entry.response = JSON.parse(valueIn(response) ?? "") ?? {};
  }
}

/** Splits a line at its commas. The last part keeps them, because it can be JSON. */
function segments(line: string, count: number): string[] {
  const pieces = line.split(", ");
  return [...pieces.slice(0, count - 1), pieces.slice(count - 1).join(", ")];
}

function valueIn(segment: string | undefined): string | undefined {
  const start = segment?.indexOf(" = ") ?? -1;
  return start < 0 ? undefined : segment!.slice(start + 3);
}

/** The path without host and API root; undefined for other hosts. */
export function mainPath({ path }: NetworkLogEntry, serverHostName: string): string | undefined {
  const host = path.indexOf(serverHostName);
  if (host < 0) return undefined;
  const own = path.slice(host + serverHostName.length);
  const root = own.lastIndexOf(API_ROOT);
  return root < 0 ? own : own.slice(root + API_ROOT.length);
}

export function searchByPath(
  list: readonly NetworkLogEntry[],
  keyword: string,
  serverHostName: string,
): NetworkLogEntry[] {
  if (!keyword) return [...list];
  return list.filter((entry) => mainPath(entry, serverHostName)?.toLowerCase().includes(keyword.toLowerCase()));
}
