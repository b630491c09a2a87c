import type { Observable } from "rxjs";
import { BaseComponent } from "../base-component";
import { getErrorHandler, getLanguageObserver } from "./settings";

export { DisposableTracker as MobileDisposableTracker } from "@/common-base-module/disposable";

/** Reports render errors of its children and draws nothing in their place. */
export class KivBaseComponent<P = object, S = object> extends BaseComponent<P, S> {
  protected override languageObserver(): Observable<unknown> | undefined {
    return getLanguageObserver();
  }

  override componentDidCatch(error: unknown, errorInfo: unknown): void {
    getErrorHandler()?.()?.(error, errorInfo);
  }
}
