import { type ElementProps, WebFrame, type WebSource } from "@host";
import { type ReactNode, useState } from "react";
import { sharedPreferences } from "@/base-business/preferences";

export interface KivWebviewProps extends ElementProps {
  /** a fragment of HTML, or the address of a page */
  source: WebSource;
  userAgent?: string | undefined;
  onLoad?: () => void;
}

/** a switch on the device that developers set */
const debugSwitch = "__debug_webview_debug__";

/** Wraps a fragment of HTML in a document, so that it has the right encoding and fits the screen. */
const documentOf = (fragment: string) => `<!doctype html>
<html lang="en">
<head>
<meta charset="UTF-8">
<meta name="viewport" content="width=device-width, user-scalable=no, initial-scale=1.0, maximum-scale=1.0, minimum-scale=1.0">
</head>
<body>${fragment}</body>
</html>`;

/** Shows foreign content: rich texts of the service and web pages. */
export function KivWebview({ source, ...rest }: KivWebviewProps): ReactNode {
  const [debugEnable] = useState(() => sharedPreferences.getBool(debugSwitch));
  const { html, ...others } = source;
  return (
    <WebFrame {...rest} debugEnable={debugEnable} source={html ? { ...others, html: documentOf(html) } : others} />
  );
}
