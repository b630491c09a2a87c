import { PrescriptionTemplatesFolderTreeItem } from "@/outpatient/data/prescription/prescription-templates";

/** A folder or a template, of a clinic or of a hospital. */
interface CatalogueEntry {
  isFolder?: number;
  children?: CatalogueEntry[];
}

/**
 * Returns the folders of a catalogue without its templates, and doesn't change it. Only a hospital's tree contains
 * templates, and marks its folders.
 */
export function _filterFolders(
  items: readonly CatalogueEntry[] = [],
  isHospital = true,
): PrescriptionTemplatesFolderTreeItem[] {
  return items
    .filter(({ isFolder }) => !isHospital || isFolder === 1)
    .map((item) => {
      const children = _filterFolders(item.children, isHospital);
      return Object.assign(new PrescriptionTemplatesFolderTreeItem(), item, { children });
    });
}

/** The folders that lead to one, from the top down to itself. */
export function pathTo(
  folders: readonly PrescriptionTemplatesFolderTreeItem[],
  id: string | undefined,
): PrescriptionTemplatesFolderTreeItem[] {
  if (id === undefined) return [];
  for (const folder of folders) {
    const rest = pathTo(folder.children ?? [], id);
    if (folder.id === id || rest.length > 0) return [folder, ...rest];
  }
  return [];
}
