import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  HospitalPrescriptionTemplate,
  HospitalPrescriptionTemplatesFolderTrees,
  HospitalPrescriptionTemplatesList,
  type HospitalSavePrescriptionTemplate,
  type OutpatientTemplateType,
  type PrescriptionTemplateCategory,
} from "../prescription/prescription-templates";

interface Catalogue {
  type: OutpatientTemplateType;
  category: PrescriptionTemplateCategory;
}

/**
 * Requests about the templates of a hospital. They can't be searched on the service, so a search needs the complete
 * catalogue.
 */
export class HospitalCatalogueAgent {
  static templatesFolderTree({
    type,
    category,
  }: Catalogue): Promise<HospitalPrescriptionTemplatesFolderTrees | undefined> {
    const options = { queryParameters: { category, type }, clazz: HospitalPrescriptionTemplatesFolderTrees };
    return KIVApiNetwork.get("catalogue/folder-tree", options);
  }

  /** The content of one folder or of the top level. */
  static templatesCatalogueList(
    params: Catalogue & { parentId?: string },
  ): Promise<HospitalPrescriptionTemplatesList | undefined> {
    const options = { queryParameters: { ...params }, clazz: HospitalPrescriptionTemplatesList };
    return KIVApiNetwork.get("catalogue/list", options);
  }

  static templatesFolderTreeById(id: string): Promise<HospitalPrescriptionTemplate | undefined> {
    return KIVApiNetwork.get(`catalogue/${id}`, { clazz: HospitalPrescriptionTemplate });
  }

  static saveTemplate(template: HospitalSavePrescriptionTemplate): Promise<HospitalPrescriptionTemplate | undefined> {
    return KIVApiNetwork.post("catalogue", { body: template, clazz: HospitalPrescriptionTemplate });
  }
}
