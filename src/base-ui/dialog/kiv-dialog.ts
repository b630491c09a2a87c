import { showBottomSheet, showRightSheet } from "../sheet/bottom-sheet";
import { showOptionsBottomSheet } from "../sheet/options-sheet";

/** Another name for the sheet functions, which many pages use. */
export const KivDialog = { showBottomSheet, showRightSheet, showOptionsBottomSheet };
