/*
 * Fills the editor's state in place with the settings it depends on. Two values are written at
 * once; the others are requested together and assigned in one step when the slowest call has
 * answered, so until then those fields keep what they had. The narrowed parameter type keeps the
 * function from touching other parts of the state.
 */
import { sharedPreferences } from "@/base-business/preferences";
import { currentBargainer } from "@/charge/data/current-bargainer";
import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { CHINESE_ARRANGEMENT } from "../../data/outpatient-constants";
import type { State } from "./editor-state";

type EditorConfig = Pick<
  State,
  | "arrangement"
  | "westernMedicineConfig"
  | "pharmacyInfoConfig"
  | "airPharmacyConfig"
  | "virtualPharmacyConfig"
  | "employeesMeConfig"
  | "bargainer"
  | "usageConfig"
>;

/**
 * Loads the settings on which the editor depends. A setting that can't be loaded is left out, so that the doctor can go
 * on.
 */
export async function loadConfig(state: EditorConfig): Promise<void> {
  // Just the number 1 gives false; 0, undefined or another result gives true.
  state.arrangement = sharedPreferences.getInt(CHINESE_ARRANGEMENT) !== 1;
  state.westernMedicineConfig = WesternMedicineConfigProvider.getConfig();
  // Results are matched by position, so targets and calls must stay in the same order. The seventh
  // result has no target and is merely awaited.
  [
    state.pharmacyInfoConfig,
    state.airPharmacyConfig,
    state.virtualPharmacyConfig,
    state.employeesMeConfig,
    state.bargainer,
    state.usageConfig,
  ] = await Promise.all([
    userCenter.getInventoryChainConfig().catchIgnore(),
    ClinicAgent.getAirPharmacyConfig(true).catchIgnore(),
    ClinicAgent.getVirtualPharmacyConfig(true).catchIgnore(),
    ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
    currentBargainer().catchIgnore(),
    OutpatientAgent.getUsageConfig(),
    // whether granules are counted as herbs
    userCenter.getClinicChainBasicConfig(),
  ]);
}
