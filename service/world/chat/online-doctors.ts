/*
 * Keeps in memory which state each doctor has for online consultations and when an employee first
 * read the agreement. A state is created when it is first asked for and afterwards handed out as
 * the same object, so changes that callers make to it last.
 */
import type { Member } from "../people/people";
import { isDoctor } from "../people/people";
import type { World } from "../world";

/** A doctor's state for online consultations. Times of day are "HH:mm:ss". */
export interface OnlineDoctor {
  status: 0 | 1;
  isOnlineDoctor: 1;
  autoOnlineEnable: 0 | 1;
  autoOnlineStartTime?: string | undefined;
  autoOnlineEndTime?: string | undefined;
  prescriptionUseCa: 0 | 1;
}

export class OnlineDoctors {
  /**
   * Keyed by the member object itself, so an equal copy would get a state of its own.
   */
  private readonly doctors = new Map<Member, OnlineDoctor>();
  private readonly agreementsRead = new Map<string, Date>();

  constructor(private readonly world: World) {}

  /** A doctor's state. Other employees have none. */
  of(member: Member): OnlineDoctor | undefined {
    if (!isDoctor(member)) return undefined;
    let doctor = this.doctors.get(member);
    if (!doctor) {
      doctor = { status: 0, isOnlineDoctor: 1, autoOnlineEnable: 0, prescriptionUseCa: 0 };
      this.doctors.set(member, doctor);
    }
    return doctor;
  }

  agreementRead(employeeId: string): Date | undefined {
    return this.agreementsRead.get(employeeId);
  }

  readAgreement(employeeId: string): Date {
    // Reading again keeps the first date.
    const read = this.agreementsRead.get(employeeId) ?? this.world.now();
    this.agreementsRead.set(employeeId, read);
    return read;
  }
}
