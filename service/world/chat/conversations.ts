import { subMinutes } from "date-fns";
import {
  IMCtrlMsgEvent,
  IMMsgEvent,
  IMMsgType,
  IMSceneType,
  revokedMsgStatus,
} from "../../../src/outpatient/data/online/im-codes";
import type { Json } from "../../http";
import { newId } from "../../ids";
import type { Audience } from "../../push";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { type Patient, Patients } from "../patients/patients";
import { exampleClinics, examplePeople, type PersonKey } from "../people/example-people";
import { type Clinic, type Employee, type Member, People } from "../people/people";
import type { World } from "../world";
import { answeredChats } from "./example-chats";

export interface ChatMessage {
  id: string;
  /** undefined means the patient */
  from?: Employee | undefined;
  /** the id that the sender gave the message */
  sequenceId: string;
  msgType: IMMsgType;
  body: Json;
  created: Date;
  /** by the receiver */
  isRead: boolean;
  isRevoked?: boolean;
}

export interface Conversation {
  id: string;
  scene: IMSceneType;
  clinic: Clinic;
  patient: Patient;
  /** the doctor whom the patient consults; undefined for questions to the clinic, which all employees can answer */
  doctor?: Employee | undefined;
  /** everybody who has opened the chat */
  readers?: Set<Employee>;
  /** sorted by time; no two messages have the same time */
  messages: ChatMessage[];
}

const examples: { scene: IMSceneType; patient: PatientKey; doctor?: PersonKey; texts: string[] }[] = [
  {
    scene: IMSceneType.onlineOutpatient,
    patient: "allergic",
    doctor: "doctor",
    texts: ["林医生您好，吃了三天药，咳嗽好多了", "晚上还有点痒，需要再来复诊吗？"],
  },
  { scene: IMSceneType.patientConsultation, patient: "child", texts: ["周末可以打疫苗吗？"] },
  { scene: IMSceneType.patientConsultation, patient: "hypertensive", texts: ["我的药快吃完了", "可以请人代取吗？"] },
];

/** The chats between the clinics and their patients. */
export class Conversations {
  readonly conversations: Conversation[];

  constructor(private readonly world: World) {
    const people = world.store(People);
    this.conversations = examples.map(({ scene, patient: key, doctor, texts }) => {
      const { id, clinic: clinicKey } = examplePatients[key];
      const clinic = people.clinic(exampleClinics[clinicKey].clinicId)!;
      return {
        id: newId(),
        scene,
        clinic,
        patient: world.store(Patients).find(clinic.chainId, id)!,
        doctor: doctor && people.employee(examplePeople[doctor].id),
        messages: [
          ...(scene === IMSceneType.onlineOutpatient
            ? [startNotice(subMinutes(world.now(), 10 * texts.length + 1))]
            : []),
          ...texts.map((text, index) => ({
            id: newId(),
            sequenceId: newId(),
            msgType: IMMsgType.text,
            body: { text },
            created: subMinutes(world.now(), 10 * (texts.length - index)),
            isRead: false,
          })),
        ],
      };
    });
    for (const chat of answeredChats) this.addAnswered(chat);
  }

  private addAnswered({ patient: key, hoursAgo, lines }: (typeof answeredChats)[number]): void {
    const people = this.world.store(People);
    const clinic = people.clinic(exampleClinics[examplePatients[key].clinic].clinicId)!;
    const patient = this.world.store(Patients).find(clinic.chainId, examplePatients[key].id)!;
    this.open({ clinic }, patient).messages = lines.map((line, index) => ({
      id: newId(),
      sequenceId: newId(),
      from: typeof line === "string" ? undefined : people.employee(examplePeople[line[0]].id),
      msgType: IMMsgType.text,
      body: { text: typeof line === "string" ? line : line[1] },
      created: subMinutes(this.world.now(), 60 * hoursAgo - 3 * index),
      isRead: true,
    }));
  }

  /** Returns the clinic's general conversation with a patient. Paid consultations have conversations of their own. */
  open({ clinic }: Pick<Member, "clinic">, patient: Patient): Conversation {
    const scene = IMSceneType.patientConsultation;
    let conversation = this.conversations.find(
      (one) => one.scene === scene && one.clinic === clinic && one.patient === patient,
    );
    if (!conversation) {
      conversation = { id: newId(), scene, clinic, patient, messages: [] };
      this.conversations.push(conversation);
    }
    return conversation;
  }

  find(id: string | undefined): Conversation | undefined {
    return this.conversations.find((one) => one.id === id);
  }

  /** The conversations that an employee takes part in. */
  of({ clinic, employee }: Member, scene?: IMSceneType): Conversation[] {
    return this.conversations.filter(
      (one) =>
        one.clinic === clinic &&
        (!one.doctor || one.doctor === employee) &&
        (scene === undefined || one.scene === scene),
    );
  }

  unreadOf(member: Member, scene: IMSceneType): number {
    return this.of(member, scene).reduce((sum, conversation) => sum + unreadIn(conversation), 0);
  }

  /**
   * Adds a message and sends it to the staff, including the device that wrote it. Without `from` it comes from the
   * patient.
   */
  post(
    conversation: Conversation,
    { from, msgType, body, sequenceId = newId() }: Pick<ChatMessage, "msgType" | "body"> & Partial<ChatMessage>,
  ): ChatMessage {
    const last = conversation.messages.at(-1)?.created.getTime() ?? 0;
    const created = new Date(Math.max(this.world.now().getTime(), last + 1));
    const message = { id: newId(), from, sequenceId, msgType, body, created, isRead: false };
    conversation.messages.push(message);
    this.push(conversation, message);
    return message;
  }

  /** Sends a message to the staff again after it has changed. */
  push(conversation: Conversation, message: ChatMessage): void {
    for (const staff of staffOf(conversation))
      this.world.push.publish(IMMsgEvent, messageRecord(conversation, message), staff);
  }

  /** Notifies the staff of changes to messages, except the device that made them. */
  tell(conversation: Conversation, control: Json, exceptToken?: string): void {
    for (const staff of staffOf(conversation))
      this.world.push.publish(IMCtrlMsgEvent, control, { ...staff, ...(exceptToken && { exceptToken }) });
  }
}

/** The first message of a paid consultation: the doctor has 24 hours to answer. */
const startNotice = (created: Date): ChatMessage => ({
  id: newId(),
  sequenceId: newId(),
  msgType: IMMsgType.conversionStart,
  body: {},
  created,
  isRead: true,
});

export const unreadIn = ({ messages }: Conversation): number =>
  messages.filter(({ from, isRead, isRevoked }) => !from && !isRead && !isRevoked).length;

/**
 * The employees who get the messages: the doctor and everybody who may answer in his place, having opened the chat, or
 * the whole clinic if there is no doctor.
 */
function staffOf({ clinic: { clinicId }, doctor, readers = new Set() }: Conversation): Audience[] {
  if (!doctor) return [{ clinicId }];
  const staff = new Set([doctor, ...readers]);
  return [...staff].map(({ id: employeeId }) => ({ clinicId, employeeId }));
}

/** A message in the form in which the client's records expect it. */
export function messageRecord({ id: conversationId, patient }: Conversation, message: ChatMessage): Json {
  const { id, from, sequenceId, msgType, body, created, isRead, isRevoked } = message;
  const status = isRevoked ? revokedMsgStatus : Number(isRead) + 1;
  return {
    id,
    msgId: id,
    conversationId,
    fromUserId: (from ?? patient).id,
    sequenceId,
    msgType,
    body,
    created,
    status,
  };
}
