/*
 * Draws the card in a browser and edits the complaint through it, then opens the dentist's
 * complaint page directly to show that the two differ.
 */
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { recordPages } from "@/outpatient/invoice/bloc/record-pages";
import { userCenter } from "@/user-center/user-center";
import { MedicalRecordCard } from "./medical-record-card";

afterEach(() => vi.restoreAllMocks());

test("in a dental clinic the front desk asks for the complaint in general words, the dentist by teeth", async () => {
  // The getter is replaced, so code that asks for the clinic during the test sees a dental one.
  vi.spyOn(userCenter, "clinic", "get").mockReturnValue({ isDentistryClinic: true } as typeof userCenter.clinic);
  const onChange = vi.fn();
  const card = <MedicalRecordCard medicalRecord={new MedicalRecord()} editable onChange={onChange} />;
  draw(<KIVNavigator initialRoute={{ page: card }} />);
  await tap("主诉");
  await expect.element(page.getByText("程度")).toBeInTheDocument();
  await tap("咳嗽");
  await tap("确定");
  // The change is reported only after the page's promise has resolved, hence the waiting.
  await vi.waitFor(() => expect(onChange.mock.lastCall).toMatchObject([{ chiefComplaint: "咳嗽" }]));

  // Not awaited, because nothing in this test answers the page and the promise would stay open.
  void recordPages.chiefComplaint("");
  await expect.element(page.getByText("牙位")).toBeVisible();
});
