/*
 * Checks where the page navigates for given rows of a kind. The helper `opened` signs in a doctor,
 * opens a visit in the development service, loads the page and then replaces just the kind's
 * `find`, so the openers, the permission check and the page's choice run as they are. Navigation
 * is a spy, and its last target is turned into a short value to compare: a URL, a number of rows,
 * "forbidden", or undefined if nothing was navigated to.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { PatientOrders } from "@service/world/patients/patient-orders";
import { Patients } from "@service/world/patients/patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { OutpatientDataPermissionHistoryPrescriptionType } from "@/data/settings/setting-codes";
import { showRegistrationSummary } from "@/registration/summary/show-registration-summary";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { HomeScanSelectTypePage } from "./home-scan-select-type-page";
import { type ReceiptRow, ReceiptType, receipts } from "./receipts";

// Vitest hoists these calls above the imports, so the page already gets the replacements when it
// is loaded.
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// Without a factory, Vitest mocks the module automatically: `showRegistrationSummary` does nothing
// but record its calls, which the test of the upgraded registration reads.
vi.mock("@/registration/summary/show-registration-summary");

const { PHARMACY_RECEIPT, EXECUTE_RECEIPT, OUTPATIENT_RECEIPT, CHARGE_RECEIPT, APPOINTMENT_RECEIPT } = ReceiptType;
const openPage = vi.spyOn(KIVNavigator, "navigateToPage").mockResolvedValue(undefined);

beforeEach(resetHost);
afterEach(async () => {
  // Clears the recorded calls but keeps the resolved value. Otherwise `lastCall` could still be
  // the target of an earlier test, and a case that navigates nowhere would seem to open it.
  openPage.mockClear();
  await signOut();
});

/** Returns what opens for a visit with these sheets: a URL, or the number of sheets to choose from. */
async function opened(type: ReceiptType, rows: ReceiptRow[]) {
  await signInAs("doctor");
  const { world } = await developmentService();
  const clinic = world.store(People).clinic(exampleClinics.riverside.clinicId)!;
  const patient = world.store(Patients).find(clinic.chainId, examplePatients.child.id)!;
  // The page is constructed without being mounted, so `componentDidMount` doesn't run and
  // `reloadData` is called by hand below. Without the loaded order, `checkRelativeReceipt` would
  // return at once.
  const page = new HomeScanSelectTypePage({ orderNo: world.store(PatientOrders).open(clinic, patient).no });
  vi.spyOn(page, "setContentStatus").mockReturnValue(); // nothing is drawn here
  await page.reloadData();
  // Works because the page reads `find` from the table at the moment of the call. It is restored
  // afterwards so that the table is unchanged for the next case.
  const find = vi.spyOn(receipts[type], "find").mockResolvedValue(rows);
  await page.checkRelativeReceipt(type);
  find.mockRestore();
  const target = openPage.mock.lastCall?.[0];
  // A target that isn't a string is the React element of the list page, whose props tell what
  // would be listed.
  if (!target || typeof target === "string") return target;
  const { dataHolders, permissionTips } = target.props as { dataHolders: unknown[]; permissionTips: boolean };
  return permissionTips ? "forbidden" : dataHolders.length;
}

/**
 * Type 0 leads to the registration detail and type 1 to the appointment detail, as the table below
 * shows.
 */
const registration = {
  registrationType: 0,
  registrationSheetId: "r1",
  doctorId: "d",
};

// An expected number is the count of rows handed to the list page. So 0 means that the page opens
// empty and without the permission text, not that nothing opens.
test.each<[ReceiptType, ReceiptRow[], string | number]>([
  [PHARMACY_RECEIPT, [], 0],
  [PHARMACY_RECEIPT, [{ id: "1" }], "kiv://pharmacy/sheet?chargeId=1"],
  [PHARMACY_RECEIPT, [{ id: "1" }, { id: "2" }], 2],
  [EXECUTE_RECEIPT, [{ id: "1" }], "kiv://nurse-station/execution/detail?orderId=1"],
  // a sheet that can't be opened is still listed
  [EXECUTE_RECEIPT, [{}], 1],
  [CHARGE_RECEIPT, [{ id: "1" }], "kiv://charge/sheet?chargeId=1"],
  [APPOINTMENT_RECEIPT, [registration], "kiv://registration/detail?id=r1&doctorId=d"],
  [APPOINTMENT_RECEIPT, [{ registrationType: 1, registrationSheetId: "r2" }], "kiv://appointment/detail?id=r2"],
  [APPOINTMENT_RECEIPT, [registration, registration], 2],
  [OUTPATIENT_RECEIPT, [], 0],
])("%s: one sheet opens, of several the employee chooses (%j)", async (type, rows, expected) => {
  expect(await opened(type, rows)).toBe(expected);
});

test("with the upgraded registration a registration opens in its short form", async () => {
  const upgraded = vi.spyOn(userCenter, "isAllowedRegUpgrade", "get").mockReturnValue(true);
  // Undefined because the summary is shown instead of navigating. The call can be checked straight
  // away, since the page returns the opener's promise and `opened` awaits it.
  expect(await opened(APPOINTMENT_RECEIPT, [registration])).toBeUndefined();
  expect(showRegistrationSummary).toHaveBeenLastCalledWith(false, "r1", { doctorId: "d" });
  await opened(APPOINTMENT_RECEIPT, [{ ...registration, registrationType: 1, statusV2Name: "待签到" }]);
  expect(showRegistrationSummary).toHaveBeenLastCalledWith(true, "r1", { doctorId: "d", statusName: "待签到" });
  upgraded.mockRestore();
});

test("another doctor's consultation opens only for whom the clinic allows it", async () => {
  // Same sheet id, different doctor: the results can differ only through the permission check, not
  // through the URL.
  const own = { id: "1", doctorId: examplePeople.doctor.id };
  const others = { id: "1", doctorId: examplePeople.travellingDoctor.id };
  const url = "kiv://outpatient/sheet?id=1";
  expect(await opened(OUTPATIENT_RECEIPT, [others])).toBe(url);
  const historyPrescription = OutpatientDataPermissionHistoryPrescriptionType.notAllowed;
  vi.spyOn(ClinicAgent, "getEmployeesMeConfig").mockResolvedValue({
    employeeDataPermission: { outpatient: { historyPrescription } },
  });
  expect(await opened(OUTPATIENT_RECEIPT, [others])).toBe("forbidden");
  // Still under the refusing configuration, which shows that a doctor's own consultation passes
  // regardless of it.
  expect(await opened(OUTPATIENT_RECEIPT, [own])).toBe(url);
});
