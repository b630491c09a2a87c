/*
 * Runs the chat's bloc against the development service, with single agent calls replaced where a
 * test needs a failure or a fixed reply. The tests cover finding a conversation, online and
 * offline, who can be reached on WeChat, and the life of an appointment request from its arrival
 * to its refusal. Loading starts in the bloc's constructor, so the tests wait for its results
 * instead of calling it.
 */
import { examplePatients, type PatientKey } from "@service/world/patients/example-patients";
import { Patients } from "@service/world/patients/patients";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import { errorToStr } from "@/base-business/error-text";
import { session } from "@/base-business/session";
import * as dialogs from "@/base-ui/dialog/confirm-dialog";
import { ImAgent } from "@/outpatient/chat/data/im-agent";
import { IMMsg } from "@/outpatient/chat/data/im-msg";
import { imService } from "@/outpatient/data/online/im-service";
import { RegistrationNearestCreated } from "@/registration/data/appointment-requests";
import { AppointmentRequestsAgent } from "@/registration/data/appointment-requests-agent";
import { CrmAgent } from "../data/crm-agent";
import { PatientChatPageBloc } from "./patient-chat-page-bloc";

let bloc: PatientChatPageBloc | undefined;

beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
// The bloc is disposed before signing out, so that its subscriptions don't react to the end of the
// session.
afterEach(async () => {
  bloc?.dispose();
  vi.restoreAllMocks();
  await signOut();
});

/**
 * Opens the chat as a page would and returns once it has either a conversation or an error. An
 * earlier bloc is closed first, so only one listens at a time.
 */
async function open(patient: PatientKey, requestId?: string): Promise<PatientChatPageBloc> {
  bloc?.dispose();
  const opened = new PatientChatPageBloc(examplePatients[patient].id, undefined, requestId);
  bloc = opened;
  await vi.waitFor(() => expect(opened.conversationChatViewBloc ?? opened.currentState.loadError).toBeDefined());
  return opened;
}

test("a first chat gets a conversation, which this device finds again without the service", async () => {
  // The real method is kept before the spy takes its place; the mock would otherwise call itself.
  const create = CrmAgent.createChatConversation;
  // the reply may lack the id of the new conversation
  vi.spyOn(CrmAgent, "createChatConversation").mockImplementation((id) => create(id).then(() => undefined));
  // With the id missing from the reply, it can only come from asking for the open conversation a
  // second time.
  const { conversationId } = (await open("worker")).conversationChatViewBloc!;
  expect(conversationId).not.toBe("");
  expect((await open("worker")).conversationChatViewBloc!.conversationId).toBe(conversationId);
  // With both calls failing, the conversation id and the patient's details have to come from what
  // the earlier openings stored on the device.
  vi.spyOn(ImAgent, "getAvailableConversation").mockRejectedValue(new Error("offline"));
  vi.spyOn(CrmAgent, "getPatientById").mockRejectedValue(new Error("offline"));
  const offline = await open("worker");
  expect(offline.conversationChatViewBloc!.conversationId).toBe(conversationId);
  expect(offline.currentState.patient!.age!.displayAge).toContain("38");
});

test("who isn't on WeChat is neither found nor written to; a child is reached through the family", async () => {
  const { visitor, baby, allergic } = examplePatients;
  expect((await CrmAgent.getOnlineChatPatientsBasic(visitor.name))!.rows).toEqual([]);
  expect(errorToStr((await open("visitor")).currentState.loadError)).toContain("未绑定微信");
  // The field holds the family member through whom the patient is reached, or false.
  const holderFor = async (id: string) =>
    (await CrmAgent.getPatientFamilyRelevanceDetail(id)).isPatientSubscribeAndBind;
  expect(await holderFor(baby.id)).toMatchObject({ name: allergic.name });
  expect([await holderFor(allergic.id), await holderFor(visitor.id)]).toEqual([false, false]);
  const { wxStatusList } = await CrmAgent.postPatientFamilyWxStatus(session.clinic!.chainId!, [visitor.id, baby.id]);
  // The replies stand in the order of the ids asked for: the visitor can't be reached, the baby
  // can.
  expect(wxStatusList).toMatchObject([{ isPush: 0 }, { isPush: 1 }]);
});

test("who comes back to the chat sees the patient as his file is by then", async () => {
  const page = await open("worker");
  const { world } = await developmentService();
  // Changes the file in the service's own store, behind the app's back, so only a new load can
  // bring the number to the page.
  Object.assign(world.store(Patients).find(session.clinic!.chainId!, examplePatients.worker.id)!, {
    mobile: "13912345678",
  });
  AppState.returnObserver.next();
  await vi.waitFor(() => expect(page.currentState.patient!.mobile).toBe("13912345678"));
});

test("a request for an appointment appears with the message that the patient sends with it", async () => {
  const request = vi.spyOn(AppointmentRequestsAgent, "getRegistrationQueryNearestCreated");
  // Only the first lookup finds nothing. Later calls reach the real method, which finds the
  // request.
  request.mockResolvedValueOnce(undefined);
  const page = await open("elder");
  await vi.waitFor(() => expect(request).toHaveResolved());
  expect(page.currentState.regNearestCreatedDetail).toBeUndefined();
  // The sender has to be this patient, as messages from others don't start a lookup.
  imService.allNewMessageObserver.next(IMMsg.fromJson({ fromUserId: examplePatients.elder.id }));
  await vi.waitFor(() => expect(page.currentState.regNearestCreatedDetail).toBeDefined());
});

test("of several requests the chosen one is answered first, then the latest", async () => {
  const { elder } = examplePatients;
  const { rows } = (await AppointmentRequestsAgent.getRegistrationQueryApplyAudit())!;
  const chosen = rows!.find(({ patientId }) => patientId === elder.id)!;
  const latest = Object.assign(new RegistrationNearestCreated(), { id: "latest" });
  // The latest request is a fixed object here, so the chosen one can only come from the list of
  // open requests.
  vi.spyOn(AppointmentRequestsAgent, "getRegistrationQueryNearestCreated").mockResolvedValue(latest);
  vi.spyOn(dialogs, "showQueryDialog").mockResolvedValue(dialogs.DialogIndex.positive);
  const page = await open("elder", chosen.id);
  await vi.waitFor(() => expect(page.currentState.regNearestCreatedDetail).toMatchObject({ id: chosen.id }));
  // Once refused, the chosen request is no longer pending, and the next lookup falls back to the
  // latest.
  await page.requestCancelReg(chosen.registrationSheetId!);
  await vi.waitFor(() => expect(page.currentState.regNearestCreatedDetail).toBe(latest));
});

test("a request for an appointment is refused only after the question, and leaves the page then", async () => {
  const ask = vi.spyOn(dialogs, "showQueryDialog").mockResolvedValueOnce(dialogs.DialogIndex.negative);
  const page = await open("elder");
  const { registrationSheetId } = await vi.waitUntil(() => page.currentState.regNearestCreatedDetail);
  await page.requestCancelReg(registrationSheetId!);
  // Asks the service itself, since the page's state wouldn't show a refusal that had been sent by
  // mistake.
  expect(await AppointmentRequestsAgent.getRegistrationQueryNearestCreated(examplePatients.elder.id)).toBeDefined();
  ask.mockResolvedValueOnce(dialogs.DialogIndex.positive);
  await page.requestCancelReg(registrationSheetId!);
  await vi.waitFor(() => expect(page.currentState.regNearestCreatedDetail).toBeUndefined());
});
