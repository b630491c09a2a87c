import { ChargeAgent } from "@/charge/data/charge-agent";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { OutpatientAgent } from "../../data/outpatient-agent";
import type { SheetDoctor, State } from "./invoice-state";

/**
 * Loads the settings on which the sheet depends. A setting that can't be loaded keeps its value, so that the visit can
 * go on.
 */
export async function loadPageConfig(state: State): Promise<void> {
  const provider = OnlinePropertyConfigProvider.instance;
  const load = async <Field extends keyof State>(field: Field, value: () => Promise<State[Field]>) => {
    const loaded = await value().catchIgnore();
    if (loaded !== undefined) state[field] = loaded;
  };
  await Promise.all([
    // whether granules are counted as herbs
    userCenter.getClinicChainBasicConfig(),
    load("outpatientConfig", async () => {
      // loaded first, because the doctor's settings include what the chain requires
      await provider.getChainBasicOutpatientSetting().catchIgnore();
      return provider.getOutpatientConfig();
    }),
    load("chargeConfig", () => provider.getChargeConfig()),
    load("pharmacyInfoConfig", () => userCenter.getInventoryChainConfig()),
    load("airPharmacyConfig", () => ClinicAgent.getAirPharmacyConfig(true)),
    load("virtualPharmacyConfig", () => ClinicAgent.getVirtualPharmacyConfig(true)),
    load("employeesMeConfig", () => ClinicAgent.getEmployeesMeConfig(true)),
    load("clinicBasicSetting", () => provider.getClinicBasicSetting()),
    load("antimicrobialDrugConfig", () => OutpatientAgent.getAntimicrobialDrugConfig()),
    load("clinicRegistrationCategories", () => RegistrationAgent.getRegistrationDoctorEnableCategories()),
    load("canSendToPatient", () => ChargeAgent.canShowChargePush()),
    load("canUseDoctorList", loadDoctors),
  ]);
}

/** The doctors who can be chosen for a sheet, with the pictures of their signatures. */
export async function loadDoctors(): Promise<SheetDoctor[]> {
  const [doctors, details] = await Promise.all([
    ClinicAgent.getClinicAllDoctorsRegfee(),
    ClinicAgent.getCurrentDoctors(true).catchIgnore(),
  ]);
  const signatures = new Map(details?.map(({ id, handSign }) => [id, handSign]));
  return doctors.map((doctor) => ({ ...doctor, handSign: signatures.get(doctor.doctorId) }));
}
