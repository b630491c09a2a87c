import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { DentistryAgent } from "../data/dentistry-agent";
import type { DoctorShiftsWithTime } from "../data/schedule-records";
import type { AvailableOrderNo } from "../sheet/order-numbers";
import { RegisterTimeDialog } from "../sheet/register-time-dialog";

/** What was chosen from the doctors' shifts. */
export interface ChosenShift {
  doctor: DoctorShiftsWithTime;
  result: AvailableOrderNo;
}

const request = new OneRequest();

export class DoctorShiftTimeDialog {
  /** Lets a place of the doctor's working day be chosen. Days that are full or over have none. */
  static async show(doctor: DoctorShiftsWithTime): Promise<ChosenShift | undefined> {
    const { canReserve, restCountToday, doctorName = "", workingDate, scheduleIntervals = [] } = doctor;
    if (!canReserve || !restCountToday || !workingDate) return undefined;
    try {
      const config = await request.run("正在查询", () => DentistryAgent.queryDentistryRegistrationConfig());
      if (!config) return undefined;
      const result = await RegisterTimeDialog.show({
        ...{ title: doctorName, date: workingDate, intervals: scheduleIntervals, orderNo: undefined },
        isAccuratePart: config.isAccuratePart,
        isSignInGetOrderNo: config.isSignInGetOrderNo,
      });
      return result && { doctor, result };
    } catch (error) {
      void showConfirmDialog("提示", errorSummary(error));
      return undefined;
    }
  }
}
