import { showBottomSheet, showRightSheet } from "../sheet/bottom-sheet";
import { showOptionsBottomSheet } from "../sheet/options-sheet";

/** The sheets by the name under which many pages ask for them. */
export const KivDialog = { showBottomSheet, showRightSheet, showOptionsBottomSheet };
