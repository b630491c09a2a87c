import type { QuorinConfig } from "@/data/settings/api-mix-service";
import type { GetClinicBasicSetting } from "@/data/settings/config-records";
import { isNotZero } from "@/data/settings/switches";
import type { Clinic, ClinicEmployee } from "@/user-center/clinic";
import type { DoctorDetailInfo } from "@/user-center/staff-records";

export class State {
  clinic: Clinic | undefined;
  clinicEmployee: ClinicEmployee | undefined;
  /** the settings of the clinic's online service for patients */
  mcConfig: QuorinConfig | undefined;
  doctorDetailInfo: DoctorDetailInfo | undefined;
  canShowDoctorShare = false;

  unReadOutpatientMsg = 0;
  stockCheckTask = 0;
  unReadRevisitMsg = 0;
  inventoryTodoCount: number | undefined;
  regUnAuditMsgCount = 0;

  clinicBasicSetting: GetClinicBasicSetting | undefined;
  /** Whether the clinic has an online shop with statistics. */
  isShowOrderCloud = false;

  get isOpenQuickDiagnosis(): boolean {
    return isNotZero(this.clinicBasicSetting?.outpatient?.settings?.quickDiagnosis, 1);
  }

  /** Whether goods can be sold without a consultation. */
  get isOpenDirectSale(): boolean {
    return this.clinicBasicSetting?.charge?.directSaleEnable === 1;
  }

  /** Whether a request has failed without network, so that numbers may be outdated. */
  isOffline = false;

  clone(): State {
    return Object.assign(new State(), this);
  }

  static fromState<S extends State>(this: new () => S, state: State): S {
    return Object.assign(new this(), state);
  }
}

// states that tell which data was just loaded
export class HomeDataFetchedState extends State {}
export class UnReadOutpatientMsgFetchState extends State {}
export class UnReadRevisitMsgFetchState extends State {}
export class TodoInventoryFetchState extends State {}
