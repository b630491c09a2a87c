import { MissingPage } from "@/base-ui/pages/missing-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";

/** Stands in for an editor that the client doesn't have yet: answers nothing, as if it had been closed. */
export function notBuiltYet<T = any>(title: string): Promise<T | undefined> {
  return showBottomPanel<T>(<MissingPage title={title} />);
}
