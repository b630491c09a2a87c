/*
 * Fills the world with a fixed set of patient messages and counts the unread ones for an employee.
 * The constructor turns the example keys into the clinic, patient and employee objects that the
 * other stores of the same world hold, and unreadOf later compares against those objects by
 * identity.
 */
import { subMinutes } from "date-fns";
import { IMSceneType } from "../../src/outpatient/data/im-codes";
import { newId } from "../ids";
import { examplePatients, type PatientKey } from "./example-patients";
import { exampleClinics, examplePeople, type PersonKey } from "./example-people";
import { type Patient, Patients } from "./patients";
import { type Clinic, type Employee, type Member, People } from "./people";
import type { World } from "./world";

interface ChatMessage {
  id: string;
  /** nothing: the patient */
  from?: Employee;
  text: string;
  created: Date;
  isRead: boolean;
}

export interface Conversation {
  id: string;
  scene: IMSceneType;
  clinic: Clinic;
  patient: Patient;
  /** who consults; questions to the clinic are everybody's */
  doctor?: Employee | undefined;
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

/** What patients write to the clinics, and what of it nobody has read yet. */
export class Conversations {
  readonly conversations: Conversation[];

  constructor(world: World) {
    const people = world.store(People);
    // The lookups marked with an exclamation mark rely on the example clinics and patients being
    // present in their stores. An example that names no doctor keeps doctor undefined, which
    // unreadOf reads as addressed to the whole clinic.
    this.conversations = examples.map(({ scene, patient: key, doctor, texts }) => {
      const { id, clinic: clinicKey } = examplePatients[key];
      const clinic = people.clinic(exampleClinics[clinicKey].clinicId)!;
      // Messages lie ten minutes apart, oldest first, and end ten minutes before now: of two texts
      // the first is 20 minutes old and the second 10.
      return {
        id: newId(),
        scene,
        clinic,
        patient: world.store(Patients).find(clinic.chainId, id)!,
        doctor: doctor && people.employee(examplePeople[doctor].id),
        messages: texts.map((text, index) => ({
          id: newId(),
          text,
          created: subMinutes(world.now(), 10 * (texts.length - index)),
          isRead: false,
        })),
      };
    });
  }

  /**
   * Counts messages, not conversations, so a consultation with two unread texts adds 2. The member
   * must carry the same clinic and employee objects that People hands out; an equal copy would
   * match nothing.
   */
  unreadOf({ clinic, employee }: Member, scene: IMSceneType): number {
    return this.conversations
      .filter((one) => one.scene === scene && one.clinic === clinic && (!one.doctor || one.doctor === employee))
      .flatMap(({ messages }) => messages)
      .filter(({ from, isRead }) => !from && !isRead).length;
  }
}
