import type { Observable } from "rxjs";
import { BaseComponent } from "../base-component";
import { getErrorHandler, getLanguageObserver } from "./settings";

export { DisposableTracker as MobileDisposableTracker } from "@/common-base-module/disposable";

/** Reports what fails to draw below it, and leaves its place empty. */
export class KivBaseComponent<P = object, S = object> extends BaseComponent<P, S> {
  protected override languageObserver(): Observable<unknown> | undefined {
    return getLanguageObserver();
  }

  override componentDidCatch(error: unknown, errorInfo: unknown): void {
    getErrorHandler()?.()?.(error, errorInfo);
  }
}
