/** Copies what the sources hold. A member that is absent there takes away none here, as `Object.assign` would. */
export function assignPresent<T extends object>(target: T, ...sources: (Partial<T> | undefined)[]): T {
  for (const source of sources) {
    const present = Object.entries(source ?? {}).filter(([, value]) => value !== undefined && value !== null);
    Object.assign(target, Object.fromEntries(present));
  }
  return target;
}

/** The same, member by member in nested records too. Lists are replaced whole. */
export function mergePresent<T extends object>(target: T, source: Partial<T>): T {
  for (const [name, value] of Object.entries(source)) {
    const own = (target as any)[name];
    if (isRecord(own) && isRecord(value)) mergePresent(own, value);
    else assignPresent(target, { [name]: value } as Partial<T>);
  }
  return target;
}

const isRecord = (value: unknown): value is object =>
  typeof value === "object" && value !== null && !Array.isArray(value) && !(value instanceof Date);
