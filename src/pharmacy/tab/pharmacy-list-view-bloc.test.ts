/*
 * Runs the list's bloc without a view and compares its rows as "name status" texts. A test signs
 * in, then `open` builds the shared `bloc` and waits until its first load is over; afterwards the
 * bloc is disposed and the user signed out. The spy on `getDispensingList` lets calls through, so
 * the rows come from the agent's own replies while the requests can still be checked.
 */
import { signIn } from "@service/testing";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PharmacyTabType } from "../data/pharmacy-codes";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import { PharmacyListFilters, pharmacyFilters } from "./pharmacy-filters";
import { type PharmacyListOptions, PharmacyListViewBloc } from "./pharmacy-list-view-bloc";

failOnLeaks();
let bloc: PharmacyListViewBloc;
const query = vi.spyOn(PharmacyDataAgent, "getDispensingList");

beforeEach(resetHost);
afterEach(async () => {
  bloc.dispose();
  query.mockClear();
  await signOut();
});

const open = async (options: PharmacyListOptions) => {
  bloc = new PharmacyListViewBloc(options);
  // Queued microtasks get their turn first, so that `loading` isn't read before they have run.
  await Promise.resolve();
  await vi.waitFor(() => expect(bloc.innerState.list.loading).toBe(false));
};
const rows = () => bloc.currentState.list.rows.map(({ patient, statusName }) => `${patient?.name} ${statusName}`);

test("what waits is listed, and tells at once what was done with it here", async () => {
  await signInAs("pharmacist");
  await open({ tab: PharmacyTabType.tabNormal });
  expect(rows()).toEqual(["陈一诺 待发药", "单雨欣 部分发药", "吴桂芳 待发药"]);

  const { id } = bloc.currentState.list.rows[0]!;
  const { dispensingForms = [] } = await PharmacyDataAgent.getDispensingSheet(id!);
  await PharmacyDataAgent.dispenseMedicine(id!, { dispensingForms, dispensedByIds: [] });
  // No waiting is needed: the bloc replaces the row when the agent publishes the event. The row
  // stays although the default filter asks for waiting sheets only, because nothing was loaded
  // again.
  expect(rows()[0]).toBe("陈一诺 已发药");

  const filters = new PharmacyListFilters();
  const check = (title: string) =>
    filters.check(filters.filters.flatMap((group) => group.filters).find((item) => item.title === title)!);
  // This adds to the default 待发, so both states are listed. Checking 待发 again further down takes
  // it away and leaves 已发.
  check("已发");
  check("今天");
  await bloc.requestChangeFilter(filters.getSelection());
  expect(rows()).toEqual(expect.arrayContaining(["陈一诺 已发药", "吴桂芳 待发药"]));
  check("待发");
  await bloc.requestChangeFilter(filters.getSelection());
  expect(rows()).not.toContain("吴桂芳 待发药");
});

test("herbs to be decocted and parcels have lists of their own; a search asks for what was typed only", async () => {
  await signInAs("pharmacist");
  for (const tab of [PharmacyTabType.tabOnline, PharmacyTabType.tabExpress]) {
    await open({ tab });
    expect(rows()).toEqual(["吴桂芳 待发药"]);
    // `open` overwrites `bloc`, so `afterEach` would reach only the last one.
    bloc.dispose();
  }
  // Forgets the requests of the two tabs, so that the next check speaks of the search alone.
  query.mockClear();
  await open({ keywords: "" });
  expect(query).not.toHaveBeenCalled();
  await bloc.requestSearchPatient("张伟");
  expect(rows()).toContain("张伟 已退药");
});

test("a clinic with several pharmacies can look at one of them", async () => {
  await signInAs("manager", "lakeside");
  const { pharmacyList } = await signIn(await developmentService(), "manager", "lakeside").get("goods/config");
  await open({ tab: PharmacyTabType.tabNormal });
  const all = rows().length;
  const choice = pharmacyFilters(pharmacyList, 1);
  await bloc.requestChangePharmacy(choice.getSelection());
  expect(query.mock.lastCall![0]!.pharmacyNo).toBe(1);
  expect(rows().length).toBeLessThan(all);
  // The first item stands for all pharmacies and has no `info`, so the next request carries no
  // `pharmacyNo`.
  choice.check(choice.filters[0]!.filters[0]!);
  await bloc.requestChangePharmacy(choice.getSelection());
  expect(rows()).toHaveLength(all);
});
