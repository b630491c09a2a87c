/*
 * Drives the dialog for saving a template in a real browser, with the server calls replaced by
 * spies. It follows one path: no name, a choice of folder, a failed save, and a second try that
 * succeeds.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import {
  OutpatientTemplateType,
  PrescriptionTemplateInfo,
} from "@/outpatient/data/prescription/prescription-templates";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { SaveTemplateDialog } from "./save-template-dialog";

test("a template needs a name, goes into the chosen folder, and stays on the page until it is saved", async () => {
  // Lies inside another folder, so the test has to go down two levels to reach it.
  const folder = { id: "cough", name: "咳嗽", isFolder: 1 };
  const tree = { children: [{ id: "internal", name: "内科", isFolder: 1, children: [folder] }] };
  vi.spyOn(OutpatientAgent, "templatesFolderTree").mockResolvedValue(tree as any);
  // The rejection is used up by the first call; later calls get the resolved value set below.
  const save = vi.spyOn(OutpatientAgent, "saveTemplate").mockRejectedValueOnce(new Error("no network"));
  save.mockResolvedValue(undefined);
  vi.spyOn(OutpatientAgent, "templatesCatalogueList").mockResolvedValue({ catalogues: [] } as any);
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>page</Text> }} />
    </View>,
  );
  const detail = new PrescriptionTemplateInfo();
  // Not awaited yet, because the promise settles only when the dialog closes.
  const closed = SaveTemplateDialog.show(detail);
  await tap("完成");
  await expect.element(page.getByText("请输入模板名称")).toBeVisible();
  // The spaces around the name check that it is trimmed, as the expected call has none.
  await userEvent.fill(page.getByPlaceholder("必填"), " 桑菊饮 ");
  await tap("不放入目录");
  await tap("内科");
  await tap("咳嗽");
  await tap("放入“咳嗽”");
  await tap("完成");
  await expect.element(page.getByText("保存失败")).toBeVisible();
  await tap("确认");
  await tap("完成");
  // Would never get past this point if the second save left the dialog open.
  await closed;
  expect(save).toHaveBeenLastCalledWith(OutpatientTemplateType.prescription, {
    name: "桑菊饮",
    parentId: "cough",
    category: 2,
    effect: "",
    majorDisease: "",
    detail,
  });
});
