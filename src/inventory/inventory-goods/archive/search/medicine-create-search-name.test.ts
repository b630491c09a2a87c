/*
 * Tests the search through `MedicineCreateSearchNameBloc`: how it treats late and failed answers,
 * and how it closes with typed text. Each test starts with one known hit from the first search.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { CreateGoodsClientType } from "../data/inventory-goods-bean";
import { type CreateGoodsHitItem, MedicineBaseInfoAgent } from "../data/medicine-base-info-agent";
import { MedicineCreateSearchNameBloc } from "./medicine-create-search-name";

failOnLeaks();

let bloc: MedicineCreateSearchNameBloc;
const names = () => bloc.currentState.hitList.map(({ displayText }) => displayText);

beforeEach(async () => {
  await signInAs("stockKeeper");
  bloc = new MedicineCreateSearchNameBloc({ client: CreateGoodsClientType.manufacturer, cadn: "磷酸奥司他韦胶囊" });
  // The first search must be done before a test starts, or its answer could mix with those of the
  // test.
  await vi.waitFor(() => expect(names()).toEqual(["柳荫药业有限公司"]));
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

test("a late answer isn't shown, and a failed search leaves the hits until it is made again", async () => {
  let answerLate = () => {};
  // The first call stays open until `answerLate` runs and the second fails. Later calls reach the
  // real method again, which the reload at the end relies on.
  vi.spyOn(MedicineBaseInfoAgent, "getCreateGoodsList")
    .mockReturnValueOnce(new Promise((resolve) => (answerLate = () => resolve({}))))
    .mockRejectedValueOnce(new Error("offline"));
  await bloc.requestModifyKeyword("q");
  await bloc.requestModifyKeyword("qszy");
  // This answer has no hits, so it would empty the list if it were used.
  answerLate();
  await vi.waitFor(() => expect(bloc.currentState.loadError).toBeDefined());
  expect(names()).toEqual(["柳荫药业有限公司"]);
  await bloc.requestReload();
  await vi.waitFor(() => expect(names()).toEqual(["青山制药"]));
});

test("a name that the library lacks is taken as it was typed", async () => {
  // The replaced `pop` doesn't navigate but records the result that the page would return.
  const pop = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
  await bloc.requestModifyKeyword("新厂 ");
  await bloc.requestFinishSearch();
  expect((pop.mock.calls[0]![0] as CreateGoodsHitItem).displayText).toBe("新厂");
});
