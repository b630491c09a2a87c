import { anybody } from "../phrases";
import { at, type Steps } from "./steps";

const openVisit = "home → 门诊 → row *";
const withoutAppointment = `home → 快速接诊 → ${anybody}`;
/** Finished visits are opened for changes. */
const atVisit = at("门诊单", `${openVisit} → 修改?`);
const atPrescriptions = at("门诊单", `${openVisit}已诊* → 修改?`);
const record = ["主诉", "诊断"].map((field) => `${field} → 请输入${field}: 头痛|咳嗽 → 确定`).join(" → ");
const herb = (letters: string, name: string) => `输入药品首字母: ${letters} → ${name} → ${name}: 10|15`;
/** Two herbs for the open editor. */
export const formula = `${herb("hq", "黄芪")} → ${herb("fl", "茯苓")} → 剂数: 3|7 → 完成`;
/** Another pharmacy prepares the formula in the open editor. */
export const elsewhere = "药房 → 本地药房|合作药店|空中药房|代煎代配 → 饮片|颗粒|煎药|制丸? → 确定 → 完成";

export const visits: Steps = {
  "opens a visit": openVisit,
  "sees somebody without an appointment": withoutAppointment,
  "writes the record": atVisit(record),
  "orders something": atVisit("添加 → 诊疗项目 → 诊疗项目: xdt|zczl|xcg → row * → 完成"),
  "writes a formula": atVisit(`添加 → 中药处方 → ${formula}`),
  "adds granules to a formula": atVisit(
    `添加 → 中药处方 → ${herb("fl", "茯苓")} → 输入药品首字母: hq → 改查颗粒 → 黄芪 → 黄芪: 10 → 完成`,
  ),
  "has a formula made elsewhere": atPrescriptions(`黄芪 → ${elsewhere}`),
  "leaves the patient to a colleague": atVisit("医生 → 林知远|曾慕白"),
  async "takes over an earlier visit"(phone) {
    await atVisit("就诊历史")(phone);
    // the visit on the screen is still the one from the queue
    const { lastRow } = phone;
    await phone.follow("row *");
    phone.lastRow = lastRow;
    await phone.follow("复制处方|复制病历 → 替换?");
  },
  "has mistaken the patient": at("门诊单", withoutAppointment)(`清除患者 → ${anybody}`),
  "takes a template": atVisit("添加 → 处方模板 → 公共模板? → *剂 → *汤|*散 → 使用模板"),
  "prescribes other doses": atPrescriptions("酸枣仁|茯苓|黄芪 → 剂数: 2|5|9 → 完成 → 保存?"),
  "changes a prescription": atPrescriptions("酸枣仁|茯苓|黄芪|针刺治疗|*片|*胶囊 → 颗粒|药房|加工|处方模板 → * → 完成"),
  // one on the whole sheet has no row in the preview
  "gives a discount": atVisit("费用预览 → *总价|*处方议价 → 折扣: 80|95 → 确定 → 确定 → 保存|完成接诊"),
  finishes: atVisit("保存|完成接诊"),
};
