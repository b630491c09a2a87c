import { userCenter } from "@/user-center/user-center";
import { OutpatientAgent } from "../data/outpatient-agent";
import {
  type HospitalPrescriptionTemplate,
  OutpatientTemplateType,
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
  hasMore: boolean;
}

/** Finds the templates of one type. */
export interface TemplateCatalogue {
  /** What is in a folder, or at the top of a category; folders first. */
  list(category: PrescriptionTemplateCategory, folderId?: string): Promise<readonly TemplateEntry[]>;
  /** Searches all categories. Pages are counted from 0. */
  search(keyword: string, page: number): Promise<TemplatePage>;
  /** Loads a template with its content. */
  load(id: string): Promise<PrescriptionTemplate | undefined>;
  /** Tells the service that a template was used, because searches list the most used first. */
  countUse(id: string): void;
}

/** as many as a search answers at once */
const pageSize = 30;

/** The templates of the doctor's clinic or hospital. */
export const templateCatalogue = (type: OutpatientTemplateType): TemplateCatalogue =>
  userCenter.clinic?.isNormalHospital ? new HospitalTemplates(type) : new ClinicTemplates(type);

export class ClinicTemplates implements TemplateCatalogue {
  constructor(private readonly type: OutpatientTemplateType) {}

  async list(category: PrescriptionTemplateCategory, parentId?: string): Promise<readonly TemplateEntry[]> {
    const level = await OutpatientAgent.templatesCatalogueList(this.type, { category, ...(parentId && { parentId }) });
    return level?.catalogues ?? [];
  }

  async search(keyword: string, page: number): Promise<TemplatePage> {
    const found = await this.found({ keyword, offset: page * pageSize, limit: pageSize });
    return { list: found.flat(), hasMore: found.some(({ length }) => length >= pageSize) };
  }

  /** Prescription templates have one search; others need one for each kind of owner. */
  private async found(query: { keyword: string; offset: number; limit: number }): Promise<TemplateEntry[][]> {
    if (this.type === OutpatientTemplateType.prescription)
      return [(await OutpatientAgent.searchTemplate(query)).list ?? []];
    const searches = PrescriptionTemplateType.all.map(async (scope) => {
      return (await OutpatientAgent.searchTemplateV2(this.type, { ...query, scope })).rows ?? [];
    });
    return Promise.all(searches);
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
    return { list, hasMore: false };
  }

  async load(id: string): Promise<PrescriptionTemplate | undefined> {
    const template = await HospitalCatalogueAgent.templatesFolderTreeById(id);
    return template?.file && Object.assign(template.file, { name: template.name });
  }

  countUse(): void {}
}

const flatten = (entries: readonly HospitalPrescriptionTemplate[]): HospitalPrescriptionTemplate[] =>
  entries.flatMap((entry) => [entry, ...flatten(entry.children ?? [])]);
