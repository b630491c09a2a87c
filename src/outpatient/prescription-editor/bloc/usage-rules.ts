import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { Freq } from "@/data/medicine/usage-records";
import { InfusionMedicine } from "@/data/medicine/usage-tables";
import type { InfusionPrescriptionUsage } from "@/outpatient/data/prescription/prescription-forms";

/** `text`: the name that the doctor chose, or the code that a prescription stores. */
export function freqNamed(text: string): Freq | undefined {
  const known = WesternMedicineConfigProvider.getConfig().freq.find(({ en, name }) => text === name || text === en);
  if (known) return { ...known };
  return text ? { en: text, name: text } : undefined;
}

/** Whether a medicine that is given in this way runs in at a certain speed. It may if the doctor has typed the way. */
const hasSpeed = (usage = ""): boolean =>
  /滴|泵/.test(usage) || !InfusionMedicine.usage.some(({ name }) => name === usage);

/** Gives an infusion in another way. An injection or inhalation doesn't keep the speed that was proposed for a drip. */
export function givenBy(
  usage: string | undefined,
  infusion: InfusionPrescriptionUsage,
): Partial<InfusionPrescriptionUsage> {
  if (hasSpeed(usage) === hasSpeed(infusion.usage)) return { usage };
  const { ivgtt } = WesternMedicineConfigProvider.getConfig().prescriptionInfusionDefaultValues ?? {};
  return { usage, ivgtt: hasSpeed(usage) ? ivgtt : undefined };
}
