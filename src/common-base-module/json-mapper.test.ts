/*
 * Runs plain JSON through `JsonMapper` into two small record classes and checks what becomes of
 * its members. `Sheet` and `Goods` refer to each other and bring along a list, converters,
 * accessors and an inherited field. The date cases call `fromJsonToDate` directly, with `local`
 * giving expected times in the machine's own zone.
 */
import { expect, test } from "vitest";
import { fromJsonToDate, JsonMapper, JsonProperty } from "./json-mapper";

class Goods {
  id?: string;
  // declared before the class `Sheet` exists, because the two records refer to each other
  @JsonProperty({ type: () => Sheet })
  lastSheet?: Sheet;

  get title() {
    return `药品${this.id}`;
  }
}

/**
 * Receives the half-filled sheet as its second argument. `id` can be read here because members
 * with a converter are set last, and `rawDetail` shows that a converter may also write to the
 * record.
 */
function readDetail(text: string, sheet: Sheet) {
  sheet.rawDetail = text;
  return { ...JSON.parse(text), sheetId: sheet.id };
}

class BaseSheet {
  id?: string;
  /**
   * Rules are collected along the prototype chain, so this one holds for `Sheet` as well.
   */
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
}

class Sheet extends BaseSheet {
  @JsonProperty({ type: Array, clazz: Goods })
  rows?: Goods[];
  @JsonProperty({ fromJson: readDetail })
  detail?: object;
  rawDetail?: string;
  tags?: string[];
  private _name?: string;

  get name() {
    return this._name;
  }
  /**
   * The added mark proves that the mapper goes through the setter: "单" comes out as "单!".
   */
  set name(value: string | undefined) {
    this._name = `${value}!`;
  }
  isNew() {
    return !this.id;
  }
}

test("maps nested records, lists and conversions, inherited ones included, and keeps what it doesn't know", () => {
  // "detail" stands before "id" so that a converter run in the order of the JSON would find no id.
  const json = JSON.parse(`{"detail":"{\\"a\\":1}","id":"1","created":"2024-03-05T09:07:03.000Z",
    "rows":[{"id":"7","lastSheet":{"id":"0"}}],"name":"单","unknown":{"kept":true},"tags":null}`);
  const sheet = JsonMapper.deserialize(Sheet, json);
  expect(sheet.created).toEqual(new Date(Date.UTC(2024, 2, 5, 9, 7, 3)));
  expect(sheet.rows?.[0]?.title).toBe("药品7");
  expect(sheet.rows?.[0]?.lastSheet).toBeInstanceOf(Sheet);
  expect(sheet.detail).toEqual({ a: 1, sheetId: "1" });
  expect(sheet.rawDetail).toBe('{"a":1}');
  expect(sheet.name).toBe("单!");
  expect(JSON.parse(JSON.stringify(sheet))).toMatchObject({ unknown: { kept: true } });
  expect(sheet.tags).toBeUndefined();
  expect(JsonMapper.deserialize(Sheet, undefined)).toBeUndefined();
});

test("data can replace neither methods nor read-only members nor the prototype", () => {
  // `JSON.parse` makes "__proto__" an ordinary own member, which an object literal wouldn't, so
  // the mapper really gets to see it.
  const hostile = JSON.parse('{"__proto__":{"admin":true},"constructor":1,"isNew":1,"toString":1,"id":"1"}');
  const sheet = JsonMapper.deserialize(Sheet, hostile);
  expect(sheet).toBeInstanceOf(Sheet);
  expect("admin" in sheet).toBe(false);
  expect([sheet.isNew(), String(sheet)]).toEqual([false, "[object Object]"]);
  expect(JsonMapper.deserialize(Goods, { id: "3", title: "x" }).title).toBe("药品3");
});

test("mapping a record again copies its annotated members and shares the others", () => {
  const sheet = JsonMapper.deserialize(Sheet, { rows: [{ id: "7" }], tags: ["急"] });
  const copy = JsonMapper.deserialize(Sheet, { ...sheet, id: "2" });
  // `rows` has a converter that builds new `Goods`, so this change doesn't reach the first sheet;
  // `tags` has none and is the same array in both.
  copy.rows![0]!.id = "8";
  expect([sheet.id, sheet.rows![0]!.id]).toEqual([undefined, "7"]);
  expect(copy.tags).toBe(sheet.tags);
});

test("a value of the wrong type is left as it came", () => {
  const sheet: any = JsonMapper.deserialize(Sheet, { rows: "none" });
  expect(sheet.rows).toBe("none");
  expect(JsonMapper.deserialize(Goods, { lastSheet: ["1"] }).lastSheet).toEqual(["1"]);
});

const local = (...parts: [number, number, number, number, number, number]) => new Date(...parts).getTime();

test.each([
  ["2020-07-29T13:50:14.609+0000", Date.UTC(2020, 6, 29, 13, 50, 14, 609)],
  ["2020-07-29T13:50:14.609+08:00", Date.UTC(2020, 6, 29, 5, 50, 14, 609)],
  ["2020-07-29 13:50:14Z", Date.UTC(2020, 6, 29, 13, 50, 14)],
  ["2020-07-29 13:50:14", local(2020, 6, 29, 13, 50, 14)],
  ["2020/07/29 13:50:14", local(2020, 6, 29, 13, 50, 14)],
  ["Wed Jul 29 2020 13:50:14 GMT+0800", Date.UTC(2020, 6, 29, 5, 50, 14)],
  ["2020-09-06 14:57:15.0", local(2020, 8, 6, 14, 57, 15)],
  // texts that `Date` can't read: local time if they contain ".0", else UTC
  ["2020-09-06T14:57:15.0T", local(2020, 8, 6, 14, 57, 15)],
  ["2020-09-06T14:57:15[上海]", local(2020, 8, 6, 22, 57, 15)],
  ["不详", Number.NaN],
])("reads the date %s", (text, time) => {
  // `Date` can't read the bracketed text, so its first 19 characters are read as local time and
  // eight hours are added: 14:57:15 becomes 22:57:15. `toBe` compares with `Object.is`, so NaN
  // matches NaN.
  expect(fromJsonToDate(text).getTime()).toBe(time);
});

test("a value that is no date text is returned unchanged", () => {
  const date = new Date();
  // An empty text is the exception and gives null.
  expect([fromJsonToDate(""), fromJsonToDate(5), fromJsonToDate(date)]).toEqual([null, 5, date]);
});
