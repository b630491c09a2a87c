import { clinicSharedPreferences } from "@/base-business/preferences";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { defaultFieldConfig } from "@/data/medical-record/default-field-config";
import { OutpatientConfig } from "@/data/medical-record/field-config";

// What a doctor has chosen for the consultation sheet, kept on the device for this clinic alone.

const kOutpatientLastConfigKey = "outpatientLastConfig";

type Sections = Record<string, object>;

/** Each under the name that it was saved with; the one in force has an empty name. */
function savedConfigs(): Map<string, Sections> {
  return new Map(JSON.parse(clinicSharedPreferences.getString(kOutpatientLastConfigKey) ?? "[]"));
}

export function savedOutpatientConfig(name: string): OutpatientConfig | undefined {
  return JsonMapper.deserialize(OutpatientConfig, savedConfigs().get(name));
}

/** Always whole: what the doctor has left open is as for a newcomer. */
export function currentOutpatientConfig(): OutpatientConfig {
  const saved = savedConfigs().get("") ?? {};
  const sections = Object.entries(defaultFieldConfig).map(([name, usual]) => [name, { ...usual, ...saved[name] }]);
  return JsonMapper.deserialize(OutpatientConfig, Object.fromEntries(sections));
}

export function saveOutpatientConfig(name: string, config: OutpatientConfig): Promise<void> {
  // the clinic's rules are read anew, and the next sheet begins with a visit of its own
  const { onlineConfig: _rules, revisit: _visit, ...chosen } = config;
  const configs = savedConfigs().set(name, chosen as Sections);
  clinicSharedPreferences.setString(kOutpatientLastConfigKey, JSON.stringify([...configs]));
  return clinicSharedPreferences.commit();
}
