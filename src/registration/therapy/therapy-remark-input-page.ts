import { DentistryRemarkInputPage } from "../sheet/dentistry-remark-input-page";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";

/** The remark of a therapy in clinics that use order numbers, which have separate phrases for therapies. */
export class TherapyRemarkInputPage extends DentistryRemarkInputPage {
  protected override queryRemarkTemplate() {
    return TherapyAppointmentAgent.getTherapyRegistrationRemarkList();
  }
}
