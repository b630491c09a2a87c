import { DentistryRemarkInputPage } from "../sheet/dentistry-remark-input-page";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";

/** Clinics that book by order numbers keep their phrases for therapies apart. */
export class TherapyRemarkInputPage extends DentistryRemarkInputPage {
  protected override queryRemarkTemplate() {
    return TherapyAppointmentAgent.getTherapyRegistrationRemarkList();
  }
}
