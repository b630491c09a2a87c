/*
 * Checks that plainText separates blocks with single spaces, decodes entities, drops styles and
 * scripts, and accepts undefined.
 */
import { expect, test } from "vitest";
import { plainText } from "./plain-text";

test.each([
  ["<p>今晚停电</p><p>明早 &lt;8 点&gt; 恢复</p>", "今晚停电 明早 <8 点> 恢复"],
  ["<style>p { color: red }</style><b>重</b>要<br/>通知<script>alert(1)</script>", "重要 通知"],
  [undefined, ""],
])("%s reads as one paragraph", (html, text) => {
  expect(plainText(html)).toBe(text);
});
