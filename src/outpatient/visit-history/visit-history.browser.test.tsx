/*
 * Drives the visit history in a real browser, from the list to the dialog of a single visit. The
 * agents are replaced by spies, so the list row, the full visit and the permissions are set by
 * each test. The first test follows the choice of prescriptions back to the caller; the second
 * covers a closed record and the view that can only be read.
 */
import { Text } from "@host";
import { draw } from "@testing/draw";
import { tap, tapLabel } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import { DataPermission } from "@/data/settings/data-permission";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { OutpatientDataPermissionHistoryPrescriptionType } from "@/data/settings/setting-codes";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientHistoryDialogAction } from "../data/history-choice";
import { OutpatientAgent } from "../data/outpatient-agent";
import { OutpatientHistoryPagType } from "./history-kind";
import { OutpatientHistoryDialog } from "./outpatient-history-dialog";
import { OutpatientHistoryPage } from "./outpatient-history-page";

const line = (name: string) => ({ name, displayName: name, unitCount: 1, unit: "盒" });
/**
 * Builds a new visit for each call, so that ticks or changes made on one don't reach the next.
 */
const visit = () =>
  JsonMapper.deserialize(OutpatientInvoiceDetail, {
    id: "visit",
    diagnosedDate: "2026-03-02T01:30:00Z",
    doctorName: "林知远",
    medicalRecord: { diagnosis: "高血压病" },
    prescriptionWesternForms: [
      { keyId: "1", prescriptionFormItems: [line("氨氯地平片")] },
      { keyId: "2", prescriptionFormItems: [line("布洛芬缓释胶囊")] },
    ],
    productForms: [{ productFormItems: [line("血糖测定")] }],
  });
/**
 * The cast lets two members stand for a whole patient.
 */
const patient = { id: "patient", name: "张伟" } as never;
const type = OutpatientHistoryPagType.visitHistory;

// Spies are restored first, since a permission or a failure set by one test would otherwise carry
// over to the next.
beforeEach(() => {
  vi.restoreAllMocks();
  // a row of the list may have only these members
  const { id, diagnosedDate, medicalRecord } = visit();
  const row = Object.assign(new OutpatientInvoiceDetail(), { id, diagnosedDate, medicalRecord });
  vi.spyOn(OutpatientAgent, "getOutpatientHistoryList").mockResolvedValue({ result: [row] });
  // The full visit comes only from here; the prescriptions can't be seen from the list row.
  vi.spyOn(OutpatientAgent, "getOutpatientInvoiceDetail").mockImplementation(async () => visit());
  vi.spyOn(ClinicAgent, "getAirPharmacyConfig").mockResolvedValue(undefined);
  draw(<KIVNavigator initialRoute={{ page: <Text>page</Text> }} />);
});

test("a doctor takes over the prescriptions that he leaves ticked", async () => {
  // The promise settles only when the page is left with a choice, so it is kept and awaited after
  // the taps.
  const chosen = OutpatientHistoryPage.show({ type, patient, isCanCheckPrescription: true });
  await expect.element(page.getByText("就诊历史(1)")).toBeInTheDocument();
  await tap("高血压病");
  await expect.element(page.getByText("布洛芬缓释胶囊")).toBeVisible();
  // Everything starts ticked, so these two taps take away the second prescription and the
  // treatment. Only key "1" and an empty list of products may come back.
  await tapLabel("选择西药处方2");
  await tapLabel("选择诊疗项目");
  await tap("复制处方");
  const { action, outpatientData } = (await chosen)!;
  expect(action).toBe(OutpatientHistoryDialogAction.copyPrescription);
  expect(outpatientData?.prescriptionWesternForms?.map(({ keyId }) => keyId)).toEqual(["1"]);
  expect(outpatientData?.productForms).toEqual([]);
});

test("a record that is closed can't be written over, and what may only be read offers nothing", async () => {
  const closed = { barType: type, outpatientSheet: visit(), disableUpdateMedicalRecord: true };
  // Not awaited, as the test has to act while the dialog is open.
  void OutpatientHistoryDialog.show(closed);
  await tap("复制病历");
  await expect.element(page.getByText("当前病历不可编辑，无法复制")).toBeInTheDocument();
  // This looks at once, without retrying. It may do so because the message before it shows that
  // the dialog is drawn.
  expect(page.getByText("复制处方").elements()).toEqual([]);
  // The first dialog has to go, or its texts would match the searches below.
  KIVNavigator.pop();

  // From here on the visit belongs to a hospital stay and to a doctor other than the signed-in
  // employee "cashier".
  vi.spyOn(OutpatientAgent, "getOutpatientInvoiceDetail").mockResolvedValue(
    Object.assign(visit(), { isHospitalizationSheet: true, doctorId: "doctor" }),
  );
  const registration = vi.spyOn(HospitalAgent, "getHospitalRegDetail").mockRejectedValue(new Error("no network"));
  vi.spyOn(ClinicAgent, "getEmployeesMeConfig").mockResolvedValue({ id: "cashier" });
  const clinic = vi.spyOn(OnlinePropertyConfigProvider.instance, "getClinicDataPermission");
  // Sets who may see old prescriptions; it has to be called before the dialog that should obey it
  // is opened.
  const settle = (historyPrescription: OutpatientDataPermissionHistoryPrescriptionType) =>
    clinic.mockResolvedValue(JsonMapper.deserialize(DataPermission, { outpatient: { historyPrescription } }));
  settle(OutpatientDataPermissionHistoryPrescriptionType.onlyMyself);
  void OutpatientHistoryDialog.viewOnly("visit");
  await expect.element(page.getByText("暂不可查看该次就诊的处方").last()).toBeVisible();
  // Waiting for the failed lookup makes sure that the check after it sees the dialog in spite of
  // the error.
  await vi.waitFor(() => expect(registration).toHaveBeenCalledWith(""));
  await vi.waitFor(() => expect(page.getByText("复制病历").elements()).toEqual([]));

  settle(OutpatientDataPermissionHistoryPrescriptionType.allowedAll);
  // With the wider permission the medicine is shown, and the doctor's name passed in is shown as
  // well.
  void OutpatientHistoryDialog.viewOnly("visit", { doctorName: "曾慕白" });
  await expect.element(page.getByText("布洛芬缓释胶囊")).toBeVisible();
  await expect.element(page.getByText("曾慕白")).toBeVisible();
});
