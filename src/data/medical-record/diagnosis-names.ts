import { StringUtils } from "@/base-ui/utils/string-utils";
import type { DiagnosisInfo } from "./record-parts";

/** Converts a text of diagnosis names to records. Names in `known` keep their code; newly typed ones have none yet. */
export function diagnosesOf(names: string, known: readonly DiagnosisInfo[]): DiagnosisInfo[] {
  return names
    .split(StringUtils.specialComma)
    .map((name) => name.trim())
    .filter(Boolean)
    .map((name) => known.find((diagnosis) => diagnosis.name === name) ?? { name, code: "", type: 0, hint: "" });
}

export const diagnosisNames = (diagnoses: readonly DiagnosisInfo[]): string =>
  diagnoses
    .map(({ name }) => name)
    .filter(Boolean)
    .join(StringUtils.specialComma);

/** Adds a diagnosis, replacing one with the same name or code. */
export function addDiagnosis(diagnoses: readonly DiagnosisInfo[], added: DiagnosisInfo): DiagnosisInfo[] {
  const position = diagnoses.findIndex(({ name, code }) => name === added.name || (!!code && code === added.code));
  return position < 0 ? [...diagnoses, added] : diagnoses.with(position, added);
}
