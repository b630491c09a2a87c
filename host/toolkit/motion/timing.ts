const curves: Record<string, [number, number, number, number]> = {
  ease: [0.25, 0.1, 0.25, 1],
  "ease-in": [0.42, 0, 1, 1],
  "ease-out": [0, 0, 0.58, 1],
  "ease-in-out": [0.42, 0, 0.58, 1],
};

/** A CSS timing function as a JavaScript function: from the share of time to the share of the way. */
export function timing(name = "linear"): (share: number) => number {
  const points =
    curves[name] ??
    name
      .match(/^cubic-bezier\((.+)\)$/)?.[1]
      ?.split(",")
      .map(Number);
  if (points?.length !== 4 || points.some(Number.isNaN)) return (share) => share;
  const [x1, y1, x2, y2] = points as [number, number, number, number];
  const at = (a: number, b: number, t: number) => 3 * a * t * (1 - t) ** 2 + 3 * b * t * t * (1 - t) + t ** 3;
  return (share) => {
    let [low, high] = [0, 1];
    for (let round = 0; round < 14; round++) {
      const middle = (low + high) / 2;
      if (at(x1, x2, middle) < share) low = middle;
      else high = middle;
    }
    return at(y1, y2, (low + high) / 2);
  };
}
