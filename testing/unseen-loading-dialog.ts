/** Replaces the loading dialog in tests that draw nothing. */
export class LoadingDialog {
  show(): void {}
  hide(): void {}
}
