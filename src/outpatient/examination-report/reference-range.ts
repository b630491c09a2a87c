/** either JSON of `{ min, max }` or any other text */
type Reference = string | undefined;

type Limits = Partial<Record<"min" | "max", unknown>>;

function limitsOf(reference: Reference): Limits | undefined {
  if (typeof reference !== "string") return {};
  try {
    const limits = JSON.parse(reference || "{}");
    return limits && typeof limits === "object" ? limits : undefined;
  } catch {
    return undefined;
  }
}

const isNumber = (limit: unknown): boolean => /^-?\d+(\.\d+)?$/.test(String(limit));

/** "3.5 ~ 9.5", ">3.5", "<10", or what the laboratory has written. */
export function calRange({ ref: reference }: { ref?: Reference }): string {
  const limits = limitsOf(reference);
  if (!limits) return reference ?? "";
  const min = limits.min || "";
  const max = limits.max || "";
  if (isNumber(min) && isNumber(max)) return `${min} ~ ${max}`;
  if (isNumber(min)) return `>${min}`;
  return isNumber(max) ? `<${max}` : "";
}

/** The numbers in a text, as they are written or, with `string: false`, as numbers. */
export function extractNumbers(text: unknown, options: { string: false }): number[];
export function extractNumbers(text: unknown, options?: { string?: true }): string[];
export function extractNumbers(text: unknown, { string = true }: { string?: boolean } = {}): (string | number)[] {
  const found = (typeof text === "string" && text.match(/-?\d+(?:,\d+)*(?:\.\d+)*/g)) || [];
  return string ? found : found.map((number) => Number(number.replaceAll(",", "")));
}

/** Whether a result is too high or too low. Undefined if it is normal or isn't a single number. */
export function hintOf(value: string | undefined, reference: Reference): "↑" | "↓" | undefined {
  const numbers = extractNumbers(value, { string: false });
  const { min, max } = limitsOf(reference) ?? {};
  if (numbers.length !== 1) return undefined;
  const result = numbers[0]!;
  if (isNumber(max) && result > Number(max)) return "↑";
  return isNumber(min) && result < Number(min) ? "↓" : undefined;
}
