import { type HostView, host } from "@host";
import type { ReactElement } from "react";
import { showRightSheet } from "@/base-ui/sheet/bottom-sheet";
import { pxToDp, UiUtils } from "@/base-ui/utils/ui-utils";
import type { FilterViewProps } from "./filter-view";
import type { Filters } from "./filters";

/** enough for a period with its wheels, the buttons, and the ground below that closes the panel */
const leastRoom = pxToDp(480);

/** Hangs a filter panel from the lower edge of the view, or higher where too little room is left. `panel` gets its `height`. */
export async function showFilterPanel(
  view: HostView,
  panel: (height: number) => ReactElement<FilterViewProps>,
): Promise<Filters | undefined> {
  const { y, height } = await UiUtils.measureInWindow(view);
  const top = Math.min(y + height, host.window.height - leastRoom);
  return showRightSheet<Filters>(panel(top - UiUtils.safeStatusHeight()));
}
