import { causeOf, errorSummary, isConnectionFailure } from "@/base-business/error-text";
import { KIVApiError } from "@/net/api-errors";
import { Toast } from "./toast";

/** Tells the user about an unexpected failure, without the technical error text. */
export function tellFailure(error: unknown): void {
  const cause = causeOf(error);
  const isForUsers = cause instanceof KIVApiError || typeof cause === "string" || isConnectionFailure(cause);
  void Toast.show(isForUsers ? errorSummary(cause) : "操作未完成，请重试", { warning: true });
}
