import { errorSummary } from "@/base-business/error-text";
import { OneRequest } from "./one-request";
import { Toast } from "./toast";

const opening = new OneRequest();

/**
 * Loads what a page or dialog needs before it opens. Answers undefined if that fails, of which the user is told, or if
 * he has gone on to something else meanwhile.
 */
export async function loadToOpen<T>(load: () => Promise<T>): Promise<T | undefined> {
  try {
    return await opening.load("正在加载", load);
  } catch (error) {
    void Toast.show(errorSummary(error), { warning: true });
    return undefined;
  }
}

/** Opens a page or dialog whose module loads with its first use, unless the user has gone on to something else meanwhile. */
export async function openLate<Pages, Answer>(
  load: () => Promise<Pages>,
  open: (pages: Pages) => Answer,
): Promise<Awaited<Answer> | undefined> {
  const pages = await loadToOpen(load);
  return pages && (await open(pages));
}
