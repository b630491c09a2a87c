/** Stands in for the module of the client's loading dialog, in tests that draw nothing. */
export class LoadingDialog {
  show(): void {}
  hide(): void {}
}
