/*
 * Ways through the nurses' station, where treatments are ordered, carried out and taken back.
 * Steps built with `atTreatments` go on with an open sheet if they can.
 */
import { anybody } from "../phrases";
import { at, type Steps } from "./steps";

const openTreatments = "home → 护士站 → row *";
const atTreatments = at("执行单", openTreatments);
/**
 * Ends with the 完成 of the selection; the sheet itself is finished or saved by the step.
 */
const added = "添加项目 → 治疗理疗 → row * → row * → 完成";

export const treatments: Steps = {
  "opens an execution sheet": openTreatments,
  "orders treatments": `home → 护士站 → 开单 → ${anybody} → ${added} → 完成`,
  "adds to an own sheet": atTreatments(`修改 → ${added} → 保存`),
  "changes an own sheet": atTreatments("修改 → * → 保存"),
  "carries out a treatment": atTreatments("执行* → 确认执行"),
  "does a skin test": atTreatments("皮试* → 阴性|阳性 → 确定"),
  "takes an execution back": "home → 护士站 → row *单雨欣*|*何美玲* → 更多 → 执行历史 → 编辑 → 撤销执行 → 撤销",
};
