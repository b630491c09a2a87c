/*
 * Checks the clinic list and the switch behind it through the bloc, without drawing a page.
 * Navigation and the loading dialog are mocked, so the opened URLs can be read from
 * `navigateToPage` in their order. Each test signs in for itself where it needs an employee, and
 * everyone is signed out afterwards.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Toast } from "@/base-ui/toast/toast";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { UrlRouter } from "@/url-dispatcher/url-router";
import { Clinic } from "@/user-center/clinic";
import { ClinicNodeType } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import { ClinicChangePageBloc, type State, toDisplayItems } from "./clinic-change-page-bloc";
import { openInClinic } from "./open-in-clinic";

/**
 * Vitest moves `vi.mock` above the imports, so a function that a factory uses must be hoisted too.
 */
const navigateToPage = vi.hoisted(() => vi.fn());
vi.mock("@/base-ui/toast/loading-dialog", () => ({
  LoadingDialog: class {
    show() {}
    async hide() {}
  },
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({
  KIVNavigator: { getAllRoutes: () => [{}], navigateToPage, pop: vi.fn() },
}));

beforeEach(() => {
  resetHost();
  navigateToPage.mockClear();
});
afterEach(signOut);

/**
 * The constructor starts the load without handing out its promise, so the helper polls until the
 * rows are there.
 */
async function openList(jumpUrl?: string): Promise<ClinicChangePageBloc> {
  const bloc = new ClinicChangePageBloc(jumpUrl);
  await vi.waitFor(() => expect(bloc.currentState.dataList).toBeDefined());
  return bloc;
}
const titles = ({ matchDataList }: State) => matchDataList?.map(({ title }) => title);

test("the clinics stand chain by chain, the head office first", () => {
  const clinic = (clinicId: string, chainId: string, nodeType = ClinicNodeType.chainSub) =>
    Object.assign(new Clinic(), { clinicId, chainId, nodeType, name: clinicId });
  // Chain a leads because a1 comes first, though its head office comes third. The head office then
  // moves ahead of a1 and a2, and the single clinic is the last of its own group.
  const rows = toDisplayItems([
    clinic("a1", "a"),
    clinic("single", "single", ClinicNodeType.single),
    clinic("a", "a", ClinicNodeType.chainAdmin),
    clinic("a2", "a"),
  ]);
  expect(rows.map(({ title, isGroupLast }) => [title, isGroupLast])).toEqual([
    ["a", false],
    ["a1", false],
    ["a2", true],
    ["single", true],
  ]);
});

test("a clinic is found by part of its name, its pinyin or its initials, in any case", async () => {
  await signInAs("travellingDoctor");
  const bloc = await openList();
  for (const text of ["湖滨", "HUBIN", "hbz"]) {
    await bloc.requestFilterSearchContent(text);
    expect(titles(bloc.currentState)).toEqual(["青禾中医湖滨诊所"]);
  }
  // Clearing the text must bring back all three clinics, not search within the last match.
  await bloc.requestFilterSearchContent("");
  expect(titles(bloc.currentState)).toHaveLength(3);
});

test("two taps make one switch; a refused one can be tried again", async () => {
  await signInAs("manager", "riverside");
  const told = vi.spyOn(Toast, "show").mockResolvedValue(true);
  const switchClinic = vi.spyOn(userCenter, "switchClinic");
  const bloc = await openList("kiv://charge/tab");
  const lakeside = bloc.currentState.dataList!.find(({ title }) => title.includes("湖滨"))!.clinic;
  const foreign = Object.assign(new Clinic(), { clinicId: "clinic-dental" });

  await bloc.requestSwitchClinic(foreign);
  expect(told).toHaveBeenCalledExactlyOnceWith(expect.stringContaining("您不是该诊所的成员"), { warning: true });
  expect(navigateToPage).not.toHaveBeenCalled();
  // Forgets the refused attempt, so that the count below covers only the two taps.
  switchClinic.mockClear();
  const switched = Promise.all([bloc.requestSwitchClinic(lakeside), bloc.requestSwitchClinic(foreign)]);
  // The link below must arrive while the switch is running: only then does `openInClinic` leave it
  // to the dispatcher to wait.
  await vi.waitFor(() => expect(switchClinic).toHaveBeenCalled());
  // a notification is tapped meanwhile
  UrlRouter.registerRoute("kiv://pharmacy/tab", vi.fn());
  urlDispatcher.connect(openInClinic);
  urlDispatcher.open("kiv://pharmacy/tab");
  await switched;
  expect(switchClinic).toHaveBeenCalledOnce();
  expect(userCenter.clinic?.displayName).toBe("湖滨诊所");
  // The waiting link comes last, because `changeClinic` opens it only after the switch has opened
  // home and `jumpUrl`.
  expect(navigateToPage.mock.calls.map(([url]) => url)).toEqual([
    "kiv://home",
    "kiv://charge/tab",
    "kiv://pharmacy/tab",
  ]);
});
