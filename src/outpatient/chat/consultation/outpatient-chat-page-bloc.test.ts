/*
 * Runs the chat's bloc and the prescription photo bloc against a development service, including
 * the news it pushes. The setup signs in as the doctor, waits for the message connection, collects
 * toasts in a list and answers confirmations with yes; open() then builds the shared bloc for a
 * patient found by name. Cards and sheets change some time after a request has returned, so many
 * checks poll with vi.waitFor. Where a colleague has to act, the test signs in a second person
 * beside the doctor.
 */
import { signIn } from "@service/testing";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import * as dialogs from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { ChargeStatus } from "@/charge/data/charge-codes";
import { IMMsgType, QuestionStatus } from "@/outpatient/data/online/im-codes";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { OutpatientConsultationStatus, OutpatientTabId } from "@/outpatient/data/outpatient-codes";
import { AppointmentRequestsAgent } from "@/registration/data/appointment-requests-agent";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { RegistrationStatusV2 } from "@/registration/data/registration-codes";
import { ImagePicker, ImagePickerSource } from "@/shared/image-picking/image-picker";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ChargeInvoiceChatMessage } from "../cards/charge-messages";
import { QuestionFormMessage } from "../cards/question-form-message";
import { ChatMessage } from "../data/chat-message";
import { imCacheManager } from "../data/im-cache-manager";
import { serviceTimeLeft } from "./consultation-times";
import { OutpatientCamera2outpatientPageBloc } from "./outpatient-camera2outpatient-page-bloc";
import { OutpatientChatPageBloc } from "./outpatient-chat-page-bloc";
import "@/app/routes/route-table";

/**
 * Replaced by each open() and disposed after each test. It is still undefined at the first open(),
 * which therefore disposes with a question mark.
 */
let bloc: OutpatientChatPageBloc;
let toasts: string[];

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
  onlineMessageManager.init();
  // The tests depend on pushed news, so none starts before the connection accepts a message.
  await vi.waitFor(() => expect(onlineMessageManager.emit("ping", {})).toBe(true));
  toasts = [];
  vi.spyOn(Toast, "show").mockImplementation(async (text) => void toasts.push(text));
  // With this answer, finishing and refunding go straight on to the service.
  vi.spyOn(dialogs, "showQueryDialog").mockResolvedValue(dialogs.DialogIndex.positive);
});
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

/** Opens an online consultation, with its earlier conversations. */
async function open(name: string): Promise<void> {
  // A test may open a second patient; the former bloc would otherwise go on listening beside the
  // new one.
  bloc?.dispose();
  const { result } = (await OutpatientAgent.getOutpatientList({ tab: OutpatientTabId.online }))!;
  const row = result!.find(({ patient }) => patient!.name === name)!;
  bloc = new OutpatientChatPageBloc(undefined, row.consultation!.conversationId);
  // The chat's bloc appears once the sheet is loaded, and its cache folder some time later; both
  // must be there before messages are read.
  await vi.waitUntil(() => bloc.chatViewBloc?.currentState.chatMessageCacheDir);
  while (bloc.chatViewBloc!.currentState.hasPreConsultation()) await bloc.chatViewBloc!.requestPreConversionMgs();
}
const messages = () => bloc.chatViewBloc!.currentState.messages;
/**
 * Read anew at each call, because every reload puts another sheet object into the state and one
 * held from before would be out of date.
 */
const sheet = () => bloc.currentState.detailData!;
const status = () => sheet().consultationSheet!.status;

test("the examples hold every kind of card, and an earlier consultation is measured from its own start", async () => {
  await open("吴桂芳");
  // Copied before the next open(), which disposes the bloc these messages come from.
  const all = [...messages()];
  await open("李婉清");
  all.push(...messages());
  // A message that got no card of its own is a plain ChatMessage and is left out here, so a kind
  // without a card makes the two sets differ.
  const drawn = new Set(all.filter((one) => one.constructor !== ChatMessage).map(({ obj }) => obj!.msgType));
  // The values of a numeric enum include its names as well, which the typeof test drops.
  const kinds = Object.values(IMMsgType).filter((kind) => typeof kind === "number" && kind > IMMsgType.audio);
  expect(drawn).toEqual(new Set(kinds));
  // The newest line comes first. The 8 minutes run from the earlier conversation's own start;
  // measured from the sheet's creation, which is the start of the current one, they would be
  // wrong.
  expect(messages().flatMap(({ isSystemMsg, text }) => (isSystemMsg ? [text] : []))).toEqual([
    "咨询开始，24小时无回复将自动退款",
    ...["咨询结束，共会话8分钟", "患者已支付", "订单正在划价，请稍候", "咨询开始，24小时无回复将自动退款"],
    ...["医生未及时回复已自动退费", "咨询开始，24小时无回复将自动退款"],
  ]);
});

test("the sheet's id is preferred, loading needs an id, and only its own banner names the chat", async () => {
  await open("李婉清");
  const { id, consultationSheet } = sheet();
  const { OUTPATIENT_NET_OUTPATIENT: banner, OUTPATIENT_NETSHEET: other } = URLProtocols;
  const own = `?conversationId=${consultationSheet!.conversationId}`;
  // The first URL fits in both respects, the second has another page and the third another
  // conversation.
  const urls = [banner + own, other + own, `${banner}?conversationId=x`];
  expect(urls.filter((url) => bloc.isNamedBy(url))).toEqual([banner + own]);
  bloc.dispose();

  // The conversation id x belongs to no consultation here, so the sheet can only have been found
  // by its own id.
  bloc = new OutpatientChatPageBloc(id, "x");
  await vi.waitFor(() => expect(sheet().id).toBe(id));
  bloc.dispose();
  // The constructor starts the load itself, so the error reaches the state without a further call.
  bloc = new OutpatientChatPageBloc(undefined, undefined);
  await vi.waitFor(() => expect(errorSummary(bloc.currentState.loadError)).toBe("未指定outpatientId 或 conversionId"));
});

test("a questionnaire ends the waiting, and its answers reach its own card and the header", async () => {
  await open("吴桂芳");
  await bloc.requestSendQuestionForm("question-form-women");
  const cards = () => messages().filter((one) => one instanceof QuestionFormMessage);
  await vi.waitFor(() => expect(cards().map((one) => one.statusSubject.value)).toEqual([QuestionStatus.sent]));
  // A card with the same form but another questionnaire id, to show that an answer doesn't spread
  // to cards it doesn't belong to.
  const stranger = new QuestionFormMessage({ questionForm: { ...cards()[0]!.questionForm, questionSheetId: "x" } });
  await vi.waitFor(() => expect(sheet().consultationSheet!.questionSheet!.status).toBe(QuestionStatus.filled));
  // The chat's card has moved on to 1, while the stranger stays at 0.
  expect([...cards(), stranger].map((one) => one.statusSubject.value)).toEqual([1, 0]);
  expect(status()).toBe(OutpatientConsultationStatus.consulting);
  // This card was never part of the chat, so disposing the bloc wouldn't close it.
  stranger.closeDisposables();
});

test("the bill of the visit comes into the chat, and leads to the sheet once it is paid", async () => {
  // Opening the sheet is only recorded, so the page itself isn't needed.
  const navigate = vi.spyOn(KIVNavigator, "navigateToPage").mockResolvedValue(undefined);
  await open("吴桂芳");
  // Saving the sheet with a fee makes the service issue a bill, which reaches the chat as a card.
  // That may take longer than the default wait of one second, hence the 4000.
  await OutpatientAgent.updateOutpatientInvoice(Object.assign(sheet(), { registrationFee: 20 }));
  const card = await vi.waitUntil(() => messages().find((one) => one instanceof ChargeInvoiceChatMessage), 4000);
  const { chargeSheetId } = card.obj!.body;
  // While the bill is unpaid, a tap gives a hint and opens nothing.
  card._onClick();
  expect(toasts).toEqual(["等待患者支付"]);

  const cashier = await signIn(await developmentService(), "cashier");
  // The signature read with the bill goes back with the payment, and the amount paid is the whole
  // sum still due.
  const { dataSignature, chargeSheetSummary } = await cashier.get(`charge/${chargeSheetId}`);
  const { needPayFee: receivableFee } = chargeSheetSummary;
  const combinedPayItems = [{ payMode: 2, amount: receivableFee }];
  const payment = { combinedPayItems, receivableFee, chargeComment: "" };
  await cashier.put(`charge/${chargeSheetId}/paid`, { dataSignature, ...payment });
  await vi.waitFor(async () =>
    expect((await imCacheManager.getChargeStatus(chargeSheetId))?.status).toBe(ChargeStatus.charged),
  );
  card._onClick();
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledOnce());
  // The service refuses a refund once the visit is done. Its reason arrives as a toast, and the
  // consultation goes on.
  await bloc.requestRefund();
  expect([toasts.at(-1), bloc.currentState.isFinished]).toEqual(["已完成接诊，不能退咨询费", false]);
});

test("an answer to the patient's request changes its card and brings another", async () => {
  await open("吴桂芳");
  // The newest message comes first, and in this example it is the patient's request.
  const request = messages()[0]!;
  await AppointmentRequestsAgent.putRegistrationPatientManageAudit(request.obj!.body.registrationSheetId, {
    auditStatus: 3,
  });
  await vi.waitFor(() => expect(messages()[0]!.obj!.msgType).toBe(IMMsgType.regCardCancelMessage));
  // The request is still the same object, changed in place, and has moved from position 0 to 1
  // because the new card stands before it.
  expect([messages()[1], request.obj!.body.applyAuditStatus]).toEqual([request, 3]);
});

test("an accepted appointment that the front desk cancels later no longer counts as booked in the chat", async () => {
  await open("吴桂芳");
  const request = messages()[0]!;
  const { registrationSheetId: id } = request.obj!.body;
  // The accepting answer needs a doctor, a date and a number, which are taken from what the
  // patient asked for.
  const asked = (await RegistrationAgent.getRegistrationQueryNearestCreated(sheet().patient!.id!))!;
  const { doctorId = "", reserveDate, orderNo = 0 } = asked;
  const time = { reserveDate, reserveTime: undefined, orderNo, isReserved: 1 };
  const registrationFormItem = { doctorId, ...time, registrationProductIds: [] };
  await AppointmentRequestsAgent.putRegistrationPatientManageAudit(id, { auditStatus: 2, registrationFormItem });
  await vi.waitFor(() => expect(messages()[0]!.obj!.msgType).toBe(IMMsgType.regCardConfirmMessage));
  const cashier = await signIn(await developmentService(), "cashier");
  // The cancelling goes through the registration and not through the request, so the chat has to
  // learn of it from the service.
  await cashier.put(`registrations/manage/${id}/status-v2`, { targetStatus: RegistrationStatusV2.canceled });
  await vi.waitFor(() => expect(messages()[0]!.obj!.msgType).toBe(IMMsgType.regCardCancelMessage));
  // The old request card ends with the same status as one that was turned down directly.
  expect(request.obj!.body.applyAuditStatus).toBe(3);
});

test("time that was given counts; after a refund nothing can be given or ended, and never by a colleague", async () => {
  await open("李婉清");
  // With 0 as the current time the result is far from the lower bound of zero, so nothing is cut
  // off. The 48 hours cancel out in the difference, which leaves the 30 given minutes, 1800000
  // milliseconds.
  const before = serviceTimeLeft(sheet(), 48, 0)!;
  const consultationId = sheet().consultationSheet!.id!;
  await OutpatientAgent.consultationPromotion(consultationId, 30);
  await vi.waitFor(() => expect(serviceTimeLeft(sheet(), 48, 0)! - before).toBe(30 * 60_000));
  const manager = await signIn(await developmentService(), "manager");
  // The manager is signed in properly and is still refused, because the right belongs to the
  // doctor of this consultation.
  await expect(manager.put(`outpatients/${sheet().id}/consultation/refund`, {})).rejects.toThrow("只有接诊医生");

  await bloc.requestRefund();
  await vi.waitFor(() => expect(status()).toBe(OutpatientConsultationStatus.refunded));
  await bloc.requestFinish();
  // Finishing afterwards leaves the status at refunded and shows no toast, neither a success nor a
  // warning.
  expect([status(), ...toasts]).toEqual([OutpatientConsultationStatus.refunded, "已退费"]);
  await expect(OutpatientAgent.consultationPromotion(consultationId, 30)).rejects.toThrow("咨询已结束");
});

test("a picture joins the record once, beside what was written since the chat opened", async () => {
  await open("李婉清");
  // Without the connection the chat doesn't hear of the record saved below and keeps its old
  // sheet, so the complaint survives only if adding a picture reads the record again.
  onlineMessageManager.disconnect();
  const { medicalRecord } = await OutpatientAgent.getOutpatientInvoiceDetail(sheet().id!);
  medicalRecord!.chiefComplaint = "咳嗽";
  await OutpatientAgent.saveMedicalRecord({ medicalRecordId: medicalRecord!.id!, medicalRecord: medicalRecord! });
  // The third url repeats the first, so two attachments are expected, in the order they were
  // added.
  for (const url of ["a.png", "b.png", "a.png"]) await bloc.requestAddImageToMedicalRecord(url);
  expect((await OutpatientAgent.getOutpatientInvoiceDetail(sheet().id!)).medicalRecord).toMatchObject({
    chiefComplaint: "咳嗽",
    attachments: [{ url: "a.png" }, { url: "b.png" }],
  });
});

test("a sheet that the doctor was writing when a banner led here comes back, and no second one opens", async () => {
  const navigate = vi.spyOn(KIVNavigator, "navigateToPage").mockResolvedValue(undefined);
  await open("李婉清");
  const sheetUrl = `${URLProtocols.OUTPATIENT_SHEET}?id=${sheet().id}`;
  // Stands in for a sheet page that is already open further down and answers to its URL.
  const written = urlDispatcher.addUrlHandler((url) => url === sheetUrl);
  await bloc.requestAddOutpatientInvoice();
  expect(navigate).not.toHaveBeenCalled();
  // Now nothing answers to the URL any more, so the same request opens a page.
  written.unsubscribe();
  await bloc.requestAddOutpatientInvoice();
  expect(navigate).toHaveBeenCalledOnce();
});

test("prescription photos stop at the limit however fast they come, and reach the sheet with the submit", async () => {
  const pop = vi.spyOn(KIVNavigator, "pop").mockImplementation((() => {}) as never);
  // Numbers the pictures, so the names tell which photo was taken when, and counts how often the
  // picker was used.
  let count = 0;
  vi.spyOn(ImagePicker, "pickImageAndUpload").mockImplementation(async () => ({
    url: `${++count}.png`,
    filePath: `/tmp/${count}.png`,
    size: { width: 3, height: 4 },
  }));
  await open("李婉清");
  // Both blocs start from the same sheet, which has no prescription photos yet.
  const page = new OutpatientCamera2outpatientPageBloc(sheet());
  const onOtherPhone = new OutpatientCamera2outpatientPageBloc(sheet());
  await Promise.all(Array.from({ length: 10 }, () => page.requestTakePic(ImagePickerSource.camera)));
  // The tenth tap doesn't reach the picker, and the sheet has none of the nine photos before the
  // submit.
  expect([count, toasts, sheet().prescriptionAttachments]).toEqual([9, ["最多上传9张"], undefined]);
  await page.requestDeletePrescriptionAttachment(page.currentState.prescriptionAttachments[0]!);
  // The second submit waits for the first and then finds nothing changed, so the page is closed
  // once.
  await Promise.all([page.requestSubmit(), page.requestSubmit()]);
  page.dispose();
  expect(pop.mock.calls).toEqual([[true]]);
  // Nine photos less the deleted 1.png make eight, and 2.png moves up to the first place.
  await vi.waitFor(() => expect(sheet().prescriptionAttachments).toHaveLength(8));
  expect(sheet().prescriptionAttachments![0]).toMatchObject({ url: "2.png", filename: "2.png", sort: 0 });

  // The other phone still believes that the list was empty when it opened. Its one photo joins the
  // eight stored ones, which makes nine; a plain replacement would leave one.
  await onOtherPhone.requestTakePic(ImagePickerSource.camera);
  await onOtherPhone.requestSubmit();
  onOtherPhone.dispose();
  const { prescriptionAttachments } = await OutpatientAgent.getOutpatientInvoiceDetail(sheet().id!);
  expect(prescriptionAttachments).toHaveLength(9);
});
