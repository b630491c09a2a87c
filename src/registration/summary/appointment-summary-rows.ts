/*
 * Turns the state of a therapy appointment into titled rows of text for its summary. Rows that do
 * not apply are first put in the list as false or undefined and then filtered out, so the order in
 * the array is the order shown.
 */
import { TimeUtils } from "@/common-base-module/time-utils";
import { isOn } from "@/data/settings/switches";
import { movedTimeOf } from "../data/time-texts";
import type { State } from "../therapy/dentistry-therapy-sheet-state";
import type { SummaryLine } from "./registration-summary-rows";

/** The rows of a therapy appointment's summary, below the patient. */
export function appointmentLines({ line, detail, registrationConfig, therapistName, timeText }: State): SummaryLine[] {
  const { registrationProductName, created } = line;
  // Both are needed: with the switch on but no product name, the row would have nothing to tell.
  const hasProjects = isOn(registrationConfig?.isOpenReserveProduct) && !!registrationProductName;
  const lines: (SummaryLine | false | undefined)[] = [
    { title: "医生", text: therapistName },
    {
      title: "时间",
      text: `${TimeUtils.formatDate(line.reserveDate) ?? ""} ${timeText}`,
      moved: movedTimeOf(line, "理疗"),
    },
    hasProjects && { title: "项目", text: registrationProductName },
    { title: "诊室", text: line.consultingRoomName || "无" },
    !!detail.visitSourceRemark && { title: "备注", text: detail.visitSourceRemark },
    created && { title: "创建", text: TimeUtils.formatDate(created, "yyyy-MM-dd HH:mm") },
  ];
  // Doctor, time and room remain in any case; the room reads "无" if it has no name.
  return lines.filter((one) => !!one);
}
