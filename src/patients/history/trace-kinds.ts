import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { StringUtils } from "@/base-ui/utils/string-utils";
import type { PictureName } from "@/theme/picture-names";
import type { PatientTraceActionAbstract as Abstract } from "../data/patient-traces";

type Line = readonly [title: string, subTitle: string | undefined];

export interface TraceKind {
  title: string;
  picture: PictureName;
  linesOf(abstract: Abstract): readonly Line[];
  /** Shows what has happened. */
  open(abstract: Abstract): unknown;
}

const doctorOf = ({ departmentName, doctorName }: Abstract): Line => [
  "医生",
  [departmentName, doctorName].filter(Boolean).join(" "),
];

/** By the member that names the sheet. The sheets belong to other areas, and load with their first use. */
export const traceKinds = {
  outpatientId: {
    title: "门诊",
    picture: "patient_trace_outpatient",
    linesOf: (visit) => [doctorOf(visit), ["诊断", StringUtils.stringBr2N(StringUtils.htmlDecode(visit.diagnosis))]],
    async open({ outpatientId = "" }) {
      const { OutpatientHistoryDialog } = await import("@/outpatient/visit-history/outpatient-history-dialog");
      await OutpatientHistoryDialog.viewOnly(outpatientId);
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
      const { RevisitInvoiceSummaryInfoDialog } = await import("./revisit-invoice-summary-info-dialog");
      await RevisitInvoiceSummaryInfoDialog.show(revisitId);
    },
  },
  chargeSheetId: {
    title: "收费",
    picture: "patient_trace_charge",
    linesOf: ({ totalFee = 0, statusName }) => [
      ["金额", KIVUtils.formatAmount(totalFee)],
      ["状态", statusName],
    ],
    async open({ chargeSheetId = "" }) {
      const { ChargeInvoiceSummaryInfoDialog } = await import("./charge-invoice-summary-info-dialog");
      await ChargeInvoiceSummaryInfoDialog.show(chargeSheetId);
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
    async open({ registrationSheetId: id = "" }) {
      const { RegistrationInvoiceSummaryDialog } = await import(
        "@/registration/summary/registration-invoice-summary-dialog"
      );
      await RegistrationInvoiceSummaryDialog.show({ id, viewOnly: true });
    },
  },
  id: {
    title: "住院",
    picture: "patient_trace_hospital",
    linesOf: (stay) => [doctorOf(stay), ["状态", stay.statusName]],
    async open({ id = "" }) {
      const { HospitalHistoryDialog } = await import("./hospital-history-dialog");
      await HospitalHistoryDialog.show(id);
    },
  },
} satisfies Partial<Record<keyof Abstract, TraceKind>>;

/** Nothing for an entry that has no sheet to show. Only a stay is known by `id` alone, so it comes last. */
export const sheetMemberOf = (abstract: Abstract): keyof typeof traceKinds | undefined =>
  (Object.keys(traceKinds) as (keyof typeof traceKinds)[]).find((member) => abstract[member]);
