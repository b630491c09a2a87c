import type { HostView } from "@host";
import type { ReactElement } from "react";
import { showRightSheet } from "@/base-ui/sheet/bottom-sheet";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import type { FilterViewProps } from "./filter-view";
import type { Filters } from "./filters";

/** Hangs a filter panel from the lower edge of the view. `panel` gets its `height`. */
export async function showFilterPanel(
  view: HostView,
  panel: (height: number) => ReactElement<FilterViewProps>,
): Promise<Filters | undefined> {
  const { y, height } = await UiUtils.measureInWindow(view);
  return showRightSheet<Filters>(panel(y + height - UiUtils.safeStatusHeight()));
}
