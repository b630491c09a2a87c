import { beforeEach } from "vitest";

/** What the user does on the pages and in the dialogs that a BLoC opens, by their names. Without one he leaves. */
export const answers: Record<string, ((...options: any[]) => any) | undefined> = {};

beforeEach(() => {
  for (const page of Object.keys(answers)) delete answers[page];
});

const open =
  (_: unknown, page: string) =>
  async (...options: any[]) =>
    answers[page]?.(...options);
const pages = new Proxy({}, { get: open });

// This module stands in for each of those that list such pages.
export { pages as editorPages, pages as productPages, pages as recordPages, pages as sheetPages };
