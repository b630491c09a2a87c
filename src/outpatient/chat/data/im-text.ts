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
