/*
 * Runs `HomePageBloc` against the development service, signed in as different example employees,
 * and checks the states it emits. `homeOf` signs in, creates the bloc and waits until the first
 * loading is finished; after that a test changes the service's data or the network and waits for
 * new counts. The bloc is held in a variable of the file so that the cleanup can dispose of the
 * latest one.
 */
import type { PersonKey } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { Registrations } from "@service/world/registration/registrations";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { filter, firstValueFrom } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { IMMsgEvent } from "@/outpatient/data/online/im-codes";
import { PatientRegAuditStatus } from "@/registration/data/registration-codes";
import { HomePageBloc } from "./home-page-bloc";
import { HomeDataFetchedState } from "./home-page-state";

failOnLeaks();
beforeEach(resetHost);

let bloc: HomePageBloc;
// The bloc goes first, while its employee is still signed in, so that it doesn't react to the
// signing out.
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

async function homeOf(person: PersonKey): Promise<void> {
  await signInAs(person);
  bloc = new HomePageBloc();
  // other counts may follow at once
  await firstValueFrom(bloc.state.pipe(filter((state) => state instanceof HomeDataFetchedState)));
}

test("counts what waits in the areas that the employee can open, and again on a message or when he comes back", async () => {
  // The spy must be in place before the bloc exists, because the constructor already starts the
  // loading.
  const get = vi.spyOn(KIVApiNetwork, "get");
  await homeOf("cashier");
  expect(bloc.currentState).toMatchObject({ unReadRevisitMsg: 3, regUnAuditMsgCount: 2, isOpenDirectSale: true });
  // The cashier can't open the stock areas, so the number stays undefined instead of 0, and the
  // request isn't even sent.
  expect(bloc.currentState.inventoryTodoCount).toBeUndefined();
  expect(get.mock.calls.map(([path]) => path)).not.toContain("portal/todos");

  const { world } = await developmentService();
  const clinic = world.store(People).clinic("clinic-riverside")!;
  const requests = world.store(Registrations).requestsOf(clinic);
  // Two requests were pending and one is now processed, so the next count must be 1.
  requests[0]!.request = PatientRegAuditStatus.processed;
  // simulates a message from the push channel
  (onlineMessageManager as any).eventEmitter.emit(IMMsgEvent, {});
  // The bloc waits 200 ms after a message before it counts, so the result can't be checked at
  // once.
  await vi.waitFor(() => expect(bloc.currentState.regUnAuditMsgCount).toBe(1));

  for (const request of requests) request.request = PatientRegAuditStatus.processed;
  AppState.returnObserver.next();
  await vi.waitFor(() => expect(bloc.currentState.regUnAuditMsgCount).toBe(0));
});

test("one count that can't be had leaves the others", async () => {
  // Keeps the real method before the spy replaces it. Calling `KIVApiNetwork.get` inside the
  // substitute would call the substitute again without end.
  const get = KIVApiNetwork.get;
  vi.spyOn(KIVApiNetwork, "get").mockImplementation((path: string, options: any) =>
    path === "portal/todos" ? Promise.reject(new Error("offline")) : get.call(KIVApiNetwork, path, options),
  );
  await homeOf("stockKeeper");
  expect(bloc.currentState).toMatchObject({ stockCheckTask: 1, inventoryTodoCount: undefined });
});

test("started without a network it says so, and counts by itself once there is one", async () => {
  await signInAs("cashier");
  vi.spyOn(Math, "random").mockReturnValue(0);
  answerHttp(() => Promise.reject(new Error("offline")));
  bloc = new HomePageBloc();
  // `HomeDataFetchedState` comes even if the requests have failed: it tells that loading has
  // ended, not that it succeeded.
  await vi.waitFor(() => expect(bloc.currentState).toBeInstanceOf(HomeDataFetchedState));
  expect(bloc.currentState).toMatchObject({ isOffline: true, regUnAuditMsgCount: 0 });

  answerHttp();
  // Nothing here asks the bloc to load again, so the numbers have to come through its own
  // subscriptions.
  await vi.waitFor(() => expect(bloc.currentState).toMatchObject({ isOffline: false, regUnAuditMsgCount: 2 }));
});

test("a doctor whom the patients' online service lists has a card to share", async () => {
  await homeOf("doctor");
  expect(bloc.currentState.canShowDoctorShare).toBe(true);
  expect(bloc.currentState.doctorDetailInfo!.name).toBe("林知远");
  // This number comes from a stream and not from the requests that `homeOf` waits for, so it may
  // arrive later.
  await vi.waitFor(() => expect(bloc.currentState.unReadOutpatientMsg).toBe(2));
});

test("a page made anew begins with what was known, and the next start with the clinic's settings", async () => {
  await homeOf("cashier");
  // Returns the state before any request of the new bloc can be answered, so it shows just what
  // was remembered.
  const again = () => {
    bloc.dispose();
    bloc = new HomePageBloc();
    return bloc.currentState;
  };
  expect(again()).toMatchObject({ regUnAuditMsgCount: 2, isOpenDirectSale: true });

  // Clearing the memory acts like a new start: the counts are gone, while the settings come back
  // from the stored preferences.
  clinicScopeMemoryCache.clear();
  expect(again()).toMatchObject({ regUnAuditMsgCount: 0, isOpenDirectSale: true });
});
