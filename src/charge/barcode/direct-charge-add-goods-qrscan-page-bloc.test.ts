/*
 * Tests how scanned goods are collected, with the scanner and the closing of the page replaced by
 * spies. A test queues the scanner's answers and creates the bloc, which scans at once; the
 * collected goods are then read from the last call of pop. The bloc variable is shared, so a test
 * that creates a second bloc has to dispose the first itself.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import type { DirectChargeMedicineAddInfo } from "../data/picked-goods";
import { DirectChargeAddGoodsQRScanPageBloc } from "./direct-charge-add-goods-qrscan-page-bloc";

failOnLeaks();

const amoxicillin = "2000000000015";
const azithromycinOutOfStock = "2000000000039";
const herb = "2000000000282";
const cancelled = "";

const scan = vi.spyOn(BarcodeScanner, "scan");
/**
 * Does nothing, so the tests need no open page and can read the arguments afterwards.
 */
const pop = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
let bloc: DirectChargeAddGoodsQRScanPageBloc;

beforeEach(() => signInAs("cashier"));
afterEach(async () => {
  bloc.dispose();
  // Drops the recorded calls but keeps the empty implementation, so that lastCall belongs to the
  // current test.
  pop.mockClear();
  await signOut();
});

/** Opens the page. The scanner returns these codes one after the other. */
async function open(...codes: string[]) {
  // Has to come before the bloc is created, because its constructor starts the first scan.
  for (const code of codes) scan.mockResolvedValueOnce(code);
  bloc = new DirectChargeAddGoodsQRScanPageBloc();
  await vi.waitFor(() => expect(codes[0] ? isLookedUp() : pop.mock.calls.length > 0).toBe(true));
}
/**
 * The code is checked too, since a bloc that has no code yet may not be loading either.
 */
const isLookedUp = () => !!bloc.currentState.qrcode && !bloc.currentState.loading;

async function finish() {
  await bloc.requestFinish();
  const picked = pop.mock.lastCall![0] as DirectChargeMedicineAddInfo;
  return picked.goods.map((goods) => [goods.displayName, picked.inputCounts.get(goods)]);
}

test("goods are collected once each, with what was said last; those out of stock are not", async () => {
  await open(amoxicillin, azithromycinOutOfStock, herb, amoxicillin, cancelled);
  expect(bloc.currentState).toMatchObject({ unit: "盒", count: 1 });
  await bloc.requestUpdateSellCount(20);
  await bloc.requestScanNext();
  expect(bloc.currentState.goodsInfo?.hasStock).toBe(false);
  await bloc.requestScanNext();
  await bloc.requestUpdateSellCount(Number.NaN);
  // The fourth code repeats the first, so the 20 entered earlier comes back instead of the usual
  // 1.
  await bloc.requestScanNext();
  expect(bloc.currentState).toMatchObject({ unit: "盒", count: 20 });
  await bloc.requestUpdateSellUnit("粒");
  // This scan brings no code, but the page stays open because goods are collected already.
  await bloc.requestScanNext();
  expect(await finish()).toEqual([
    ["阿莫西林胶囊", { unit: "粒", count: 20 }],
    ["黄芪", { unit: "g", count: undefined }],
  ]);

  // scanned again later, it keeps the amount that the sale has
  const chosen = pop.mock.lastCall![0] as DirectChargeMedicineAddInfo;
  bloc.dispose();
  scan.mockResolvedValueOnce(amoxicillin);
  bloc = new DirectChargeAddGoodsQRScanPageBloc(chosen);
  await vi.waitFor(() => expect(bloc.currentState).toMatchObject({ unit: "粒", count: 20 }));
});

test("who scans nothing leaves the page; an unknown code collects nothing", async () => {
  await open(cancelled);
  expect(pop).toHaveBeenCalledExactlyOnceWith();
  bloc.dispose();
  await open("0000");
  expect(bloc.currentState.notFound).toBe(true);
  expect(await finish()).toEqual([]);
});
