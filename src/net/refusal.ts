import { causeOf } from "@/base-business/error-text";
import { KIVApiError } from "@/net/api-errors";

/** Whether the service has declined a request. Any other failure leaves open what became of it. */
export function isRefused(error: unknown): boolean {
  const cause = causeOf(error);
  return cause instanceof KIVApiError && cause.code < 500;
}
