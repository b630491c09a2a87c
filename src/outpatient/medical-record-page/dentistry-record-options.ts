/**
 * Holds ready phrases for dentistry records and the rule by which a chosen finding joins those
 * already written. The tables are plain data, two levels deep for disposals and oral findings and
 * one level for plans. Their phrases are written in one string and split at spaces by `list`, so a
 * phrase can't contain a space itself. `addFinding` reads the shape of a findings row: with two
 * columns, a value of the second can complete a place chosen just before, and with one column the
 * prefix and the value form a finding of their own.
 */
const list = (texts: string): string[] => texts.split(" ");

interface PhraseRow {
  label: string;
  options: readonly string[];
}

interface FindingRow {
  label: string;
  /** before each value */
  prefix?: string;
  /** A value of the second column describes the one chosen in the first. */
  columns: readonly (readonly string[])[];
}

/** Phrases that dentists often need. */
export const DentistryRecordOptions = {
  disposalsOptions: [
    {
      label: "治疗",
      children: [
        { label: "麻醉", options: list("局部浸润麻醉 下牙槽神经阻滞麻醉 表面麻醉") },
        {
          label: "充填",
          options: list("去净腐质 备洞 垫底 酸蚀粘接 光固化树脂充填 玻璃离子充填 调颌抛光"),
        },
        {
          label: "根管",
          options: list("开髓 拔髓 测量工作长度 根管预备 冲洗干燥 封药 热牙胶充填 暂封"),
        },
      ],
    },
    {
      label: "外科",
      children: [
        { label: "拔牙", options: list("分离牙龈 挺松患牙 完整拔除 搔刮拔牙窝 压迫止血 咬棉球30分钟") },
        { label: "切开", options: list("切开引流 冲洗脓腔 放置引流条") },
        { label: "缝合", options: list("间断缝合 一周后拆线 拆除缝线") },
      ],
    },
    {
      label: "牙周",
      children: [
        { label: "洁治", options: list("超声龈上洁治 抛光 喷砂") },
        { label: "刮治", options: list("龈下刮治 根面平整 牙周袋冲洗 局部上药") },
      ],
    },
    {
      label: "修复",
      children: [
        { label: "预备", options: list("牙体预备 排龈 取模 比色 制作临时冠") },
        { label: "戴牙", options: list("试戴 调整邻接 调整咬合 粘固 去除多余粘接剂") },
      ],
    },
  ] satisfies { label: string; children: PhraseRow[] }[],

  treatPlanOptions: [
    { label: "牙体", options: list("树脂充填 玻璃离子充填 嵌体修复 根管治疗 根管再治疗 活髓保存 全冠修复 定期观察") },
    { label: "牙周", options: list("超声洁治 龈下刮治 牙周维护 牙龈切除术 翻瓣术 松牙固定 3个月后复查") },
    { label: "外科", options: list("拔除患牙 拔除阻生智齿 切开引流 根尖切除术 系带修整 转口腔颌面外科") },
    { label: "修复", options: list("固定桥修复 可摘局部义齿修复 全口义齿修复 种植修复 贴面修复 拔牙3个月后修复") },
    { label: "正畸", options: list("固定矫治 隐形矫治 间隙保持 扩弓 拔牙矫治 佩戴保持器") },
    { label: "儿牙", options: list("窝沟封闭 涂氟 预成冠修复 乳牙根管治疗 拔除滞留乳牙 6个月后复查") },
  ] satisfies PhraseRow[],

  oralOptions: [
    {
      label: "牙体",
      children: [
        { label: "龋坏", columns: [list("近中 远中 咬合面 颊侧 舌侧 牙颈部"), list("浅龋 中龋 深龋 露髓")] },
        { label: "缺损", columns: [list("楔状缺损 牙体折裂 残冠 残根 磨耗 隐裂")] },
        { label: "叩诊", prefix: "叩诊", columns: [list("（-） （±） （+） （++）")] },
        { label: "探诊", prefix: "探诊", columns: [list("（-） （±） （+） （++）")] },
        { label: "冷诊", prefix: "冷诊", columns: [list("正常 敏感 迟钝 无反应")] },
        { label: "松动", prefix: "松动", columns: [list("Ⅰ度 Ⅱ度 Ⅲ度")] },
      ],
    },
    {
      label: "牙周",
      children: [
        { label: "牙龈", columns: [list("色粉质韧 红肿 退缩 增生 探诊出血 溢脓")] },
        { label: "牙石", prefix: "牙石", columns: [list("Ⅰ度 Ⅱ度 Ⅲ度")] },
        { label: "牙周袋", prefix: "牙周袋深", columns: [list("3mm 4mm 5mm 6mm 7mm以上")] },
      ],
    },
    {
      label: "黏膜与修复",
      children: [
        { label: "黏膜", columns: [list("颊黏膜 舌腹 舌背 上腭 唇内侧"), list("溃疡 糜烂 白色斑纹 充血")] },
        { label: "充填物", columns: [list("充填物完好 充填物脱落 充填物边缘继发龋")] },
        { label: "修复体", columns: [list("冠修复完好 冠边缘不密合 冠脱落 缺失未修复")] },
      ],
    },
  ] satisfies { label: string; children: FindingRow[] }[],
};

/** Adds what was chosen in a row to the findings of a text. */
export function addFinding(findings: readonly string[], row: Omit<FindingRow, "label">, picked: string): string[] {
  const { prefix = "", columns } = row;
  // In a row with one column nothing can be completed, so `first` stays empty and `belongsToLast`
  // is false.
  const first = columns.length > 1 ? columns[0]! : [];
  const last = findings.at(-1) ?? "";
  // Only the very last finding can be completed, and only while it is a bare value of the first
  // column. After 近中 the pick 浅龋 gives 近中浅龋, but the pick 咬合面 is another place and becomes a
  // finding of its own.
  const belongsToLast = first.includes(last) && !first.includes(picked);
  const others = belongsToLast ? findings.slice(0, -1) : findings;
  // The `Set` drops a repeated finding and keeps its earlier position: 咬合面深龋 and 咬合面 with the pick
  // 深龋 leave a single 咬合面深龋. The prefix goes directly before the value, so （+） in the row 叩诊
  // becomes 叩诊（+）.
  return [...new Set([...others, (belongsToLast ? last : "") + prefix + picked])];
}
