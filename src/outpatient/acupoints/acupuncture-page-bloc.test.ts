/*
 * Drives the bloc through its public requests and checks which names end up chosen, in what order,
 * and what is handed back when the page closes. Each test gets a fresh bloc with two points given
 * in advance. It starts only once the tree is there, because the same load also puts those points
 * into the selection.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { AcupunctureNode } from "../data/reference/cdss-records";
import { AcupuncturePageBloc } from "./acupuncture-page-bloc";

const navigator = vi.hoisted(() => ({ pop: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));

failOnLeaks();
let bloc: AcupuncturePageBloc;
beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
  bloc = new AcupuncturePageBloc([{ name: "左肩部" }, { name: "合谷", position: "双" }]);
  await vi.waitFor(() => expect(bloc.currentState.acupunctureItems).toBeDefined());
});
afterEach(async () => {
  bloc?.dispose();
  await signOut();
});

async function chosenAfter(point: AcupunctureNode, isDelete = false): Promise<(string | undefined)[]> {
  bloc.requestAddToList(point, isDelete);
  // The request returns no promise to wait for, so one turn of the timer lets its handler run
  // before the selection is read.
  await new Promise((resolve) => setTimeout(resolve));
  return bloc.currentState.selectList.values().map(({ name }) => name);
}

test("a point is chosen by its name, wherever it stands; a part of the body only when nothing says it already", async () => {
  const [lung] = bloc.currentState.acupunctureItems!;
  const point = lung!.children![0]!;
  expect(await chosenAfter(point)).toEqual(["左肩部", "合谷", point.name]);
  // Another id with the same name is the same point, so this second request takes it away again.
  expect(await chosenAfter({ id: "of a school", name: point.name! })).toEqual(["左肩部", "合谷"]);

  // 肩部 is the end of the chosen 左肩部, so the first request is dropped; once 左肩部 is gone, the same
  // node is added.
  const shoulder = { name: "肩部", __isBodyPosition: true };
  expect(await chosenAfter(shoulder)).toEqual(["左肩部", "合谷"]);
  expect(await chosenAfter({ name: "左肩部", __isBodyPosition: true }, true)).toEqual(["合谷"]);
  expect(await chosenAfter(shoulder)).toEqual(["合谷", "肩部"]);
  bloc.requestExportSubmit();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledWith([{ name: "合谷", position: "双" }, shoulder]));
});
