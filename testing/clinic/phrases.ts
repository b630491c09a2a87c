// What several stories tell.

/** A patient for the sheet on the screen. */
export const chosen = (patient: string) => `患者 → 选择患者: ${patient} → ${patient}`;
export const exchanged = (patient: string) => `患者 → 更换患者 → 选择患者: ${patient} → ${patient}`;
export const anybody = "患者 → 更换患者? → 选择患者: 139 → row *";
/** Somebody who may have a file already. */
export const enteredAnew = "患者 → 选择患者: 李婉清|季小舟 → 新建患者 → 手机号: 13900000002 → 保存";

export const sale = "零售收费 → 添加收费项 → 治疗理疗 → 针刺治疗 → 完成";
export const points = "积分抵扣 → 使用积分抵扣 → 确定";
export const askedAnew = "退费 → 退费 → 现金 → 确认退费 → 重新收费 → 重新收费";
export const processed = "更多 → 加工中药 → 保存";
/** For the open page about a parcel. */
export const sent =
  "快递公司 → 飞燕速运 → 收货地址 → 新建 → 详细地址: 西湖路1号 → 所在地区 → 浙江省 → 杭州市 → 西湖区 → 确定 → 保存 → 西湖路1号 → 保存";
export const parcel = `更多 → 快递药品 → ${sent}`;
