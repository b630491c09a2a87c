import { beforeEach } from "vitest";

/**
 * The user's answers on pages and dialogs that a BLoC opens, by the page's name. Without an answer, the page is closed.
 */
export const answers: Record<string, ((...options: any[]) => any) | undefined> = {};

beforeEach(() => {
  for (const page of Object.keys(answers)) delete answers[page];
});

const open =
  (_: unknown, page: string) =>
  async (...options: any[]) =>
    answers[page]?.(...options);
const pages = new Proxy({}, { get: open });

// Tests use this module in place of the modules that list such pages.
export { pages as editorPages, pages as productPages, pages as recordPages, pages as sheetPages };
