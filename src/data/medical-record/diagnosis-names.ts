import { StringUtils } from "@/base-ui/utils/string-utils";
import type { DiagnosisInfo } from "./record-parts";

/** The names of a text as the coded diagnoses that they were; what was typed anew has no code yet. */
export function diagnosesOf(names: string, known: readonly DiagnosisInfo[]): DiagnosisInfo[] {
  return names
    .split(StringUtils.specialComma)
    .filter(Boolean)
    .map((name) => known.find((diagnosis) => diagnosis.name === name) ?? { name, code: "", type: 0, hint: "" });
}

export const diagnosisNames = (diagnoses: readonly DiagnosisInfo[]): string =>
  diagnoses
    .map(({ name }) => name)
    .filter(Boolean)
    .join(StringUtils.specialComma);

/** Adds a diagnosis. One with the same name or code gives way to it. */
export function addDiagnosis(diagnoses: readonly DiagnosisInfo[], added: DiagnosisInfo): DiagnosisInfo[] {
  const position = diagnoses.findIndex(({ name, code }) => name === added.name || (!!code && code === added.code));
  return position < 0 ? [...diagnoses, added] : diagnoses.with(position, added);
}
