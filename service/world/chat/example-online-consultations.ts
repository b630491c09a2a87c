/*
 * Fills a new store of online consultations with sample chats, questionnaires and history entries.
 * The first online consultation in the world becomes the rich example, and its doctor then gets a
 * second consultation that is still waiting. Chats go straight into the conversation list with
 * invented times in the past, while questionnaires and sheet changes go through the ask and change
 * methods of the store that is passed in. That store calls this code from its own constructor, so
 * the records it needs, such as visits, charges and appointment requests, must be available by
 * then.
 */
import { addDays, addHours, addMinutes, subDays, subMinutes } from "date-fns";
import { DoctorTimeStatus, IMMsgType, IMSceneType } from "../../../src/outpatient/data/online/im-codes";
import { OutpatientConsultationStatus } from "../../../src/outpatient/data/outpatient-codes";
import { PatientRegAuditStatus } from "../../../src/registration/data/registration-codes";
import { toDay } from "../../dates";
import type { Json } from "../../http";
import { newId } from "../../ids";
import { Charges } from "../charge/charges";
import { appointmentBody, billBody } from "../consultation/consultation-notices";
import { type Consultation, Consultations } from "../consultation/consultations";
import { examplePatients } from "../patients/example-patients";
import { tonguePicture } from "../patients/example-photos";
import { PatientOrders } from "../patients/patient-orders";
import type { Patient } from "../patients/patients";
import type { Member } from "../people/people";
import { Registrations } from "../registration/registrations";
import type { World } from "../world";
import { type Conversation, Conversations } from "./conversations";
import type { OnlineConsultations, PatientQuestion } from "./online-consultations";

/** Messages that the service posts are shown on the side of the person for whom it speaks. */
type Line = [side: "patient" | "doctor", msgType: IMMsgType, body: Json];

const said = (side: Line[0], text: string): Line => [side, IMMsgType.text, { text }];
/**
 * The chats share this one body object, so code that edits a message must replace its body and not
 * change it in place.
 */
const start: Line = ["doctor", IMMsgType.conversionStart, {}];
/**
 * Must be the id of an existing form, since ask throws a 404 for any other.
 */
const generalForm = "question-form-general";

/**
 * Together, these examples contain every kind of message. 李婉清 has a running consultation and two earlier ones; 吴桂芳's
 * daughter has tried the automatic answers.
 */
export function openExampleOnlineConsultations(world: World, store: OnlineConsultations): void {
  const [running] = world.store(Consultations).online;
  // Without an online consultation there is no doctor or patient to hang the examples on, so none
  // are made.
  if (!running) return;
  // The store keeps this same object, so the answers and attachments set below are seen by
  // everyone who finds the question later.
  const question = store.ask(running, generalForm);
  // Four texts for five questions: the fifth asks for a picture, which is given as an attachment
  // instead. Several choices for one question are joined with "|".
  answer(question, "咳嗽一周，夜间明显", ["咳嗽一周，夜间咽痒", "没有", "睡眠好|胃口好", "阿奇霉素片"]);
  question.attachments = [{ url: tonguePicture(world), imageWidth: 300, imageHeight: 300 }];
  // Merged into the existing sheet, so its conversation and its status stay as they were.
  store.change(running, {
    questionSheet: { id: question.id, status: 1 },
    historyConsultationSheets: [unanswered(world, running), completed(world, store, running)],
  });
  openWaiting(world, store, running.doctor!);
}

/**
 * Matches texts to questions by position: the second text, "低于38.5℃" for instance, is stored under
 * "question-form-general-2". Too few texts leave the last questions without an entry, but more
 * texts than questions would throw.
 */
function answer(question: PatientQuestion, chiefComplaint: string, answers: string[]): void {
  question.chiefComplaint = chiefComplaint;
  question.answers = Object.fromEntries(
    answers.map((text, index) => [question.formDetail.components[index]._id, text]),
  );
}

/**
 * Builds only a history entry and its chat; no consultation is opened for it. The patient's single
 * question got no reply, so the chat ends in a refund a day later.
 */
function unanswered(world: World, { doctor, order }: Consultation): Json {
  const startTime = subDays(world.now(), 9);
  const chat = openChat(world, doctor!, order!.patient, startTime, [
    start,
    said("patient", "医生您好，嗓子有点痒，需要吃药吗？"),
    ["doctor", IMMsgType.conversionTimeoutRefund, {}],
  ]);
  const finishTime = addHours(startTime, 24);
  // openChat dated the refund two minutes after the start, so it is moved to agree with the finish
  // time of the entry.
  chat.messages.at(-1)!.created = finishTime;
  return { id: newId(), conversationId: chat.id, status: OutpatientConsultationStatus.refunded, startTime, finishTime };
}

/** A consultation at the time of the patient's last visit, whose bill appears in the chat. */
function completed(world: World, store: OnlineConsultations, consultation: Consultation): Json {
  const { patient } = consultation.order!;
  // The assertions below rely on the patient having an earlier visit with an order and at least
  // one charge.
  const [visit] = world.store(Consultations).historyOf(patient);
  const bill = billBody(world.store(Charges).ofOrder(visit!.order!)[0]!);
  // The question belongs to the consultation that was passed in, because the earlier one exists
  // only as a history entry. Its message therefore carries the id of the current sheet.
  const question = store.ask(consultation, generalForm);
  // Has to come before the chat is built, because questionBody copies the status at that moment
  // and would otherwise show the form as merely sent.
  answer(question, "咽痛、咳嗽两天", ["咽痛两天，有黄痰", "低于38.5℃", "入睡困难|食欲差", "没有"]);
  const startTime = visit!.created;
  const chat = openChat(world, consultation.doctor!, patient, startTime, [
    start,
    said("patient", "嗓子疼，咳嗽两天了"),
    ["doctor", IMMsgType.questionForm, store.questionBody(question)],
    said("doctor", "看到了。您对青霉素过敏，我避开这一类开药"),
    ["doctor", IMMsgType.chargeCalculating, {}],
    ["doctor", IMMsgType.chargeInvoiceWaitPatientConfirm, { ...bill, isConfirmed: true }],
    ["doctor", IMMsgType.chargeInvoice, bill],
    ["doctor", IMMsgType.systemCustomText, { patientMsg: "支付成功，请到药房取药", doctorMsg: "患者已支付" }],
    ["doctor", IMMsgType.conversionFinish, {}],
  ]);
  // Nine messages a minute apart put the end eight minutes after the visit was created.
  const finishTime = chat.messages.at(-1)!.created;
  return { id: newId(), conversationId: chat.id, status: OutpatientConsultationStatus.finish, startTime, finishTime };
}

function openWaiting(world: World, store: OnlineConsultations, doctor: Member): void {
  const { clinic, employee } = doctor;
  // Relies on an appointment request of this patient at the doctor's own clinic; without one the
  // next line throws.
  const request = world
    .store(Registrations)
    .requestsOf(clinic)
    .find(({ order }) => order.patient.id === examplePatients.elder.id)!;
  const { patient } = request.order;
  const appointment = appointmentBody(request);
  // The spread comes first so that the new id, date and status replace those of the current
  // request. Each call thus gives a card for a separate registration.
  const earlier = (days: number, applyAuditStatus: PatientRegAuditStatus) => ({
    ...appointment,
    registrationSheetId: newId(),
    reserveDate: toDay(subDays(world.now(), days)),
    applyAuditStatus,
  });
  // Used in both chats below, so that the confirmed card and the later record show the same
  // registration.
  const kept = earlier(3, PatientRegAuditStatus.processed);
  const reports = world
    .store(Consultations)
    .historyOf(patient)
    .map((visit) => ({
      patientOrderId: visit.order!.id,
      date: visit.diagnosed,
      diagnosis: visit.sheet.medicalRecord.diagnosis,
      doctorName: visit.doctor?.employee.name,
      clinicName: visit.clinic.shortName,
    }));
  const { youhao, yueman, weifanghao } = DoctorTimeStatus;
  // Gives each status its own day, beginning tomorrow: index 0 is tomorrow and index 2 is three
  // days from now.
  const times = [youhao, yueman, weifanghao].map((status, index) => ({
    date: toDay(addDays(world.now(), index + 1)),
    timeOfDay: "上午",
    status,
  }));

  // Set five days back, so that the dates on its cards, four and three days back, still lay ahead
  // at the time of the chat.
  const before = openChat(world, doctor, patient, subDays(world.now(), 5), [
    start,
    said("patient", "想带妈妈来看看，原来约的那天来不了"),
    ["doctor", IMMsgType.regCardCancelMessage, earlier(4, PatientRegAuditStatus.refuse)],
    ["doctor", IMMsgType.regCardConfirmMessage, kept],
    ["doctor", IMMsgType.conversionFinish, {}],
  ]);
  // Ten messages at one a minute end three minutes before now. A start less than nine minutes back
  // would date some of them in the future.
  const created = subMinutes(world.now(), 12);
  const chat = openChat(world, doctor, patient, created, [
    start,
    ["doctor", IMMsgType.systemText, { text: "医生正在接诊，以下为自动回复" }],
    said("patient", "我是吴桂芳的女儿，想查一下妈妈的报告和预约，再约个复查"),
    ["doctor", IMMsgType.recentReport, { title: "最近的就诊报告", rows: reports }],
    ["doctor", IMMsgType.regRecord, { title: "您的预约记录", rows: [kept] }],
    ["doctor", IMMsgType.reg, {}],
    ["patient", IMMsgType.regProject, { title: "心电图", price: 30 }],
    ["doctor", IMMsgType.regDoctor, {}],
    ["doctor", IMMsgType.doctorTime, { doctorId: employee.id, title: `${employee.name}的出诊时间`, rows: times }],
    ["patient", IMMsgType.regCardRequestMessage, appointment],
  ]);
  const { waiting, finish } = OutpatientConsultationStatus;
  const [startTime, finishTime] = [before.messages[0]!.created, before.messages.at(-1)!.created];
  const consultationSheet = {
    id: newId(),
    conversationId: chat.id,
    doctorId: employee.id,
    status: waiting,
    startTime: created,
    historyConsultationSheets: [{ id: newId(), conversationId: before.id, status: finish, startTime, finishTime }],
  };
  const order = world.store(PatientOrders).open(clinic, patient, created);
  const sheet = { isOnline: 1, consultationSheet };
  const consultation = world.store(Consultations).open(clinic, { order, doctor, created, sheet });
  // The question needs the opened consultation, hence this second step. Nobody has answered it, so
  // its status is 0.
  store.change(consultation, { questionSheet: { id: store.ask(consultation, generalForm).id, status: 0 } });
}

/** Creates a chat with one message a minute, all of them read. */
function openChat(
  world: World,
  { clinic, employee }: Member,
  patient: Patient,
  begin: Date,
  lines: Line[],
): Conversation {
  // A message without a sender is the patient's; the simulated patient relies on this to tell the
  // two sides apart.
  const messages = lines.map(([side, msgType, body], index) => ({
    id: newId(),
    sequenceId: newId(),
    msgType,
    body,
    isRead: true,
    from: side === "doctor" ? employee : undefined,
    created: addMinutes(begin, index),
  }));
  const chat = { id: newId(), scene: IMSceneType.onlineOutpatient, clinic, patient, doctor: employee, messages };
  // The list holds the same object that is returned, so a later correction of a message's time
  // takes effect there too.
  world.store(Conversations).conversations.push(chat);
  return chat;
}
