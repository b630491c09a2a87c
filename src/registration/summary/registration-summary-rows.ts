/*
 * Turns a loaded registration into titled rows of text for its summary. It takes only three
 * members of the sheet's state, so it can be called without a bloc, but it also reads the clinic
 * from userCenter. Rows that do not apply are false or undefined at first and filtered out at the
 * end.
 */
import { TimeUtils } from "@/common-base-module/time-utils";
import { isOn } from "@/data/settings/switches";
import { userCenter } from "@/user-center/user-center";
import { RegistrationCategory } from "../data/registration-codes";
import type { MovedTime } from "../data/time-texts";
import { movedTimeOf } from "../data/time-texts";
import type { State } from "../sheet/registration-sheet-state";

/**
 * Also used for therapy appointments. moved is there only for a booking whose time was changed.
 */
export interface SummaryLine {
  title: string;
  text: string;
  maxLines?: number;
  moved?: MovedTime | undefined;
}

/** The rows of a registration's summary, without the patient and the fee. */
export function summaryLines(state: Pick<State, "detail" | "registrationConfig" | "timeText">): SummaryLine[] {
  const { detail, registrationConfig } = state;
  const { registrationFormItem: line, referralSource } = detail;
  // All rows depend on the form item, even those read from the detail, so without it there are
  // none.
  if (!line) return [];
  const referralDay = TimeUtils.formatDate(referralSource?.referralTime, "yyyy-MM-dd") ?? "";
  const day = TimeUtils.formatDate(line.reserveDate, "yyyy-MM-dd") ?? "";
  // The clinic must be allowed the feature and have it switched on; the row further needs a
  // product name.
  const hasProjects = userCenter.isAllowedRegUpgrade && isOn(registrationConfig?.isOpenReserveProduct);
  const hasPreDiagnosis = line.registrationCategory !== RegistrationCategory.convenience;
  const lines: (SummaryLine | false | undefined)[] = [
    referralSource && {
      title: "来源",
      text: `${detail.displayReferralSourceDoctorDepartName} ${referralDay} 转出`,
    },
    { title: "医生", text: `${line.displayDoctorDepartName} ${detail.__revisitStatusName}` },
    userCenter.clinic?.isNormalHospital && { title: "号种", text: line.registrationCategoryDisplay },
    { title: "时间", text: `${day} ${state.timeText}`, moved: movedTimeOf(line) },
    { title: "诊室", text: line.consultingRoomName || "无" },
    hasProjects && !!line.registrationProductName && { title: "项目", text: line.registrationProductName },
    !!detail.visitSourceRemark && { title: "备注", text: detail.visitSourceRemark, maxLines: 3 },
    !!detail.__visitSourceDisplayName && { title: "推荐", text: detail.__visitSourceDisplayName },
    hasPreDiagnosis &&
      !!detail.dentistryPreDiagnosisInfo && { title: "预诊", text: detail.dentistryPreDiagnosisInfo, maxLines: 5 },
  ];
  // Doctor, time and room are left in any case.
  return lines.filter((one) => !!one);
}
