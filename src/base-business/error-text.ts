import { StringUtils } from "@/base-ui/utils/string-utils";
import { KIVDeviceLoginError, KIVError } from "@/common-base-module/errors";
import { LogUtils } from "@/common-base-module/log";
import { KIVApiError, KIVNetworkError, KIVNetworkTimeoutError } from "@/net/api-errors";

/** Dialog titles for statuses whose number would mean nothing to the user. */
const apiCodeTitles: Record<number, string | undefined> = { 400: "异常提醒", 500: "异常提示" };

/** For toasts and error bodies. */
export function errorToStr(wrapped: unknown): string {
  const error = causeOf(wrapped);
  logError(error);
  if (error instanceof KIVApiError) {
    return `${apiCodeTitles[error.code] ?? error.code}-${StringUtils.stringBr2N(error.msg)}`;
  }
  return connectionErrorText(error) ?? faultText(error) ?? errorObjectText(error) ?? valueText(error, true);
}

/** Shorter than `errorToStr`, for narrow places. */
export function errorSummary(wrapped: unknown): string {
  const error = causeOf(wrapped);
  const nativeMessage = nativeErrorMessage(error);
  if (nativeMessage !== undefined) return nativeMessage;
  logError(error);
  if (error instanceof KIVApiError) return error.msg;
  if (typeof error === "string") return error;
  return connectionErrorText(error) ?? faultText(error) ?? errorObjectText(error) ?? valueText(error, false);
}

/** Title and text to show when a change has failed. If no reply came, the title says that the outcome is unknown. */
export function failedChange(title: string, error: unknown): [title: string, text: string] {
  const text = errorSummary(error);
  return isConnectionFailure(causeOf(error)) ? ["结果未知", `${text}，可能已经提交，请核对后再试`] : [title, text];
}

export function errorToBuglyReportStr(wrapped: unknown): string {
  let error = wrapped;
  while (error instanceof KIVError) error = error.detailError;
  if (error instanceof KIVNetworkError) return `网络错误-${error.message}`;
  if (error instanceof KIVNetworkTimeoutError) return `网络超时- ${error.message}`;
  if (error instanceof KIVDeviceLoginError) {
    return `网络错误- 设备注册失败:url:${error.url}, method = ${error.method}`;
  }
  return errorObjectText(error) ?? valueText(error, true);
}

/** The original error inside the wrappers that it got on its way. */
export function causeOf(error: unknown): unknown {
  let cause = error;
  while (cause instanceof KIVError || cause instanceof KIVDeviceLoginError) cause = cause.detailError;
  return cause;
}

function logError(error: unknown): void {
  LogUtils.e(`errorToStr: ${error}`);
  if (error instanceof Error) LogUtils.e(`errorToStr: stack = ${error.stack}`);
}

/** Whether the service, or one of the client's own files, couldn't be reached. */
export function isConnectionFailure(error: unknown): boolean {
  return error instanceof KIVNetworkError || error instanceof KIVNetworkTimeoutError || isForeignAnswer(error);
}

/**
 * Whether a module couldn't be fetched, or HTML came in place of JSON: public networks that want a sign-in answer so.
 */
function isForeignAnswer(error: unknown): boolean {
  if (error instanceof SyntaxError) return /JSON/.test(error.message);
  return error instanceof TypeError && /dynamically imported module|module script/.test(error.message);
}

function connectionErrorText(error: unknown): string | undefined {
  if (isForeignAnswer(error)) return "网络错误";
  if (error instanceof KIVNetworkError) {
    LogUtils.e(`errorToStr: network error = ${(error.detailError as Error | undefined)?.stack}`);
    return error.summaryMessage || "网络错误";
  }
  return error instanceof KIVNetworkTimeoutError ? "网络超时" : undefined;
}

/** The text for the user in what an iOS host's module rejects with, which is no `Error`. */
function nativeErrorMessage(error: unknown): string | undefined {
  const native = error as { domain?: unknown; userInfo?: { message?: unknown } } | null | undefined;
  const message = native?.domain ? native.userInfo?.message : undefined;
  return typeof message === "string" ? message : undefined;
}

/** A general sentence for errors that JavaScript itself throws, since their texts don't help a user. */
function faultText(error: unknown): string | undefined {
  const faults = [TypeError, RangeError, ReferenceError, SyntaxError];
  return error === undefined || faults.some((fault) => error instanceof fault) ? "操作未完成，请重试" : undefined;
}

/** The client's own errors (Chinese texts) are shown as they are; other errors are shown with their name. */
function errorObjectText(error: unknown): string | undefined {
  if (!(error instanceof Error)) return undefined;
  const isOwn = error.name === "Error" && /\p{Script=Han}/u.test(error.message);
  return isOwn ? error.message : `${error.name}:${error.message}`;
}

function valueText(value: unknown, withTextForm: boolean): string {
  try {
    const json = JSON.stringify(value);
    if (json !== undefined) return withTextForm ? `${value}${json}` : json;
  } catch {
    // a value that refers to itself can't be written as JSON
  }
  return String(value);
}
