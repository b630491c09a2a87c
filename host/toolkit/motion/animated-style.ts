import { convert, type DrawnStyle } from "../style";

/** Writes the animated values of a style directly to the element, frame by frame, without React. */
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

  // the value may have changed since the rendering
  show();
  const ends = [...new Set(style.animations)].map((animation) => animation.watch(show));
  return () => {
    for (const end of ends) end();
    // React compares the next style with the one it rendered last, so restore that one
    write(rendered);
  };
}
