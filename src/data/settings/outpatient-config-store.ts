import { clinicSharedPreferences } from "@/base-business/preferences";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { defaultFieldConfig } from "@/data/medical-record/default-field-config";
import { OutpatientConfig } from "@/data/medical-record/field-config";

// Stores a doctor's choices for the consultation sheet, on the device and for this clinic only.

const kOutpatientLastConfigKey = "outpatientLastConfig";

type Sections = Record<string, object>;

/** The stored settings by name. Those in use have an empty name. */
function savedConfigs(): Map<string, Sections> {
  return new Map(JSON.parse(clinicSharedPreferences.getString(kOutpatientLastConfigKey) ?? "[]"));
}

export function savedOutpatientConfig(name: string): OutpatientConfig | undefined {
  return JsonMapper.deserialize(OutpatientConfig, savedConfigs().get(name));
}

/** The settings in use, always complete: defaults are added for what the doctor hasn't chosen. */
export function currentOutpatientConfig(): OutpatientConfig {
  const saved = savedConfigs().get("") ?? {};
  const sections = Object.entries(defaultFieldConfig).map(([name, usual]) => [name, { ...usual, ...saved[name] }]);
  return JsonMapper.deserialize(OutpatientConfig, Object.fromEntries(sections));
}

export function saveOutpatientConfig(name: string, config: OutpatientConfig): Promise<void> {
  // don't store the clinic's rules, which are loaded each time, nor `revisit`, which belongs to a single visit
  const { onlineConfig: _rules, revisit: _visit, ...chosen } = config;
  const configs = savedConfigs().set(name, chosen as Sections);
  clinicSharedPreferences.setString(kOutpatientLastConfigKey, JSON.stringify([...configs]));
  return clinicSharedPreferences.commit();
}
