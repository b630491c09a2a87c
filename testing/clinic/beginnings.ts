import { counted } from "./people/stock";
import { parcel, processed, sent } from "./phrases";

const herbs =
  "零售收费 → 中药处方 → 输入药品首字母: hq → 黄芪 → 黄芪: 10 → 剂数: 7 → 完成 → 患者 → 选择患者: 139 → row *孙国强*|*钱志明*|*唐子墨*";
const madeBy = (pharmacy: string) => `1味，7剂 → 药房 → ${pharmacy} → 确定 → 完成 → 快递 → ${sent}`;
const paid = "收费 → 现金 → 确认收款";

/** What people may have done before a day begins. From here, steps reach what they seldom reach by themselves. */
export const beginnings: string[][] = [
  [`cashier: 收费 → 何美玲 → ${processed} → ${parcel} → ${paid}`],
  [`cashier: 收费 → 何美玲 → ${processed} → ${parcel} → 收费 → 现金 → 本次收款: 100 → 确认收款`],
  ["cashier: 收费 → 孙国强 → 收费 → 欠费 → 确认收款"],
  [`cashier: 收费 → 郑浩然 → ${paid} → 退费 → 退费 → 现金 → 确认退费`],
  ["somebody prepares herbs for the clinic", `cashier: ${herbs} → ${madeBy("代煎代配")} → ${paid}`],
  [`owner: ${herbs} → 开单人 → 何安平 → ${madeBy("空中药房 → 南浦药房")} → ${paid}`],
  [`owner: ${herbs} → 开单人 → 何安平 → ${processed} → ${parcel} → ${paid}`],
  [`dentist: ${herbs} → ${paid}`],
  [`stockKeeper: 库存 → 盘点 → 月末全盘 → *已盘0种 → ${counted("布洛芬", "7")} → 提交 → yes`],
  // the clinic with several store rooms
  ["manager: 我 → 切换门店 → 青禾中医湖滨诊所 → 首页"],
];
