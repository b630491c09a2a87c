/*
 * Describes in one table how each kind of sheet is found, who may see it, how it opens and how
 * several are drawn. The select page passes the visit's id to `find`, filters the rows with
 * `mayOpen`, and asks `openerOf` for a function to run now or to attach to a row. `rowView` is
 * requested only when more than one sheet was found. Most openers are built from `query`, which
 * makes a URL, and `pageAt`, which delays the navigation until a tap.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { chargeSheetUrl } from "@/charge/tab/charge-kiv-url-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { RegistrationType } from "@/data/settings/booking-codes";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { isCanCheckPrescription } from "@/outpatient/utils/prescription-access";
import { DispensingSheet } from "@/pharmacy/data/dispensing-sheet";
import { PharmacyDataAgent } from "@/pharmacy/data/pharmacy-data-agent";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { showRegistrationSummary } from "@/registration/summary/show-registration-summary";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ModuleIds } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";

/**
 * The values are the keys of `receipts`, whose `Record` type makes the compiler demand an entry
 * for a new member. The order on the screen comes from that table, not from here.
 */
export enum ReceiptType {
  PHARMACY_RECEIPT = "pharmacyReceipt",
  EXECUTE_RECEIPT = "executeReceipt",
  OUTPATIENT_RECEIPT = "outpatientReceipt",
  CHARGE_RECEIPT = "chargeReceipt",
  APPOINTMENT_RECEIPT = "appointmentReceipt",
}

/** A sheet of a visit, in the form of its area. */
export type ReceiptRow = Record<string, any>;

export interface Receipt {
  title: string;
  /** The employee needs one of these modules. */
  modules: readonly ModuleIds[];
  /**
   * Has to resolve to an array, empty if the visit has no such sheet, because the page maps over
   * it without a check.
   */
  find: (patientOrderId: string) => Promise<ReceiptRow[]>;
  /** Returns the function that opens the sheet, or undefined if it can't be opened. */
  openerOf: (row: ReceiptRow) => (() => void) | undefined;
  /** Draws the rows if there are several sheets. Without it, they have a simple look. */
  rowView?: () => Promise<(row: ReceiptRow) => ReactNode>;
  /** Whether the employee may see the sheet; everybody with one of the modules when it isn't given. */
  mayOpen?: (row: ReceiptRow) => Promise<boolean>;
}

/**
 * Leaves out parameters that are empty or undefined and encodes the values: `{ id: "a b",
 * doctorId: undefined }` becomes `?id=a%20b`.
 */
const query = (path: string, parameters: Record<string, string | undefined>) => {
  const pairs = Object.entries(parameters).filter(([, value]) => value);
  return `${path}?${pairs.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`).join("&")}`;
};
/**
 * The outer call only remembers the URL, so openers can be made for a whole list without
 * navigating.
 */
const pageAt = (url: string) => () => void KIVNavigator.navigateToPage(url);

/**
 * Makes an `openerOf` for sheets that are addressed by their `id`. With the parameter "orderId", a
 * row with id 1 opens `…?orderId=1`; a row without an id gets undefined and can't be opened.
 */
const opens =
  (path: string, parameter: string) =>
  ({ id }: ReceiptRow) =>
    id ? pageAt(query(path, { [parameter]: String(id) })) : undefined;

function registrationOpener({ registrationType, registrationSheetId: id, doctorId, ...row }: ReceiptRow) {
  if (!id) return undefined;
  // Every type other than `outpatientRegistration` counts as therapy, a missing one included.
  const isTherapy = registrationType !== RegistrationType.outpatientRegistration;
  const statusName = row.statusName || row.statusV2Name;
  const openSheet = pageAt(
    isTherapy
      ? query(URLProtocols.APPOINTMENT_DETAIL, { id })
      : query(URLProtocols.REGISTRATION_DETAIL, { id, doctorId }),
  );
  // The upgrade is asked about at the tap, not when the row is built. The status is added only if
  // there is one, so the summary gets no `statusName` key without a value.
  return async () => {
    if (!(await userCenter.askRegUpgrade())) openSheet();
    else void showRegistrationSummary(isTherapy, id, { doctorId, ...(statusName && { statusName }) });
  };
}

/** The kinds of sheets, in the order of a visit. */
export const receipts: Record<ReceiptType, Receipt> = {
  [ReceiptType.APPOINTMENT_RECEIPT]: {
    title: "挂号单",
    modules: [ModuleIds.MODULE_ID_REGISTER],
    // The arrow function keeps `RegistrationAgent` as the receiver; the page calls `find` detached
    // from its entry.
    find: (id) => RegistrationAgent.queryRegistrationListByPatientOrderId(id),
    openerOf: registrationOpener,
  },
  [ReceiptType.OUTPATIENT_RECEIPT]: {
    title: "门诊单",
    modules: [ModuleIds.MODULE_ID_OUTPATIENT, ModuleIds.hospitalOutpatientStation],
    // The service answers with one sheet or nothing, which becomes a list of one or none. That is
    // why this kind does without a `rowView`.
    find: async (id) => {
      const sheet = await KIVApiNetwork.get<ReceiptRow | undefined>(`outpatients/by-patient-order-id/${id}`);
      return sheet ? [sheet] : [];
    },
    openerOf: opens(URLProtocols.OUTPATIENT_SHEET, "id"),
    // Doctors see their own consultations without a further check; `isCanCheckPrescription` is
    // called just for those of others.
    mayOpen: async (row) => row.doctorId === userCenter.employee?.id || isCanCheckPrescription(row),
  },
  [ReceiptType.CHARGE_RECEIPT]: {
    title: "收费单",
    modules: [ModuleIds.MODULE_ID_CHARGE, ModuleIds.hospitalChargeStation],
    find: (id) => ChargeAgent.queryChargeSheetsByPatientOrderId(id),
    // `chargeSheetUrl` needs the whole row, so `opens` can't be used, but the rule that a row
    // without an id doesn't open is the same.
    openerOf: (row) => (row.id ? pageAt(chargeSheetUrl(row)) : undefined),
    // The import runs when several sheets have to be drawn, which keeps the list view out of the
    // initial load of this module. The raw row is mapped first because the renderer works on the
    // class.
    async rowView() {
      const { renderChargeSheet } = await import("@/charge/tab/charge-list-view");
      return (row) => renderChargeSheet(JsonMapper.deserialize(ChargeInvoiceDetailData, row));
    },
  },
  [ReceiptType.PHARMACY_RECEIPT]: {
    title: "发药单",
    modules: [ModuleIds.MODULE_ID_PHARMACY, ModuleIds.hospitalPharmacyStation],
    find: (id) => PharmacyDataAgent.queryDispensingListByPatientOrderId(id),
    openerOf: opens(URLProtocols.DRUG_INVOICE, "chargeId"),
    async rowView() {
      const { renderDispensingSheet } = await import("@/pharmacy/tab/pharmacy-list-view");
      return (row) => renderDispensingSheet(JsonMapper.deserialize(DispensingSheet, row));
    },
  },
  [ReceiptType.EXECUTE_RECEIPT]: {
    title: "执行单",
    modules: [ModuleIds.MODULE_ID_NURSE_STATION],
    find: async (id) => {
      // The rows are wrapped in an object here; a missing answer and a missing `rows` both become
      // an empty list.
      const rsp = await KIVApiNetwork.get<{ rows?: ReceiptRow[] } | undefined>(`nurse/by-patient-order-id/${id}`);
      return rsp?.rows ?? [];
    },
    openerOf: opens(URLProtocols.NURSE_STATION_EXECUTION_DETAIL, "orderId"),
    async rowView() {
      const { renderExecutionSheet } = await import("@/nurse-station/tab/patient-order-list-view");
      // Execution sheets are mapped to the same class as charge sheets, so a change to its mapping
      // affects both lists.
      return (row) => renderExecutionSheet(JsonMapper.deserialize(ChargeInvoiceDetailData, row));
    },
  },
};
