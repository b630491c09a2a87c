import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";
import { ChineseUsageItemInfo, Freq } from "@/data/medicine/usage-records";
import { WesternMedicine } from "@/data/medicine/usage-tables";

export interface UsageOption {
  name?: string | undefined;
}

/** The option for a value that isn't in the list: the user types it. */
export const otherOption = "其他";

export function namedOption(name: string): ChineseUsageItemInfo {
  return Object.assign(new ChineseUsageItemInfo(), { name });
}

/** Makes new records each time, because a prescription changes its own in place. */
export function optionsOf<T extends UsageOption>(Option: RecordClass<T>, entries: readonly object[]): T[] {
  return entries.map((entry) => JsonMapper.deserialize(Option, entry));
}

export const westernFrequencies = () => optionsOf(Freq, WesternMedicine.freq);
