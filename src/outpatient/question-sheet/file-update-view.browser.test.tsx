/*
 * Checks in a browser how a document among the files of an answer reacts to a tap. The view is
 * drawn inside a navigator.
 */
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { FileType } from "@/base-ui/utils/file-types";
import { FileUpdateView } from "./file-update-view";

test("a file that is no picture is named, and opens no gallery", async () => {
  const file = { fileName: "化验单.pdf", url: "/a.pdf", fileType: FileType.document, imageHeight: 0, imageWidth: 0 };
  const view = <FileUpdateView fileList={[file]} ableUpdate previewSize={64} onUpdate={vi.fn()} onDelete={vi.fn()} />;
  draw(<KIVNavigator initialRoute={{ page: view }} />);
  await tap("化验单.pdf");
  await expect.element(page.getByText("暂时不支持查看文件")).toBeInTheDocument();
  // Looked up only after the toast has appeared, so the tap has been handled by then.
  expect(page.getByLabelText("图片1").elements()).toEqual([]);
});
