import { anybody, enteredAnew, parcel, processed, sent } from "./phrases";

// What people do at each desk, in the words of `Phone.follow`. Add to these lists what they should try as well.

/** How to get to a page with this name. */
export const entrances: Record<string, string> = {
  收费单: "收费 → 姓名/手机/项目/诊号 → row *",
  零售收费单: "零售收费",
  挂号单: "挂号 → 门诊挂号? → 列表? → row *",
  门诊单: "门诊 → row * → 修改?",
  发药单: "药房 → 姓名/手机/药品/诊号 → 姓名*: 139 → row *",
  执行单: "护士站 → row *",
  在线问诊: "门诊 → 网诊 → row *",
  微信沟通: "患者沟通 → row *",
  "*详情": "库存 → 商品|药品/物资 → row *",
};

const bill = "home → 收费 → 姓名/手机/项目/诊号";
const payment = "现金|微信|会员卡|欠费|冲减欠费";
/** Takes money and gives it back, some of it or all; changes lines, doses, prices and discounts. */
const bills = [
  `at 收费单 → 收费 → ${payment} → 确认收款`,
  `at 收费单 → 收费 → ${payment}|扫码支付 → 本次收款: 1|7.5|100 → 确认收款`,
  `at 收费单 → 收费 → 整单议价 → 现价: 1|88.88|600 → 确定 → ${payment} → 确认收款`,
  `${bill} → row *欠费* → 还款 → ${payment} → 确认收款`,
  `${bill} → row *已收费* → 退费 → 退费 → ${payment} → 确认退费`,
  `${bill} → row *项*已收费*|*部分* → 退费 → 全选*|*片|*治疗|挂号费 → 退费 → ${payment} → 确认退费`,
  `${bill} → row *酸枣仁*|*黄芪* → 退费 → 全选中药处方 → 退费剂数: 1|2|5 → 退费 → ${payment} → 确认退费`,
  `${bill} → row *酸枣仁*|*黄芪* → 改剂数 → 剂数: 1|3|10 → 确定`,
  `${bill} → row *已退费* → 重新收费 → 重新收费`,
  "at 收费单 → 更多 → * → 保存?",
  `${bill} → row *待收费* → *的数量和价格 → *: 1|3|12.5 → 收起`,
  `${bill} → row *待收费* → *片|*胶囊|*治疗|*味，*剂`,
  "at 收费单 → 积分抵扣|优惠券|卡项抵扣|折扣优惠 → * → 确定?",
  "at 收费单 → 会员卡 → 会员手机号或后4位: 0001|0008|0011 → 孙国强|何美玲|林秀英",
  "at 收费单 → 议价 → 整单价: 0|88.88|600 → 保存",
];

const herb = (letters: string, name: string) => `输入药品首字母: ${letters} → ${name} → ${name}: 10|15`;
const formula = `中药处方 → ${herb("hq", "黄芪")} → ${herb("fl", "茯苓")} → 剂数: 3|7`;
const elsewhere = "药房 → 本地药房|合作药店|空中药房|代煎代配 → 饮片|颗粒|煎药|制丸? → 确定 → 完成";
/** Sells goods and herbs without a visit. */
const sales = [
  "at 零售收费单 → 添加收费项 → row * → row * → 完成",
  `at 零售收费单 → ${formula} → 完成`,
  `at 零售收费单 → ${formula} → ${elsewhere}`,
  `at 零售收费单 → ${anybody}`,
  "home → 收费 → 挂单 → row *",
  "the night passes",
];

const byDoctor = "医生 → *科? → 不指定医生|林知远|曾慕白|白露 → 完成";
/** Registers patients, books, moves and withdraws. */
const registrations = [
  "home → 挂号 → row *",
  "home → 挂号 → 理疗预约 → row * → * → yes",
  `home → 挂号 → 新建 → ${anybody} → ${byDoctor} → 现金|微信 → 确认收款`,
  `home → 挂号 → 新建 → ${enteredAnew} → 使用档案? → ${byDoctor} → 现金 → 本次收款: 5 → 确认收款`,
  `home → 挂号 → 看板? → 后一页|今天? → 预约 *|可约 → ${anybody} → 完成|完成预约`,
  "home → 挂号 → *待定预约* → * → 拒绝|快速挂号 → 确认|完成",
  "at 挂号单 → * → yes",
  "at 挂号单 → 退费退号 → 退费 → 确认退费",
  "at 挂号单 → 详情 → 日期|时段|号源|时间|医生|理疗师 → * → 确定? → 保存 → yes",
  "at 挂号单 → 详情 → 备注 → 备注: 家属陪同 → 确定 → 保存",
];

const herbs = "at 门诊单 → 酸枣仁|茯苓|黄芪";
/** Writes records, orders and prescribes, for the patients in the queue and others. */
const visits = [
  "home → 门诊 → row *",
  "at 门诊单 → 主诉 → 请输入主诉: 头痛|咳嗽 → 确定 → 诊断 → 请输入诊断: 头痛|咳嗽 → 确定 → 保存|完成接诊",
  "at 门诊单 → 添加 → 诊疗项目 → 诊疗项目: xdt|zczl|xcg → row * → 完成",
  `at 门诊单 → 添加 → ${formula} → 完成`,
  `at 门诊单 → 添加 → ${formula} → ${elsewhere}`,
  "at 门诊单 → 添加 → 处方模板 → 公共模板? → *剂 → *汤|*散 → 使用模板",
  `${herbs} → 剂数: 2|5|9 → 完成 → 保存?`,
  `${herbs} → ${elsewhere}`,
  "home → 门诊 → row *已诊* → 修改? → 费用预览 → *总价|*处方议价|整单议价 → 折扣: 80|95 → 确定 → 确定 → 保存|完成接诊",
  "at 门诊单 → 医生 → 林知远|曾慕白",
  "at 门诊单 → 就诊历史 → row * → 复制处方|复制病历 → 替换?",
  `home → 快速接诊 → 清除患者? → ${anybody}`,
  "at 门诊单 → 保存|完成接诊",
];

const messages = "输入消息: 有没有发烧？|请拍张照片|好的 → 发送";
/** Answers patients who write. */
const answers = [
  "the patients write",
  "the line is cut",
  `at 微信沟通 → ${messages}`,
  "at 微信沟通 → 拒绝|快速挂号 → 确认|完成",
  "at 微信沟通 → 更多功能 → 快捷回复 → *",
];
/** The same for paid consultations. */
const chats = [
  ...answers,
  `at 在线问诊 → ${messages}`,
  "at 在线问诊 → 发问诊单 → *",
  "at 在线问诊 → 更多功能 → 赠送时长|结束咨询|退咨询费|在线开方 → * → yes",
  "at 在线问诊 → 更多功能 → 门诊单",
];

/** Hands medicines out and takes them back. */
const dispensing = [
  "home → 药房 → row * → 发药 → 发药",
  // what isn't handed out then is forgotten with the page
  "at 发药单 → 修改* → *: 1 → 确定 → 发药? → 发药? → home",
  "at 发药单 → 退药|更多 → 退药? → 全选|*片|*胶囊|*剂 → 退药 → 退药?",
  "at 发药单 → 审方|调配|加工|发货|重新发药 → *",
];

/** Carries treatments out. */
const treatments = [
  "at 执行单 → 执行* → 确认执行",
  "at 执行单 → 更多 → 执行历史 → 编辑 → 撤销执行 → 撤销",
  `home → 护士站 → 开单 → ${anybody} → 添加项目 → 治疗理疗 → row * → row * → 完成 → 完成`,
];

const counts = "1|2.5|12|72";
const search = "输入药品名称/条形码搜索: 阿莫西林|头孢克肟|布洛芬|黄芪|口罩 → row *";
const counted = `输入添加 → ${search} → 账面库存*: ${counts} → 保存`;
const answered = "继续提交? → 继续? → 确定?";
/** Sets prices, counts, orders, writes off, and moves goods between clinics and rooms and to the staff. */
const stock = [
  "at *详情 → 改价 → 保存",
  "at *详情 → 基本信息 → 制剂数量: 3|12|24 → 保存 → 修改",
  "at *详情 → 基本信息 → 包装单位|制剂数量单位 → 盒|瓶|片|粒 → 保存 → 修改?",
  `at *详情 → 出库 → 数量: ${counts} → 保存 → 完成 → ${answered}`,
  `home → 库存 → 盘点 → 新建 → 临时盘点 → 新建|恢复? → ${counted} → 完成|返回 → ${answered}`,
  `home → 库存 → 盘点 → 新建 → 全量盘点 → 单人盘点 → 新建|恢复? → 西药|中药饮片 → 确定 → ${counted} → 完成|返回 → ${answered}`,
  `home → 库存 → 调拨 → 新建 → 调出|调入 → 确定 → 调入门店|调出门店 → * → 添加药品 → ${search} → 调拨数量: ${counts} → 保存|完成 → 完成? → ${answered}`,
  `home → 库存 → 采购入库 → 新建 → 手动入库 → 供应商 → row * → 搜索添加 → ${search} → 入库数量: ${counts} → 进价/*: 0|9.9|15 → 保存 → 提交|返回 → ${answered}`,
  `home → 库存 → 采购入库 → row *已完成* → 退货 → 全选 → 下一步* → 退货数量: ${counts} → 提交审核|完成退货`,
  `home → 库存 → 领用 → 新建 → 领用出库 → 确定 → 领用人 → * → 添加药品 → ${search} → 数量: ${counts} → 保存 → 提交 → ${answered}`,
  "home → 库存 → 领用 → 新建 → 领用退回 → 确定 → row * → 选择退回药品 → 全选 → 提交退回* → yes",
  "home → 库存 → 采购入库|出库|调拨|领用 → row *待* → 确认*|取消*|通过*|撤回*|修改并确认* → 确定?",
  "home → 我 → 切换门店 → 青禾中医总部|青禾中医滨江诊所|青禾中医湖滨诊所 → 首页",
  `home → 库存 → 出库 → 新建 → 报损出库|领料出库|生产出库 → 确定 → 领用人? → *科? → 林知远|赵雨桐|吴思源? → 添加药品 → ${search} → 片|盒|g? → 数量: ${counts} → 保存 → 完成|返回 → ${answered}`,
  `home → 库存 → 调拨 → 新建 → 店内调拨 → 确定 → 添加药品 → 输入药品名称/条形码搜索: 六味|复方丹参 → row * → *数量: ${counts} → 保存|完成 → 完成? → ${answered}`,
  `home → 库存 → 采购入库|出库|调拨|领用|盘点 → row *草稿* → 添加药品|搜索添加|输入添加? → 完成|提交|返回 → ${answered}`,
  `home → 盘点任务 → row *未开始*|*盘点中* → ${counted} → 提交|返回 → ${answered} → 确认?`,
  "home → 库存 → 盘点 → 月末全盘 → 查看汇总表并完成 → 完成盘点 → 确认? → 保持账面数量|全部盘点为0|生成重盘草稿 → 确认?",
];

/** What everybody does, and what happens to him. */
export const everybody = [
  "* → *",
  "the next 1 changes are lost",
  "the next 1 changes are late",
  "the next 1 changes are refused",
  "the next 1 changes are missing",
  "the next 1 changes are overdue",
  "the next 9 reads are late",
  "the answers come",
  "the phone is put aside",
  "the application ends",
  "the next 1 changes are late → * → the application ends",
  "home → 门诊|收费|挂号|药房|护士站|库存 → the next 9 reads are late → row *? → back → home → the answers come",
  "the next 9 reads are late → * → back → home → the answers come",
  "the next 1 changes are late → * → back → home → the answers come",
  "kiv://outpatient/tab",
  "kiv://charge/tab",
];

/** Who works together, and at what. Each day belongs to one of these teams. A number stands for another phone of one person. */
export const teams: Record<string, string[][]>[] = [
  { cashier: [bills, sales, registrations], cashier2: [bills], doctor: [visits], pharmacist: [dispensing] },
  { cashier: [bills], doctor: [visits], doctor2: [visits], nurse: [treatments, registrations] },
  { doctor: [chats, chats, visits], doctor2: [chats], manager: [chats], cashier: [answers, bills] },
  { owner: [visits, bills, sales], owner2: [visits, bills, dispensing, registrations] },
  { director: [visits, bills, registrations, dispensing], hospitalDoctor: [visits] },
  { dentist: [visits, bills, registrations], dentalConsultant: [visits, registrations] },
  { manager: [stock], manager2: [stock], stockKeeper: [stock], pharmacist: [dispensing], cashier: [sales, bills] },
  { shopAssistant: [sales, bills, dispensing], shopkeeper: [bills, stock] },
];

const soldHerbs = `零售收费 → ${formula} → 完成 → 患者 → 选择患者: 139 → row *孙国强*|*钱志明*|*唐子墨*`;
const paid = "收费 → 现金 → 确认收款";

/** What may have been done before a day begins: from here, people reach what they seldom reach by themselves. */
export const beginnings = [
  `cashier: 收费 → 何美玲 → ${processed} → ${parcel} → ${paid}`,
  "cashier: 收费 → 孙国强 → 收费 → 欠费 → 确认收款",
  `cashier: 收费 → 郑浩然 → ${paid} → 退费 → 退费 → 现金 → 确认退费`,
  `owner: ${soldHerbs} → 开单人 → 何安平 → 2味，7剂 → 药房 → 空中药房 → 南浦药房 → 确定 → 完成 → 快递 → ${sent} → ${paid}`,
];
