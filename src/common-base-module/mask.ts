const SECRET_NAME =
  /token|passw|pwd|secret|access_?key|authorization|cookie|(verify|sms|auth)_?code|(^|-)(verify|sign|signature)$/i;
const SECRET_IN_URL = /([?&]([^=&#?]*)=)[^&#]*/g;
const MASK = "***";

/**
 * A copy to log: the shape stays, the values of secret members (tokens, passwords, codes, keys) don't. In texts the
 * query values of addresses are masked the same way.
 */
export function maskSecrets<T>(value: T): T {
  return mask(value) as T;
}

function mask(value: unknown): unknown {
  if (typeof value === "string") {
    return value.replace(SECRET_IN_URL, (pair, head, name) => (SECRET_NAME.test(name) ? head + MASK : pair));
  }
  if (Array.isArray(value)) return value.map(mask);
  // dates and other values with a `toJSON` write themselves
  if (typeof value !== "object" || value === null || "toJSON" in value) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [
      name,
      SECRET_NAME.test(name) && isFilled(member) ? MASK : mask(member),
    ]),
  );
}

/**
 * Only filled texts and numbers are masked: a flag such as "hasPassword" gives nothing away, and it helps to see that a
 * secret is missing.
 */
function isFilled(member: unknown): boolean {
  return typeof member === "number" || (typeof member === "string" && member !== "");
}
