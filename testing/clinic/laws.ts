import { type ChargeSheet, linesOf } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { Conversations } from "@service/world/chat/conversations";
import { ordersOf } from "@service/world/consultation/consultation-charges";
import { Consultations } from "@service/world/consultation/consultations";
import { Catalogue, nameOf } from "@service/world/goods/goods";
import { exampleClinics } from "@service/world/people/example-people";
import { Dispensings } from "@service/world/pharmacy/dispensings";
import { Stock } from "@service/world/stock/stock";
import type { World } from "@service/world/world";
import { add } from "@/data/goods/quantities";
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import type { Clinic } from "./clinic";
import type { Phone } from "./phone";

/** What is wrong, if anything. */
type Wrong = string | false | undefined;

const amountIn = (text = "") => Number(text.replaceAll(/[¥,]/g, "").replace("−", "-"));
/** Texts without an amount don't count. */
const sumOf = (texts: (string | undefined)[]) => add(...texts.map(amountIn).filter((amount) => !Number.isNaN(amount)));

/** What a bill on the screen says, if it has its sums: a price below nothing is told in their place. */
const sumsOf = ({ texts, connection }: Phone) =>
  !connection.isBad && !texts.includes("计算费用失败，点击重试") && texts.some((text) => text.endsWith("收费单"))
    ? texts
    : [];

const billsOf = (world: World): ChargeSheet[] =>
  Object.values(exampleClinics).flatMap(({ clinicId }) => world.store(Charges).list(clinicId, {}));

/** What must be so on each phone, whatever is open there. */
const onScreens: Record<string, (phone: Phone) => Wrong> = {
  "every page can be loaded and drawn, or says why it can't": ({ texts, connection }) => {
    const isExplained = connection.isBad || texts.some((text) => /(已被删除|没有使用该功能的权限)$/.test(text));
    return texts.find((text) => text.startsWith("错误详情") || (text === "点击刷新" && !isExplained));
  },

  /** Bare codes such as "404-" tell nobody what to do. Words do, also when a colleague was quicker. */
  "what is offered works": ({ said }) => /40\d-(?!.*(库存不足|权限))|undefined|NaN|null/.test(said) && said,

  "no page opens above itself": (phone) => {
    const [below, top] = phone.usablePages.slice(-2).map((page) => phone.textsOf(page).join(" "));
    return top === below && !top?.endsWith("点击刷新") && top;
  },

  "the rows of a bill add up to the amount in its bar": (phone) => {
    const texts = sumsOf(phone);
    const end = texts.findLastIndex((text) => ["应收", "实收", "欠费"].includes(text));
    const rows = texts.slice(texts.lastIndexOf("合计"), end);
    // 应收 | ¥ | 161.32
    const [isOwed, sum, bar] = [texts[end] === "欠费", sumOf(rows), amountIn(texts[end + 2])];
    // a debt may also be among what lowers the sum
    if (end < 0 || rows.length === 0 || (isOwed && sum === 0)) return undefined;
    return sum !== bar && `${rows.join(" ")} isn't ${texts[end]} ${bar}`;
  },

  "the cards of a bill add up to its sum": (phone) => {
    const texts = sumsOf(phone);
    const end = texts.lastIndexOf("合计");
    const above = texts.slice(0, Math.max(end, 0));
    const cards = above.map((text) => /^(?:\d+种，)?¥([\d.,]+)$/.exec(text)?.[1]);
    // the clinic's own fees for processing and delivery have rows of their own, without an amount until it is chosen
    const fees = ["加工", "快递"].map((name) => {
      const row = above.lastIndexOf(name) + 1;
      return above.slice(row, row && row + 3).find((text) => /^([\d.,]+|加工费?|快递费)$/.test(text));
    });
    const sum = sumOf([...cards, ...fees]);
    return end > 0 && sum !== amountIn(texts[end + 1]) && `${sum} isn't ${texts[end + 1]}`;
  },

  "a doctor's sheet costs as much as its rows, until it is paid": ({ sheet }) => {
    const end = sheet.lastIndexOf("合计");
    if (end < 0 || !sheet.includes("就诊信息")) return undefined;
    const isAmount = (text: string, place: number) =>
      /^[−+]?¥[\d.,]+(，已退费)?$/.test(text) || sheet[place + 1] === "元";
    const sum = sumOf(sheet.slice(0, end).map((text, place) => (isAmount(text, place) ? text.split("，")[0] : "-")));
    return sum !== amountIn(sheet[end + 2]) && `${sum} isn't ${sheet[end + 2]}`;
  },

  /** The page hears of each change at once, so it never sends an old sum. */
  "the service agrees with the sums on the screen": ({ texts, connection }) =>
    !connection.isBad && texts.find((text) => /金额已变|已发生变化|不能超过应/.test(text)),

  "what is due can be paid, and what was paid can be paid back": (phone) => {
    const texts = sumsOf(phone);
    const isOffered = (...steps: string[]) => phone.offers.some(({ text }) => steps.includes(text));
    // one that a colleague has changed meanwhile is refreshed first
    if (!phone.client.userCenter.clinic?.isChargeEmployee || texts.includes("收费单已在别处修改，点击刷新"))
      return undefined;
    const due = texts.includes("应收") && amountIn(texts[texts.lastIndexOf("应收") + 2]);
    if (due && due > 0 && !isOffered("收费", "重新打开", "取消支付")) return `应收 ${due}, but no 收费`;
    return texts.includes("已收") && !isOffered("退费", "取消支付") && "已收, but no 退费";
  },

  "what was paid for can be refunded unless the patient has it": ({ said, lastRow, clinic }) => {
    const bill = billsOf(clinic.service.world).find(({ id }) => id === lastRow);
    const isHandedOut = !bill || linesOf(bill).some(({ dispensedCount }) => dispensedCount > 0);
    return said.includes("没有可退费的项目") && !isHandedOut && said;
  },

  "a chat shows all that was written there, once and in its order": ({ sheet, member, clinic, connection }) => {
    const scene = { 在线问诊: IMSceneType.onlineOutpatient, 微信沟通: IMSceneType.patientConsultation }[sheet[0]!];
    if (!scene || !member || connection.isBad || sheet.includes("点击重发")) return undefined;
    const chats = clinic.service.world.store(Conversations).of(member, scene);
    const written = chats
      .filter(({ patient }) => sheet.includes(patient.name))
      .map(({ messages }) => messages.flatMap(({ body, isRevoked }) => (isRevoked ? [] : (body.text ?? []))).reverse());
    const isShown = (texts: string[]) =>
      sheet.filter((text) => texts.includes(text)).join(" ") === texts.slice(0, 30).join(" ");
    return written.length > 0 && !written.some(isShown) && `${sheet.join(" ")} isn't ${written.join(" or ")}`;
  },

  "the first page counts what the patients have written": ({ texts, member, clinic, connection }) => {
    const tile = texts.indexOf("患者沟通");
    if (tile < 0 || texts.at(-1) !== "我" || !member || connection.isBad) return undefined;
    const unread = clinic.service.world.store(Conversations).unreadOf(member, IMSceneType.patientConsultation);
    return (Number(texts[tile + 1]) || 0) !== unread && `${texts[tile + 1]} isn't ${unread}`;
  },
};

/** What must be so in the service's records. */
const inRecords: Record<string, (world: World) => Wrong> = {
  "each order of a doctor stands on one bill, once": (world) => {
    for (const consultation of world.store(Consultations).registered) {
      const { diagnosed, order } = consultation;
      if (!diagnosed || !order) continue;
      const billed = world.store(Charges).ofOrder(order).flatMap(linesOf);
      for (const { sourceFormItemId: id, name } of linesOf({ forms: ordersOf(consultation) as never })) {
        const { length } = billed.filter(({ sourceFormItemId }) => sourceFormItemId === id);
        if (id && length !== 1) return `${name} ${length} times`;
      }
    }
    return undefined;
  },

  "nobody has more from a pharmacy than is paid, and nothing is reserved for who has all": (world) => {
    const stock = world.store(Stock);
    for (const bill of billsOf(world)) {
      const dispensings = world.store(Dispensings).of(bill);
      const items = dispensings.filter(({ pharmacy }) => pharmacy).flatMap((one) => one.items);
      for (const { goods, handed, kept } of items) {
        if (handed > kept) return `of ${kept} ${nameOf(goods)} that are paid, ${handed} are out`;
        const batches = stock.everyBatchOf(goods.id);
        const isReserved = stock.levelOf(batches).locked > stock.levelOf(batches, bill.id).locked;
        if (isReserved && items.every((item) => item.handed === item.kept))
          return `${nameOf(goods)} for ${bill.patient?.name}`;
      }
    }
    return undefined;
  },

  "no batch holds less than nothing, or than is reserved in it": (world) => {
    const stock = world.store(Stock);
    for (const batch of [...world.store(Catalogue).all].flatMap(({ id }) => stock.everyBatchOf(id))) {
      const { total, locked } = stock.levelOf([batch]);
      if (total < 0 || locked > total)
        return `${batch.goodsId} in ${batch.clinicId}: ${locked} of ${total} are reserved`;
    }
    return undefined;
  },
};

/** What a page doesn't show to somebody who has just come back to it, but a new one does. */
export function lackingOn(open: string[], anew: string[]): string[] {
  // details are folded again, and a colleague may have waited for the sheet
  if (anew[0] !== open[0] || open.includes("收起") || /暂不能/.test(anew[1]!)) return [];
  // a line that is open has an input beside its unit
  const shown = new Set([...open, ...open.map((text, place) => text + open[place + 1])]);
  return anew.filter((text) => !/^请|暂不能|:\d\d:\d\d/.test(text) && !shown.has(text));
}

/** The same for somebody who hasn't left the page. He only sees what he is told. */
export function untoldOn(open: string[], anew: string[]): string[] {
  // nobody is told when a therapy is moved, an earlier visit or a goods is corrected, a colleague counts, or a sale takes from
  // the stock
  if (/^(预约单|就诊历史|基本信息|多人盘点)|详情$/.test(open[0]!)) return [];
  // nor of the pharmacy's steps, and how often the patient came
  const isLeftOut = /次就诊|^\d\d-\d\d \d\d:\d\d |^[\d.]+\w+×|[待已](审核|审方|调配|加工|发货|快递)/;
  return lackingOn(open, anew).filter((text) => !isLeftOut.test(text) && anew[anew.indexOf(text) - 1] !== "就诊历史");
}

/** Everything that is wrong just now. */
export function wrongIn({ noticed, phones, service: { world } }: Clinic): string[] {
  const told = (law: string, wrong: Wrong) => (wrong ? `${law}: ${wrong}` : []);
  return [
    ...noticed,
    ...Object.entries(inRecords).flatMap(([law, check]) => told(law, check(world))),
    ...[...phones.values()].flatMap((phone) =>
      Object.entries(onScreens).flatMap(([law, check]) => told(law, check(phone))),
    ),
  ];
}
