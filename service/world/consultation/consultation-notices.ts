/*
 * Turns changes of bills and registrations into chat messages. Both announcers start from such an
 * object and look for its chat: a bill leads through its order and consultation to the
 * conversation's id, an appointment to the chat that holds its request. No state is kept here; the
 * ids in the message bodies link each message to its bill or registration.
 */
import { IMMsgType } from "../../../src/outpatient/data/online/im-codes";
import { PatientRegAuditStatus } from "../../../src/registration/data/registration-codes";
import { toDay } from "../../dates";
import type { Json } from "../../http";
import { type ChargeSheet, statusOf } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { type Conversation, Conversations } from "../chat/conversations";
import { PlayedPatients } from "../chat/played-patients";
import { type Registration, Registrations } from "../registration/registrations";
import type { World } from "../world";
import { Consultations } from "./consultations";

/**
 * Posts a message in a consultation's chat when its bill is ready, and what becomes of an appointment requested there.
 */
export function postNotices(world: World): void {
  world.store(Charges).watch((bill) => announceBill(world, bill));
  world
    .store(Registrations)
    .watchRequests((registration) => announceAppointment(world.store(Conversations), registration));
}

/** Posts the message only once for each bill. The client updates it later. */
function announceBill(world: World, bill: ChargeSheet): void {
  const store = world.store(Conversations);
  const consultation = bill.order && world.store(Consultations).findByOrder(bill.order);
  const chat = store.find(consultation?.sheet.consultationSheet?.conversationId);
  // The chat itself shows whether the bill was announced. The calculating message has an empty
  // body, so it is the plan, with its `chargeSheetId`, that stops the next call for the same bill.
  if (!chat || chat.messages.some(({ body }) => body.chargeSheetId === bill.id)) return;
  const post = (msgType: IMMsgType, body: Json) => store.post(chat, { from: chat.doctor, msgType, body });
  post(IMMsgType.chargeCalculating, {});
  const plan = post(IMMsgType.chargeInvoiceWaitPatientConfirm, billBody(bill));
  // The body is built again when the callback runs, so the invoice carries the bill's status of
  // that moment, not that of the plan.
  world.store(PlayedPatients).confirm(chat, plan, () => post(IMMsgType.chargeInvoice, billBody(bill)));
}

function announceAppointment(store: Conversations, registration: Registration): void {
  const requestIn = ({ messages }: Conversation) =>
    messages.find(
      ({ msgType, body }) =>
        msgType === IMMsgType.regCardRequestMessage && body.registrationSheetId === registration.id,
    );
  const chat = store.conversations.find(requestIn);
  if (!chat) return;
  const body = appointmentBody(registration);
  // The chat was found by the same search, so the message exists. It is changed in place, and the
  // request itself then shows the outcome.
  store.push(chat, Object.assign(requestIn(chat)!, { body }));
  // Whatever isn't `processed` gets the cancel message. For a withdrawn registration the body says
  // `refuse`, even if its request was `processed`, so it is cancelled too.
  const isBooked = body.applyAuditStatus === PatientRegAuditStatus.processed;
  const msgType = isBooked ? IMMsgType.regCardConfirmMessage : IMMsgType.regCardCancelMessage;
  store.post(chat, { from: chat.doctor, msgType, body });
}

export const billBody = (bill: ChargeSheet): Json => ({ chargeSheetId: bill.id, status: statusOf(bill) });

export function appointmentBody({
  id,
  type,
  clinic,
  order,
  doctor,
  department,
  day,
  start,
  end,
  request,
  withdrawn,
}: Registration): Json {
  return {
    registrationSheetId: id,
    registrationType: type,
    applyAuditStatus: withdrawn ? PatientRegAuditStatus.refuse : request,
    patientName: order.patient.name,
    clinicName: clinic.shortName || clinic.name,
    doctorName: doctor?.employee.name,
    departmentName: department?.name,
    reserveDate: toDay(day),
    reserveStart: start,
    reserveEnd: end,
  };
}
