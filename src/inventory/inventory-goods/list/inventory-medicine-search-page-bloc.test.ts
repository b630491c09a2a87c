/*
 * Checks the search page's bloc in a stock keeper's session: typing, late and failed answers, and
 * scanning. The search is spied on, so a test can count the requests or queue its own answers,
 * while navigation, toasts and the scanner are replaced only in the scanning test. Every test gets
 * a new bloc and an empty record of searches.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { stockedTypes } from "@/data/goods/goods-types";
import { InventoryMedicineSearchPageBloc } from "./inventory-medicine-search-page-bloc";

failOnLeaks();

const search = vi.spyOn(GoodsAgent, "searchWithInStockByQRCode");
let bloc: InventoryMedicineSearchPageBloc;
/**
 * Stays undefined while there is no list, which keeps a cleared page apart from a search without
 * results.
 */
const names = () => bloc.currentState.list?.map(({ displayName }) => displayName);

beforeEach(async () => {
  await signInAs("stockKeeper");
  search.mockClear();
  bloc = new InventoryMedicineSearchPageBloc({ onlyStock: "1" });
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

test("a typed word is searched once, and blanks clear the list without a request", async () => {
  // The texts come without a pause, so each one cancels the wait of the one before. The last two
  // are the same once trimmed, and a single request is left.
  for (const text of ["阿", "阿莫西林 ", " 阿莫西林"]) bloc.requestChangeKeyword(text);
  await vi.waitFor(() => expect(names()).toEqual(["阿莫西林胶囊"]));
  expect(search.mock.calls).toEqual([[{ key: "阿莫西林", types: stockedTypes, onlyStock: "1" }]]);
  bloc.requestChangeKeyword("  ");
  await vi.waitFor(() => expect(names()).toBeUndefined());
  expect(search).toHaveBeenCalledTimes(1);
});

test("a late answer to an older word isn't shown, a failed search can be made again", async () => {
  const goods = (displayName: string) => [{ displayName }] as GoodsInfo[];
  let answerLate: (found: GoodsInfo[]) => void = () => {};
  // Answers are used in the order they are queued: "旧" waits for `answerLate`, the first "新"
  // fails, and the reload gets the goods.
  search.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)));
  search.mockRejectedValueOnce(new Error("offline")).mockResolvedValueOnce(goods("新"));
  bloc.requestChangeKeyword("旧");
  await vi.waitFor(() => expect(search).toHaveBeenCalledTimes(1));
  bloc.requestChangeKeyword("新");
  await vi.waitFor(() => expect(bloc.currentState.loadError).toBeDefined());
  // By now the bloc has turned to the newer word, so nothing listens to this answer any more.
  answerLate(goods("旧"));
  bloc.requestReload();
  await vi.waitFor(() => expect(names()).toEqual(["新"]));
});

test("a scanned code picks its goods; one that nothing has leaves the page open", async () => {
  // Only records the call, so the goods that the page would return can be read below.
  const pop = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
  const toast = vi.spyOn(Toast, "show").mockResolvedValue(undefined);
  const scan = vi.spyOn(BarcodeScanner, "scan");
  // An empty code ends the scan silently, "0000" finds nothing and gives the toast, and the last
  // one closes the page with its goods.
  for (const code of ["", "0000", "2000000000015"]) {
    scan.mockResolvedValueOnce(code);
    await bloc.requestScanQRCode();
  }
  expect(toast.mock.calls.map(([text]) => text)).toEqual(["无相关药品信息"]);
  expect(pop.mock.calls.map(([goods]) => (goods as GoodsInfo).displayName)).toEqual(["阿莫西林胶囊"]);
});
