/*
 * Runs the suggestion service against a test host that is reset before each test, with a doctor
 * signed in. The first test searches terms through a small helper, the second looks up medicines
 * by the code on their package.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { SuggestService } from "./suggest-service";

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

test("terms are found by characters and initials, page by page, in the right dictionary", async () => {
  const search = async (keyword: string, client: "tcm-syndrome" | "tcm-therapy", offset = 0) => {
    const { hits, total } = await SuggestService.suggestSearch({ keyword, client, offset, limit: 2 });
    return [hits!.map(({ name }) => name), total];
  };
  // With a limit of 2, the first page holds two of the three hits, while the total still counts
  // all three; offset 2 then leaves one.
  expect(await search("两虚", "tcm-syndrome")).toEqual([["心脾两虚证", "气血两虚证"], 3]);
  expect(await search("两虚", "tcm-syndrome", 2)).toEqual([["气阴两虚证"], 3]);
  expect(await search("yxas", "tcm-therapy")).toEqual([["养血安神"], 1]);
});

test("the code on a package identifies the medicine, even if the clinic doesn't have it", async () => {
  const { hits } = await SuggestService.suggestSearchByBarCode("2900000000018");
  expect(hits).toMatchObject([{ medicineCadn: "氯雷他定片", medicineDosageFormNum: 6 }]);
  // A name that doesn't fit the medicine with this code leaves no hits.
  expect((await SuggestService.suggestSearchByBarCode("2900000000018", "布洛芬")).hits).toEqual([]);
});
