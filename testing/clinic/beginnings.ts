import { counted } from "./people/stock";

const address = "收货地址 → 新建 → 详细地址: 西湖路1号 → 所在地区 → 浙江省 → 杭州市 → 西湖区 → 确定 → 保存 → 西湖路1号";
const parcel = `快递公司 → 飞燕速运 → ${address} → 保存`;
const processedAndSent = `更多 → 加工中药 → 保存 → 更多 → 快递药品 → ${parcel}`;
const paid = "收费 → 现金 → 确认收款";
const herbs = `零售收费 → 中药处方 → 输入药品首字母: hq → 黄芪 → 黄芪: 10 → 剂数: 7 → 完成 → 患者 → 选择患者: 139 → row *孙国强*|*钱志明*|*唐子墨*`;
const sentTo = (pharmacy: string) => `1味，7剂 → 药房 → ${pharmacy} → 确定 → 完成 → 快递 → ${parcel}`;

/** What people may have done before a day begins. From here, steps reach what they seldom reach by themselves. */
export const beginnings: string[][] = [
  [`cashier: 收费 → 何美玲 → ${processedAndSent} → ${paid}`],
  [`cashier: 收费 → 何美玲 → ${processedAndSent} → 收费 → 现金 → 本次收款: 100 → 确认收款`],
  ["somebody prepares herbs for the clinic", `cashier: ${herbs} → ${sentTo("代煎代配")} → ${paid} → 支付`],
  [`owner: ${herbs} → 开单人 → 何安平 → ${sentTo("空中药房 → 南浦药房")} → ${paid} → 支付`],
  [`owner: ${herbs} → 开单人 → 何安平 → ${processedAndSent} → ${paid}`],
  [`dentist: ${herbs} → ${paid}`],
  [`stockKeeper: 库存 → 盘点 → 月末全盘 → *已盘0种 → ${counted("布洛芬", "7")} → 提交 → yes`],
];
