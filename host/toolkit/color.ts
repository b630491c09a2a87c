/**
 * Numbers are ARGB, possibly as negative 32-bit integers. Texts are CSS colours and stay as they are; in "#RRGGBBAA"
 * alpha is last.
 */
export function cssColor(color: string | number): string {
  if (typeof color === "string") return color;
  const argb = (color >>> 0).toString(16).padStart(8, "0");
  return `#${argb.slice(2)}${argb.slice(0, 2)}`;
}

export type Rgba = [red: number, green: number, blue: number, alpha: number];

let reader: CanvasRenderingContext2D | null | undefined;

/** The channels of any colour that the browser knows; transparent black for anything else. */
export function parseColor(color: string | number): Rgba {
  reader ??= document.createElement("canvas").getContext("2d");
  if (!reader) return [0, 0, 0, 0];
  reader.fillStyle = "rgba(0, 0, 0, 0)";
  reader.fillStyle = cssColor(color);
  // the canvas returns each colour as "#rrggbb", or as "rgba(…)" if it is transparent
  const text = reader.fillStyle;
  if (!text.startsWith("#")) return (text.match(/[\d.]+/g) ?? []).map(Number) as Rgba;
  const rgb = Number.parseInt(text.slice(1), 16);
  return [rgb >> 16, (rgb >> 8) & 255, rgb & 255, 1];
}

export function mixColors(from: Rgba, to: Rgba, share: number): string {
  const [red, green, blue, alpha] = from.map((channel, index) => channel + (to[index]! - channel) * share);
  return `rgba(${Math.round(red!)}, ${Math.round(green!)}, ${Math.round(blue!)}, ${+alpha!.toFixed(4)})`;
}
