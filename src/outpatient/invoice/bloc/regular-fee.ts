import { RegistrationAgent } from "@/registration/data/registration-agent";
import { RegistrationCategory } from "@/registration/data/registration-codes";
import { visitFee } from "../../doctor-picker/visit-fee";
import { _EventUpdateRegistrationFee } from "./invoice-events";
import type { OpenVisit } from "./open-visit";

/** Without a registration the fee follows the doctor, the patient and the kind of visit. */
export class RegularFee {
  /** counts the questions for the fee: only the last answer holds */
  private turn = 0;
  /** Whether the fee hasn't come, or couldn't be asked for. */
  private isOpen = false;

  constructor(private readonly visit: OpenVisit) {}

  /** Call it when somebody has set the fee. */
  settled(): void {
    this.isOpen = false;
  }

  /** Changes the fee, if it may be changed now. */
  request(fee: number | undefined): void {
    if (this.visit.canEditOrders && fee !== this.visit.sheet.registrationFee)
      this.visit.request(new _EventUpdateRegistrationFee(fee));
  }

  async take(): Promise<void> {
    const { state, sheet } = this.visit;
    const { doctorId, departmentId, revisitStatus, patient, created: day } = sheet;
    if (!state.isWalkIn || !doctorId || !patient?.name) return;
    const turn = ++this.turn;
    this.isOpen = true;
    const [history] = await Promise.all([
      patient.id
        ? RegistrationAgent.getOutpatientRevisitStatus({ patientId: patient.id, doctorId }).catchIgnore()
        : undefined,
      loadCategories(this.visit),
    ]);
    const { registrationCategory, doctorRegistrationCategories } = state;
    const asked = { doctorId, departmentId, revisitStatus, registrationCategory, day, history };
    const fee = await visitFee(asked, doctorRegistrationCategories);
    if (turn !== this.turn || fee === undefined) return;
    this.settled();
    this.request(fee);
  }

  /** Call it before the visit ends: without the fee, the patient would pay none. An agreed total includes it. */
  async complete(): Promise<void> {
    if (this.isOpen && this.visit.sheet.expectedTotalPrice == null)
      await this.visit.slowStep.run("正在核算费用", () => this.take());
  }
}

/** Loads the registration categories of the sheet's doctor. If that fails, the clinic's are used. */
export async function loadCategories(visit: OpenVisit): Promise<void> {
  const { state } = visit;
  const { doctorId, departmentId } = visit.sheet;
  if (!state.isWalkIn || !doctorId) return;
  const categories = await RegistrationAgent.getRegistrationDoctorEnableCategories({
    doctorId,
    departmentId,
  }).catchIgnore();
  if (visit.sheet.doctorId !== doctorId || visit.sheet.departmentId !== departmentId) return;
  state.doctorRegistrationCategories = categories;
  const { offeredCategories, registrationCategory } = state;
  if (!offeredCategories.includes(registrationCategory))
    state.registrationCategory = offeredCategories[0] ?? RegistrationCategory.ordinary;
  visit.update();
}
