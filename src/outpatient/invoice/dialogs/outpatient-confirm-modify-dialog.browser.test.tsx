/*
 * Drives the confirmation dialog in a browser, with taps on its switch and buttons, and checks how
 * it closes, which choices reach modifyCaStatus and when the agreement is posted. Each test opens
 * the dialog through ask, on top of a first page in a navigator. The call that posts the agreement
 * is replaced by a spy.
 */
import { Text, View } from "@host";
import { draw, labelled } from "@testing/draw";
import { goBack, tap, tapLabel } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientConfirmModifyDialog } from "./outpatient-confirm-modify-dialog";

const agree = vi.spyOn(ClinicAgent, "postCaSignatureRead");
beforeEach(() => {
  agree.mockReset().mockResolvedValue(undefined);
});

/**
 * The visit is the doctor's own unless told otherwise. needShowAgreementPage is fixed to true, so
 * the terms still stand between the doctor and a signature.
 */
function ask(prescriptionUseCa: boolean, isOwnVisit = true) {
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />
    </View>,
  );
  const modifyCaStatus = vi.fn();
  const detailData = JsonMapper.deserialize(OutpatientInvoiceDetail, {
    patient: { name: "李婉清", sex: "女", age: { year: 34 } },
    medicalRecord: { diagnosis: "急性上呼吸道感染" },
  });
  const options = { detailData, prescriptionUseCa, needShowAgreementPage: true, isOwnVisit, modifyCaStatus };
  return { answer: OutpatientConfirmModifyDialog.show(options), modifyCaStatus };
}

test("nobody signs without having agreed to the terms", async () => {
  const { answer, modifyCaStatus } = ask(false);
  await tapLabel("已关闭");
  await expect.element(page.getByText("数字证书服务协议").first()).toBeVisible();
  await goBack();
  // Leaving the terms by going back counts as a refusal: the agreement isn't posted and the choice
  // isn't stored.
  expect([agree.mock.calls.length, modifyCaStatus.mock.calls.length]).toEqual([0, 0]);

  await tapLabel("已关闭");
  await tap("同意");
  await vi.waitFor(() => expect(modifyCaStatus).toHaveBeenCalledWith(true));
  // The agreement given at the switch is remembered, so 确定 doesn't open the terms a second time;
  // hence a single post.
  await tap("确定");
  expect(await answer).toBe(DialogIndex.positive);
  expect(agree).toHaveBeenCalledOnce();
});

test("a colleague who ends the visit neither agrees to the terms nor signs in the doctor's place", async () => {
  const { answer, modifyCaStatus } = ask(false, false);
  await tapLabel("已关闭");
  await expect.element(page.getByText("电子签名须由医生本人开启")).toBeVisible();
  await tap("确定");
  expect(await answer).toBe(DialogIndex.positive);
  expect([agree.mock.calls.length, modifyCaStatus.mock.calls.length]).toEqual([0, 0]);
});

test("a choice that the service hasn't taken isn't shown as made", async () => {
  const { modifyCaStatus } = ask(true);
  modifyCaStatus.mockRejectedValue(new Error("服务繁忙"));
  await tapLabel("已开启");
  await expect.element(page.getByText("服务繁忙")).toBeVisible();
  expect(labelled("已开启")).toBeTruthy();
});

test("without a signature there is nothing to agree to", async () => {
  const { answer, modifyCaStatus } = ask(true);
  // The signature was on from the start, so 确定 asks for the agreement first. Going back from the
  // terms leaves the dialog open, and switching the signature off needs no agreement.
  await tap("确定");
  await goBack();
  await tapLabel("已开启");
  expect(modifyCaStatus).toHaveBeenCalledWith(false);
  await tap("确定");
  expect(await answer).toBe(DialogIndex.positive);
  expect(agree).not.toHaveBeenCalled();
});
