import { IMMsgType } from "@/outpatient/data/online/im-codes";
import type { IMMsg } from "./im-msg";

/** The emoji that the chat can show, by the name that stands in brackets in a text. */
export const emojiLink: ReadonlyMap<string, string> = new Map([
  ["微笑", "🙂"],
  ["呲牙", "😁"],
  ["大笑", "😄"],
  ["害羞", "😊"],
  ["流泪", "😢"],
  ["大哭", "😭"],
  ["难过", "🙁"],
  ["疑问", "🤔"],
  ["惊讶", "😮"],
  ["发烧", "🤒"],
  ["口罩", "😷"],
  ["强", "👍"],
  ["握手", "🤝"],
  ["抱拳", "🙏"],
  ["OK", "👌"],
  ["玫瑰", "🌹"],
  ["爱心", "❤️"],
  ["太阳", "☀️"],
]);

const placeholder = /(\[[^[\]]*\])/;

/** Leaves the emoji that the chat can show; the names of others come on a line of their own. */
export function parserIMTextBody(text: string | undefined): string {
  return (text ?? "")
    .split(placeholder)
    .map((piece) => {
      if (!piece.startsWith("[") || !piece.endsWith("]")) return piece;
      const name = piece.slice(1, -1);
      return emojiLink.has(name) ? piece : `\n${name}`;
    })
    .join("");
}

/** A text as the chat shows it, with its emoji. */
export function displayText(text: string | undefined): string {
  return parserIMTextBody(text)
    .split(placeholder)
    .map((piece) => (piece.startsWith("[") && emojiLink.get(piece.slice(1, -1))) || piece)
    .join("")
    .trim();
}

/** A message in one line, for lists and banners. */
export function messageSummary({ msgType, body, isRevoked }: IMMsg): string {
  if (isRevoked) return "【消息已撤回】";
  if (msgType === IMMsgType.text) return displayText(body?.text);
  if (msgType === IMMsgType.image) return "【图片】";
  if (msgType === IMMsgType.audio) return "【语音】";
  return msgType === IMMsgType.conversionStart ? "为避免患者等候太久，请及时回复" : "有新消息";
}
