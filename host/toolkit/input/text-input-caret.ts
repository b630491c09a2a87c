/**
 * Where the caret belongs when a text is replaced under it: beside what it was beside. A formatter that refuses a
 * character gives back the text before the edit, another one shortens or completes the text elsewhere.
 */
export function caretAfter(shown: string, caret: number, next: string): number {
  const behind = shown.slice(caret);
  if (!behind) return next.length;
  if (next.startsWith(shown.slice(0, caret))) return caret;
  return next.endsWith(behind) ? next.length - behind.length : Math.min(caret, next.length);
}
