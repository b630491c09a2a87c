import { StringUtils } from "@/base-ui/utils/string-utils";

/** The text of an HTML fragment in one paragraph. */
export function plainText(html = ""): string {
  const text = html
    .replace(/<(style|script)\b[\s\S]*?<\/\1\s*>/gi, "")
    .replace(/<\/?(?:p|div|br|li|tr|td|th|h\d)\b[^>]*>/gi, " ")
    .replace(/<[^>]*>/g, "");
  return StringUtils.htmlDecode(text).replace(/\s+/g, " ").trim();
}
