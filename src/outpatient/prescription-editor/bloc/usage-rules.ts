import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { Freq } from "@/data/medicine/usage-records";
import { InfusionMedicine } from "@/data/medicine/usage-tables";

/** `text`: the name that the doctor chose, or the code that a prescription stores. */
export function freqNamed(text: string): Freq | undefined {
  const known = WesternMedicineConfigProvider.getConfig().freq.find(({ en, name }) => text === name || text === en);
  if (known) return { ...known };
  return text ? { en: text, name: text } : undefined;
}

/** Whether a medicine that is given in this way runs in at a certain speed. It may if the doctor has typed the way. */
export const hasSpeed = (usage = ""): boolean =>
  /滴|泵/.test(usage) || !InfusionMedicine.usage.some(({ name }) => name === usage);
