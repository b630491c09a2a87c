/*
 * Drives the form's bloc through its request methods, as the page would, and then checks what the
 * data agent reads back. Navigator, toasts and dialogs are mocks: answers are set in advance, and
 * messages are read from the calls. Several forms opened on one sheet play colleagues who work at
 * the same time, so the order of opening and submitting matters: a form opened early doesn't know
 * of later executions.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { FullTimePicker } from "@/base-ui/pickers/full-time-picker";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { KivImagePicker, type UploadResult } from "@/shared/image-picking/image-picker";
import { NeedHomeCareStatus } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { CopyExecuteEffectGroupDialog } from "../effects/copy-execute-effect-group-dialog";
import { SearchExecutorDialog } from "../effects/search-executor-dialog";
import { TreatmentInfoInputPage } from "../effects/treatment-info-input-page";
import { choiceOf, type ExecuteProductMap, mostOf, rowsOf } from "../execute-sheet/execute-choice";
import { itemsOf } from "../execute-sheet/execute-rules";
import { PatientOrderExecuteProductDialog } from "../execute-sheet/patient-order-execute-product-dialog";
import { type ExecuteFormOptions, PatientOrderExecutePageMode } from "./form-state";
import { PatientOrderExecutePageBloc } from "./patient-order-execute-page-bloc";

/**
 * vi.mock calls are moved above the imports, so the mocks their factories use have to be created
 * by vi.hoisted.
 */
const { navigator, toast, asked, told } = vi.hoisted(() => ({
  navigator: { pop: vi.fn(), popUntil: vi.fn(), navigateToPage: vi.fn() },
  toast: vi.fn(),
  asked: vi.fn(),
  told: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// Keeps the real button values, with which the bloc compares the answers, and replaces only the
// two functions.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  ...(await import("@/base-ui/dialog/dialog-buttons")),
  showQueryDialog: asked,
  showConfirmDialog: told,
}));

failOnLeaks();
const blocs: PatientOrderExecutePageBloc[] = [];
/** the sheet orders four massages for a patient in long-term care */
let sheetId: string;

beforeEach(async () => {
  resetHost();
  // Clears calls and prepared answers of the test before. Without a new answer `asked` returns
  // undefined, which isn't a confirmation.
  vi.resetAllMocks();
  await signInAs("nurse");
  sheetId = (await PatientOrderDataAgent.getPatientOrderList({ keyword: examplePatients.elder.name })).result![0]!.id!;
});
afterEach(async () => {
  // splice(0) empties the list while handing out its blocs, so none is disposed of twice.
  for (const bloc of blocs.splice(0)) bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

async function open(options: Partial<ExecuteFormOptions> = {}): Promise<PatientOrderExecutePageBloc> {
  const sheet = await PatientOrderDataAgent.getPatientOrderDetailInfo(sheetId);
  // Built from a freshly loaded sheet, so each form starts from what has been executed until then.
  const executeProductMap = choiceOf(itemsOf(sheet), true);
  // `options` comes last, so a test can replace the choice or open an earlier execution.
  const bloc = new PatientOrderExecutePageBloc({ detailDataId: sheetId, executeProductMap, ...options });
  blocs.push(bloc);
  // The bloc loads first; a request before that would work on an unfinished state.
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  return bloc;
}

const records = async () => (await PatientOrderDataAgent.getExecuteRecordList(sheetId)).executeRecords!;
/**
 * Answers every input page from now on, until the next call; undefined stands for a closed page.
 */
const enter = (text: string | undefined) => vi.spyOn(TreatmentInfoInputPage, "show").mockResolvedValue(text);
const lastToast = () => toast.mock.lastCall?.[0];

/**
 * Fills the first group, which must exist; the text also stays the answer for later input pages.
 */
async function describeResult(bloc: PatientOrderExecutePageBloc, text: string): Promise<void> {
  enter(text);
  await bloc.requestModifyEffectText(bloc.currentState.executeEffectGroups[0]!, "treatmentResult");
}

test("an execution is sent once, with its record; the next form starts with the switch on and can copy it", async () => {
  const bloc = await open();
  await bloc.requestChangeEffectStatus();
  await describeResult(bloc, " 好转 ");
  const size = { width: 1, height: 1 };
  // This mock never calls onPicked, so the group isn't listed as waiting for a photo.
  vi.spyOn(KivImagePicker, "pickImageAndUpload").mockResolvedValue({ url: "/stored", filePath: "/tmp/a.png", size });
  await bloc.requestUploadImage(bloc.currentState.executeEffectGroups[0]!);
  // an empty group, which isn't sent
  await bloc.requestAddExecuteEffectGroup();
  // Two submissions at once, like a double tap, must give one record and close the form once.
  await Promise.all([bloc.requestSubmitEffectInfo(), bloc.requestSubmitEffectInfo()]);
  const effect = { treatmentResult: "好转", attachments: [{ fileName: "a.png", url: "/stored" }] };
  // toMatchObject compares the length of arrays, so the single effect also shows that the empty
  // group was left out.
  expect(await records()).toMatchObject([{ executorName: "赵雨桐", count: 1, effects: [effect] }]);
  expect(navigator.pop).toHaveBeenCalledOnce();

  const next = await open();
  const [group] = next.currentState.executeEffectGroups;
  // Kept to show that copying brings the content but not the id of the source.
  const { id } = group!;
  vi.spyOn(CopyExecuteEffectGroupDialog, "show").mockImplementation(
    async ({ executeDetailInfos }) => executeDetailInfos![0]!.effects![0],
  );
  await next.requestCopyExecuteEffectGroup(group!);
  expect(next.currentState).toMatchObject({ effectStatus: true, executeEffectGroups: [{ id, ...effect }] });
});

test("who comes second with a treatment is asked, since the patient had it only once", async () => {
  // Both forms are opened before either is sent, so the second still counts on all four massages.
  const [first, second] = [await open(), await open()];
  await first.requestSubmitEffectInfo();
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await second.requestSubmitEffectInfo();
  expect(asked.mock.lastCall?.[0]).toBe("赵雨桐刚执行了推拿治疗1次");
  expect(await records()).toHaveLength(1);
  const chooser = vi.spyOn(PatientOrderExecuteProductDialog, "show").mockResolvedValue(undefined);
  await second.requestChangeExecuteProduct();
  // After the refusal the second form knows of the colleague's massage: 4 - 1 leaves 3 to choose.
  expect(rowsOf(chooser.mock.lastCall![0]).map(mostOf)).toEqual([3]);
  asked.mockResolvedValueOnce(DialogIndex.positive);
  await second.requestSubmitEffectInfo();
  expect(await records()).toHaveLength(2);

  const [third, fourth] = [await open(), await open()];
  // Clones of the state share the map and its usages, so this reaches the bloc without the
  // chooser.
  for (const usage of third.currentState.executeProductMap.values()) usage.count = 2;
  await third.requestSubmitEffectInfo();
  // Two of four were done before, and the third form takes the other two. Nothing is left to
  // confirm, so the fourth is turned down without a question, and `asked` stays at two calls.
  await fourth.requestSubmitEffectInfo();
  expect(lastToast()).toBe("赵雨桐刚执行了推拿治疗2次，已没有剩余次数");
  expect(asked).toHaveBeenCalledTimes(2);
});

test("a treatment that never arrived is only carried out after a colleague's if the nurse says so", async () => {
  const [bloc, other] = [await open(), await open()];
  // Fails before anything reaches the service, so no record exists, unlike in the test of a lost
  // answer.
  vi.spyOn(KIVApiNetwork, "post").mockRejectedValueOnce(new Error("offline"));
  await bloc.requestSubmitEffectInfo();
  const { id, name } = examplePeople.therapist;
  // Another executor, so that the question names someone other than the nurse who repeats her
  // submission.
  vi.spyOn(SearchExecutorDialog, "show").mockResolvedValueOnce([{ id, name }]);
  await other.requestChangeExecutor();
  await other.requestSubmitEffectInfo();
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await bloc.requestSubmitEffectInfo();
  // [{}] stands for exactly one record with any content: the colleague's.
  expect([asked.mock.lastCall?.[0], await records()]).toMatchObject(["吴思源刚执行了推拿治疗1次", [{}]]);
});

// The count of the second attempt and the toast it should lead to; `told` hides the mock of that
// name here. An unchanged count is a success, while a changed one can't alter what is already
// stored.
test.each([
  [1, "执行成功"],
  [2, "上次提交已执行成功，如需更改请先撤销该执行记录"],
])("an execution whose answer was lost counts once, also when it is sent again for %i", async (count, told) => {
  const bloc = await open();
  // Bound before the spy is set, since the replacement below has to reach the real method.
  const post = KIVApiNetwork.post.bind(KIVApiNetwork);
  const list = vi.spyOn(PatientOrderDataAgent, "getExecuteRecordList");
  // The request is carried out and only its answer is lost. The next look at the records fails
  // too, so the bloc can't find out at once. That failure is prepared after the request, so that
  // no earlier loading uses it up.
  vi.spyOn(KIVApiNetwork, "post").mockImplementationOnce(async (path, options) => {
    await post(path, options);
    list.mockRejectedValueOnce(new Error("offline"));
    throw new Error("offline");
  });
  await bloc.requestSubmitEffectInfo();
  expect(navigator.pop).not.toHaveBeenCalled();

  const [usage] = bloc.currentState.executeProductMap.values();
  usage!.count = count;
  enter("无不适");
  await bloc.requestModifyEffectContent();
  await bloc.requestSubmitEffectInfo();
  // One record with count 1 in both cases, even if 2 was asked for, but the comment written
  // between the attempts is stored.
  expect([lastToast(), await records()]).toMatchObject([told, [{ count: 1, executeEffect: "无不适" }]]);

  // A new form is a new execution and must not be mistaken for the repeated one.
  await (await open()).requestSubmitEffectInfo();
  expect(await records()).toHaveLength(2);
});

test("an execution that is answered without data isn't reported as failed", async () => {
  const bloc = await open();
  // Answers in place of the service, so only the toast and the closing of the form can be checked
  // here.
  vi.spyOn(KIVApiNetwork, "post").mockResolvedValueOnce(undefined);
  await bloc.requestSubmitEffectInfo();
  expect([lastToast(), navigator.pop.mock.calls.length]).toEqual(["执行成功", 1]);
});

test("nothing is sent while a photo is on its way, and one that doesn't arrive is told of", async () => {
  const bloc = await open();
  await bloc.requestChangeEffectStatus();
  // Holds the ends of the uploads, so that the test decides when and how each one finishes.
  const uploads: { resolve(result: UploadResult): void; reject(error: Error): void }[] = [];
  vi.spyOn(KivImagePicker, "pickImageAndUpload").mockImplementation((_source, _folder, onPicked) => {
    onPicked?.();
    return new Promise((resolve, reject) => uploads.push({ resolve, reject }));
  });
  // Not awaited, since the requests last until their uploads end.
  const [first, second] = [1, 2].map(() => bloc.requestUploadImage(bloc.currentState.executeEffectGroups[0]!));
  await vi.waitFor(() => expect(uploads).toHaveLength(2));
  uploads[0]!.reject(new Error("offline"));
  await first;
  expect(told).toHaveBeenCalledWith("图片上传失败", expect.anything());
  // The failure has removed one of the group's two entries in uploadingGroups; the other still
  // holds back the submission.
  await bloc.requestSubmitEffectInfo();
  expect([lastToast(), await records()]).toEqual(["图片正在上传，请稍候", []]);

  uploads[1]!.resolve({ url: "/stored", filePath: "/tmp/a.png", size: { width: 1, height: 1 } });
  await second;
  await bloc.requestSubmitEffectInfo();
  expect(await records()).toMatchObject([{ effects: [{ attachments: [{ url: "/stored" }] }] }]);
});

test("what is missing or refused keeps the form open; a chooser that is closed changes nothing", async () => {
  const bloc = await open();
  const withCount = (choice: ExecuteProductMap, count: number) => {
    for (const usage of choice.values()) usage.count = count;
    return choice;
  };
  const chooser = vi.spyOn(PatientOrderExecuteProductDialog, "show");
  // Changes the choice it was given and then returns undefined, like a closed chooser. The count
  // has to stay 1, so the bloc may not hand out its own choice.
  chooser.mockImplementation(async (choice) => void withCount(choice, 3));
  await bloc.requestChangeExecuteProduct();
  expect([...bloc.currentState.executeProductMap.values()]).toMatchObject([{ count: 1 }]);

  // Five exceed the four ordered: the form refuses and lowers the count to 4.
  chooser.mockImplementation(async (choice) => withCount(choice, 5));
  await bloc.requestChangeExecuteProduct();
  await bloc.requestSubmitEffectInfo();
  expect(lastToast()).toBe("推拿治疗剩余可执行4次");
  expect([...bloc.currentState.executeProductMap.values()]).toMatchObject([{ count: 4 }]);
  // An empty selection is accepted and leaves no executor, which missingOf reports before anything
  // else.
  vi.spyOn(SearchExecutorDialog, "show").mockResolvedValue([]);
  await bloc.requestChangeExecutor();
  await bloc.requestSubmitEffectInfo();
  expect(lastToast()).toBe("请选择执行人");

  // The form has changes by now, so going back asks first, and a refusal keeps it open.
  asked.mockResolvedValue(DialogIndex.negative);
  await bloc.requestBack();
  expect(navigator.pop).not.toHaveBeenCalled();
});

test("a home visit needs its place and times, and changing a record removes what its switches hide", async () => {
  const bloc = await open();
  await bloc.requestChangeEffectStatus();
  await describeResult(bloc, "好转");
  await bloc.requestChangeNeedHomeCareEffectStatus();
  navigator.navigateToPage.mockResolvedValue("江南大道1号");
  await bloc.requestModifyHomeCareAddress();
  await bloc.requestSubmitEffectInfo();
  // missingOf asks for the address before the times, so this message also shows that the address
  // has arrived.
  expect(lastToast()).toBe("请选择上门的开始和结束时间");
  // Months count from zero, so this is the first of March, from 9:00 to 10:30.
  const [start, end] = [new Date(2026, 2, 1, 9), new Date(2026, 2, 1, 10, 30)];
  const picker = vi.spyOn(FullTimePicker, "show").mockResolvedValueOnce(start).mockResolvedValueOnce(end);
  await bloc.requestModifyHomeCareStartTime();
  await bloc.requestModifyHomeCareEndTime();
  // The end has no value yet, and the start is its lower limit.
  expect(picker).toHaveBeenLastCalledWith(undefined, { minDate: start });
  await bloc.requestSubmitEffectInfo();

  const again = await open({ mode: PatientOrderExecutePageMode.modify, executeDetailInfo: (await records())[0] });
  expect(again.currentState).toMatchObject({ needHomeCare: true, homeCareStartTime: start, homeCareEndTime: end });
  // Switches off home care and the description, which the stored record both has.
  await again.requestChangeNeedHomeCareEffectStatus();
  await again.requestChangeEffectStatus();
  enter("一\n二");
  await again.requestModifyEffectContent();
  await again.requestSaveEffect();
  const changed = await records();
  // The effect and the address are gone from the record, while the comment, which no switch hides,
  // keeps its line break.
  expect(changed).toMatchObject([{ needHomeCare: NeedHomeCareStatus.none, effects: [], executeEffect: "一\n二" }]);
  expect(changed[0]!.homeCareAddress).toBeUndefined();
});

test("two nurses who describe one execution both keep what they have written", async () => {
  const bloc = await open();
  await bloc.requestChangeEffectStatus();
  await describeResult(bloc, "好转");
  await bloc.requestSubmitEffectInfo();
  const [executeDetailInfo] = await records();
  // Both forms start from the same record, so changedEffect compares each with the same earlier
  // texts.
  const change = () => open({ mode: PatientOrderExecutePageMode.modify, executeDetailInfo });
  const [first, second] = [await change(), await change()];
  enter("力度中等");
  await first.requestModifyEffectContent();
  await describeResult(first, "明显好转");
  await first.requestSaveEffect();
  enter("有酸痛");
  await second.requestModifyEffectContent();
  await second.requestSaveEffect();
  // The second nurse saves last without knowing the first one's texts. Both have written a
  // comment, so the two are joined; the result was changed only by the first, so hers stays.
  expect(await records()).toMatchObject([
    { executeEffect: "力度中等；有酸痛", effects: [{ treatmentResult: "明显好转" }] },
  ]);
});
