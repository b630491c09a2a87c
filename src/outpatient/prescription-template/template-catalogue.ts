import { OutpatientAgent } from "../data/outpatient-agent";
import {
  type HospitalPrescriptionTemplate,
  type OutpatientTemplateType,
  type PrescriptionTemplate,
  type PrescriptionTemplateCategory,
  PrescriptionTemplateType,
} from "../data/prescription/prescription-templates";
import { HospitalCatalogueAgent } from "../data/reference/hospital-catalogue-agent";

/** A folder or a template. */
export interface TemplateEntry {
  id?: string;
  name?: string;
  /** 1: a folder */
  isFolder?: number;
}

export interface TemplatePage {
  list: readonly TemplateEntry[];
  /** of all pages */
  total: number;
}

/** Where templates of one type are looked up. */
export interface TemplateCatalogue {
  /** What is in a folder, or at the top of a category; folders first. */
  list(category: PrescriptionTemplateCategory, folderId?: string): Promise<readonly TemplateEntry[]>;
  /** Through all categories. */
  search(keyword: string, offset: number): Promise<TemplatePage>;
  /** A template with what it holds. */
  load(id: string): Promise<PrescriptionTemplate | undefined>;
  /** Tells that a template was put to use: what is used most comes first in searches. */
  countUse(id: string): void;
}

export class ClinicTemplates implements TemplateCatalogue {
  constructor(private readonly type: OutpatientTemplateType) {}

  async list(category: PrescriptionTemplateCategory, parentId?: string): Promise<readonly TemplateEntry[]> {
    const level = await OutpatientAgent.templatesCatalogueList(this.type, { category, ...(parentId && { parentId }) });
    return level?.catalogues ?? [];
  }

  async search(keyword: string, offset: number): Promise<TemplatePage> {
    const scope = PrescriptionTemplateType.all;
    const { rows = [], total } = await OutpatientAgent.searchTemplateV2(this.type, { keyword, offset, scope });
    return { list: rows, total };
  }

  load(id: string): Promise<PrescriptionTemplate | undefined> {
    return OutpatientAgent.getTemplateDetail(this.type, id);
  }

  countUse(id: string): void {
    void OutpatientAgent.templateApply(this.type, id).catchIgnore();
  }
}

/** A hospital's service has no search. So its catalogue is loaded once, as a whole, and read on this device. */
export class HospitalTemplates implements TemplateCatalogue {
  private whole: Promise<Map<PrescriptionTemplateCategory, HospitalPrescriptionTemplate[]>> | undefined;

  constructor(private readonly type: OutpatientTemplateType) {}

  private loadWhole() {
    this.whole ??= this.loadTrees().catch((error) => {
      this.whole = undefined;
      throw error;
    });
    return this.whole;
  }

  private async loadTrees() {
    const { type } = this;
    const trees = PrescriptionTemplateType.all.map(async (category) => {
      const tree = await HospitalCatalogueAgent.templatesFolderTree({ type, category });
      return [category, tree?.children ?? []] as const;
    });
    return new Map(await Promise.all(trees));
  }

  async list(category: PrescriptionTemplateCategory, folderId?: string): Promise<readonly TemplateEntry[]> {
    const tree = (await this.loadWhole()).get(category) ?? [];
    return folderId ? (flatten(tree).find(({ id }) => id === folderId)?.children ?? []) : tree;
  }

  async search(keyword: string): Promise<TemplatePage> {
    const text = keyword.toLowerCase();
    const isFound = ({ isFolder, name, namePy, namePyFirst }: HospitalPrescriptionTemplate) =>
      isFolder !== 1 && [name, namePy, namePyFirst].some((one) => one?.toLowerCase().includes(text));
    const list = [...(await this.loadWhole()).values()].flatMap(flatten).filter(isFound);
    return { list, total: list.length };
  }

  async load(id: string): Promise<PrescriptionTemplate | undefined> {
    const template = await HospitalCatalogueAgent.templatesFolderTreeById(id);
    return template?.file && Object.assign(template.file, { name: template.name });
  }

  countUse(): void {}
}

const flatten = (entries: readonly HospitalPrescriptionTemplate[]): HospitalPrescriptionTemplate[] =>
  entries.flatMap((entry) => [entry, ...flatten(entry.children ?? [])]);
