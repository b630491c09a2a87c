/*
 * Plays stories about bills, refunds and what is handed out, often with two people at work on the
 * same bill. Most tests use sameSheet: a detour with an interruption must end on the same sheet as
 * a direct way. The others look for certain texts, offers or messages. A line with `goes on`
 * continues on a phone where it stood, so it needs an earlier line of that person. The constants
 * are pieces of stories joined by arrows and shared between tests, so a change to one reaches each
 * story that contains it.
 */
import { expect, test } from "vitest";
import { askedAnew, chosen, exchanged, parcel, points, processed, sale, sent } from "./phrases";
import { after, sameSheet } from "./story";

const remark = "manager: 挂号 → 李婉清 → 详情 → 备注 → 备注: 家属陪同 → 确定 → 保存";
// The payment page is open before the remark is saved. A single 确认收款 must still be enough, as in
// the direct story.
test(
  "a remark at the front desk doesn't disturb whoever takes the fee",
  sameSheet(
    ["cashier: 收费 → 李婉清 → 收费 → 现金", remark, "cashier goes on: 确认收款"],
    [remark, "cashier: 收费 → 李婉清 → 收费 → 现金 → 确认收款"],
  ),
);

/**
 * Leaves the cashier on the page of the paid bill, from where `cashier goes on: 退费` can follow.
 */
const bill = "cashier: 收费 → 孙国强 → 收费 → 现金 → 确认收款";
/**
 * Adds one examination to a finished visit, which makes something new due on a bill that may be
 * paid already. The letters `xdt` are the initials of 心电图.
 */
const examined = "doctor: 门诊 → 孙国强 → 修改 → 添加 → 诊疗项目 → 诊疗项目: xdt → 心电图 → 完成 → 保存";
const handedOut = "pharmacist: 药房 → 孙国强 → 发药";
test(
  "what the pharmacy hands out doesn't disturb whoever takes money for the rest of the bill",
  sameSheet(
    [bill, examined, "cashier: 收费 → 孙国强 → 收费 → 现金", handedOut, "cashier goes on: 确认收款"],
    [bill, examined, handedOut, "cashier: 收费 → 孙国强 → 收费 → 现金 → 确认收款"],
  ),
);

const rest = "cashier: 收费 → 孙国强";
/**
 * Stops while the visit is being edited, so that a test can go on with an addition or with an
 * existing prescription.
 */
const orders = "doctor: 门诊 → 孙国强 → 修改";
// The doctor has chosen the examination but saves it after the money was taken. The payment must
// cover the old lines alone and leave the new one due, just as if he had begun after the payment.
test(
  "what the doctor is adding to his orders while they are paid is charged afterwards",
  sameSheet(
    [
      `${orders} → 添加 → 诊疗项目 → 诊疗项目: xdt → 心电图`,
      "cashier: 收费 → 孙国强 → 收费 → 现金",
      "doctor goes on: 完成",
      "cashier goes on: 确认收款",
      "doctor goes on: 保存",
      rest,
    ],
    [bill, examined, rest],
  ),
);
/**
 * Begins at the search field, so it fits an opened prescription as well as a new one. The last
 * step saves the visit itself.
 */
const medicine =
  "输入药品首字母: blf → 布洛芬缓释胶囊(舒宁) → 逐项填写 → 口服 → 每天2次 → 每次用量: 1 → 天数: 5 → 完成 → 完成 → 保存";
// The doctor has an existing prescription open when it is paid. What he then adds must not slip
// into the paid one, so the direct story makes a new 西药处方 for it.
test(
  "a medicine for a prescription that is paid meanwhile is a new prescription",
  sameSheet(
    [`${orders} → 苯磺酸氨氯地平片`, bill, `doctor goes on: ${medicine}`, rest],
    [bill, `${orders} → 添加 → 西药处方 → ${medicine}`, rest],
  ),
);

// The question whether to close is on the screen when the order arrives. The expected story closes
// nothing, so the late 确认 must have no effect on the bill.
test(
  "nobody closes a bill to which the doctor has just added",
  sameSheet(["cashier: 收费 → 孙国强 → 更多 → 关闭收费单", examined, "cashier goes on: 确认", rest], [examined, rest]),
);

/**
 * Here `yes` answers the question that other stories in these tests answer by its label, 确认.
 */
const closedFee = "cashier: 收费 → 李婉清 → 更多 → 关闭收费单 → yes";
test(
  "the front desk, too, finds a fee whose bill is closed",
  sameSheet([closedFee, "cashier: 挂号 → 李婉清 → 收费"], [closedFee, "cashier: 收费 → 姓名/手机/项目/诊号 → 李婉清"]),
);

/**
 * The name of a setting, told like any other line. It holds from its place in the story onwards,
 * which one test below uses to change the rule in the middle of a refund.
 */
const whole = "only whole bills are refunded";
// The expected story never closes the bill. After the addition the old lines must therefore be due
// again together with the new one, because a choice among them isn't possible here.
test(
  "where only whole bills are charged, a closed one has nothing that can't be paid once the doctor adds to it",
  sameSheet(
    [whole, "cashier: 收费 → 孙国强 → 更多 → 关闭收费单 → yes", examined, "cashier: 收费 → 孙国强"],
    [whole, examined, "cashier: 收费 → 孙国强"],
  ),
);

const headache = "doctor: 门诊 → 李婉清 → 主诉 → 主诉: 头痛 → 确定 → 诊断 → 请输入诊断: 头痛 → 确定";
// The front desk sets the fee to 0 before the visit ends, so finishing the visit must not bring
// the usual fee back.
test(
  "a fee is waived, whether by the doctor or by the front desk",
  sameSheet(
    [`${headache} → 挂号费: 0 → 完成接诊`, "cashier: 挂号 → 李婉清"],
    ["cashier: 挂号 → 李婉清 → 详情 → 挂号费: 0 → 保存", `${headache} → 完成接诊`, "cashier: 挂号 → 李婉清"],
  ),
);

const buyer = `owner: 零售收费 → ${chosen("钱志明")}`;
/**
 * Ten of one herb in five doses. `order("hq", "黄芪")` becomes `空中药房 → 输入药品首字母: hq → 黄芪 → 黄芪: 10 →
 * 剂数: 5 → 完成`, and the letters have to be the initials that find the name.
 */
const order = (letters: string, name: string) =>
  `空中药房 → 输入药品首字母: ${letters} → ${name} → ${name}: 10 → 剂数: 5 → 完成`;
/**
 * Picks the address that `sent` has written down, so it can only follow a story with `sent` in it.
 */
const sentThereToo = "快递 → 快递公司 → 飞燕速运 → 收货地址 → 西湖路1号 → 保存";
test(
  "orders that an outside pharmacy sends together need their address once",
  sameSheet(
    [`${buyer} → ${order("hq", "黄芪")} → ${order("fl", "茯苓")} → 快递 → ${sent}`],
    [`${buyer} → ${order("hq", "黄芪")} → 快递 → ${sent} → ${order("fl", "茯苓")} → ${sentThereToo}`],
  ),
);

test("nothing is charged that an outside pharmacy couldn't send anywhere", async () => {
  // Looks at the message instead of the sheet. It is wrapped in a list because `look` has to
  // answer a list of strings.
  expect(await after([`${buyer} → 开单人 → 何安平 → ${order("hq", "黄芪")} → 收费`], ({ said }) => [said])).toEqual([
    "收货地址不能为空",
  ]);
});

const paid = "收费 → 现金 → 确认收款";
// The delay stands directly before 确认收款, so the payment itself is what is late. The page is gone
// when the answer arrives, and the list must then look as it does after an ordinary payment,
// without a draft.
test(
  "a sale whose page a link has closed before the payment was confirmed leaves no draft to be paid again",
  sameSheet(
    [
      `cashier: ${sale} → 收费 → 现金 → the next 1 changes are late → 确认收款 → kiv://home → 放弃 → the answers come → 收费`,
    ],
    [`cashier: ${sale} → ${paid}`, "cashier: 收费"],
  ),
);

// The points are deducted before the buyer is exchanged. Nothing of that deduction may be left, so
// the sheet must equal that of a sale which had the second buyer from the start.
test(
  "a sale keeps no points of the former buyer",
  sameSheet(
    [`cashier: ${sale} → ${chosen("何美玲")} → ${points} → ${exchanged("孙国强")}`],
    [`cashier: ${sale} → ${chosen("孙国强")}`],
  ),
);

test(
  "a sale keeps no prepaid treatment of the former buyer",
  sameSheet(
    [`cashier: ${sale} → ${chosen("孙国强")} → 卡项抵扣 → 针灸调理次卡 → 确定 → ${exchanged("李婉清")}`],
    [`cashier: ${sale} → ${chosen("李婉清")}`],
  ),
);

const card = (lastDigits: string, owner: string) => `会员卡 → 会员手机号或后4位: ${lastDigits} → ${owner}`;
test(
  "a sale keeps no points of another member",
  sameSheet(
    [`cashier: ${sale} → ${card("0008", "何美玲")} → ${points} → ${card("0005", "吴桂芳")}`],
    [`cashier: ${sale} → ${card("0005", "吴桂芳")}`],
  ),
);

const more = "添加收费项 → 氯雷他定片 → 完成";
// The detour opens the parcel once more after the exchange. It must show what a first look at a
// parcel for the new buyer shows, without the address entered before.
test(
  "a parcel doesn't go to the former buyer",
  sameSheet(
    [`cashier: 零售收费 → ${more} → ${chosen("何美玲")} → ${parcel} → ${exchanged("孙国强")} → 快递`],
    [`cashier: 零售收费 → ${more} → ${chosen("孙国强")} → 更多 → 快递药品`],
  ),
);

// The same steps run twice: the first time they add the medicine, the second time they take it out
// again. With no medicine left to send, the parcel has to go too.
test(
  "a parcel goes with the last medicine",
  sameSheet(
    [`cashier: ${sale} → ${chosen("何美玲")} → ${more} → ${parcel} → ${more}`],
    [`cashier: ${sale} → ${chosen("何美玲")}`],
  ),
);

const fewer = "cashier: 收费 → 孙国强 → 阿托伐他汀钙片的数量和价格 → 阿托伐他汀钙片: 1 → 收起 → 更多 → 保存修改";
const advice = "doctor: 门诊 → 孙国强 → 修改 → 医嘱 → 医嘱: 多喝水 → 确定 → 保存";
// The advice is saved with the whole visit, though no order has changed. The count of 1 that the
// cashier saved must survive that.
test("a changed record leaves the cashier's bill alone", sameSheet([fewer, advice, "cashier: 收费 → 孙国强"], [fewer]));

/**
 * A tap on a line that is to be charged leaves it out; 保存修改 keeps that choice for whoever opens
 * the bill next.
 */
const savedWithout = "收费 → 何美玲 → 针刺治疗 → 更多 → 保存修改";
test(
  "what a cashier has left out and saved isn't charged by a colleague either",
  sameSheet(
    [`cashier: ${savedWithout}`, "manager: 收费 → 何美玲 → 收费 → 现金 → 确认收款"],
    ["manager: 收费 → 何美玲 → 针刺治疗 → 收费 → 现金 → 确认收款"],
  ),
);

const fiveDoses = "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 剂数: 5 → 完成 → 保存";
// The formula has seven doses at first. The cashier adds processing for these, then the doctor
// lowers them to five, and the processing must follow. The setting at the top must not stop a
// change that adds nothing.
test(
  "herbs are processed as they are prescribed, whoever comes first, also when nothing can be added any more",
  sameSheet(
    [
      "nothing is prescribed after the visit",
      `cashier: 收费 → 何美玲 → ${processed} → 更多 → 保存修改`,
      fiveDoses,
      "cashier: 收费 → 何美玲",
    ],
    [fiveDoses, `cashier: 收费 → 何美玲 → ${processed}`],
  ),
);

const decocted =
  "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 加工 → 已关闭 → 煎药 → 机器煎药 → 每剂袋数: 3 → 确定 → 完成 → 保存";
// Processing is cancelled and then added again by the cashier. The paid bill must still equal the
// one with the doctor's own order, with no trace of the cancelling.
test(
  "processing that was taken back leaves nothing",
  sameSheet(
    [decocted, `cashier: 收费 → 何美玲 → 更多 → 取消加工 → ${processed} → 收费 → 现金 → 确认收款`],
    [decocted, "cashier: 收费 → 何美玲 → 收费 → 现金 → 确认收款"],
  ),
);

const prescribedForLess = "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 剂数: 5 → 完成 → 保存";
// The fee of 3 was agreed while the formula had seven doses. With five it has to be worked out
// anew, so the direct story has no bargaining in it.
test(
  "what was agreed on for processing doesn't hold for other doses, whoever changes them",
  sameSheet(
    [
      decocted,
      "cashier: 收费 → 何美玲 → 议价 → 加工费: 3 → 保存 → 更多 → 保存修改",
      prescribedForLess,
      "cashier: 收费 → 何美玲",
    ],
    [decocted, prescribedForLess, "cashier: 收费 → 何美玲"],
  ),
);

const alsoExamined = "doctor: 门诊 → 何美玲 → 修改 → 添加 → 诊疗项目 → 诊疗项目: xdt → 心电图 → 完成 → 保存";
// After closing, the old lines are left out although the examination is due. The cashier taps the
// formula, the fee and the treatment to charge them again, and the processing has to come back
// with the formula.
test(
  "herbs that the patient wants after all are processed as ordered",
  sameSheet(
    [
      decocted,
      "cashier: 收费 → 何美玲 → 更多 → 关闭收费单 → yes",
      alsoExamined,
      "cashier: 收费 → 何美玲 → 8味，7剂 → 挂号费 → 针刺治疗",
    ],
    [decocted, alsoExamined, "cashier: 收费 → 何美玲"],
  ),
);

/**
 * Turns the formula of eight herbs into one of nine, which is why its line reads 8味，7剂 before this
 * step and 9味，7剂 after it.
 */
const oneMoreHerb = "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 输入药品首字母: ch → 柴胡 → 柴胡: 10 → 完成 → 保存";
test(
  "a formula that the patient doesn't want stays out when the doctor adds a herb",
  sameSheet(
    ["cashier: 收费 → 何美玲 → 8味，7剂 → 更多 → 保存修改", oneMoreHerb, "cashier: 收费 → 何美玲"],
    [oneMoreHerb, "cashier: 收费 → 何美玲 → 9味，7剂 → 更多 → 保存修改"],
  ),
);
// Here the doctor changes the formula itself, so it is due again without a tap, including the
// eight herbs that were closed. The fee and the treatment still need theirs.
test(
  "a formula that the doctor changes after the bill was closed is due with all herbs",
  sameSheet(
    ["cashier: 收费 → 何美玲 → 更多 → 关闭收费单 → yes", oneMoreHerb, "cashier: 收费 → 何美玲 → 挂号费 → 针刺治疗"],
    [oneMoreHerb, "cashier: 收费 → 何美玲"],
  ),
);

const fourDoses = "cashier: 收费 → 何美玲 → 改剂数 → 剂数: 4";
// The number is typed but not confirmed when the bill changes underneath. The late 确定 must apply
// four doses to the bill that has the examination by now.
test(
  "the doses that a cashier is entering aren't lost when the doctor orders more",
  sameSheet([fourDoses, alsoExamined, "cashier goes on: 确定"], [alsoExamined, `${fourDoses} → 确定`]),
);

const secondFormula =
  "doctor: 门诊 → 何美玲 → 修改 → 添加 → 中药处方 → 输入药品首字母: fl → 茯苓 → 茯苓: 10 → 完成 → 保存";
// Opens the processing and saves without changing anything. The second formula has none, and a
// mere look must not give it any.
test(
  "a look at how one formula is processed leaves the other one unprocessed",
  sameSheet(
    [decocted, secondFormula, "cashier: 收费 → 何美玲 → 加工 → 保存"],
    [decocted, secondFormula, "cashier: 收费 → 何美玲"],
  ),
);

const otherHerbs =
  "doctor: 门诊 → 何美玲 → 修改 → 删除中药处方 → 删除 → 添加 → 中药处方 → 输入药品首字母: fl → 茯苓 → 茯苓: 10 → 完成 → 保存";
// In both rows the expected story leaves out what the cashier added. Her processing belonged to
// the formula as it was, so the doctor's own order or his new herbs take its place.
test.each([
  ["orders it himself", decocted],
  ["prescribes other herbs", otherHerbs],
])("processing that a cashier has added ends when the doctor %s", async (_, ordered) => {
  const added = `cashier: 收费 → 何美玲 → ${processed} → 更多 → 保存修改`;
  await sameSheet([added, ordered, "cashier: 收费 → 何美玲"], [ordered, "cashier: 收费 → 何美玲"])();
});

/**
 * Refunds the two services alone and keeps the herbs paid, so the pharmacy still has something to
 * hand out.
 */
const servicesPaidBack = "退费 → 快递费 → 加工费 → 退费 → 现金 → 确认退费";
const pharmacy = "pharmacist: 药房 → 何美玲";
// The last phone is the pharmacist's, so what is compared is the work left for the pharmacy, not
// the cashier's bill.
test(
  "the pharmacy neither processes nor sends herbs once the patient has his money back for that",
  sameSheet(
    [`cashier: 收费 → 何美玲 → ${processed} → ${parcel} → ${paid} → ${servicesPaidBack}`, pharmacy],
    [`cashier: 收费 → 何美玲 → ${paid}`, pharmacy],
  ),
);

const paidInPart = "收费 → 现金 → 本次收款: 100 → 确认收款 → 返回";
// With 到付 the receiver pays the courier. The parcel is called off between a first payment of 100
// and the rest, and the pharmacy must see an order that never had one.
test(
  "a parcel that is called off before the rest of the bill is paid isn't sent",
  sameSheet(
    [
      `cashier: 收费 → 何美玲 → ${parcel} → 快递 → 付款方式 → 到付 → 保存 → ${paidInPart} → 更多 → 取消快递 → ${paid}`,
      pharmacy,
    ],
    [`cashier: 收费 → 何美玲 → ${paidInPart} → ${paid}`, pharmacy],
  ),
);

const toRefund = `cashier: 收费 → 孙国强 → ${paid} → 退费`;
// The rule changes after a single item was chosen. Confirming must not refund that part: the
// cashier is told, goes back and opens the refund again, which then looks as if the rule had held
// from the start.
test(
  "who chooses what to refund learns that the clinic refunds only whole bills by now",
  sameSheet(
    [
      `${toRefund} → 血糖测定 → 退费 → 现金`,
      "only whole bills are refunded",
      "cashier goes on: 确认退费 → 确认 → 返回 → 退费 → 确认 → 退费",
    ],
    ["only whole bills are refunded", toRefund],
  ),
);

const handedOver = "pharmacist: 药房 → 吴桂芳 → 发药 → 发药";
/**
 * The stars in a `row` step stand for whatever text lies between, so the row is found by patient
 * and herb.
 */
const choosing = "cashier: 收费 → 姓名/手机/项目/诊号 → row *吴桂芳*党参* → 退费";
const broughtBack = "pharmacist goes on: 退药 → 全选 → 退药 → yes";
const restPaidBack = "全选中药处方 → 退费 → 微信 → 确认退费";
test(
  "a patient can bring his herbs back to the pharmacy while the cashier waits for them",
  sameSheet(
    [handedOver, choosing, broughtBack, `cashier goes on: ${restPaidBack}`],
    [handedOver, broughtBack, `${choosing} → ${restPaidBack}`],
  ),
);

const twoBoxesOut = "pharmacist: 药房 → 孙国强 → 修改4盒 → 发药数量*: 2 → 确定 → 发药";
const allBroughtBack = "pharmacist goes on: 更多 → 退药 → 全选 → 退药 → yes";
// Two of four boxes are out when the refund page opens. After they are brought back, 全选成药处方 must
// reach the full four, not just the two that had stayed in the pharmacy.
test(
  "a cashier who waits for medicines can refund all boxes, also if only some of them were handed out",
  sameSheet(
    [bill, twoBoxesOut, "cashier goes on: 退费", allBroughtBack, "cashier goes on: 全选成药处方"],
    [bill, twoBoxesOut, allBroughtBack, "cashier goes on: 退费 → 全选成药处方"],
  ),
);

const threeDosesOut = [`cashier: 收费 → 何美玲 → ${paid}`, `${pharmacy} → 修改7剂 → 发药剂数*: 3 → 确定 → 发药`];
// Three of seven doses are out, so four can be refunded, and the cashier enters 2. When the
// pharmacy takes the three back, seven could be refunded, but the entered 2 must stand. The rows
// differ in whether the number comes before or after the selection, and in how far the refund had
// got.
test.each([
  ["退费 → 退费剂数: 2 → 全选中药处方", "退费 → 现金 → 确认退费"],
  ["退费 → 全选中药处方 → 退费剂数: 2 → 退费 → 现金", "确认退费"],
])(
  "a cashier refunds as many doses as he has entered, also if the pharmacy takes back more after %s",
  (entered, rest) =>
    sameSheet(
      [...threeDosesOut, `cashier goes on: ${entered}`, allBroughtBack, `cashier goes on: ${rest}`],
      [...threeDosesOut, allBroughtBack, `cashier goes on: ${entered} → ${rest}`],
    )(),
);

const needled = "nurse: 护士站 → 何美玲 → 执行针刺治疗 → 确认执行";
const feeChosen = "cashier goes on: 退费 → 挂号费 → 退费 → 现金";
// The fee is chosen and the way of refund too when the treatment is carried out. Since the refund
// doesn't touch the treatment, the confirmation has to go through at once.
test(
  "what a nurse carries out doesn't disturb whoever refunds something else",
  sameSheet(
    [`cashier: 收费 → 何美玲 → ${paid}`, feeChosen, needled, "cashier goes on: 确认退费"],
    [`cashier: 收费 → 何美玲 → ${paid}`, needled, `${feeChosen} → 确认退费`],
  ),
);

const massage = "nurse: 护士站 → row *推拿治疗* → 执行推拿治疗 → 确认执行";
const undone = "nurse goes on: 更多 → 执行历史 → 编辑 → 撤销执行 → 撤销";
const massagePaid = "cashier: 收费 → row *推拿治疗* → 收费 → 现金 → 确认收款";
// Under this rule one treatment that was carried out holds up the refund of the whole bill. The
// first 退费 opens the page, and the second has to work there without leaving it, once the nurse has
// undone the treatment.
test(
  "a cashier who waits until a nurse has undone a treatment can refund it",
  sameSheet(
    [whole, massagePaid, massage, "cashier goes on: 退费", undone, "cashier goes on: 退费"],
    [whole, massagePaid, massage, undone, "cashier goes on: 退费 → 退费"],
  ),
);

const herbsElsewhere = "somebody prepares herbs for the clinic";
const decoctedElsewhere = "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 药房 → 代煎代配 → 确定 → 完成 → 保存";
const theBill = "cashier: 收费 → 何美玲";
// The cashier's processing and parcel were saved for herbs prepared in the clinic. Once the doctor
// moves them to 代煎代配, both must be gone from the bill.
test(
  "prescribed herbs that somebody else prepares by now are neither processed nor sent here",
  sameSheet(
    [herbsElsewhere, `cashier: 收费 → 何美玲 → ${processed} → ${parcel} → 更多 → 保存修改`, decoctedElsewhere, theBill],
    [herbsElsewhere, decoctedElsewhere, theBill],
  ),
);

// The herbs go out and come back: the replaced text is the same visit with 本地药房 chosen. The bill
// must then equal one that was never touched.
test(
  "a pharmacy asks nothing for herbs that the clinic prepares by now",
  sameSheet([herbsElsewhere, decoctedElsewhere, decoctedElsewhere.replace("代煎代配", "本地药房"), theBill], [theBill]),
);

const herbs = "零售收费 → 中药处方 → 输入药品首字母: hq → 黄芪 → 黄芪: 10 → 完成";
/**
 * Begins with a tap on the line of the formula, whose label 1味，1剂 fits just the single herb in one
 * dose that `herbs` sells.
 */
const elsewhere = "1味，1剂 → 药房 → 代煎代配 → 确定 → 完成";
// Opening 快递 and going back shows that a parcel can be arranged for these herbs, while the sheet
// keeps nothing of the processing chosen before they moved.
test(
  "sold herbs that somebody else prepares aren't processed here, and are sent",
  sameSheet(
    [herbsElsewhere, `cashier: ${herbs} → ${processed} → ${elsewhere} → 快递 → 返回`],
    [herbsElsewhere, `cashier: ${herbs} → ${elsewhere}`],
  ),
);

// Two steps back must lead out of the list of bills, as they do for somebody who only looked at
// it. A sale page left underneath would turn up instead.
test(
  "no paid sale stays open behind the list of bills when its pharmacy is paid later",
  sameSheet(
    [herbsElsewhere, `owner: ${herbs} → 开单人 → 何安平 → ${elsewhere} → 收费 → 现金 → 确认收款 → 返回 → 确认 → 返回`],
    ["owner: 收费 → 返回"],
  ),
);

/**
 * Leaves one herb out, pays, refunds the rest and asks for the money anew, so the choice has to
 * survive a refund and a new bill.
 */
const withoutOneHerb = `${theBill} → 明细 → 酸枣仁 → ${paid} → 退费 → 全选中药处方 → 挂号费 → 针刺治疗 → 退费 → 现金 → 确认退费 → 重新收费 → 重新收费`;
test(
  "a herb that the patient doesn't want stays out when the doctor changes the doses",
  sameSheet([withoutOneHerb, fiveDoses, theBill], [fiveDoses, withoutOneHerb, theBill]),
);

const fewerDoses = "cashier: 收费 → 何美玲 → 改剂数 → 剂数: 5 → 确定 → 更多 → 保存修改";
const fewerBoxes =
  "cashier: 收费 → 孙国强 → 苯磺酸氨氯地平片的数量和价格 → 苯磺酸氨氯地平片: 2 → 收起 → 更多 → 保存修改";
test.each([
  ["another amount of a herb", fewerDoses, "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 酸枣仁: 30 → 完成 → 保存"],
  [
    "a price for a formula",
    fewerDoses,
    "doctor: 门诊 → 何美玲 → 修改 → 费用预览 → 中药处方议价 → 折扣: 80 → 确定 → 确定 → 保存",
  ],
  [
    "a price for four boxes",
    fewerBoxes,
    "doctor: 门诊 → 孙国强 → 修改 → 费用预览 → 苯磺酸氨氯地平片总价 → 现价: 30 → 确定 → 确定 → 保存",
  ],
])("%s holds for the fewer that the cashier sells, whoever comes first", async (_, cashier, doctor) => {
  // The first two steps open the bill: `cashier: 收费 → 何美玲 → 改剂数 → …` is cut to `cashier: 收费 →
  // 何美玲`. Opening it last makes both orders of events end on the same page.
  const bill = cashier.split(" → ").slice(0, 2).join(" → ");
  await sameSheet([cashier, doctor, bill], [doctor, cashier, bill])();
});

const preparedOutside = "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 药房 → 代煎代配 → 确定 → 完成 → 保存";
const outside = "somebody prepares herbs for the clinic";
// The change of doses comes once after the herbs have moved and once before. A second order at the
// other pharmacy would make the two bills differ.
test(
  "another pharmacy prepares a formula once, also if the doctor changes it afterwards",
  sameSheet([outside, preparedOutside, fiveDoses, theBill], [outside, fiveDoses, preparedOutside, theBill]),
);

const alsoOutside =
  "doctor: 门诊 → 何美玲 → 修改 → 添加 → 中药处方 → 输入药品首字母: dg → 当归 → 当归: 10 → 药房 → 代煎代配 → 确定 → 完成 → 保存";
const anyBill = "cashier: 收费 → 姓名/手机/项目/诊号 → row *何美玲*酸枣仁*";
// In the detour the bill is already paid when the new formula arrives, so its address and payment
// come separately. The result must equal a single payment for everything.
test(
  "another pharmacy's order can be addressed and paid, also after the rest of the bill",
  sameSheet(
    [outside, `${theBill} → ${paid}`, alsoOutside, `${anyBill} → 快递 → ${sent} → ${paid}`, anyBill],
    [outside, alsoOutside, `${theBill} → 快递 → ${sent} → ${paid}`, anyBill],
  ),
);

const reopened = "cashier: 收费 → 姓名/手机/项目/诊号 → row *医用外科口罩*已关闭* → 重新打开";
// Compares the page right after 重新打开 with the same sale opened from the list, so nothing of its
// closed state may linger on the page.
test(
  "a sale that is opened again can be changed like any other",
  sameSheet([reopened], [reopened, "cashier: 收费 → row *医用外科口罩*"]),
);

const paidBill = "收费 → 姓名/手机/项目/诊号 → row *何美玲*挂号费*等*";
// The first story leaves the bill without paying the other pharmacy and does so on a second visit.
// The second story pays at once and only then opens the bill.
test(
  "an order to somebody who decocts can be paid later",
  sameSheet(
    [
      herbsElsewhere,
      decoctedElsewhere,
      `cashier: 收费 → 何美玲 → ${paid} → 返回 → yes`,
      `cashier: ${paidBill} → 支付 → 支付`,
    ],
    [herbsElsewhere, decoctedElsewhere, `cashier: 收费 → 何美玲 → ${paid} → 支付`, `cashier: ${paidBill}`],
  ),
);

const partner = "1味，1剂 → 药房 → 合作药店 → 桂花巷药店 → 确定 → 完成";
// The 3 was agreed for the herbs of the first pharmacy. With the partner's herbs the sum has to be
// worked out anew.
test(
  "a price that was agreed for herbs doesn't hold for those of another pharmacy",
  sameSheet([`owner: ${herbs} → 议价 → 小计: 3 → 保存 → ${partner}`], [`owner: ${herbs} → ${partner}`]),
);

const agreedFee = "cashier: 收费 → 李婉清 → 议价 → 挂号费: 9 → 保存";
const seen = "doctor: 门诊 → 李婉清 → 主诉 → 主诉: 失眠 → 确定 → 诊断 → 诊断: 失眠 → 确定 → 完成接诊";
// The 9 is saved before the visit ends in one story and entered afterwards in the other. Finishing
// the visit must therefore not reset the fee.
test(
  "a registration fee that the cashier has changed stays so when the visit ends",
  sameSheet([`${agreedFee} → 更多 → 保存修改`, seen, "cashier: 收费 → 李婉清"], [seen, agreedFee]),
);

const otherDoctor = "cashier: 收费 → 李婉清 → 更多 → 更换挂号医生 → 曾慕白";
test(
  "a registration fee stays with the doctor whom the cashier has named when the visit ends",
  sameSheet([`${otherDoctor} → 更多 → 保存修改`, seen, "cashier: 收费 → 李婉清"], [seen, otherDoctor]),
);

const movedToOther = "manager: 挂号 → 李婉清 → 详情 → 科室 → 针灸推拿科 → 医生 → 曾慕白 → 保存";
// Paying is what moves the patient here. The front desk is opened last, to see that the
// registration has the new doctor as if it had been edited there.
test(
  "who pays the fee of a doctor whom the cashier has named waits there, as if the front desk had moved him",
  sameSheet(
    [`${otherDoctor} → ${paid}`, "manager: 挂号 → 李婉清"],
    [movedToOther, `cashier: 收费 → 李婉清 → ${paid}`, "manager: 挂号 → 李婉清"],
  ),
);

const returned = "doctor: 门诊 → 17号，复诊 → 主诉 → 主诉: 失眠 → 确定 → 诊断 → 诊断: 失眠 → 确定 → 完成接诊";
// The expected story has no return visit at all, so finishing it must neither add to the first
// bill nor settle it.
test(
  "a return visit leaves the first visit's orders payable",
  sameSheet(["cashier: 挂号 → 何美玲 → 回诊 → 回诊", returned, "cashier: 收费 → 何美玲"], ["cashier: 收费 → 何美玲"]),
);

const moreSessions = "cashier: 收费 → 推拿治疗、中频脉冲电治疗 → 中频脉冲电治疗: 3";
const prepaid = "卡项抵扣 → 推拿次卡 → 确定";
const usedElsewhere = `cashier2: 零售收费 → 添加收费项 → 治疗理疗 → 推拿治疗 → 完成 → 患者 → 选择患者: 13900000009 → 张伟 → ${prepaid} → 收费 → 确认收款`;
// The card is used by a second cashier while the first already stands at the payment. Her
// confirmation is held up once, and 继续收费 goes on with what the card still covers.
test(
  "a prepaid treatment that was used elsewhere doesn't keep a bill from being paid",
  sameSheet(
    [`${moreSessions} → ${prepaid} → 收费 → 现金`, usedElsewhere, "cashier goes on: 确认收款 → 继续收费"],
    [usedElsewhere, `${moreSessions} → ${prepaid} → 收费 → 现金 → 确认收款`],
  ),
);

const withPoints = `零售收费 → 添加收费项 → 头孢克肟分散片 → 完成 → ${chosen("林秀英")} → ${points} → 收费`;
/**
 * Needs no way of payment, unlike the later story, which has to choose 现金 because these points are
 * gone.
 */
const spent = `cashier2: ${withPoints} → 确认收款`;
test(
  "points that were used elsewhere are paid in cash",
  sameSheet(
    [`cashier: ${withPoints}`, spent, "cashier goes on: 确认收款 → 继续收费 → 现金 → 确认收款"],
    [spent, `cashier: ${withPoints} → 现金 → 确认收款`],
  ),
);

const acupuncture = "doctor: 门诊 → 孙国强 → 修改 → 添加 → 诊疗项目 → 诊疗项目: zczl → 针刺治疗 → 完成 → 保存";
const feeTypes = "manager: 统计 → 费用类型";
// The treatment is added after the first payment in one story and before it in the other.
// Refunding and charging anew must not shift a fee to another kind in the statistics.
test(
  "a bill that was paid back and paid anew counts for the same kinds of fees",
  sameSheet(
    [bill, acupuncture, `cashier: 收费 → 孙国强 → ${askedAnew} → 收费 → 现金 → 确认收款`, feeTypes],
    [acupuncture, bill, feeTypes],
  ),
);

const partPaid = "cashier: 收费 → 孙国强 → 优惠券 → 理疗体验券 → 确定 → 收费 → 现金 → 本次收款: 100 → 确认收款 → 返回";
const coupons = `cashier: ${sale} → ${chosen("孙国强")} → 优惠券`;
// The coupon is used with a payment of 100, then an examination is added and the money goes back.
// The list of coupons must look as if none had been used.
test(
  "a coupon comes back with what it was used for, whatever was ordered since",
  sameSheet([partPaid, examined, "cashier: 收费 → 孙国强 → 退费 → 退费 → 现金 → 确认退费", coupons], [coupons]),
);

test("a doctor's discount survives a smaller count, also where cashiers may not bargain", async () => {
  const discount = "doctor: 门诊 → 何美玲 → 修改 → 费用预览 → 针刺治疗总价 → 折扣: 80 → 确定 → 确定 → 保存";
  const fewer = "cashier: 收费 → 何美玲 → 针刺治疗的数量和价格 → 针刺治疗: 4 → 收起 → 收费 → 现金 → 确认收款";
  // At 80 percent a session of 80.00 costs 64.00, so four sessions come to 256.00. The count is
  // lowered by a cashier who may not bargain, and the doctor's price has to hold nevertheless.
  expect(await after(["cashiers may not bargain", discount, fewer])).toEqual(
    expect.arrayContaining(["已收费", "4次", "256.00"]),
  );
});

test("an inhalation of which the patient buys a part is given as often as that lasts", async () => {
  const twoAmpoules = "吸入用布地奈德混悬液的数量和价格 → 吸入用布地奈德混悬液: 2 → 收起 → 收费 → 现金 → 确认收款";
  // Two ampoules are bought, so the nurse sees two inhalations, none of them given yet.
  expect(await after([`cashier: 收费 → 王小满 → ${twoAmpoules}`, "nurse: 护士站 → 王小满"])).toContain("已执行0/2次");
});

test("the amount of a herb is shown as it is typed, for one dose", async () => {
  const typed = "明细 → 酸枣仁的数量和价格 → 酸枣仁: 30 → 收起";
  // The formula has seven doses, yet the typed 30 must be shown as the amount in one dose and not
  // multiplied to 210.
  expect(await after([`cashier: 收费 → 何美玲 → ${typed}`])).toContain("每剂30g");
});

test("herbs that the patient doesn't take have as many doses as the others", async () => {
  const fewer = "cashier: 收费 → 何美玲 → 改剂数 → 剂数: 5 → 确定 → 明细 → 酸枣仁";
  // The herb that was left out still counts among the eight and takes the five doses of the
  // others, instead of keeping seven.
  expect(await after([`${fewer} → 收费 → 现金 → 确认收款`])).toContain("8味，5剂，1味已退单");
});

test("herbs that are partly refunded and partly handed out stay processed", async () => {
  const allHerbs = "退费 → 全选中药处方";
  // Of seven doses two are refunded and three handed out, which leaves 7 - 2 - 3 = 2 for the last
  // refund.
  const story = [
    `cashier: 收费 → 何美玲 → ${processed} → ${paid} → 退费 → 退费剂数: 2 → 全选中药处方 → 退费 → 现金 → 确认退费`,
    `${pharmacy} → 修改5剂 → 发药剂数*: 3 → 确定 → 发药`,
    `cashier: 收费 → 姓名/手机/项目/诊号 → row *何美玲*部分退费* → ${allHerbs}`,
  ];
  // two doses at 13.69 yuan
  expect(await after(story)).toContain("27.38");
});

test("who is being entered above a sale is in its draft, and has a file before he pays", async () => {
  const entered = "患者 → 选择患者: 新来的 → 新建患者 → 手机号: 13900001111 → the sign-in ends";
  // The sign-in ended before the new patient was saved. The draft brings the entry back, and 患者 →
  // 保存 makes the file between the first 收费 and the one that takes the money.
  const goneOn = "收费 → row *新来的* → 收费 → 患者 → 保存 → 收费 → 现金 → 确认收款";
  const story = [`cashier: 零售收费 → ${more} → ${entered}`, `cashier goes on: ${goneOn}`];
  expect(await after(story)).toEqual(expect.arrayContaining(["已收费", "新来的"]));
});

test(
  "a buyer who is entered as new is offered the file that he has",
  sameSheet(
    ["cashier: 零售收费 → 患者 → 选择患者: 李婉清 → 新建患者 → 手机号: 13900000002 → 保存 → 使用档案"],
    [`cashier: 零售收费 → ${chosen("李婉清")}`],
  ),
);

test("what a doctor orders after the bill was closed is due", async () => {
  const closed = "cashier: 收费 → 孙国强 → 更多 → 关闭收费单 → 确认";
  expect(await after([closed, examined, "cashier: 收费 → 孙国强"])).toContain("心电图");
});

const served = `${theBill} → ${processed} → ${parcel} → 更多 → 保存修改`;
const moreDoses = "doctor: 门诊 → 何美玲 → 修改 → 酸枣仁 → 剂数: 9 → 完成 → 保存";
// The changed formula is due by itself after the closing, with its processing and parcel, while
// the fee and the treatment stay out. The direct story reaches that by tapping these two.
test(
  "herbs of which the doctor orders more after the bill was closed are processed and sent as before",
  sameSheet(
    [served, "cashier: 收费 → 何美玲 → 更多 → 关闭收费单 → 确认", moreDoses, theBill],
    [served, moreDoses, `${theBill} → 挂号费 → 针刺治疗`],
  ),
);

test("a doctor to whom a patient returns sees what the fee was, not what the first visit was", async () => {
  const story = [bill, "cashier: 挂号 → 孙国强 → 回诊 → 回诊", "doctor: 门诊 → row *孙国强*回诊*|*孙国强*待诊*"];
  expect(await after(story)).toContain("¥15.00 已收费");
});

// A fee that was left out is shown as 0.00 with a note, a lowered one with the new amount. The
// visit had already ended when the cashier changed it.
test.each([
  ["left out", "挂号费", "¥0.00，已退单"],
  ["lowered", "议价 → 挂号费: 9 → 保存", "¥9.00"],
])("a doctor sees that the cashier has %s the fee of a finished visit", async (_, change, seen) => {
  const story = [`cashier: 收费 → 孙国强 → ${change} → ${paid}`, "doctor: 门诊 → 孙国强"];
  expect(await after(story)).toContain(seen);
});

test("only cashiers are offered to settle a fee that is on the visit's bill", async () => {
  // Plays the story in a new clinic for each call, so the two people don't affect each other.
  const offersTo = (person: string) =>
    after([`${person}: 挂号 → 孙国强`], ({ offers }) => offers.map(({ text }) => text));
  expect(await offersTo("nurse")).not.toContain("收费");
  expect(await offersTo("cashier")).toContain("收费");
});

test("who pays back a part of a registration fee can pay back the rest later", async () => {
  // Takes 5 in cash and puts the rest down as a debt, so that the later refund concerns a fee that
  // was settled in two ways.
  const partOwed = "收费 → 现金 → 本次收款: 5 → 确认收款 → 欠费 → 确认收款";
  const story = [
    `nurse: 挂号 → 李婉清 → ${partOwed}`,
    "nurse: 挂号 → 李婉清 → 退费退号 → 退费 → 现金 → 确认退费 → 返回",
  ];
  expect(await after(story)).toEqual(expect.arrayContaining(["待退费", "退费"]));
});

test("no pharmacy is paid for herbs that the patient has given back, even if he doesn't get its fees back", async () => {
  const story = [herbsElsewhere, decoctedElsewhere, `cashier: 收费 → 何美玲 → 快递 → ${sent} → ${paid} → 返回`];
  const bill = "cashier: 收费 → 姓名/手机/项目/诊号 → row *何美玲*酸枣仁*";
  expect(await after([...story, bill])).toContain("支付");
  // 全选中药处方 selects the services along with the herbs; the taps on 加工费 and 快递费 take these two out
  // of the refund again.
  const refund = "退费 → 全选中药处方 → 加工费 → 快递费 → 退费 → 现金 → 确认退费";
  expect(await after([...story, `${bill} → ${refund}`])).not.toContain("支付");
});

test("herbs that move to a partner drugstore are in stock if the partner has them", async () => {
  const sheet = await after([`owner: ${herbs} → ${partner}`]);
  expect(sheet).toContain("饮片，桂花巷药店");
  expect(sheet).not.toContain("库存不足");
});

test("a withdrawn registration takes only its own fee off the bill, and isn't paid anew", async () => {
  const more = "cashier: 收费 → 李婉清 → 更多 → 添加收费项 → 治疗理疗 → 针刺治疗";
  const theBill = "cashier: 收费 → 姓名/手机/项目/诊号 → row *李婉清*";
  // The added treatment costs 80.00. Once the registration is withdrawn, that alone is due,
  // whether the bill was unpaid or refunded before.
  const due = ["80.00", "收费"];
  const unpaid = await after([`${more} → 更多 → 保存修改`, "manager: 挂号 → 李婉清 → 退号 → 退号", theBill]);
  expect(unpaid).toEqual(expect.arrayContaining(due));
  expect(unpaid).not.toContain("挂号费");
  const refunded = "cashier: 挂号 → 李婉清 → 退费退号 → 全选诊疗项目 → 退费 → 现金 → 确认退费";
  const anew = await after([`${more} → ${paid}`, refunded, `${theBill} → 重新收费 → 重新收费`]);
  expect(anew).toEqual(expect.arrayContaining(due));
  expect(anew).not.toContain("挂号费");
  // On this bill there is nothing but the fee, so the step that selects other items is cut out of
  // the refund. With the registration withdrawn nothing is left to charge anew, and the attempt is
  // refused.
  const onlyFee = [`cashier: 收费 → 李婉清 → ${paid}`, refunded.replace("全选诊疗项目 → ", "")];
  expect(await after([...onlyFee, `${theBill} → 重新收费 → 重新收费`])).toContain("操作失败：患者已退号，请重新挂号");
});

test("who takes money for a sale that a colleague deletes is told so once", async () => {
  const held = "收费 → 挂单 → row *氯雷他定片*";
  const story = [
    "manager: 零售收费 → 添加收费项 → 氯雷他定片 → 完成 → 更多 → 挂单",
    `cashier: ${held} → 收费 → 现金`,
    `manager: ${held} → 更多 → 删除挂单 → yes`,
    "cashier goes on: 确认收款 → 确认",
  ];
  // Compares the whole page. After the one 确认 just the title, the reason and the offer to refresh
  // may be left, with no second message.
  expect(await after(story, ({ texts }) => texts)).toEqual(["收费单", "收费单不存在或已被删除", "点击刷新"]);
});

test("nobody deletes a sale with a payment that has still to go back", async () => {
  const held = "收费 → 挂单 → row *郑浩然*";
  const story = ["cashier: 收费 → 郑浩然 → 更多 → 挂单", `cashier: ${held} → 更多 → 删除挂单 → 删除 → 确认`];
  // Opens the sale once more after the attempt to delete it. That it is still there with its 58.00
  // shows that the deletion was refused.
  expect(await after([...story, `cashier: ${held} → 支付异常，点击处理`])).toContain("58.00");
});

test("who hands out at the cashier's desk is told so, also after the pharmacy has taken something back", async () => {
  const handedOver = "cashier: 收费 → 孙国强 → 收费 → 现金 → 已关闭 → 确认收款";
  const takenBack =
    "pharmacist: 药房 → 姓名/手机/药品/诊号 → 姓名*: 孙国强 → row *今天* → 退药 → 阿托伐他汀钙片 → 退药 → yes";
  const more = `${orders} → 添加 → 西药处方 → ${medicine}`;
  const restPaid = "cashier: 收费 → 孙国强 → 收费 → 现金 → 确认收款";
  // The first payment also hands out, the last one doesn't. Its message must speak of the payment
  // alone, although medicines of the same bill were handed out and partly taken back before.
  expect(await after([handedOver, takenBack, more, restPaid], ({ said }) => [said])).toEqual(["收费成功"]);
});

test("nothing is offered to be handed out once the patient has all of it", async () => {
  const handedOver = "cashier: 收费 → 孙国强 → 收费 → 现金 → 已关闭 → 确认收款";
  // The examination makes the bill payable again, but it is nothing that a pharmacy hands out, so
  // the switch has no purpose here.
  expect(await after([handedOver, examined, "cashier: 收费 → 孙国强 → 收费"])).not.toContain("同时发药");
});

test("who chooses a coupon for a bill that somebody else has begun to take money for is told that it came too late", async () => {
  const partTaken = "manager: 收费 → 孙国强 → 收费 → 现金 → 本次收款: 50 → 确认收款 → 返回";
  const story = ["cashier: 收费 → 孙国强 → 优惠券", partTaken, "cashier goes on: 理疗体验券 → 确定"];
  // The coupons were opened before the part payment of 50. The late choice is answered with the
  // message that the bill has changed.
  expect(await after(story, ({ said }) => [said])).toEqual(["收费单刚刚有变化，请核对"]);
});

const owing = [
  "cashier: 收费 → 孙国强 → 收费 → 欠费 → 确认收款",
  `cashier: 零售收费 → ${more} → ${chosen("孙国强")} → 收费 → 欠费 → 确认收款`,
];
const debtsChosen = "cashier: 收费 → 姓名/手机/项目/诊号 → row *孙国强*苯磺酸* → 还款 → 全选";
const otherRepaid =
  "manager: 收费 → 姓名/手机/项目/诊号 → row *孙国强*氯雷他定片* → 还款 → 去还款 → 现金 → 本次收款: 5 → 确认收款 → 返回";
// Both debts are selected before a colleague takes 5 for one of them. 去还款 must ask for what is
// owed at that moment, not for the sum at the time of choosing.
test(
  "who chooses debts is asked for what is still owed",
  sameSheet(
    [...owing, debtsChosen, otherRepaid, "cashier goes on: 去还款"],
    [...owing, otherRepaid, `${debtsChosen} → 去还款`],
  ),
);
