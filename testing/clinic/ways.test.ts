/*
 * Plays stories in which several people work on the same clinic data, and checks what one of them
 * reads at the end. A story is a list of steps run in order, each naming a person and the path he
 * taps; "goes on" resumes on the page that he had left open, so the place of a colleague's step
 * between the two is the point of a test. Many tests give sameSheet two stories, the second
 * reaching the same end without the disturbance. The others read the texts that after yields and
 * look for single entries. Paths are kept in constants and joined with arrows, so a changed label
 * or a moved final 完成 touches each story built from it.
 */
import { expect, test } from "vitest";
import { askedAnew, chosen, exchanged, points, sale } from "./phrases";
import { set } from "./settings";
import { after, sameSheet } from "./story";

// The points are ticked before the patient is exchanged; the second story never had the first
// patient, so whatever of hers was left over would make the two differ.
test(
  "a registration keeps no points of the former patient",
  sameSheet(
    [`cashier: 挂号 → 新建 → ${chosen("何美玲")} → ${points} → ${exchanged("孙国强")}`],
    [`cashier: 挂号 → 新建 → ${chosen("孙国强")}`],
  ),
);

test(
  "a visit keeps nothing of the former patient",
  sameSheet(
    [`doctor: 快速接诊 → ${chosen("何美玲")} → ${exchanged("孙国强")}`],
    [`doctor: 快速接诊 → ${chosen("孙国强")}`],
  ),
);

const history = (text: string) => `既往史 → 既往史: ${text} → 确定`;
// Of the three entries typed for the first patient only 贫血 crosses over. The expected story writes
// it behind the second patient's own history, so the merge has to tell an added entry from those
// that came with the patient.
test(
  "what the doctor adds to a past history stays his, the rest goes with the former patient",
  sameSheet(
    [`doctor: 快速接诊 → ${chosen("何美玲")} → ${history("失眠3年，子宫肌瘤随访中，贫血")} → ${exchanged("孙国强")}`],
    [
      `doctor: 快速接诊 → ${chosen("孙国强")} → ${history("高血压10年，服用氨氯地平；2型糖尿病5年，服用二甲双胍，贫血")}`,
    ],
  ),
);

const patch = "添加 → 外治处方 → 成品贴 → m → 医用棉签 → 2 → 完成";
/**
 * Complaint and diagnosis together; the stories that end a visit put this before 完成接诊.
 */
const record = "主诉 → 主诉: 头痛 → 确定 → 诊断 → 诊断: 感冒 → 确定";
/**
 * A step without a person. It stands first in both stories, so that the two run under the same
 * condition; feeIsSet is used likewise.
 */
const inStock = "nothing is ordered that isn't in stock";
test(
  "a draft keeps everything, and can be finished",
  sameSheet(
    [inStock, `doctor: 门诊 → 张伟 → ${patch} → ${record}`, "doctor: 门诊 → 张伟 → 完成接诊 → 张伟"],
    [inStock, `doctor: 门诊 → 张伟 → ${patch} → ${record} → 完成接诊 → 张伟`],
  ),
);

/**
 * The agreed total of 12 is missing from the expected story: the fee of 10 that the front desk
 * sets afterwards replaces it, and the new past history arrives along with it.
 */
const agreed = "费用预览 → 整单议价 → 现价: 12 → 确定 → 确定 → 返回";
const feeIsSet = "doctors don't set the fee";
const newFee = "cashier: 挂号 → 李婉清 → 详情 → 既往史 → 既往史: 哮喘 → 确定 → 挂号费: 10 → 保存";
const seen = "doctor: 门诊 → 李婉清";
test(
  "what the front desk writes and asks for meanwhile reaches a draft",
  sameSheet([feeIsSet, `doctor: 门诊 → 李婉清 → ${agreed}`, newFee, seen], [feeIsSet, newFee, seen]),
);

const complaint = "主诉 → 主诉: 头痛 → 确定";
// The draft was begun from a registration that is then refunded. It has to end up like a quick
// visit with the same complaint, so no trace of the appointment may remain in its price.
test(
  "a draft whose patient was withdrawn and got his fee back costs what a visit without an appointment costs",
  sameSheet(
    [
      `doctor: 门诊 → 徐静怡 → ${complaint} → 返回`,
      "cashier: 挂号 → 徐静怡 → 退费退号 → 退费 → 确认退费",
      "doctor: 门诊 → 徐静怡",
    ],
    [`doctor: 快速接诊 → ${chosen("徐静怡")} → ${complaint}`],
  ),
);

const advice = "医嘱 → 医嘱: 多喝水 → 确定";
// The first phone still holds an unsaved advice when the second ends the visit. Its 保存 must then
// count as a correction of the ended visit, which is what the expected story does openly with 修改.
test(
  "a doctor who has the visit open on another phone, too, loses nothing when he ends it there",
  sameSheet(
    [`doctor: 门诊 → 张伟 → ${advice}`, `doctor2: 门诊 → 张伟 → ${record} → 完成接诊`, "doctor goes on: 保存 → 张伟"],
    [`doctor: 门诊 → 张伟 → ${record} → 完成接诊 → 张伟 → 修改 → ${advice} → 保存 → 张伟`],
  ),
);

const changes = "门诊 → 孙国强 → 修改";
const anotherAmount = "盐酸二甲双胍片 → 共: 1 → 完成";
const cardiogram = "添加 → 诊疗项目 → 诊疗项目: xdt → 心电图";
// The rows differ in how far the first phone has got: a number typed but not confirmed, one
// confirmed but not saved, and a new product not yet confirmed. Here the other phone touches
// something else, so nothing has to give way.
test.each([
  ["an amount", "苯磺酸氨氯地平片 → 共: 2", "完成 → 保存", `${cardiogram} → 完成`],
  ["an unsaved amount", "苯磺酸氨氯地平片 → 共: 2 → 完成", "保存", "血糖测定 → 共: 5 → 完成"],
  ["another product", cardiogram, "完成 → 保存", anotherAmount],
])("%s and what the doctor changes elsewhere on another phone both hold", async (_, begun, ended, other) => {
  const meanwhile = `doctor2: ${changes} → ${other} → 保存`;
  // sameSheet returns a test function; inside a test that has its own body it must be called, and
  // awaited, or nothing would be checked.
  await sameSheet(
    [`doctor: ${changes} → ${begun}`, meanwhile, `doctor goes on: ${ended} → 孙国强`],
    [meanwhile, `doctor: ${changes} → ${begun} → ${ended} → 孙国强`],
  )();
});

const otherFormula = "黄芪 → 剂数: 5 → 完成";
const infused = "吸入用布地奈德混悬液";
// Here both phones change the same prescription or list. The last column is how the other phone's
// change reads in the notice: 剂数: 5 there becomes 共5剂 here.
test.each([
  ["medicines", "孙国强", "苯磺酸氨氯地平片 → 共: 2", anotherAmount, "盐酸二甲双胍片 1盒"],
  ["medicines of which one is removed", "孙国强", "盐酸二甲双胍片 → 删除", anotherAmount, "盐酸二甲双胍片 1盒"],
  ["a formula", "何美玲", "黄芪 → 输入药品首字母: gc → 甘草 → 甘草: 3", otherFormula, "共5剂"],
  ["an infusion", "王小满", `${infused} → 每天2次 → 每天3次`, `${infused} → ${infused}: 2 → 完成`, "每次2mg"],
  ["products", "孙国强", cardiogram, "血糖测定 → 共: 5 → 完成", "血糖测定 5次"],
])(
  "%s changed on two phones are never mixed, and the doctor reads what gave way",
  async (_, patient, here, there, told) => {
    const own = `doctor: 门诊 → ${patient} → 修改 → ${here}`;
    const story = [own, `doctor2: 门诊 → ${patient} → 修改 → ${there} → 保存`];
    // Joined into one string, toContain finds a part of a text. On the list itself it would ask
    // for an entry that equals the whole.
    expect((await after([...story, "doctor goes on: 完成"])).join()).toContain(told);
    // The expected story leaves the second phone out entirely: what is confirmed here replaces the
    // other version as a whole, even though that one was saved first.
    await sameSheet(
      [...story, `doctor goes on: 完成 → 知道了 → 保存 → ${patient}`],
      [`${own} → 完成 → 保存 → ${patient}`],
    )();
  },
);

// In the second row one phone writes 咳嗽 while the other saves 头痛, and the result is 头痛；咳嗽: the
// saved text first, then the one still being written.
test.each([
  ["an order", cardiogram, "完成", `${cardiogram} → 完成`],
  ["a text", "主诉 → 主诉: 咳嗽", "确定", "主诉 → 主诉: 头痛；咳嗽 → 确定"],
])(
  "%s that the doctor is writing while he ends the visit on another phone isn't lost",
  async (_, begun, ended, whole) => {
    const end = `doctor2: 门诊 → 张伟 → ${record} → 完成接诊`;
    await sameSheet(
      [`doctor: 门诊 → 张伟 → ${begun}`, end, `doctor goes on: ${ended} → 保存 → 张伟`],
      [end, `doctor: 门诊 → 张伟 → 修改 → ${whole} → 保存 → 张伟`],
    )();
  },
);

test.each([
  ["what he has ordered on another phone", `doctor2: ${changes} → ${anotherAmount} → 保存`, "1盒"],
  ["what the patient has paid meanwhile", "cashier: 收费 → 孙国强 → 收费 → 现金 → 确认收款", "168.60"],
])("a price that the doctor agrees on doesn't change %s", async (_, meanwhile, kept) => {
  // Stops at the first 确定, with the preview still open; the second comes only after the
  // colleague's step, so the agreement is completed on figures that have changed meanwhile.
  const agreement = `doctor: ${changes} → 费用预览 → 整单议价 → 现价: 100 → 确定`;
  expect(await after([agreement, meanwhile, "doctor goes on: 确定 → 保存 → 孙国强"])).toContain(kept);
});

const total = "费用预览 → 整单议价 → 现价: 100 → 确定 → 确定";
// The reads are refused before the second phone saves its total and answered only afterwards, so
// the first phone can't have learned of the 100 when it goes on. The total must survive a save
// that was prepared without it.
test(
  "a total that the doctor has agreed on stays when he saves an advice on a phone that hasn't heard of it",
  sameSheet(
    [
      `doctor: ${changes} → ${advice} → the next 9 reads are refused`,
      `doctor2: ${changes} → ${total} → 保存`,
      "doctor goes on: the answers come → 保存 → 保存 → 孙国强",
    ],
    [`doctor: ${changes} → ${total} → ${advice} → 保存 → 孙国强`],
  ),
);

const infusion = "添加 → 输注处方 → 输入药品首字母: tbqs → 注射用头孢曲松钠 → 注射用头孢曲松钠: 1 → g: 2 → 完成";
const otherDoctor = "医生 → 曾慕白";
/**
 * Level 0 is open to all three titles, level 1 to 232 alone. The rules are put first in both
 * stories, before anything is prescribed.
 */
const antibioticRules = set({
  antimicrobialDrugManagement: {
    enable: 1,
    rules: [
      { restrictedLevel: 0, availableBusiness: [0], availableTitles: ["232|副主任医师", "233|主治医师", "234|医师"] },
      { restrictedLevel: 1, availableBusiness: [0], availableTitles: ["232|副主任医师"] },
    ],
  },
});
// The stories differ only in the final 完成接诊. Equal sheets mean that pressing it changed nothing,
// so the visit was not ended.
test(
  "nobody has an antibiotic prescribed in the name of a doctor who may not",
  sameSheet(
    [antibioticRules, `doctor: 门诊 → 张伟 → ${infusion} → ${otherDoctor} → ${record} → 完成接诊`],
    [antibioticRules, `doctor: 门诊 → 张伟 → ${infusion} → ${otherDoctor} → ${record}`],
  ),
);

/**
 * Stops before 完成, so that a story can still choose a pharmacy; whoever uses it closes the
 * prescription himself.
 */
const formula =
  "添加 → 中药处方 → 输入药品首字母: hq → 黄芪 → 黄芪: 10 → 输入药品首字母: ds → 党参 → 党参: 10 → 剂数: 3";
// The first story names no pharmacy: it picks 颗粒, then changes to 煎药, and must arrive where the
// second gets by choosing 南浦药房 by name.
test(
  "herbs that one outside pharmacy doesn't have come from the next",
  sameSheet(
    [`owner: 门诊 → 钱志明 → ${formula} → 药房 → 空中药房 → 颗粒 → 确定 → 药房 → 煎药 → 确定 → 完成`],
    [`owner: 门诊 → 钱志明 → ${formula} → 药房 → 空中药房 → 南浦药房 → 确定 → 完成`],
  ),
);

/**
 * The last 完成 closes the medicine, not the prescription around it; that takes another 完成, which
 * some stories hold back on purpose.
 */
const tablets = "输入药品首字母: bl → 布洛芬* → 逐项填写 → 口服 → 每天2次 → 每次用量: 1 → 天数: 3 → 完成";
const everything = `${record} → 添加 → 西药处方 → ${tablets} → 完成 → ${patch} → ${infusion} → ${formula} → 完成 → ${cardiogram} → 完成`;
test(
  "whoever writes everything again on another phone has ordered it once",
  sameSheet(
    [
      `doctor: 门诊 → 张伟 → ${everything} → 返回`,
      `doctor2: 门诊 → 张伟 → ${everything} → 完成接诊`,
      "doctor goes on: 张伟",
    ],
    [`doctor: 门诊 → 张伟 → ${everything} → 完成接诊 → 张伟`],
  ),
);

/**
 * replace changes the first match and returns the text as it was when there is none. If the 3 in
 * tablets or formula is changed, change it here too, or both phones would order the same and the
 * next test would show nothing.
 */
const otherwise = everything.replace("天数: 3", "天数: 5").replace("剂数: 3", "剂数: 5");
// One phone says 3 days and 3 doses, the other 5 and 5. The sheet must show the 3 of the phone
// that goes on, neither both orders nor a sum.
test(
  "whoever orders the same on two phones, but not as much of it, has ordered it once",
  sameSheet(
    [
      `doctor: 门诊 → 张伟 → ${everything}`,
      `doctor2: 门诊 → 张伟 → ${otherwise} → 完成接诊`,
      "doctor goes on: 知道了 → 保存 → 张伟",
    ],
    [`doctor: 门诊 → 张伟 → ${everything} → 完成接诊 → 张伟`],
  ),
);

test("a medicine that was added on two phones, and paid meanwhile, isn't ordered once more", async () => {
  const added = `门诊 → 孙国强 → 修改 → 盐酸二甲双胍片 → ${tablets}`;
  const paid = "cashier: 收费 → 孙国强 → 收费 → 现金 → 确认收款";
  const sheet = await after([`doctor: ${added}`, `doctor2: ${added} → 完成 → 保存`, paid, "doctor goes on: 完成"]);
  // The opening bracket belongs to the prefix, so only texts that give the medicine with its
  // details are counted.
  expect(sheet.filter((text) => text.startsWith("布洛芬缓释胶囊("))).toHaveLength(1);
});

// The payment is opened before the doctor confirms his change and completed after it, so he learns
// of it only on the way. A single back must then reach the queue, recognised by its entry 网诊.
test("whoever has read that what he changed is paid has nothing left to save", async () => {
  const queue = await after([
    `doctor: ${changes} → 苯磺酸氨氯地平片 → 共: 2`,
    "cashier: 收费 → 孙国强 → 收费 → 现金",
    "doctor goes on: 完成",
    "cashier goes on: 确认收款",
    "doctor goes on: 知道了 → back",
  ]);
  expect(queue).toContain("网诊");
});

// The rows are the same case from both sides: one phone adds the medicine to the existing
// prescription, the other opens a new one for it.
test.each([
  ["to a prescription", "盐酸二甲双胍片", "添加 → 西药处方"],
  ["by itself", "添加 → 西药处方", "盐酸二甲双胍片"],
])("a medicine that was added %s here, and otherwise on another phone, is ordered once", async (_, here, there) => {
  const story = [
    `doctor: ${changes} → ${here} → ${tablets}`,
    `doctor2: ${changes} → ${there} → ${tablets} → 完成 → 保存`,
    "doctor goes on: 完成 → 知道了 → 保存 → 孙国强",
  ];
  expect((await after(story)).filter((text) => text.startsWith("布洛芬缓释胶囊("))).toHaveLength(1);
});

const withdrawn = "dentalConsultant: 挂号 → 唐子墨 → 退号 → 退号";
test(
  "a remark doesn't bring a withdrawn registration back",
  sameSheet(
    [
      "dentist: 挂号 → 唐子墨 → 详情 → 备注 → 备注: 家属陪同 → 确定",
      withdrawn,
      "dentist goes on: 保存?",
      "dentist: 挂号",
    ],
    [withdrawn, "dentist: 挂号"],
  ),
);

const paid = "cashier: 收费 → 郑浩然 → 收费 → 现金 → 确认收款";
const paidAnew = `cashier goes on: ${askedAnew} → 收费 → 现金 → 确认收款`;
test(
  "an open dispensing sheet follows a refund and the payment after it",
  sameSheet(
    [paid, "pharmacist: 药房 → 郑浩然", paidAnew, "pharmacist goes on: 发药"],
    [paid, paidAnew, "pharmacist: 药房 → 郑浩然 → 发药"],
  ),
);

const boxes = "manager: 库存 → 药品/物资 → 苯磺酸氨氯地平片";
const repacked = `${boxes} → 基本信息 → 制剂数量: 14 → 保存 → 修改`;
const sold = "cashier: 收费 → 孙国强 → 收费 → 现金 → 确认收款";
const handedOut = "pharmacist: 药房 → 孙国强 → 发药";
// Only the order of sale and correction differs. The stock read at the end must be the same, so
// the sale has to count as a box, whatever number of tablets the box is said to hold.
test(
  "a sold box stays one when its contents are corrected before it is handed out",
  sameSheet([sold, repacked, handedOut, boxes], [repacked, sold, handedOut, boxes]),
);

const doseBack = "pharmacist: 药房 → 吴桂芳 → 发药 → 发药 → 退药 → 全选 → 剂数: 2 → 退药 → 退药";
const doseRefunded =
  "cashier: 收费 → 姓名/手机/项目/诊号 → row *吴桂芳*党参* → 退费 → 全选中药处方 → 退费剂数: 1 → 退费 → 现金 → 确认退费";
// Two doses are taken back, one of them is refunded. The sheet that stayed open must then agree
// with one that is found afresh by searching for the patient.
test(
  "an open dispensing sheet has a dose less when one is refunded",
  sameSheet(
    [doseBack, doseRefunded, "pharmacist goes on: 收起?"],
    [doseBack, doseRefunded, "pharmacist: 药房 → 姓名/手机/药品/诊号 → 姓名/手机/药品/诊号: 吴桂芳 → row *"],
  ),
);

const treatment = "护士站 → 单雨欣 → 执行";
const nurseLooks = "nurse: 护士站 → 单雨欣";
test(
  "two nurses don't note one treatment twice",
  sameSheet(
    [`therapist: ${treatment}`, `nurse: ${treatment} → 确认执行`, "therapist goes on: 确认执行 → 取消", nurseLooks],
    [`nurse: ${treatment} → 确认执行`, nurseLooks],
  ),
);

const testOrdered =
  "doctor: 门诊 → 王小满 → 修改 → 吸入用布地奈德混悬液 → 逐项填写 → 皮试 → 已关闭 → 完成 → 完成 → 保存";
const skinTest = "护士站 → 王小满 → 皮试吸入用布地奈德混悬液";
const positive = `nurse: ${skinTest} → 阳性 → 确定`;
// The colleague's dialog is opened before the result is noted and confirmed after it. 保留 keeps the
// positive result, so the sheet equals one that she never touched.
test(
  "a colleague's positive skin test stays",
  sameSheet(
    [testOrdered, `therapist: ${skinTest}`, positive, "therapist goes on: 确定 → 保留", "nurse: 护士站 → 王小满"],
    [testOrdered, positive, "nurse: 护士站 → 王小满"],
  ),
);
test("a doctor sees that a skin test was positive", async () => {
  expect(await after([testOrdered, positive, "doctor: 门诊 → 王小满"])).toContain("皮试阳性");
});

test(
  "a registration that was begun yesterday is for today",
  sameSheet(["cashier: 挂号 → 新建 → the night passes"], ["cashier: the night passes → 挂号 → 新建"]),
);

const accepted = "库存 → 采购入库 → RK000006 → 确认入库 → 确定";
const delivery = "stockKeeper: 库存 → 采购入库 → RK000006";
test(
  "an open delivery follows a colleague's decision",
  sameSheet(
    [delivery, `manager: ${accepted}`, "stockKeeper goes on: 氯雷他定片 → 返回"],
    [`manager: ${accepted}`, delivery],
  ),
);

const requested = "manager: 我 → 切换门店 → 青禾中医湖滨诊所 → 首页 → 库存 → 调拨 → 新建 → 调入";
// The first story confirms without choosing a store room, the second taps 西药房, so that one has to
// be the default.
test(
  "goods from another clinic go to the first store room unless somebody chooses",
  sameSheet([`${requested} → 确定`], [`${requested} → 西药房 → 确定`]),
);

const changesOrder = "护士站 → 林秀英 → 修改";
const ordered = `nurse: 护士站 → 开单 → ${chosen("林秀英")} → 添加项目 → 治疗理疗 → 刮痧 → 完成 → 完成`;
// The therapist has typed 3 when the nurse saves 2. After the refresh the sheet shows the 2, as if
// the therapist had opened it only then; her 3 is dropped.
test(
  "a nurse learns that a colleague has changed the sheet that she is changing",
  sameSheet(
    [
      ordered,
      `therapist: ${changesOrder} → 刮痧: 3`,
      `nurse: ${changesOrder} → 刮痧: 2 → 保存`,
      "therapist goes on: 执行单已在别处修改，点击刷新 → 刷新",
    ],
    [ordered, `nurse: ${changesOrder} → 刮痧: 2 → 保存`, `therapist: ${changesOrder}`],
  ),
);

test(
  "a registration fee that was paid back and is asked for again is due on the open visit too",
  sameSheet([seen, "cashier: 收费 → 李婉清 → 收费 → 现金 → 确认收款", `cashier goes on: ${askedAnew}`, seen], [seen]),
);

const fee = "owner: 门诊 → 30号，初诊";
const feeTaken = "owner2: 收费 → 钱志明 → 收费 → 现金 → 确认收款";
// The discount is agreed before the payment here; in the next test the payment falls between the
// two confirmations. Both must end like a visit opened after the fee was taken.
test(
  "a registration fee that the front desk has taken isn't due any more, whatever the doctor has agreed",
  sameSheet([`${fee} → 费用预览 → 诊查费议价 → 折扣: 80 → 确定 → 确定`, feeTaken, fee], [feeTaken, fee]),
);
test(
  "a total that the doctor agrees on while the front desk takes the fee isn't due",
  sameSheet([`${fee} → 费用预览 → 整单议价 → 现价: 8 → 确定`, feeTaken, "owner goes on: 确定"], [feeTaken, fee]),
);

const arrival = "cashier: 挂号 → 理疗预约 → 吴桂芳 → 签到";
test(
  "a nurse writes a sheet for a patient who signs in while she looks at the day",
  sameSheet(
    ["nurse: 护士站 → 理疗预约", arrival, "nurse goes on: 吴桂芳"],
    [arrival, "nurse: 护士站 → 理疗预约 → 吴桂芳"],
  ),
);

// The doctor on the open visit taps nothing: the step only lets the answers arrive, so the sheet
// has to take up the new examination by itself.
test(
  "an open visit has a report of the first examination that is ordered elsewhere",
  sameSheet(
    [
      "doctor: 门诊 → 何美玲",
      `doctor2: 门诊 → 何美玲 → 修改 → ${cardiogram} → 完成 → 保存`,
      "doctor goes on: the answers come",
    ],
    [`doctor: 门诊 → 何美玲 → 修改 → ${cardiogram} → 完成 → 保存 → 何美玲`],
  ),
);

test("an open visit doesn't name a fee as paid that was paid back", async () => {
  // Hides the constant of the same name above, which pays for another patient.
  const paid = "cashier: 收费 → 李婉清 → 收费 → 现金 → 确认收款";
  const story = [seen, paid, "doctor goes on: 费用预览 → 关闭"];
  expect(await after(story)).toContain("¥15.00 已收费");
  // Puts the refund at index 2, between the payment and the doctor's look at the preview. Appended
  // at the end it would come after he had looked.
  story.splice(2, 0, "cashier goes on: 退费 → 退费 → 现金 → 确认退费");
  expect(await after(story)).not.toContain("¥15.00 已收费");
});

test("a fee that the front desk took is named also when the visit has ended, or the queue couldn't be loaded", async () => {
  expect(await after([`doctor: 门诊 → 徐静怡 → ${record} → 完成接诊 → 徐静怡`])).toContain("¥15.00 已收费");
  const queue = "the next 9 reads are refused → home → 门诊 → the answers come";
  expect(await after([`doctor: 门诊 → 徐静怡 → ${complaint} → ${queue} → 徐静怡`])).toContain("¥15.00 已收费");
});

test("a fee that the front desk took is named in the preview, too, and nobody bargains on it", async () => {
  // Reads what can be tapped together with the plain texts. Without the offers, the check that
  // 挂号费议价 is absent could pass although it was there to tap.
  const preview = await after(["doctor: 门诊 → 徐静怡 → 费用预览"], ({ texts, offers }) => [
    ...texts,
    ...offers.map(({ text }) => text),
  ]);
  expect(preview).toContain("¥15.00 已收费");
  expect(preview).not.toContain("挂号费议价");
});

test("the doctor's sheet tells by how much a total that was agreed on differs from its rows, until they are paid", async () => {
  const story = ["doctor: 门诊 → 何美玲 → 费用预览 → 整单议价 → 现价: 400 → 确定 → 确定"];
  // 400 agreed, less rows of 521.47, gives −121.47. The sign is a real minus, not a hyphen, and
  // must be typed that way to match.
  expect(await after(story)).toContain("−¥121.47");
  story.push("cashier: 收费 → 何美玲 → 收费 → 现金 → 确认收款", "doctor goes on: the answers come");
  expect(await after(story)).not.toContain("−¥121.47");
});

const begun = `门诊 → 徐静怡 → ${complaint} → home`;
test(
  "a sheet that wasn't opened from the queue names the registration too",
  sameSheet(
    [`doctor: ${begun} → the next 9 reads are refused → 门诊 → the answers come → 徐静怡`],
    [`doctor: ${begun} → 门诊 → 徐静怡`],
  ),
);

test("a visit names what its own bill paid back of the registration fee", async () => {
  const refund = "收费 → 现金 → 确认收款 → 退费 → 挂号费 → 退费 → 现金 → 确认退费";
  const sheet = await after([`cashier: 收费 → 孙国强 → ${refund}`, "doctor: 门诊 → 孙国强"]);
  // The entry right after the label is its value. If the label isn't there, indexOf gives -1, the
  // slice holds one text at most, and the check fails on undefined.
  expect(sheet.slice(sheet.indexOf("挂号费"))[1]).toBe("¥15.00，已退费");
});

test("the doctor prescribes at once in an online consultation, also when he has prescribed before", async () => {
  const prescribed = `门诊 → 网诊 → 李婉清 → 更多功能 → 在线开方 → 诊疗项目 → 诊疗项目: xdt → 心电图 → 完成 → ${record} → 完成接诊`;
  expect(await after([`doctor: ${prescribed} → 更多功能 → 在线开方`])).toContain("处方模板");
});

test("visit and bill name the drugstore that hands a prescription out", async () => {
  const partner = "药房 → 合作药店 → 桂花巷药店 → 确定 → 完成";
  const visit = `owner: 门诊 → 钱志明 → ${formula} → ${partner} → ${record}`;
  // The 2味 are the two herbs that formula enters; a third one there would change this text.
  expect(await after([visit])).toContain("饮片，2味，桂花巷药店");
  expect(await after([`${visit} → 完成接诊`, "owner: 收费 → 钱志明"])).toContain("桂花巷药店");
});

test("whoever reads a formula of pieces sees which herbs are granules", async () => {
  // The first herb is added before the search is switched to granules, the second after it, so one
  // prescription holds both kinds.
  const mixed = "输入药品首字母: fl → 茯苓 → 茯苓: 10 → 输入药品首字母: hq → 改查颗粒 → 黄芪 → 黄芪: 10";
  const story = [`doctor: 门诊 → 张伟 → 添加 → 中药处方 → ${mixed} → 完成 → ${record} → 完成接诊 → 张伟`];
  expect(await after(story)).toContain("颗粒");
  // The bill is read from a copy of the story. The push below changes the story itself, which then
  // goes from the visit straight to payment and dispensing.
  expect(await after([...story, "cashier: 收费 → 张伟 → 明细?"])).toContain("颗粒");
  story.push("cashier: 收费 → 张伟 → 收费 → 现金 → 确认收款", "pharmacist: 药房 → 张伟");
  expect(await after(story)).toContain("颗粒");
});

// both pages would write its draft
test.each([
  ["sale", `cashier: ${sale}`, "kiv://charge/tab → 针刺治疗", "back"],
  ["visit", seen, "kiv://outpatient/tab → 李婉清", "back → back"],
])("a %s comes back from under a list, and isn't opened a second time", async (_, opened, chosenAgain, left) => {
  // Both sides go back equally often. Had choosing it again put a second page on top, the same
  // number of steps would end one page short.
  expect(await after([`${opened} → ${chosenAgain} → ${left}`])).toEqual(await after([`${opened} → ${left}`]));
});

const loss = "添加药品 → 输入药品名称/条形码搜索: 布洛芬 → row * → 数量: 2 → 保存";
// The order is still on its way when the link switches the clinic, and is answered only after
// that. Back in the first clinic it must be listed as done, without a local draft left beside it.
test("who follows a link to another clinic while an order is being sent doesn't find it there again as a draft", async () => {
  const orders = await after([
    `manager: 库存 → 出库 → 新建 → 报损出库 → 确定 → ${loss} → the next 1 changes are late → 完成`,
    "manager goes on: kiv://charge/tab?clinicId=clinic-lakeside → 确定 → the answers come",
    "manager: 我 → 切换门店 → *滨江*",
    "manager: 库存 → 出库",
  ]);
  expect(orders).toContain("已出库");
  expect(orders).not.toContain("本地草稿");
});

test("nobody works on in a clinic that he is leaving", async () => {
  const story = ["manager: the next 1 changes are late → 我 → 切换门店 → *湖滨* → back"];
  // toEqual allows no other text, so even after back nothing of the old clinic may be on the page
  // while the switch is pending.
  expect(await after(story)).toEqual(["正在切换"]);
});
