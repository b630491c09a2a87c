import type { AcupunctureNode } from "../data/reference/cdss-records";

/** Points whose name, pinyin or initials contain the keyword. One that stands in several groups comes once. */
export function findPoints(tree: readonly AcupunctureNode[], keyword: string): AcupunctureNode[] {
  const wanted = keyword.trim().toLowerCase();
  const found = new Map<string | undefined, AcupunctureNode>();
  const visit = (node: AcupunctureNode): void => {
    const { name, namePy, namePyFirst, children } = node;
    if (children?.length) children.forEach(visit);
    else if (!node.__isSecondary && !found.has(name)) {
      if ([name, namePy, namePyFirst].some((text) => text?.toLowerCase().includes(wanted))) found.set(name, node);
    }
  };
  tree.forEach(visit);
  return [...found.values()];
}
