import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { Freq } from "@/data/medicine/usage-records";

/** `text`: the name that the doctor chose, or the code that a prescription stores. */
export function freqNamed(text: string): Freq | undefined {
  const known = WesternMedicineConfigProvider.getConfig().freq.find(({ en, name }) => text === name || text === en);
  if (known) return { ...known };
  return text ? { en: text, name: text } : undefined;
}
