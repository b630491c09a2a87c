/** The base of states whose data is loaded. Subclasses add `clone()`. */
export class BaseLoadingState {
  loading = false;
  loadError: any;

  get loadingError(): any {
    return this.loadError;
  }

  set loadingError(error: any) {
    this.loadError = error;
  }

  startLoading(): void {
    this.loading = true;
    this.loadError = undefined;
  }

  stopLoading(): void {
    this.loading = false;
    this.loadError = undefined;
  }

  setLoadingError(error: unknown): void {
    this.loading = false;
    this.loadError = error;
  }
}
