export type RecordClass<T = any> = new () => T;
type ClassOrLate<T = any> = RecordClass<T> | (() => RecordClass<T>);

export interface JsonPropertyOptions {
  /** The nested record's class, or `Array` together with `clazz`. An arrow function when two records name each other. */
  type?: ClassOrLate;
  /** the class of a list's elements */
  clazz?: ClassOrLate;
  /** makes the field's value; `record` is the record being filled, whose fields without a converter are already set */
  fromJson?: (value: any, record: any) => unknown;
}

type Converter = (value: any, record: any) => unknown;

const annotations = new WeakMap<object, Map<string, JsonPropertyOptions>>();

/** Declares how a field is read from JSON. Fields without it take the JSON value as it comes. */
export function JsonProperty(options: JsonPropertyOptions): (prototype: object, field: string) => void {
  return (prototype, field) => {
    let fields = annotations.get(prototype);
    if (!fields) {
      fields = new Map();
      annotations.set(prototype, fields);
    }
    fields.set(field, options);
  };
}

export class JsonMapper {
  /**
   * A new record filled from `json`, which may also be a record. Members that the class doesn't declare are kept, since
   * records travel back to the service.
   */
  static deserialize<T>(clazz: RecordClass<T>, json: object): T;
  static deserialize<T>(clazz: RecordClass<T>, json: object | null | undefined): T | undefined;
  static deserialize<T>(clazz: RecordClass<T>, json: object | null | undefined): T | undefined {
    if (json === null || json === undefined) return undefined;
    const rules = rulesOf(clazz);
    const record: any = new clazz();
    const converted: [name: string, convert: Converter][] = [];
    for (const name of Object.keys(json)) {
      const value = (json as any)[name];
      if (value === null || value === undefined) continue;
      const rule = rules.get(name);
      if (rule === undefined) record[name] = value;
      else if (rule !== "skip") converted.push([name, rule]);
    }
    for (const [name, convert] of converted) record[name] = convert((json as any)[name], record);
    return record;
  }

  /** A record of the same class that shares nothing with this one. */
  static copy<T extends object>(record: T): T {
    return JsonMapper.deserialize(record.constructor as RecordClass<T>, JSON.parse(JSON.stringify(record)));
  }
}

/**
 * The same JSON value without members that are null, at any depth, so that defaults apply to them. Copies only what has
 * some.
 */
export function withoutNulls<T>(json: T): T {
  if (json === null || typeof json !== "object") return json;
  if (Array.isArray(json)) {
    const items = json.map(withoutNulls);
    return (items.some((item, index) => item !== json[index]) ? items : json) as T;
  }
  // loops, since replies can have hundreds of thousands of members
  const source = json as Record<string, unknown>;
  let copy: Record<string, unknown> | undefined;
  for (const name in source) {
    const value = source[name];
    const kept = withoutNulls(value);
    if (!copy && (value === null || kept !== value)) copy = membersBefore(source, name);
    if (copy && value !== null) copy[name] = kept;
  }
  return (copy ?? json) as T;
}

function membersBefore(source: Record<string, unknown>, end: string): Record<string, unknown> {
  const members: Record<string, unknown> = {};
  for (const name in source) {
    if (name === end) break;
    members[name] = source[name];
  }
  return members;
}

type Rules = Map<string, Converter | "skip">;
const rulesByClass = new WeakMap<RecordClass, Rules>();

function rulesOf(clazz: RecordClass): Rules {
  let rules = rulesByClass.get(clazz);
  if (!rules) {
    rules = makeRules(clazz.prototype);
    rulesByClass.set(clazz, rules);
  }
  return rules;
}

function makeRules(prototype: object | null): Rules {
  if (prototype === null) return new Map();
  const rules = makeRules(Object.getPrototypeOf(prototype));
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
    // JSON data must not replace the prototype or a method, and writing to a read-only accessor would throw.
    if (member.set && name !== "__proto__") rules.delete(name);
    else rules.set(name, "skip");
  }
  annotations.get(prototype)?.forEach((options, name) => {
    const converter = converterOf(options);
    if (converter) rules.set(name, converter);
  });
  return rules;
}

function converterOf({ type, clazz, fromJson }: JsonPropertyOptions): Converter | undefined {
  if (fromJson) return fromJson;
  const element = clazz && classOf(clazz);
  if (element) return (value) => (Array.isArray(value) ? value.map((item) => toRecord(element, item)) : value);
  const record = type && classOf(type);
  if (record && record !== Array) return (value) => toRecord(record, value);
  return undefined;
}

/** `type` may be a class or an arrow function that returns one; only classes have a prototype. */
function classOf(type: ClassOrLate): RecordClass {
  return type.prototype ? (type as RecordClass) : (type as () => RecordClass)();
}

/** Anything but a JSON object can't become a record and is returned as it came. */
function toRecord(clazz: RecordClass, value: unknown): unknown {
  return typeof value === "object" && value !== null && !Array.isArray(value)
    ? JsonMapper.deserialize(clazz, value)
    : value;
}

const EIGHT_HOURS = 28_800_000;

/** Reads a date text of the service. Other values are returned unchanged. */
export function fromJsonToDate(value: unknown): any {
  if (typeof value !== "string") return value;
  if (value === "") return null;
  const date = new Date(value);
  if (!Number.isNaN(date.getTime())) return date;
  const readLocal = (text: string) => new Date(text.replaceAll("T", " ").replaceAll("-", "/"));
  // texts with ".0" ("2020-09-06 14:57:15.0") come from the search and are local time; all others are UTC
  if (value.includes(".0")) return readLocal(value.split(".")[0]!);
  return new Date(readLocal(value.slice(0, 19)).getTime() + EIGHT_HOURS);
}
