// The service imports this file too, so it must not import anything.

/** The purpose of a conversation with a patient. */
export enum IMSceneType {
  /** a paid consultation */
  onlineOutpatient = 1,
  /** questions to the clinic before or after a visit */
  patientConsultation = 2,
}

/** The push event for a new chat message. */
export const IMMsgEvent = "IMMsgEvent";
/** The push event for a change to messages; it contains an `IMCtrlMessage`. */
export const IMCtrlMsgEvent = "IMCtrlMsgEvent";

export enum IMCtrlMessageType {
  received = 0,
  read = 1,
  /** all messages of the conversation were read */
  allRead = 2,
  /** withdrawn by the sender */
  revoke = 3,
}

/** The type of a message, which decides what its `body` contains. */
export enum IMMsgType {
  text = 1,
  image = 2,
  audio = 3,

  /** A consultation is waiting for the doctor's answer. */
  conversionStart = 10,
  conversionFinish = 11,
  /** The fee was refunded because the doctor didn't answer in time. */
  conversionTimeoutRefund = 12,
  systemText = 13,
  /** has separate texts for patient and staff */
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
  /** Booking by chat: the service asks what and with which doctor the patient wants to book. */
  reg = 37,
  regDoctor = 38,
}

export enum QuestionStatus {
  sent = 0,
  filled = 1,
}

export enum DoctorTimeStatus {
  /** places are available */
  youhao = 0,
  /** fully booked */
  yueman = 1,
  wuhao = 2,
  /** can't be booked yet */
  weifanghao = 3,
  /** consultations have ended for the day */
  wanzhen = 4,
  /** the doctor isn't on duty */
  weipaiban = 5,
}

/** `status` of a message that was withdrawn. */
export const revokedMsgStatus = 3;

/** The type of a participant in a chat. All but patients are staff. */
export enum UserType {
  doctor = 0,
  patient = 1,
}

/** The type of chat in which a set of prepared replies can be used. */
export enum CommonReplyMsgType {
  patientConsultation = 0,
  onlineConsultation = 1,
}

export enum CommonReplyCategoryType {
  common = 2000,
  condition = 2001,
  prescription = 2002,
  recovery = 2003,
  /** sent automatically by the service */
  auto = 2004,
}

/** The reasons for reporting a message. */
export const ViolationsRulesOptions = [
  { value: 1, label: "垃圾广告" },
  { value: 2, label: "辱骂骚扰" },
  { value: 3, label: "色情低俗" },
  { value: 4, label: "涉嫌诈骗" },
  { value: 5, label: "违法违规" },
  { value: 6, label: "其他" },
];
