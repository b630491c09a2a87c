import { type HostView, host } from "@host";
import type { ReactElement } from "react";
import { showRightSheet } from "@/base-ui/sheet/bottom-sheet";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import type { FilterViewProps } from "./filter-view";
import type { Filters } from "./filters";

/**
 * Opens a filter panel at the lower edge of the view, or higher if less than `leastRoom` would be left below. `panel`
 * gets the resulting `height`.
 */
export async function showFilterPanel(
  view: HostView,
  panel: (height: number) => ReactElement<FilterViewProps>,
  leastRoom = host.window.height / 2,
): Promise<Filters | undefined> {
  const { y, height } = await UiUtils.measureInWindow(view);
  const top = Math.min(y + height, host.window.height - leastRoom);
  return showRightSheet<Filters>(panel(top - UiUtils.safeStatusHeight()));
}
