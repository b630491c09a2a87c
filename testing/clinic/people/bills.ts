import { at, type Steps } from "./steps";

/** All bills, whatever their state. */
const search = "home → 收费 → 姓名/手机/项目/诊号 → row";
const openBill = "home → 收费 → row *";
const atBill = at("收费单", openBill);
const atPaidBill = at("收费单", `${search} *已收费*|*部分收费*|*部分退费*`);
/** One of the ways to pay, or to pay back, that the page offers. */
const way = "现金|微信|会员卡|欠费|冲减欠费";

const ofLine = "的数量和价格";

export const bills: Steps = {
  "opens a bill": openBill,
  "opens an earlier bill": `${search} *`,
  "takes the money": atBill(`收费 → ${way} → 确认收款`),
  "takes a part of the money": atBill(`收费 → ${way} → 本次收款: 1|7.5|100 → 确认收款`),
  /** The payer confirms, lacks the money or never decides. */
  async "is paid by phone"(phone) {
    const code = phone.pick(["1234567890123456", "1234567890123450", "1234567890123459"]);
    phone.client.answerCall("Scanner", "scan", () => code);
    await phone.follow(
      `${phone.pick([openBill, `${search} *欠费*`])} → 收费|还款 → 扫码支付 → 本次收款: 1|7.5|100 → 确认收款`,
    );
  },
  "collects a debt": at("收费单", `${search} *欠费*`)(`还款 → ${way} → 确认收款`),
  "refunds a line, or all of a kind": atPaidBill(`退费 → 全选*|*片|*治疗|挂号费|*味，*剂 → 退费 → ${way} → 确认退费`),
  "refunds some doses": `${search} *酸枣仁*|*黄芪*|*茯苓* → 退费 → 全选中药处方|全选空中药房 → 退费剂数: 1|2|5 → 退费 → ${way} → 确认退费`,
  "refunds a whole bill": atPaidBill(`退费 → 全选*? → 全选*? → 退费? → ${way} → 确认退费`),
  /** Whatever is due can be paid, and whatever was paid can be paid back. */
  async "settles a bill"(phone) {
    await phone.calm();
    await phone.follow(openBill);
    for (let times = 0; times < 5 && phone.offers.some(({ text }) => /^(收费|还款)$/.test(text)); times++) {
      await phone.follow("收费|还款");
      if (phone.pageName === "收费单") return undefined;
      await phone.follow("现金 → 确认收款");
    }
    // an outside pharmacy's page follows, on which the clinic pays for its order
    return phone.shows("已收费") || phone.shows("收费成功") ? undefined : `${phone.texts.join(" ")}`;
  },
  "uses the menu": atBill("更多 → * → 保存?"),
  "changes the price of a line": atBill(`*${ofLine} → 总价 ¥: 1|3|12.5 → 收起`),
  /** Its row says what was typed, unless that breaks a box. */
  async "changes the amount of a line"(phone) {
    await phone.calm();
    await atBill(`*${ofLine}`)(phone);
    const name = phone.done.at(-1)!.replace(ofLine, "");
    const amount = phone.pick(["1", "3", "12.5"]);
    await phone.type(name, amount);
    await phone.tap("收起");
    // a visit may have two such lines
    const row = phone.sheet.flatMap((text, place) => (text === name ? phone.sheet.slice(place + 1, place + 4) : []));
    const isSaid = row.some((text) => text.replace("每剂", "").startsWith(amount));
    return isSaid || amount === "12.5" ? undefined : `${amount}: ${row.join(" ")}`;
  },
  "uses points, coupons and cards": atBill("积分抵扣|优惠券|卡项抵扣|折扣优惠 → * → 确定?"),
  "agrees on a price for everything": atBill("议价 → 整单价: 0|88.88|600 → 保存"),
  "agrees on it at the last moment": atBill(`收费 → 整单议价 → 现价: 1|88.88|600 → 确定 → ${way} → 确认收款`),
  "changes the doses": atBill("改剂数 → 剂数: 1|3|10 → 确定"),
  "charges anew": at("收费单", `${search} *已退费*`)("重新收费 → 重新收费"),
  "uses the card of somebody else": atBill("会员卡 → 会员手机号或后4位: 0001|0008|0011 → 孙国强|何美玲|林秀英"),
  "leaves out a line or takes it back": atBill("*片|*胶囊|*治疗|*味，*剂"),
};
