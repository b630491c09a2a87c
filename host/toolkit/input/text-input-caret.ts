/**
 * Where to put the caret when the text is replaced: at the same characters as before. A formatter may refuse a
 * character, or shorten or complete the text elsewhere.
 */
export function caretAfter(shown: string, caret: number, next: string): number {
  const behind = shown.slice(caret);
  if (!behind) return next.length;
  if (next.startsWith(shown.slice(0, caret))) return caret;
  return next.endsWith(behind) ? next.length - behind.length : Math.min(caret, next.length);
}
