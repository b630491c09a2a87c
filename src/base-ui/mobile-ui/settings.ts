import type { Observable } from "rxjs";
import type { ComponentErrorHandler } from "../base-component";

export interface MobileUiOptions {
  log?: { d(text: string): void } | undefined;
  /** The components render again each time it emits. */
  languageObserver?: Observable<unknown> | undefined;
  getComponentErrorHandler?: (() => ComponentErrorHandler | undefined) | undefined;
}

const settings: MobileUiOptions = {};

/** Sets what the components need from the application. Later calls replace only the options they contain. */
export function init(options: MobileUiOptions): void {
  settings.log = options.log ?? settings.log;
  settings.languageObserver = options.languageObserver ?? settings.languageObserver;
  settings.getComponentErrorHandler = options.getComponentErrorHandler ?? settings.getComponentErrorHandler;
}

const silentLog = { d() {} };

export const getLog = () => settings.log ?? silentLog;
export const getLanguageObserver = () => settings.languageObserver;
export const getErrorHandler = () => settings.getComponentErrorHandler;
