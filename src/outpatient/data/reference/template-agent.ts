/*
 * Turns calls about templates into requests and evens out their replies. For most methods the
 * template type is part of the address, so the same code serves prescriptions and treatments. Both
 * searches go through one helper, so callers get a list even if the reply has none, while the
 * catalogue and detail methods may answer undefined. Only the templates for advice are kept for
 * the clinic between calls.
 */
import { keptForClinic } from "@/base-business/clinic-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { DoctorAdviseListRsp, type DoctorAdviseTemplate, type SaveTemplateReq } from "../outpatient-replies";
import {
  type OutpatientTemplateType,
  PrescriptionTemplate,
  PrescriptionTemplateCategory,
  PrescriptionTemplatesFolderTrees,
  PrescriptionTemplateType,
  SearchTemplateResult,
} from "../prescription/prescription-templates";

interface TemplateSearch {
  types?: readonly (number | string)[];
  subTypes?: readonly (number | string)[];
  keyword?: string;
  offset?: number;
  limit?: number;
}

interface CatalogueSearch {
  keyword?: string;
  offset?: number;
  limit?: number;
  /** the owner of the templates; by default the doctor */
  scope?: PrescriptionTemplateType;
}

/** Requests about templates for prescriptions, treatments and doctors' advice. */
export class OutpatientTemplateAgent {
  /** Searches only templates for prescriptions; without `types` those of all owners. */
  static async searchTemplate(search: TemplateSearch = {}): Promise<SearchTemplateResult> {
    const { types = [], subTypes = [], keyword = "", offset = 0, limit = 30 } = search;
    // The service gets each array as one text: [1, 2] becomes "1,2", and an empty array becomes an
    // empty text.
    const queryParameters = { type: types.join(","), subType: subTypes.join(","), keyword, offset, limit };
    return withList(
      await KIVApiNetwork.get("outpatients/prescriptions/templates", { queryParameters, clazz: SearchTemplateResult }),
    );
  }

  static async searchTemplateV2(
    type: OutpatientTemplateType,
    search: CatalogueSearch = {},
  ): Promise<SearchTemplateResult> {
    // Without a search object this asks for the first 30 templates of the doctor, unlike the
    // search above, which isn't limited to one owner by default.
    const { keyword = "", offset = 0, limit = 30, scope = PrescriptionTemplateType.personal } = search;
    const options = { queryParameters: { keyword, offset, limit, scope }, clazz: SearchTemplateResult };
    return withList(await KIVApiNetwork.get(`outpatients/templates/${type}/catalogue/search`, options));
  }

  static templatesFolderTree(
    type: OutpatientTemplateType,
    category: PrescriptionTemplateCategory = PrescriptionTemplateCategory.personal,
  ): Promise<PrescriptionTemplatesFolderTrees | undefined> {
    const options = { queryParameters: { category }, clazz: PrescriptionTemplatesFolderTrees };
    return KIVApiNetwork.get(`outpatients/templates/${type}/catalogue/folder-tree`, options);
  }

  static templatesCatalogueList(
    type: OutpatientTemplateType,
    params: object,
  ): Promise<PrescriptionTemplatesFolderTrees | undefined> {
    // The parameters are typed only as an object, so the compiler doesn't check their names; they
    // go into the query as given.
    const options = { queryParameters: { ...params }, clazz: PrescriptionTemplatesFolderTrees };
    return KIVApiNetwork.get(`outpatients/templates/${type}/catalogue/list`, options);
  }

  static getTemplateDetail(type: OutpatientTemplateType, id: string): Promise<PrescriptionTemplate | undefined> {
    return KIVApiNetwork.get(`outpatients/templates/${type}/${id}`, { clazz: PrescriptionTemplate });
  }

  static saveTemplate(
    type: OutpatientTemplateType,
    template: SaveTemplateReq,
  ): Promise<PrescriptionTemplate | undefined> {
    return KIVApiNetwork.post(`outpatients/templates/${type}`, { body: template, clazz: PrescriptionTemplate });
  }

  /** Increases the count of how often a template was used. */
  static templateApply(type: OutpatientTemplateType, id: string): Promise<unknown> {
    return KIVApiNetwork.put(`outpatients/templates/${type}/${id}/apply`);
  }

  static async getDoctorAdviseTemplate(): Promise<DoctorAdviseTemplate[]> {
    const templates = await keptForClinic("doctorAdviseTemplates", true, async () => {
      // A failed request rejects here and reaches the caller, as nothing in this method catches
      // it.
      const { list } = await KIVApiNetwork.get("outpatients/doctoradvice/templates", { clazz: DoctorAdviseListRsp });
      // don't cache an empty list, because the first template may be created at any time
      return list?.length ? list : undefined;
    });
    // The undefined that stands for an empty list above becomes an empty array again, so callers
    // can iterate without a check.
    return templates ?? [];
  }
}

function withList(result: SearchTemplateResult): SearchTemplateResult {
  // Changes the reply itself instead of a copy. A list that is present stays, even if empty;
  // undefined or null becomes [].
  result.list ??= [];
  return result;
}
