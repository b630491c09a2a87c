import { convert, type DrawnStyle } from "../style";

/** Writes the moving values of a style to the element, frame by frame, past React. */
export function showAnimations(element: HTMLElement, style: DrawnStyle): () => void {
  const rendered = style.css as Record<string, string>;
  const shown = { ...rendered };
  const write = (css: Record<string, string>) => {
    for (const name in css) {
      if (css[name] === shown[name]) continue;
      shown[name] = css[name]!;
      element.style[name as "width"] = shown[name]!;
    }
  };
  const show = () => write(convert(style.source).css as Record<string, string>);

  // the value may have moved since it was rendered
  show();
  const ends = [...new Set(style.animations)].map((animation) => animation.watch(show));
  return () => {
    for (const end of ends) end();
    // React compares the next style with what it rendered last, so that must be what stands there
    write(rendered);
  };
}
