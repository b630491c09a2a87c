import { Text } from "@host";
import type { ReactElement } from "react";
import { LogUtils } from "@/common-base-module/log";
import { URLProtocols } from "./url-protocols";
import { UrlUtils } from "./url-utils";

/** Gets the whole action URL. */
export type UrlHandler = (action: string) => ReactElement;

export const notFoundText = (action: string): string => `未找到支持页面：${action}`;

const webPages: readonly string[] = [URLProtocols.KIV_WEBVIEW, URLProtocols.KIV_WEBVIEW_V2];

/** Whether a link carries a web address. That address's own parameters may look like ids, but name no records here. */
export const leadsToWeb = (action: string): boolean => webPages.includes(UrlUtils.getUrlPath(action).toLowerCase());

/** Whether an id in the link could lead to another address or file: ids become parts of both. */
function hasForgedId(action: string): boolean {
  if (leadsToWeb(action)) return false;
  const params = [...UrlUtils.getUrlParams(action)];
  return params.some(([name, value]) => /id$/i.test(name) && /[/\\?#%]|\.\./.test(value));
}

export class UrlRouter {
  static readonly ROUTER = new Map<string, UrlHandler>();

  static registerRoute(path: string, handler: UrlHandler): void {
    if (UrlRouter.ROUTER.has(path)) {
      LogUtils.e(`UrlRouter.registerRouteHasSameRoute, path = ${path}`);
      return;
    }
    UrlRouter.ROUTER.set(path, handler);
  }

  /** The page for a URL that no route handles. The application replaces it by one with a way back. */
  static notFound: UrlHandler = (action) => <Text>{notFoundText(action)}</Text>;

  static actionToPage(action: string): ReactElement {
    const handler = hasForgedId(action) ? undefined : handlerOf(action);
    return (handler ?? UrlRouter.notFound)(action);
  }

  static hasPage(action: string): boolean {
    return !!handlerOf(action);
  }
}

function handlerOf(action: string): UrlHandler | undefined {
  const path = UrlUtils.getUrlPath(action).toLowerCase();
  for (const [key, handler] of UrlRouter.ROUTER) if (key.toLowerCase() === path) return handler;
  return undefined;
}

export { UrlRouter as URLRouter };

/** Decorator: makes a class handle the URLs of this address. A class can have several. */
export function Route({ path }: { path: string }) {
  return (target: new () => { handleUrl: UrlHandler }): void => {
    UrlRouter.registerRoute(path, new target().handleUrl);
  };
}
