/*
 * Runs the search page for dispensers in a browser, from opening it with an earlier selection to
 * confirming a changed one. It covers the limit of five, the search by initials and the order of
 * the result.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SearchDispenserPage } from "./search-dispenser-page";

/**
 * Only 何田 has initials, so the search for HT can find just this one, and shows that case doesn't
 * matter.
 */
const employees = ["安宁", "白杨", "陈晨", "丁一", "方圆", "高山", "何田"].map((employeeName, index) => ({
  employeeId: String(index),
  employeeName,
  employeeNamePy: "",
  employeeNamePyFirst: index === 6 ? "ht" : "",
}));

test("whoever has dispensed stays chosen, further ones only up to five", async () => {
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />
    </View>,
  );
  // an employee chosen before may have left the clinic
  const earlier = [...employees.slice(1), { employeeId: "gone" }];
  // Not awaited here, because the answer arrives only after the taps below.
  const answer = SearchDispenserPage.show({ employeeList: employees, combineEmployeeInfo: earlier });
  // Six of the listed employees are already chosen, so a further one is refused, yet none of the
  // six is dropped.
  await tap("安宁");
  await expect.element(page.getByText("最多可选择5个发药人")).toBeVisible();
  for (const name of ["白杨", "陈晨"]) await tap(name);
  await page.getByPlaceholder("输入姓名或姓名字母搜索").fill("HT");
  await expect.element(page.getByText("安宁")).not.toBeInTheDocument();
  await tap("何田");
  await page.getByPlaceholder("输入姓名或姓名字母搜索").fill("");
  // Three removals leave three of the six, so 安宁 now fits as the fourth.
  await tap("安宁");
  await tap("确定");
  // The employee who isn't in the list is missing from the answer, and the newly chosen one comes
  // last.
  expect((await answer)!.map(({ employeeName }) => employeeName)).toEqual(["丁一", "方圆", "高山", "安宁"]);
});
