import type { EpidemiologicalHistoryObj, EpidemiologicalListItem } from "./record-parts";

/** added after the answers about symptoms if the patient has one */
export const alarm = "需密切关注和引导新冠肺炎排查";

const separators = /[；;,，。.]/;
const answer = /[(（]([是否有无])[)）]/;
const persons = "(?:[^；;,，。.]*患者(?:（及陪同者）)?|陪同者)?";
const suspiciousPart = new RegExp(`(${persons}可疑症状排查：)(\\S*(?:${alarm}。|[有无]）[。.;；]))`);

/** Splits a text such as "发热（无）" into label and answer. */
export function readAnswer(text: string): EpidemiologicalListItem {
  const value = answer.exec(text)?.[1];
  return value ? { label: text.replace(answer, ""), value } : { label: text };
}

const readAnswers = (text: string): EpidemiologicalListItem[] =>
  text
    .split(separators)
    .filter((piece) => piece && piece !== alarm)
    .map(readAnswer);

/** Reads the history from a single text, as older records have it. */
export function readEpidemiologicalHistory(
  stored: string | undefined,
): Required<Pick<EpidemiologicalHistoryObj, "symptomList" | "suspiciousList">> {
  const text = stored?.trim() ?? "";
  const found = suspiciousPart.exec(text);
  if (!found) return { symptomList: readAnswers(text), suspiciousList: [] };
  const [part, label = "", symptoms = ""] = found;
  const [before, after] = [text.slice(0, found.index), text.slice(found.index + part.length)];
  return {
    symptomList: [...readAnswers(before), { label, isSuspicious: true }, ...readAnswers(after)],
    suspiciousList: readAnswers(symptoms),
  };
}
