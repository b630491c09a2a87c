/*
 * Tests the search bloc and the two catalogues against the answers of the test host. The first
 * test walks one bloc through folders, typing, previews, a failed request and back to the
 * categories, so its steps build on each other. The other two create a catalogue directly, which
 * leaves out the choice that templateCatalogue makes by clinic. The navigator and the preview
 * dialog are replaced, so that a test can decide what was chosen and see what is handed back.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  OutpatientTemplateType,
  PrescriptionTemplateCategory,
  type PrescriptionTemplateInfo,
} from "../data/prescription/prescription-templates";
import { ClinicTemplates, HospitalTemplates } from "./template-catalogue";
import { OutpatientPrescriptionTemplateSearchPageBloc, type State } from "./template-search-page-bloc";

/**
 * vi.mock calls are moved above the imports, so what their factories use must be created in
 * vi.hoisted to exist by then.
 */
const { navigator, preview } = vi.hoisted(() => ({ navigator: { pop: vi.fn() }, preview: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/dialog/confirm-dialog", () => ({ showConfirmDialog: vi.fn() }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("./outpatient-prescription-template-preview-dialog", () => ({
  OutpatientPrescriptionTemplatePreviewDialog: { show: preview },
}));

failOnLeaks();
const open: OutpatientPrescriptionTemplateSearchPageBloc[] = [];

beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  await signInAs("doctor");
});
afterEach(async () => {
  // splice(0) empties the list while handing over its blocs, so none is disposed again after a
  // later test. Disposing also ends the bloc's subscription to its loads.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
});

const names = ({ searchTemplates }: State) => searchTemplates.map(({ name }) => name);

test("a template is found by its folder or its name, and what is taken of it is the answer", async () => {
  const bloc = new OutpatientPrescriptionTemplateSearchPageBloc({
    templateType: OutpatientTemplateType.prescription,
    ableUseAirPharmacy: false,
  });
  open.push(bloc);
  // Waits instead of checking at once, because loading is asynchronous and a search first pauses
  // for 200 ms.
  const shows = (...expected: string[]) => vi.waitFor(() => expect(names(bloc.currentState)).toEqual(expected));
  const { system } = PrescriptionTemplateCategory;
  bloc.requestOpenFolder(system);
  await shows("解表剂", "和解剂", "补益剂");
  // Index 2 is the third folder shown above, 补益剂. The path holds the entry itself, since the bloc
  // takes the folder's id from it.
  bloc.requestOpenFolder(system, [bloc.currentState.searchTemplates[2]!]);
  await shows("四君子汤", "四物汤");

  bloc.requestSearchText("s");
  // Follows before the pause for "s" is over, so only "sw" is searched for.
  bloc.requestSearchText("sw");
  await shows("四物汤");
  // Typing has left the opened folder.
  expect(bloc.currentState).toMatchObject({ category: undefined, path: [], hasMore: false });

  // An undefined answer stands for a preview that was closed without a choice. The search must
  // then stay open, so pop is not called.
  preview.mockResolvedValueOnce(undefined);
  bloc.requestPreviewTemplate(bloc.currentState.searchTemplates[0]!);
  await vi.waitFor(() => expect(preview).toHaveBeenCalled());
  const { template } = preview.mock.calls[0]![0];
  expect(template).toMatchObject({ name: "四物汤", effect: "补血调血" });
  expect(navigator.pop).not.toHaveBeenCalled();
  const chosen: PrescriptionTemplateInfo = template.detail;
  // Now the preview answers the loaded detail, and exactly this must reach pop, once.
  preview.mockResolvedValueOnce(chosen);
  bloc.requestPreviewTemplate(bloc.currentState.searchTemplates[0]!);
  await vi.waitFor(() => expect(navigator.pop.mock.calls).toEqual([[chosen]]));

  // From here on requests fail with status 500, until answerHttp is called without an answer.
  answerHttp(() => ({ ok: false, status: 500, text: "{}" }));
  bloc.requestOpenFolder(system);
  await vi.waitFor(() => expect(bloc.currentState.loadError).toBeDefined());
  answerHttp();
  // Without a keyword or a category nothing is requested. The error and the loading mark must go
  // all the same.
  bloc.requestSearchText("");
  const atCategories = { category: undefined, loading: false, loadError: undefined };
  await vi.waitFor(() => expect(bloc.currentState).toMatchObject(atCategories));
});

test("a clinic's search finds what the doctor, the clinic and everybody else have kept", async () => {
  const { prescription, diagnosisTreatment } = OutpatientTemplateType;
  const found = async (type: OutpatientTemplateType, keyword: string) => {
    const { list, hasMore } = await new ClinicTemplates(type).search(keyword, 0);
    // A search has more pages only if one of its lists is full with 30 entries, which none is
    // here.
    expect(hasMore).toBe(false);
    return list.map(({ name }) => name);
  };
  expect(await found(diagnosisTreatment, "")).toEqual(["发热检查", "颈椎病理疗"]);
  expect(await found(prescription, "腰痛")).toEqual(["腰痛针刺方"]);
});

test("a hospital's templates are searched on the device: names, full pinyin and initials, in any case", async () => {
  const templates = new HospitalTemplates(OutpatientTemplateType.prescription);
  const found = async (keyword: string) => (await templates.search(keyword)).list.map(({ name }) => name);
  // This first search loads the whole catalogue. The instance keeps it, so the searches and lists
  // below must work although each request now throws.
  expect(await found("SIWU")).toEqual(["四物汤"]);
  answerHttp(() => {
    throw new Error("typing asks nobody");
  });
  // The initials gzt find a template. 补益 is part of a folder's name, and folders are left out of
  // the results.
  expect([await found("gzt"), await found("补益")]).toEqual([["桂枝汤"], []]);
  const { system } = PrescriptionTemplateCategory;
  const folders = await templates.list(system);
  expect((await templates.list(system, folders[0]!.id)).map(({ name }) => name)).toEqual(["桂枝汤"]);
});
