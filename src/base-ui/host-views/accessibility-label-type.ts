/** Labels by which tests and screen readers recognise pages, dialogs and so on. Pages append a dash and their name. */
export enum AccessibilityLabelType {
  PAGE = "kiv-page",
  DIALOG = "kiv-dialog",
  OVERLAY = "kiv-overlay",
  TOAST = "kiv-toast",
  INPUT = "kiv-input",
  LISTVIEW = "kiv-list-view",
}
