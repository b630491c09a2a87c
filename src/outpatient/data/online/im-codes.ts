// Shared with the service, so this file imports nothing.

/** What a conversation with a patient is about. */
export enum IMSceneType {
  /** a paid consultation */
  onlineOutpatient = 1,
  /** questions to the clinic, before and after a visit */
  patientConsultation = 2,
}

/** A new chat message, on the push channel. */
export const IMMsgEvent = "IMMsgEvent";
/** What happened to messages: an `IMCtrlMessage`. */
export const IMCtrlMsgEvent = "IMCtrlMsgEvent";

export enum IMCtrlMessageType {
  received = 0,
  read = 1,
  /** the whole conversation */
  allRead = 2,
  /** withdrawn by its sender */
  revoke = 3,
}

/** The kind of a message. Its `body` depends on it. */
export enum IMMsgType {
  text = 1,
  image = 2,
  audio = 3,

  /** A consultation waits for the doctor's answer. */
  conversionStart = 10,
  conversionFinish = 11,
  /** The doctor didn't answer in time. */
  conversionTimeoutRefund = 12,
  systemText = 13,
  /** with a text for each side */
  systemCustomText = 14,

  questionForm = 20,
  chargeCalculating = 21,
  chargeInvoice = 22,
  chargeInvoiceWaitPatientConfirm = 23,

  doctorTime = 30,
  recentReport = 31,
  regRecord = 32,
  regProject = 33,
  regCardRequestMessage = 34,
  regCardConfirmMessage = 35,
  regCardCancelMessage = 36,
  /** The service asks what the patient wants to book, and with which doctor. */
  reg = 37,
  regDoctor = 38,
}

export enum QuestionStatus {
  sent = 0,
  filled = 1,
}

export enum DoctorTimeStatus {
  /** can be booked */
  youhao = 0,
  /** fully booked */
  yueman = 1,
  wuhao = 2,
  /** not released yet */
  weifanghao = 3,
  /** consultations are over */
  wanzhen = 4,
  /** no shift */
  weipaiban = 5,
}

/** `status` of a message that its sender has withdrawn. */
export const revokedMsgStatus = 3;

/** Who takes part in a chat. Whoever is no patient is staff. */
export enum UserType {
  doctor = 0,
  patient = 1,
}

/** The chats that a set of ready-made replies is for. */
export enum CommonReplyMsgType {
  patientConsultation = 0,
  onlineConsultation = 1,
}

export enum CommonReplyCategoryType {
  common = 2000,
  condition = 2001,
  prescription = 2002,
  recovery = 2003,
  /** sent by the service itself */
  auto = 2004,
}

/** Why a message is reported. */
export const ViolationsRulesOptions = [
  { value: 1, label: "垃圾广告" },
  { value: 2, label: "辱骂骚扰" },
  { value: 3, label: "色情低俗" },
  { value: 4, label: "涉嫌诈骗" },
  { value: 5, label: "违法违规" },
  { value: 6, label: "其他" },
];
