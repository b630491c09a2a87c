/*
 * Opens the preview dialog in a browser, taps on it as a user would, and checks the forms it
 * answers. One test opens it for an editor, which takes one western prescription, the other for a
 * sheet, which starts with everything chosen. Both use the same template of two western forms and
 * a Chinese one.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { tap, tapLabel } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { PharmacyType } from "@/data/goods/goods-types";
import {
  PrescriptionChineseForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "../data/prescription/prescription-forms";
import { PrescriptionTemplate, PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";
import { OutpatientPrescriptionTemplatePreviewDialog } from "./outpatient-prescription-template-preview-dialog";

// The dialog closes through KIVNavigator.pop, so a navigator is drawn before each test.
beforeEach(() => {
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>page</Text> }} />
    </View>,
  );
});

/**
 * Hands back the forms next to the template, so a test can name them in what it expects. The notes
 * go on last and can replace the name or the detail.
 */
function templateWith(notes: Partial<PrescriptionTemplate> = {}) {
  const line = (displayName: string) => Object.assign(new PrescriptionFormItem(), { displayName });
  const western = ["阿莫西林", "布洛芬"].map((name) =>
    Object.assign(new PrescriptionWesternForm(), { prescriptionFormItems: [line(name)] }),
  );
  const elsewhere = { pharmacyType: PharmacyType.air, vendorId: "v", vendorName: "杏林代煎" };
  const chinese = Object.assign(new PrescriptionChineseForm(), elsewhere, { prescriptionFormItems: [line("黄芪")] });
  const forms = { prescriptionWesternForms: western, prescriptionChineseForms: [chinese] };
  const detail = Object.assign(new PrescriptionTemplateInfo(), forms);
  return { western, chinese, template: Object.assign(new PrescriptionTemplate(), { name: "感冒", detail }, notes) };
}

test("an editor takes one prescription of its kind", async () => {
  const { template, western } = templateWith({ source: "《方剂学》", revision: "体虚者减量" });
  const options = { template, filterType: "western", ableUseAirPharmacy: true } as const;
  const chosen = OutpatientPrescriptionTemplatePreviewDialog.show(options);
  await expect.element(page.getByText("阿莫西林")).toBeVisible();
  // changes to a formula are only shown together with its purpose
  expect(page.getByText("《方剂学》").elements()).toEqual([]);
  // The Chinese form is no choice for a western editor, so this tap must change nothing. The next
  // one moves the choice from the first western form to the second.
  await tapLabel("选择中药处方");
  await tapLabel("选择西药处方2");
  await tap("使用模板");
  expect(await chosen).toMatchObject({ prescriptionWesternForms: [western[1]], prescriptionChineseForms: [] });
});

test("a sheet takes all that stays chosen, dispensed where the clinic can", async () => {
  const { template, western, chinese } = templateWith({ effect: "疏风解表<br>清热", source: "《方剂学》" });
  const chosen = OutpatientPrescriptionTemplatePreviewDialog.show({ template, ableUseAirPharmacy: false });
  await expect.element(page.getByText("《方剂学》")).toBeVisible();
  // This takes the first western form out, which leaves the second and the Chinese one.
  await tapLabel("选择西药处方1");
  await tap("使用模板");
  expect(await chosen).toMatchObject({ prescriptionWesternForms: [western[1]], prescriptionChineseForms: [chinese] });
  // The template holds this very object, so the change made by the dialog can be seen on it.
  expect(chinese).toMatchObject({ pharmacyType: PharmacyType.normal, vendorId: undefined });
});
