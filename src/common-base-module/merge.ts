/** Copies what the sources hold. A member that is absent there takes away none here, as `Object.assign` would. */
export function assignPresent<T extends object>(target: T, ...sources: (Partial<T> | undefined)[]): T {
  for (const source of sources) {
    const present = Object.entries(source ?? {}).filter(([, value]) => value !== undefined && value !== null);
    Object.assign(target, Object.fromEntries(present));
  }
  return target;
}
