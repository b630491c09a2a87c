/*
 * Searches the drawn list of doctors by initials and then picks the entry for nobody, which must
 * remain although it doesn't match the search.
 */
import { drawNavigator } from "@testing/draw-navigator";
import { tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { EmployeeSearchPage } from "./employee-search-page";

test("the entry for no doctor stays in the list during a search", async () => {
  vi.spyOn(ClinicAgent, "getClinicAllDoctorsRegfee").mockResolvedValue([
    { doctorId: "1", doctorName: "沈知行", doctorNamePyFirst: "szx" },
    { doctorId: "2", doctorName: "顾青" },
  ]);
  drawNavigator();
  const chosen = EmployeeSearchPage.show({ cancelSelectText: "不指定" });
  // Upper case on purpose: the initials are stored as "szx" and must match regardless of case.
  await page.getByRole("textbox").fill("SZX");
  await expect.element(page.getByText("顾青")).not.toBeInTheDocument();
  await expect.element(page.getByText("沈知行")).toBeVisible();
  await tap("不指定");
  // Nobody is an answer with empty members, unlike the `undefined` of a user who leaves.
  expect(await chosen).toEqual({ id: "", name: "", departmentId: "", departmentName: "" });
});
