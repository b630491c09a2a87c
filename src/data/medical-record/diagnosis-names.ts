import { StringUtils } from "@/base-ui/utils/string-utils";
import type { DiagnosisInfo } from "./record-parts";

/** Marks that doctors put between names. */
export const anySeparator = /[,，、;；\n]/;

/**
 * Converts a text of diagnosis names to records. Names in `known` keep their code, and may contain the marks that end
 * others; newly typed ones have no code yet.
 */
export function diagnosesOf(names: string, known: readonly DiagnosisInfo[]): DiagnosisInfo[] {
  const isEnded = (rest: string) => !rest.trim() || anySeparator.test(rest.trimStart()[0]!);
  const longestFirst = known.filter(({ name }) => name).sort((a, b) => b.name!.length - a.name!.length);
  const diagnoses: DiagnosisInfo[] = [];
  for (let rest = names.trim(); rest; ) {
    const listed = longestFirst.find(({ name }) => rest.startsWith(name!) && isEnded(rest.slice(name!.length)));
    const name = listed?.name ?? rest.split(anySeparator, 1)[0]!;
    if (name.trim()) diagnoses.push(listed ?? { name: name.trim(), code: "", type: 0, hint: "" });
    rest = rest.slice(name.length + 1).trim();
  }
  return diagnoses;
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
