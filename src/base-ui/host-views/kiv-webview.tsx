import { type ElementProps, WebFrame } from "@host";
import type { ReactNode } from "react";

export interface KivWebviewProps extends ElementProps {
  /** a fragment of HTML, or the address of a page */
  source: { html?: string | undefined; uri?: string | undefined };
  onLoad?: () => void;
}

/** The same characters and widths wherever a text of the service is shown. */
const documentOf = (fragment: string) => `<!doctype html>
<html lang="en">
<head>
<meta charset="UTF-8">
<meta name="viewport" content="width=device-width, user-scalable=no, initial-scale=1.0, maximum-scale=1.0, minimum-scale=1.0">
</head>
<body>${fragment}</body>
</html>`;

/** Foreign content: rich texts of the service, and pages of the web. */
export function KivWebview({ source, ...rest }: KivWebviewProps): ReactNode {
  const { html, uri } = source;
  return <WebFrame {...rest} source={html ? { html: documentOf(html) } : uri === undefined ? {} : { uri }} />;
}
