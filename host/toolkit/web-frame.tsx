import { type ReactNode, useEffect } from "react";
import { elementProps } from "./element";
import type { ElementProps, WebSource } from "./face";
import "./web-frame.css";

/** Links open outside the frame. The text's own style rules come later and override these. */
const head = `<!doctype html><meta charset="utf-8"><base target="_blank"><style>
body { margin: 16px; color: #19252b; font: 16px / 1.6 sans-serif; overflow-wrap: anywhere; }
img, video, table { max-width: 100%; }
img, video { height: auto; }
</style>`;

const links = "allow-popups allow-popups-to-escape-sandbox";

export function WebFrame(props: ElementProps & { source: WebSource; onLoad?: () => void }): ReactNode {
  const { source, onLoad } = props;
  const address = webAddress(source.uri);
  const opensNothing = source.html === undefined && !address;
  useEffect(() => {
    if (opensNothing) onLoad?.();
  }, [opensNothing, onLoad]);
  const dom = elementProps(props, "host-view host-web");
  const frame = { className: "host-web-frame", referrerPolicy: "no-referrer", onLoad } as const;
  if (source.html !== undefined) {
    return (
      <div {...dom}>
        <iframe title="内容" {...frame} sandbox={links} srcDoc={head + source.html} />
      </div>
    );
  }
  if (!address) return <div {...dom}>{source.uri && <p className="host-web-note">无法打开此地址</p>}</div>;
  // In the frame, a page of the client's own origin could remove the sandbox and read the client's data.
  const foreign = address.origin !== window.location.origin;
  return (
    <div {...dom}>
      <iframe
        title="网页"
        {...frame}
        sandbox={`allow-scripts allow-forms ${links}${foreign ? " allow-same-origin" : ""}`}
        src={address.href}
      />
      {/* many sites can't be shown in a frame, and the browser doesn't report that */}
      <a className="host-web-note" href={address.href} target="_blank" rel="noopener noreferrer">
        在新标签页打开
      </a>
    </div>
  );
}

function webAddress(text: string | undefined): URL | undefined {
  const address = text ? URL.parse(text) : null;
  return address && /^https?:$/.test(address.protocol) ? address : undefined;
}
