/*
 * Checks the text helpers for phone numbers, list splitting, HTML, stored JSON and file names,
 * mostly as pairs of input and expected output. Phone numbers are the one part with shared state:
 * the country rules are kept in a module variable once loaded. The test that covers them therefore
 * makes its first checks before it awaits the loading, and no other test here passes a country
 * code.
 */
import { expect, test } from "vitest";
import { loadPhonePlans } from "./phone-plans";
import { StringUtils } from "./string-utils";

// The length is tested as well as the form. 057128866666 fits the landline form, but its 12
// characters are allowed only with a dash; 0571-28866666 has 13 and passes.
test.each([
  ["13812345678", true],
  ["12812345678", false],
  ["0571-28866666", true],
  ["057128866666", false],
  ["010-88886666", true],
  ["88886666", true],
  ["91234567", true],
  ["6612345", true],
  ["0912345678", true],
  ["1", false],
  ["138123456789", false],
  [undefined, false],
])("the phone number %s without a country", (mobile, valid) => {
  expect(StringUtils.validateMobile(mobile)).toBe(valid);
});

test("phone numbers are checked by their country's rules once these are loaded", async () => {
  // until then Chinese numbers are checked by their form, and foreign ones only for digits
  expect(StringUtils.validateMobile("12345678901", "86")).toBe(false);
  // The call before this one has already started the loading, but the rules can't arrive until the
  // test awaits, so these lines still see the provisional check.
  expect(StringUtils.validateMobile("4155552671", "1")).toBe(true);
  expect(StringUtils.validateMobile("415555267x", "1")).toBe(false);
  expect(StringUtils.validateMobile("1155552671", "1")).toBe(true);
  await loadPhonePlans();
  // The same number was accepted above for having ten digits; now the rules of calling code 1
  // refuse it.
  expect(StringUtils.validateMobile("1155552671", "1")).toBe(false);
  expect(StringUtils.validateMobile("4155552671", "1")).toBe(true);
  expect(StringUtils.validateMobile("13812345678", "86")).toBe(true);
  expect(StringUtils.validateMobile("010-88886666", "86")).toBe(true);
  expect(StringUtils.validateMobile("91234567", "852")).toBe(true);
  expect(StringUtils.validateMobile("13812345678", "852")).toBe(false);
  // No country has the code 999, so parsing gives no verdict and the Chinese forms decide, which
  // accept this mobile number.
  expect(StringUtils.validateMobile("13812345678", "999")).toBe(true);
});

// Only a number with a dot separates diagnoses, so the comma inside 感冒，发烧 stays. Trimming the ends
// removes a br only as a tag, and the full-width semicolon isn't among the trimmed characters.
test.each([
  ["1.急性支气管炎，2.高血压病【规】", ["急性支气管炎", "高血压病"]],
  ["，感冒，发烧。", ["感冒，发烧"]],
  ["感冒<br>", ["感冒"]],
  ["Flu br", ["Flu br"]],
  ["、1. Cancer；2. ", ["Cancer；"]],
])("the diagnoses of %s", (text, names) => {
  expect(StringUtils.splitStringWithDiagnosis(text)).toEqual(names);
});

// With numbering, separators inside an item are dropped and its parts joined; without it, two
// adjacent separators leave an empty item between them.
test("lists are split at their numbering, or else at every separator", () => {
  expect(StringUtils.splitStringWithReg("1.感冒，发烧 2.咳嗽")).toEqual(["感冒发烧", "咳嗽"]);
  expect(StringUtils.splitStringWithReg("感冒，、咳嗽")).toEqual(["感冒", "", "咳嗽"]);
  expect(StringUtils.splitStringWithReg("感冒，咳嗽|头痛", "|")).toEqual(["感冒，咳嗽", "头痛"]);
});

// Named entities are decoded even without their semicolon, but &#39 needs it.
test.each([
  ["&amp;lt;", "&lt;"],
  ["&amp;quot;", "&quot;"],
  ["a&nbspb&nbsp;c", "a b c"],
  ["&lt;b&gt; &#39;x&quot", "<b> 'x\""],
  ["&#39 &copy;", "&#39 &copy;"],
])("%s decoded", (encoded, text) => {
  expect(StringUtils.htmlDecode(encoded)).toBe(text);
});

// A space stays plain if a semicolon follows before the next ampersand, as in "a b;".
test.each([
  ["a < b &lt; c", "a&nbsp;&lt;&nbsp;b&nbsp;&lt;&nbsp;c"],
  ["<img src=x>; 'y'", "&lt;img&nbsp;src=x&gt;;&nbsp;&#39;y&#39;"],
  ["R&D", "R&amp;D"],
  ["a b;", "a b;"],
])("%s encoded", (text, encoded) => {
  expect(StringUtils.htmlEncode(text)).toBe(encoded);
});

test("line breaks become tags and back", () => {
  expect(StringUtils.stringN2Br("a\nb\r\nc")).toBe("a<br/>b<br/>c");
  expect(StringUtils.stringBr2N("a<br/>b<br>c<BR />d")).toBe("a\nb\nc\nd");
  expect([StringUtils.stringN2Br(undefined), StringUtils.stringBr2N(undefined)]).toEqual(["", ""]);
});

// Entries that are empty or no text are left out. Input that isn't a JSON list, including the
// number 12, comes back unchanged.
test("an obstetrical history is a list of marked-up texts", () => {
  const stored = JSON.stringify(["<b>孕</b>2", "", { type: 1 }, "产1"]);
  expect(StringUtils.getObstetricalHistoryStr(stored)).toBe("孕2，产1");
  expect(["", "未孕", "12", undefined].map(StringUtils.getObstetricalHistoryStr)).toEqual([
    "",
    "未孕",
    "12",
    undefined,
  ]);
});

test("only objects and lists count as JSON", () => {
  expect(['[{"name":"感冒"}]', "{}", "12", '"a"', "null", "感冒", undefined].map(StringUtils.isJSON)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
    false,
  ]);
});

// The mask starts at half of what exceeds four characters, rounded down: 3 for 11 digits, 2 for 8.
// Shorter numbers are starred entirely.
test("masked phone numbers, default texts and file types", () => {
  expect(["13812345678", "91234567", "123", undefined].map(StringUtils.hidePhone)).toEqual([
    "138****5678",
    "91****67",
    "***",
    "",
  ]);
  expect([StringUtils.numberWithFillZero(7), StringUtils.zeroFill(1234, 3)]).toEqual(["07", "1234"]);
  expect(["a.b.PNG", "png", "a.", "x.unknown", ""].map(StringUtils.getFileNameType)).toEqual([
    "image",
    "image",
    "",
    "",
    "",
  ]);
  expect(["复诊❤️", "复诊😀", "复诊1#"].map(StringUtils.containsEmoji)).toEqual([true, true, false]);
  expect([StringUtils.parseFloat("12.5元", ""), StringUtils.parseFloat("", "")]).toEqual([12.5, ""]);
});
