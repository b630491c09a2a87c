/** How tests and screen readers tell apart what covers the screen. Pages add a dash and their name. */
export enum AccessibilityLabelType {
  PAGE = "kiv-page",
  DIALOG = "kiv-dialog",
  OVERLAY = "kiv-overlay",
  TOAST = "kiv-toast",
  INPUT = "kiv-input",
  LISTVIEW = "kiv-list-view",
}
