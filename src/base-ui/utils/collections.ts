function identityOf(key: unknown): unknown {
  const record = key as { compareKey?: unknown } | null | undefined;
  return typeof record?.compareKey === "function" ? record.compareKey() : key;
}

/**
 * A map for records that are copied between states: two keys are equal if their `compareKey()` is. Keys without
 * `compareKey()` are compared by identity.
 */
export class KivMap<K, V> {
  private readonly entriesByIdentity = new Map<unknown, [K, V]>();

  constructor(entries: Iterable<readonly [K, V]> = []) {
    for (const [key, value] of entries) this.set(key, value);
  }

  get size(): number {
    return this.entriesByIdentity.size;
  }

  get(key: K): V | undefined {
    return this.entriesByIdentity.get(identityOf(key))?.[1];
  }

  has(key: K): boolean {
    return this.entriesByIdentity.has(identityOf(key));
  }

  /** A replaced entry keeps its place in the order. */
  set(key: K, value: V): this {
    this.entriesByIdentity.set(identityOf(key), [key, value]);
    return this;
  }

  delete(key: K): boolean {
    return this.entriesByIdentity.delete(identityOf(key));
  }

  clear(): void {
    this.entriesByIdentity.clear();
  }

  keys(): K[] {
    return Array.from(this, ([key]) => key);
  }

  values(): V[] {
    return Array.from(this, ([, value]) => value);
  }

  entries(): [K, V][] {
    return Array.from(this);
  }

  forEach(callback: (value: V, key: K) => void): void {
    for (const [key, value] of this) callback(value, key);
  }

  [Symbol.iterator](): IterableIterator<[K, V]> {
    return this.entriesByIdentity.values();
  }

  toJSON(): [K, V][] {
    return this.entries();
  }
}

/** A set in which two members are equal if `keyOf` gives the same for both. */
export class KivSet<T> {
  private readonly members = new Map<unknown, T>();

  constructor(
    initial: Iterable<T> = [],
    private readonly keyOf: (member: T) => unknown = (member) => member,
  ) {
    for (const member of initial) this.add(member);
  }

  get size(): number {
    return this.members.size;
  }

  add(member: T): this {
    this.members.set(this.keyOf(member), member);
    return this;
  }

  has(member: T): boolean {
    return this.members.has(this.keyOf(member));
  }

  delete(member: T): boolean {
    return this.members.delete(this.keyOf(member));
  }

  clear(): void {
    this.members.clear();
  }

  values(): T[] {
    return [...this.members.values()];
  }

  forEach(callback: (member: T) => void): void {
    this.members.forEach((member) => {
      callback(member);
    });
  }

  [Symbol.iterator](): IterableIterator<T> {
    return this.members.values();
  }
}

/** Has only these two fields, so that ranges can be compared field by field. */
export class Range<T> {
  constructor(
    public start?: T,
    public end?: T,
  ) {}
}

export class Pair<A, B> {
  constructor(
    public first: A,
    public second: B,
  ) {}
}

/** Passes a view or dialog out of the callback that creates it. */
export class ValueHolder<T> {
  value?: T;
}
