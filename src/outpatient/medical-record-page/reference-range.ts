/** JSON text of `{ min, max }`, or a text as it stands. */
type Reference = string | undefined;

type Limits = Partial<Record<"min" | "max", unknown>>;

function limitsOf(reference: Reference): Limits | undefined {
  try {
    const limits = JSON.parse(reference || "{}");
    return limits && typeof limits === "object" ? limits : undefined;
  } catch {
    return undefined;
  }
}

const isNumber = (limit: unknown): boolean => /^-?\d+(\.\d+)?$/.test(String(limit));

/** "3.5 ~ 9.5", ">3.5", "<10", or what the laboratory has written. */
export function rangeText(reference: Reference): string {
  const limits = limitsOf(reference);
  if (!limits) return reference ?? "";
  // nothing lies below 0
  const min = limits.min && limits.min !== "0" ? limits.min : "";
  const max = limits.max || "";
  if (isNumber(min) && isNumber(max)) return `${min} ~ ${max}`;
  if (isNumber(min)) return `>${min}`;
  return isNumber(max) ? `<${max}` : "";
}

/** Nothing for a result that lies in its range, or isn't one number. */
export function hintOf(value: string | undefined, reference: Reference): "↑" | "↓" | undefined {
  const numbers = (value ?? "").replaceAll(",", "").match(/-?\d+(?:\.\d+)?/g) ?? [];
  const { min, max } = limitsOf(reference) ?? {};
  if (numbers.length !== 1) return undefined;
  const result = Number(numbers[0]);
  if (isNumber(max) && result > Number(max)) return "↑";
  return isNumber(min) && result < Number(min) ? "↓" : undefined;
}
