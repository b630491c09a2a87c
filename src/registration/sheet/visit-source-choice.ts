import { PatientSource } from "@/data/patient/patient";
import { PatientSourceTypeSelectDialog } from "@/outpatient/patient-edit/patient-source-type-select-dialog";
import { SourceType } from "@/outpatient/patient-edit/patient-source-type-select-dialog-bloc";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { PatientSourceNode } from "@/user-center/clinic-settings-agent";
import { RegistrationAgent } from "../data/registration-agent";
import type { RegistrationVisitSource } from "../data/visit-source";

/** How the patient came to the clinic: a node of its tree, and the person who has sent him. */
export interface VisitSourceBaseInfo {
  visitSourceId?: string | undefined;
  visitSourceName?: string | undefined;
  visitSourceFrom?: string | undefined;
  visitSourceFromName?: string | undefined;
}

const below = ({ children = [] }: RegistrationVisitSource): RegistrationVisitSource[] =>
  children.flatMap((child) => [child, ...below(child)]);

/** Only the last nodes can be chosen. */
const choicesOf = (source: RegistrationVisitSource): PatientSourceNode[] =>
  below(source).flatMap(({ id = "", name = "", hasSubType }) => (hasSubType ? [] : { id, name }));

/** The people behind such a source aren't in the tree. */
async function peopleOf(name: string | undefined): Promise<PatientSourceNode[]> {
  if (name !== SourceType.DOCTOR_ADVISE && name !== SourceType.DOCTOR_GUIDE_ADVISE) return [];
  const isDoctor = name === SourceType.DOCTOR_ADVISE;
  const rows = await (isDoctor ? ClinicAgent.getCurrentDoctors(true) : ClinicAgent.getClinicEmployeesSimpleInfo(true));
  return rows.map(({ id, name: person, namePy, namePyFirst }) => ({
    ...{ id: id ?? "", name: person ?? "" },
    ...(namePy && { namePy }),
    ...(namePyFirst && { namePyFirst }),
  }));
}

/** Answers all four members, empty where the user wants none; nothing when he has chosen nothing. */
export async function chooseVisitSource(chosen: VisitSourceBaseInfo): Promise<VisitSourceBaseInfo | undefined> {
  let tree: RegistrationVisitSource[] = [];
  const load = async () => {
    tree = await RegistrationAgent.getPatientOrdersVisitSourceList();
    return Promise.all(
      tree.map(async (source) => {
        const choices = choicesOf(source);
        const children = choices.length > 0 ? choices : await peopleOf(source.name);
        return { id: source.id ?? "", name: source.name ?? "", children };
      }),
    );
  };
  const { visitSourceId: id, visitSourceName: name, visitSourceFrom, visitSourceFromName: sourceFromName } = chosen;
  const current = Object.assign(new PatientSource(), { id, name, sourceFrom: visitSourceFrom, sourceFromName });
  const source = await PatientSourceTypeSelectDialog.show(id ? current : undefined, load);
  if (!source) return undefined;
  const node = tree.flatMap(below).find((one) => one.id === source.sourceFrom);
  if (node) return { visitSourceId: node.id, visitSourceName: node.name, visitSourceFrom: "", visitSourceFromName: "" };
  return {
    ...{ visitSourceId: source.id ?? "", visitSourceName: source.id ? source.name : "" },
    ...{ visitSourceFrom: source.sourceFrom ?? "", visitSourceFromName: source.sourceFromName ?? "" },
  };
}

/** Completes the source's name, which registrations may lack. */
export async function formatVisitSource(source: VisitSourceBaseInfo): Promise<VisitSourceBaseInfo> {
  if (!source.visitSourceId || source.visitSourceName) return source;
  const tree = await RegistrationAgent.getPatientOrdersVisitSourceList();
  const node = tree.flatMap((one) => [one, ...below(one)]).find(({ id }) => id === source.visitSourceId);
  return { ...source, visitSourceName: node?.name };
}
