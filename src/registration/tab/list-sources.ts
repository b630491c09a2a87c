/*
 * Hides from its callers which service answers for a tab. The agent is chosen by the tab and by
 * `askRegUpgrade`, and the replies are brought to one shape: a missing list becomes an empty
 * reply, and therapy doctors get the `id` and `name` of registration doctors.
 */
import { userCenter } from "@/user-center/user-center";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationAgent, type RegistrationQuery } from "../data/registration-agent";
import { RegistrationStatus, RegistrationTabType } from "../data/registration-codes";
import { GetRegistrationListRsp, type RegistrationsDoctorListItem } from "../data/registration-replies";
import { TherapyStatus } from "../data/therapy-codes";
import { TherapyAppointmentAgent } from "../therapy/therapy-appointment-agent";

// Loads the rows of a tab. With the upgraded registration, one request serves both tabs; otherwise therapies have their
// own.

const therapyStatuses: Partial<Record<RegistrationStatus, TherapyStatus>> = {
  [RegistrationStatus.waitSign]: TherapyStatus.waitingSignIn,
  [RegistrationStatus.signed]: TherapyStatus.signed,
  [RegistrationStatus.refunded]: TherapyStatus.canceled,
};

/** The reply may be empty for a day without patients. */
export const rowsOfTab = async (type: RegistrationTabType, query: RegistrationQuery): Promise<GetRegistrationListRsp> =>
  (await askForRows(type, query)) ?? new GetRegistrationListRsp();

async function askForRows(
  type: RegistrationTabType,
  query: RegistrationQuery,
): Promise<GetRegistrationListRsp | undefined> {
  // Comes first because the quick list takes the query's status as it stands and the tab's value
  // as `registrationType`; nothing is translated on this path.
  if (await userCenter.askRegUpgrade())
    return DentistryAgent.queryQuickList({ ...query, registrationType: type as number });
  if (type === RegistrationTabType.registration) return RegistrationAgent.getRegistrationList(query);
  // The therapy service has its own codes: `waitSign` becomes `waitingSignIn`, and a status
  // without an entry in the table asks for all.
  const displayStatus = therapyStatuses[query.displayStatus as RegistrationStatus] ?? TherapyStatus.all;
  return TherapyAppointmentAgent.getTherapyPatientList({ ...query, displayStatus });
}

export async function doctorsOfTab(type: RegistrationTabType, day: Date): Promise<RegistrationsDoctorListItem[]> {
  // For the registration tab, `||` skips the question about the upgrade, as its doctors come from
  // this agent either way.
  if (type === RegistrationTabType.registration || (await userCenter.askRegUpgrade()))
    return (await RegistrationAgent.getRegistrationsDoctorList(day, type as number)).rows ?? [];
  const { rows = [] } = await TherapyAppointmentAgent.getTherapyDoctorList(day);
  return rows.map(({ doctorId = "", doctorName = "" }) => ({ id: doctorId, name: doctorName }));
}
