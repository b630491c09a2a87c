/*
 * Describes how each kind of entry in a patient's history is named, pictured, summed up in lines
 * and opened. `sheetMemberOf` walks the keys of `traceKinds` in the order they are written and
 * returns the first whose value in the entry is truthy; that key can then be used to look up the
 * kind. The order therefore decides: an entry with both `revisitId` and `id` is a follow-up, and a
 * new kind has to be placed before `id` to be found.
 */
import { openLate } from "@/base-ui/toast/load-to-open";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { StringUtils } from "@/base-ui/utils/string-utils";
import type { PictureName } from "@/theme/picture-names";
import type { PatientTraceActionAbstract as Abstract } from "../data/patient-traces";

type Line = readonly [title: string, subTitle: string | undefined];

/**
 * `traceKinds` is checked against this with `satisfies` instead of being declared as it, so its
 * literal keys stay known and `sheetMemberOf` can return exactly those.
 */
export interface TraceKind {
  title: string;
  picture: PictureName;
  linesOf(abstract: Abstract): readonly Line[];
  /** Opens the entry. */
  open(abstract: Abstract): unknown;
}

/**
 * Missing or empty names are dropped before joining, so a doctor without a department gives just
 * the name, without a leading space. With neither, the text is an empty string.
 */
const doctorOf = ({ departmentName, doctorName }: Abstract): Line => [
  "医生",
  [departmentName, doctorName].filter(Boolean).join(" "),
];

/**
 * The kinds of entries, by the member that contains the sheet's id. The pages belong to other areas and are only loaded
 * when they are first used.
 */
export const traceKinds = {
  outpatientId: {
    title: "门诊",
    picture: "patient_trace_outpatient",
    linesOf: (visit) => [doctorOf(visit), ["诊断", StringUtils.readable(visit.diagnosis)]],
    // The id goes as its own argument, and the rest of the entry's members go along as `seenBy`.
    async open({ outpatientId = "", ...seenBy }) {
      await openLate(
        () => import("@/outpatient/visit-history/outpatient-history-dialog"),
        ({ OutpatientHistoryDialog }) => OutpatientHistoryDialog.viewOnly(outpatientId, seenBy),
      );
    },
  },
  revisitId: {
    title: "随访",
    picture: "patient_trace_revisit",
    linesOf: ({ target, executorName }) => [
      ["目标", target],
      ["随访人", executorName],
    ],
    async open({ revisitId = "" }) {
      await openLate(
        () => import("./revisit-invoice-summary-info-dialog"),
        ({ RevisitInvoiceSummaryInfoDialog }) => RevisitInvoiceSummaryInfoDialog.show(revisitId),
      );
    },
  },
  chargeSheetId: {
    title: "收费",
    picture: "patient_trace_charge",
    // An undefined fee is formatted as 0, so the line still shows an amount.
    linesOf: ({ totalFee = 0, statusName }) => [
      ["金额", KIVUtils.formatAmount(totalFee)],
      ["状态", statusName],
    ],
    async open({ chargeSheetId = "" }) {
      await openLate(
        () => import("./charge-invoice-summary-info-dialog"),
        ({ ChargeInvoiceSummaryInfoDialog }) => ChargeInvoiceSummaryInfoDialog.show(chargeSheetId),
      );
    },
  },
  registrationSheetId: {
    title: "挂号",
    picture: "patient_trace_reg",
    linesOf: (registration) => [
      doctorOf(registration),
      ["就诊时间", registration.reserveTime],
      ["状态", registration.statusName],
    ],
    // Renamed while unpacking, because the dialog takes the sheet's id as `id`.
    async open({ registrationSheetId: id = "" }) {
      await openLate(
        () => import("@/registration/summary/registration-invoice-summary-dialog"),
        ({ RegistrationInvoiceSummaryDialog }) => RegistrationInvoiceSummaryDialog.show({ id, viewOnly: true }),
      );
    },
  },
  id: {
    title: "住院",
    picture: "patient_trace_hospital",
    linesOf: (stay) => [doctorOf(stay), ["状态", stay.statusName]],
    async open({ id = "" }) {
      await openLate(
        () => import("./hospital-history-dialog"),
        ({ HospitalHistoryDialog }) => HospitalHistoryDialog.show(id),
      );
    },
  },
} satisfies Partial<Record<keyof Abstract, TraceKind>>;

/**
 * The kind of an entry; undefined if it has no sheet to open. Stays are last, because they only have an `id`, which
 * other entries have too.
 */
export const sheetMemberOf = (abstract: Abstract): keyof typeof traceKinds | undefined =>
  (Object.keys(traceKinds) as (keyof typeof traceKinds)[]).find((member) => abstract[member]);
