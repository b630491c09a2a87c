import { PatientSource } from "@/data/patient/patient";
import { PatientSourceTypeSelectDialog } from "@/outpatient/patient-edit/patient-source-type-select-dialog";
import type { PatientSourceNode } from "@/user-center/clinic-settings-agent";
import { RegistrationAgent } from "../data/registration-agent";
import type { RegistrationVisitSource } from "../data/visit-source";

/** How the patient found the clinic: an entry of the clinic's list, and the person who recommended it. */
export interface VisitSourceBaseInfo {
  visitSourceId?: string | undefined;
  visitSourceName?: string | undefined;
  visitSourceFrom?: string | undefined;
  visitSourceFromName?: string | undefined;
}

const below = ({ children = [] }: RegistrationVisitSource): RegistrationVisitSource[] =>
  children.flatMap((child) => [child, ...below(child)]);

/** The entries that can be chosen, which are those without others below them. */
const choicesOf = (source: RegistrationVisitSource): PatientSourceNode[] =>
  below(source).flatMap(({ id = "", name = "", hasSubType }) => (hasSubType ? [] : { id, name }));

/** Answers with all four members, which are empty if the user chose none; undefined if the dialog was closed. */
export async function chooseVisitSource(chosen: VisitSourceBaseInfo): Promise<VisitSourceBaseInfo | undefined> {
  let tree: RegistrationVisitSource[] = [];
  const load = async () => {
    tree = await RegistrationAgent.getPatientOrdersVisitSourceList();
    return tree.map((source) => ({ id: source.id ?? "", name: source.name ?? "", children: choicesOf(source) }));
  };
  const { visitSourceId: id, visitSourceName: name, visitSourceFrom, visitSourceFromName: sourceFromName } = chosen;
  const current = Object.assign(new PatientSource(), { id, name, sourceFrom: visitSourceFrom, sourceFromName });
  const source = await PatientSourceTypeSelectDialog.show(id ? current : undefined, load);
  if (!source) return undefined;
  const node = tree.flatMap(below).find((one) => one.id === source.sourceFrom);
  if (node) return { visitSourceId: node.id, visitSourceName: node.name, visitSourceFrom: "", visitSourceFromName: "" };
  return {
    visitSourceId: source.id ?? "",
    visitSourceName: source.id ? source.name : "",
    visitSourceFrom: source.sourceFrom ?? "",
    visitSourceFromName: source.sourceFromName ?? "",
  };
}

/** Adds the name of the source, which may be missing on registrations. */
export async function formatVisitSource(source: VisitSourceBaseInfo): Promise<VisitSourceBaseInfo> {
  if (!source.visitSourceId || source.visitSourceName) return source;
  const tree = await RegistrationAgent.getPatientOrdersVisitSourceList();
  const node = tree.flatMap((one) => [one, ...below(one)]).find(({ id }) => id === source.visitSourceId);
  return { ...source, visitSourceName: node?.name };
}
