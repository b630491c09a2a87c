import { maxGroupId } from "@/charge/data/charge-codes";
import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { Freq } from "@/data/medicine/usage-records";
import type { MedicineAddGroup, MedicineUsage } from "../../data/medicine-usage-params";

/** An empty field holds nothing, and so does a 0. */
export const typed = (value: number | ""): number | undefined => value || undefined;

/** `text`: the name that the doctor chose, or the code that a prescription stores. */
export function freqNamed(text: string): Freq | undefined {
  const known = WesternMedicineConfigProvider.getConfig().freq.find(({ en, name }) => text === name || text === en);
  if (known) return { ...known };
  return text ? { en: text, name: text } : undefined;
}

/** What comes into a group is taken in the way of the others; an infusion runs in as a whole. */
export function takeUsageOf(group: MedicineAddGroup, target: MedicineUsage): void {
  const { groupId, infusionPrescriptionUsage: infusion, selectedMedicines, inputUsages } = group;
  if (infusion) {
    const { usage: name, freq = "", days } = infusion;
    Object.assign(target, { usage: { name }, freq: freqNamed(freq), days });
  } else if (groupId !== maxGroupId && selectedMedicines[0]) {
    const { usage, freq } = inputUsages.get(selectedMedicines[0]) ?? {};
    Object.assign(target, { usage: usage && { ...usage }, freq: freq && { ...freq } });
  }
}
