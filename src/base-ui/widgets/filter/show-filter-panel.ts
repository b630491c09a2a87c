import { type HostView, host } from "@host";
import type { ReactElement } from "react";
import { showRightSheet } from "@/base-ui/sheet/bottom-sheet";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import type { FilterViewProps } from "./filter-view";
import type { Filters } from "./filters";

/** Hangs a filter panel from the lower edge of the view, or higher where less than `leastRoom` is left. `panel` gets its `height`. */
export async function showFilterPanel(
  view: HostView,
  panel: (height: number) => ReactElement<FilterViewProps>,
  leastRoom = host.window.height / 2,
): Promise<Filters | undefined> {
  const { y, height } = await UiUtils.measureInWindow(view);
  const top = Math.min(y + height, host.window.height - leastRoom);
  return showRightSheet<Filters>(panel(top - UiUtils.safeStatusHeight()));
}
