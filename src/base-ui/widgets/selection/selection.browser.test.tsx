/*
 * Operates the selection dialogs in a browser with taps, typed text and going back, and checks
 * what their promises and callbacks deliver. A dialog that waits for the user is opened without
 * `await`, then operated, and its promise is awaited last, since it settles only when the dialog
 * has closed.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { goBack, quiet, tap } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { showBottomPanel } from "../../sheet/bottom-panel";
import { chosenFirst, DoctorDepartmentSelectDialog } from "./doctor-department-select-dialog";
import { SelectionDialogWithSearch } from "./selection-dialog-with-search";
import { SingleSelectionDialog } from "./single-selection-dialog";

// `SelectionDialogWithSearch` answers through `KIVNavigator.pop`, so a navigator has to be mounted
// before a dialog opens.
beforeEach(() => {
  draw(<KIVNavigator initialRoute={{ page: <View style={{ flex: 1 }} /> }} />);
});

test("a doctor is chosen together with one of the doctor's departments", async () => {
  // The same doctor belongs to two departments, so the doctor's id alone doesn't identify an
  // entry.
  const shen = { doctorId: "1", doctorName: "沈知行", doctorNamePy: "shenzhixing", doctorNamePyFirst: "szx" };
  const internal = { ...shen, departmentId: "x", departmentName: "内科" };
  const other = { doctorId: "2", doctorName: "顾青", departmentId: "y", departmentName: "口腔科" };
  const dental = { ...shen, departmentId: "y", departmentName: "口腔科" };
  const choice = { allDoctorsInfo: [internal, other, dental], selectDoctorInfo: dental };
  expect(chosenFirst(choice)).toEqual([dental, internal, other]);

  // Upper-case input has to find the lower-case initials "szx"; the other doctor has none and must
  // disappear.
  const chosen = DoctorDepartmentSelectDialog.show(choice);
  await page.getByRole("textbox").fill("SZX");
  await expect.element(page.getByText("顾青")).not.toBeInTheDocument();
  await tap("内科");
  expect(await chosen).toBe(internal);

  const inSheet = DoctorDepartmentSelectDialog.showV2(choice);
  await tap("顾青");
  expect(await inSheet).toBe(other);
});

test("several entries can be marked, also while searching, and are confirmed together", async () => {
  const [scaling, filling, crown] = ["洁治", "充填", "全冠"].map((name, id) => ({ id, name }));
  // A copy of the entry, so that its mark can only be found by comparing the content.
  const before = [{ ...scaling! }];
  const chosen = showBottomPanel(
    <SelectionDialogWithSearch
      list={[scaling!, filling!, crown!]}
      filed="name"
      selectItem={before}
      selectionModel="multiple"
    />,
  );
  // The first tap removes the mark that was there from the start. The other two are appended in
  // the order of the taps, hence crown before filling.
  await tap("洁治");
  await tap("全冠");
  await page.getByRole("textbox").fill("充");
  await tap("充填");
  await tap("确定");
  expect(await chosen).toEqual([crown, filling]);
  // Removing the mark must not change the array that the caller passed in.
  expect(before).toEqual([scaling]);
});

test("a short list answers the index, and undefined when it was left or is empty", async () => {
  const onSelected = vi.fn();
  // Nothing opens for an empty list, so this call can be awaited without any tap.
  await SingleSelectionDialog({ list: [], onSelected });
  const left = SingleSelectionDialog({ list: ["洁治"], title: "项目", onSelected });
  await expect.element(page.getByText("选择项目")).toBeVisible();
  await quiet();
  await goBack();
  await left;
  expect(onSelected).not.toHaveBeenCalled();
  // The entry without a name is shown as an empty text but keeps its place, so the last one has
  // index 2.
  const closed = SingleSelectionDialog({ list: [{ name: "洁治" }, {}, { name: "充填" }], filed: "name", onSelected });
  await tap("充填");
  await closed;
  expect(onSelected).toHaveBeenCalledExactlyOnceWith(2);
});
