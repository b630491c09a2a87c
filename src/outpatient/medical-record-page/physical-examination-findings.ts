import { addPiece, joinPieces, splitPieces } from "./record-pieces";

/** What can be found on one part of the body, or measured. */
export interface ChipSection {
  label: string;
  value: readonly string[];
  /** Each value is a piece of its own. Otherwise they are joined behind the label: "咽部充血、水肿". */
  notMerge?: boolean;
  /** between joined values, if it isn't "、" */
  joinDelimiter?: string;
  /** how many values a piece can hold; one more starts the piece anew */
  joinNum?: number;
  /** whether the highest value comes first, in whatever order they were tapped */
  highestFirst?: boolean;
  unit?: string;
}

const list = (texts: string) => texts.split(" ");

const tongueCoating: ChipSection = {
  label: "舌苔",
  value: list("苔薄 苔白 苔黄 苔灰 苔黑 苔厚 苔滑 苔燥 苔腻 苔腐"),
};

export const physicalExaminationSections: readonly ChipSection[] = [
  { label: "体温", value: list("36.5 36.8 37.0 37.5 38.0 38.5 39.0 39.5"), joinNum: 1, unit: "℃" },
  { label: "脉搏", value: list("60 72 78 84 96"), joinNum: 1, unit: "次/分" },
  { label: "呼吸", value: list("16 18 20 22 24"), joinNum: 1, unit: "次/分" },
  {
    label: "血压",
    value: list("60 70 80 90 100 110 120 130 140 150"),
    joinDelimiter: "/",
    joinNum: 2,
    highestFirst: true,
    unit: "mmHg",
  },
  {
    label: "一般",
    value: list("神志清楚 精神可 精神差 急性病容 全身浅表淋巴结无肿大 皮肤无黄染 皮疹"),
    notMerge: true,
  },
  { label: "咽部", value: list("无充血 充血 水肿 滤泡增生 有分泌物") },
  { label: "扁桃体", value: list("无肿大 Ⅰ度肿大 Ⅱ度肿大 Ⅲ度肿大 有脓点") },
  { label: "双肺", value: list("呼吸音清 呼吸音粗 可闻及干啰音 可闻及湿啰音 可闻及哮鸣音") },
  { label: "心脏", value: list("心率正常 心律齐 心律不齐 各瓣膜区未闻及杂音"), notMerge: true },
  { label: "腹部", value: list("平软 无压痛 有压痛 有反跳痛 肠鸣音正常 肠鸣音亢进") },
  { label: "四肢", value: list("活动自如 活动受限 无水肿 双下肢水肿") },
  { label: "舌质", value: list("淡红 淡白 红 绛 紫暗 胖大 有齿痕 有瘀点") },
  tongueCoating,
];

/** A doctor names the colour of a coating before its texture. */
const rankOf = (coating: string): number => {
  const rank = tongueCoating.value.indexOf(coating);
  return rank < 0 ? Number.POSITIVE_INFINITY : rank;
};

/** "苔腻" and "苔黄" are "苔黄腻". */
export function formatTongueValue(one = "", other = ""): string {
  const [first, second] = rankOf(other) < rankOf(one) ? [other, one] : [one, other];
  return first + second.replace(/^苔/, "");
}

function addTongueCoating(text: string, coating: string): string {
  const pieces = splitPieces(text);
  const isNamed = pieces.some((piece) => piece.startsWith("苔") && piece.includes(coating.slice(1)));
  if (isNamed) return text;
  const single = pieces.findIndex((piece) => tongueCoating.value.includes(piece));
  if (single < 0) return addPiece(text, coating);
  return joinPieces(pieces.with(single, formatTongueValue(pieces[single], coating)));
}

/** Adds a finding to the text, unless the text has it. */
export function addFinding(text: string, section: ChipSection, value: string): string {
  if (section === tongueCoating) return addTongueCoating(text, value);
  if (section.notMerge) return addPiece(text, value);

  const { label, joinDelimiter = "、", joinNum = Number.POSITIVE_INFINITY, unit = "" } = section;
  const pieces = splitPieces(text);
  // "呼吸音粗" doesn't say how often the patient breathes
  const isOfSection = (rest: string) => !unit || /^[\d./]*$/.test(rest.replace(unit, ""));
  const position = pieces.findIndex((piece) => piece.startsWith(label) && isOfSection(piece.slice(label.length)));
  const values = splitPieces(pieces[position]?.slice(label.length).replace(unit, "") ?? "", joinDelimiter);
  const joined = values.length < joinNum ? [...new Set([...values, value])] : [value];
  if (section.highestFirst) joined.sort((one, other) => Number(other) - Number(one));
  const piece = label + joined.join(joinDelimiter) + unit;
  return joinPieces(position < 0 ? [...pieces, piece] : pieces.with(position, piece));
}
