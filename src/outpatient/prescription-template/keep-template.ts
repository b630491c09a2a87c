/*
 * Stores a prescription or treatment template and copes with a reply that never arrives. The
 * request runs the storing and is also given a check, which reads the folder back and compares
 * names and contents. Both the storing and the catalogue choose their service by whether the
 * clinic is a normal hospital, so the check looks where the template was sent.
 */
import type { SureRequest } from "@/base-ui/toast/sure-request";
import { userCenter } from "@/user-center/user-center";
import { OutpatientAgent } from "../data/outpatient-agent";
import {
  type OutpatientTemplateType,
  PrescriptionTemplate,
  type PrescriptionTemplateCategory,
} from "../data/prescription/prescription-templates";
import { HospitalCatalogueAgent } from "../data/reference/hospital-catalogue-agent";
import { formsOf, linesOfForm } from "../utils/sheet-forms";
import { templateCatalogue } from "./template-catalogue";

interface Place {
  type: OutpatientTemplateType;
  category: PrescriptionTemplateCategory;
  /** the folder; without it, the template is at the top */
  parentId?: string | undefined;
}

/** Stores a new template once, also when its reply gets lost. Answers nothing while another one is being stored. */
export function keepTemplate(
  request: SureRequest,
  template: PrescriptionTemplate,
  place: Place,
): Promise<true | undefined> {
  return request.once<true>(
    "正在保存",
    async () => {
      await store(template, place);
      return true;
    },
    () => isStored(template, place),
  );
}

/**
 * A clinic's service takes the content as fields of the entry. A hospital's takes it as a template
 * in `file`, next to the owner and isFolder 0. A missing parentId is left out instead of being
 * sent as undefined.
 */
function store(template: PrescriptionTemplate, { type, category, parentId }: Place): Promise<unknown> {
  const { name = "", effect = "", majorDisease = "", detail } = template;
  const entry = { name, category, ...(parentId && { parentId }) };
  if (!userCenter.clinic?.isNormalHospital)
    return OutpatientAgent.saveTemplate(type, { ...entry, effect, majorDisease, ...(detail && { detail }) });
  const file = Object.assign(new PrescriptionTemplate(), { effect, majorDisease, detail });
  const owner = { ownerId: userCenter.employee?.id ?? "", ownerType: category };
  return HospitalCatalogueAgent.saveTemplate({ ...entry, ...owner, type, isFolder: 0, file });
}

/** Whether the folder already has the same template with the same name. */
async function isStored(
  template: PrescriptionTemplate,
  { type, category, parentId }: Place,
): Promise<true | undefined> {
  const catalogue = templateCatalogue(type);
  for (const { id, name, isFolder } of await catalogue.list(category, parentId)) {
    // Loading costs a request per entry, so folders and other names are passed over first.
    if (!id || isFolder === 1 || name !== template.name) continue;
    const stored = await catalogue.load(id);
    if (stored && contentOf(stored) === contentOf(template)) return true;
  }
  return undefined;
}

/**
 * Turns the compared parts into one text, so that two templates can be compared with ===. The
 * order of the lines counts. A missing unit and a null one come out the same, because JSON writes
 * both as null inside an array.
 */
function contentOf({ effect = "", majorDisease = "", detail }: PrescriptionTemplate): string {
  const lines = detail ? formsOf(detail).flatMap(linesOfForm) : [];
  const orders = lines.map(({ goodsInfo, unit, unitCount, dosage }) => [
    goodsInfo?.displayName,
    unit,
    unitCount,
    dosage,
  ]);
  return JSON.stringify([effect, majorDisease, orders]);
}
