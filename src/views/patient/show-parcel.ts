/*
 * Turns the tracking entries into one line each, the time before the text, and shows them in a
 * dialog.
 */
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { PrescriptionFormLogisticsTraceRsp } from "@/data/patient/logistics-trace";

/** Shows the tracking entries of a parcel with medicine. */
export function showParcel(
  parcel: PrescriptionFormLogisticsTraceRsp | undefined,
  courierName?: string,
): Promise<unknown> {
  const steps = (parcel?.traces ?? []).map(
    ({ time, content }) => `${TimeUtils.formatDatetimeAsRecent(time)} ${content}`,
  );
  // Joining no entries gives an empty string, which `??` would keep; `||` replaces it with the
  // placeholder.
  return showConfirmDialog(parcel?.companyName ?? courierName ?? "物流信息", steps.join("\n") || "暂无物流信息");
}
