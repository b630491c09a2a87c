/** A doctor's state for online consultations. */
export class GetOnlineDoctorStatusRsp {
  /** 1: on line */
  status?: number;
  /** 1: consults online at all */
  isOnlineDoctor?: number;
}
