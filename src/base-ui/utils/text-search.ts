/** Whether one of the texts contains what was typed, ignoring case. */
export function isFoundIn(texts: readonly (string | undefined)[], search: string): boolean {
  const wanted = search.trim().toLowerCase();
  return texts.some((text) => text?.toLowerCase().includes(wanted));
}
