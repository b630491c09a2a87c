/*
 * Builds example reports from fixed tables that are keyed by the examination's name. Laboratory
 * tests get measured items, other examinations get a conclusion, and the electrocardiogram adds
 * tables and a drawing. The format version is read from the same tables as the report, so the two
 * agree.
 */
import type { Children, TableHeaderConfig } from "../../../src/outpatient/data/report-table";
import { Storage } from "../clinic/storage";
import type { World } from "../world";

/** Results of the example laboratory tests. The reference range is sent as JSON text or as plain text. */
const results: Record<
  string,
  [name: string, enName: string, value: string, unit: string, min?: number, max?: number][]
> = {
  血常规: [
    ["白细胞计数", "WBC", "11.2", "10^9/L", 3.5, 9.5],
    ["中性粒细胞百分比", "NEUT%", "78.4", "%", 40, 75],
    ["红细胞计数", "RBC", "4.62", "10^12/L", 3.8, 5.8],
    ["血红蛋白", "HGB", "138", "g/L", 115, 175],
    ["血小板计数", "PLT", "226", "10^9/L", 125, 350],
  ],
  C反应蛋白测定: [["C反应蛋白", "CRP", "18.6", "mg/L", undefined, 10]],
  血糖测定: [["葡萄糖", "GLU", "7.8", "mmol/L", 3.9, 6.1]],
  尿常规: [
    ["尿蛋白", "PRO", "阴性", ""],
    ["尿比重", "SG", "1.015", "", 1.003, 1.03],
  ],
};

/** Results of the example examinations. */
const findings: Record<string, { findings: string; conclusion: string }> = {
  心电图: { findings: "P波消失，代以f波，心室率84次/分，R-R间期绝对不齐。", conclusion: "心房颤动" },
  腹部彩超: { findings: "肝脏形态正常，回声细密增强；胆囊、胰腺、脾脏未见异常。", conclusion: "脂肪肝（轻度）" },
};

/**
 * An undefined quantity is left out of the result, as for the P-R interval, which cannot be
 * measured without P waves.
 */
const measured = (name: string, valueQuantity: number | undefined, unit: string, normal: string): Children => ({
  name,
  children: [
    { name: "结果", unit, ...(valueQuantity === undefined ? {} : { valueQuantity }) },
    { name: "参考范围", value: normal, unit },
  ],
});

/** Tables in the reports of examinations. Reports with tables use the newer format. */
const tables: Record<string, TableHeaderConfig[]> = {
  心电图: [
    { name: "心率", children: [measured("心室率", 84, "次/分", "60 ~ 100")] },
    {
      name: "间期",
      children: [
        measured("P-R间期", undefined, "ms", "120 ~ 200"),
        measured("QRS时限", 92, "ms", "60 ~ 110"),
        measured("QTc间期", 428, "ms", "350 ~ 440"),
      ],
    },
  ],
};

export const reportVersionOf = (examination: string): number => (tables[examination] ? 2 : 1);

/** A drawing of an electrocardiogram. */
function heartTrace(world: World) {
  // H moves along the baseline to an absolute x; the relative steps after it return to the
  // baseline 44 units further on. Starts must therefore lie at least 44 apart, and the last beat
  // ends at 255 + 44 = 299, just inside the width of 300. The uneven gaps fit the irregular rhythm
  // in the findings.
  const beats = [20, 75, 150, 195, 255].map((x) => `H${x}l4 10 6-80 6 95 4-25h8q8-20 16 0`).join("");
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300">
    <rect width="300" height="300" fill="#fdeeee"/><path d="M0 170${beats}" fill="none" stroke="#222" stroke-width="2"/></svg>`;
  return { url: world.store(Storage).examplePicture("heart-trace", drawing) };
}

export function reportOf(world: World, examination: string) {
  const items = results[examination]?.map(([name, enName, value, unit, min, max]) => {
    // One bound is enough: C反应蛋白 has no minimum, and JSON drops the undefined member, which leaves
    // {"max":10}.
    const isNumber = min !== undefined || max !== undefined;
    const ref = isNumber ? JSON.stringify({ min, max }) : "阴性";
    return { id: enName, itemCode: enName, name, enName, value, unit, type: isNumber ? 1 : 3, ref };
  });
  // Tests with items get no conclusion; an unknown examination gets a normal one without findings.
  const seen = items ? undefined : (findings[examination] ?? { conclusion: "未见异常" });
  const imageFiles = examination === "心电图" ? [heartTrace(world)] : [];
  return { items: items ?? [], tables: tables[examination], imageFiles, attachments: [], ...seen };
}
