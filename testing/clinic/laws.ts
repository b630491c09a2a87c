import { dataPermissionsOf } from "@service/areas/people/data-permissions";
import { RegistrationRecords } from "@service/areas/registration/registration-records";
import { toDay } from "@service/dates";
import { type ChargeSheet, isTakenBack, isUncharged, linesOf } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { ordersOf } from "@service/world/consultation/consultation-charges";
import { Consultations } from "@service/world/consultation/consultations";
import { Catalogue, nameOf } from "@service/world/goods/goods";
import { Executions } from "@service/world/nurse/executions";
import { Patients } from "@service/world/patients/patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { demandFor } from "@service/world/pharmacy/dispensed-items";
import { Dispensings } from "@service/world/pharmacy/dispensings";
import { doctorOf, Registrations } from "@service/world/registration/registrations";
import { Pharmacies } from "@service/world/stock/pharmacies";
import { Stock } from "@service/world/stock/stock";
import type { World } from "@service/world/world";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { add } from "@/data/goods/quantities";
import { OutpatientDataPermissionHistoryPrescriptionType } from "@/data/settings/setting-codes";
import { RegistrationType } from "@/registration/data/registration-codes";
import type { Clinic } from "./clinic";
import type { Phone } from "./phone";

/** What is wrong, if anything. */
type Wrong = string | false | undefined;

const billsOf = (world: World): ChargeSheet[] =>
  Object.values(exampleClinics).flatMap(({ clinicId }) => world.store(Charges).list(clinicId, {}));

const isBill = (texts: string[]) => texts.some((text) => text.endsWith("收费单")) && texts.includes("合计");
/** A price below nothing is told in place of new sums. */
const hasOldSums = (texts: string[]) => texts.includes("计算费用失败，点击重试");
const amountIn = (text: string | undefined) => Number(text?.replaceAll(/[¥,]/g, "").replace("−", "-"));
/** Texts without an amount don't count. */
const sumOf = (texts: (string | undefined)[]) => add(...texts.map(amountIn).filter((amount) => !Number.isNaN(amount)));

/** The pieces in a text like 2盒3粒, of goods with such a specification: 0.25g*24粒/盒. */
function piecesIn(text: string | undefined, spec: string | undefined): number | undefined {
  const [, size = "", piece, pack] = /\*(\d+)([^\d/]+)\/(\S+)$/.exec(spec ?? "") ?? [];
  const count = (unit: string | undefined) => Number(new RegExp(`([\\d.]+)${unit}`).exec(text ?? "")?.[1] ?? 0);
  return size && text ? add(count(pack) * Number(size), count(piece)) : undefined;
}

/** What must be so on each phone, whatever is open there. */
const onScreens: Record<string, (phone: Phone, world: World) => Wrong> = {
  "every page can be loaded and drawn, or says why it can't": ({ texts, connection }) => {
    const isExplained = connection.isBad || texts.some((text) => /(已被删除|没有使用该功能的权限)$/.test(text));
    return texts.find((text) => text.startsWith("错误详情") || (text === "点击刷新" && !isExplained));
  },

  /** Whoever is told why, or that a colleague was quicker, can help himself. */
  "what is offered works": ({ said }) => /40\d-(?!.*库存不足)|undefined|NaN|null/.test(said) && said,

  /** A list may: a link opens it above one of its sheets. Pages that can't be loaded all look the same. */
  "no page opens above itself": (phone) => {
    const [below, top] = phone.usablePages.slice(-2).map((page) => phone.textsOf(page).join(" "));
    return top === below && !top?.endsWith("点击刷新") && top;
  },

  // ------------------------------------------------------------ bills

  "the rows of a bill add up to the amount in its bar": ({ texts, connection }) => {
    if (connection.isBad || !isBill(texts) || hasOldSums(texts)) return undefined;
    const end = texts.findLastIndex((text) => ["应收", "实收", "欠费"].includes(text));
    const rows = texts.slice(texts.lastIndexOf("合计"), end);
    const [isOwed, sum, bar] = [texts[end] === "欠费", sumOf(rows), amountIn(texts[end + 2])];
    // a debt may also be among what lowers the sum
    if (end < 0 || rows.length === 0 || (isOwed && sum === 0)) return undefined;
    return sum !== bar && `${rows.join(" ")} isn't ${texts[end]} ${bar}`;
  },

  "the cards of a bill add up to its sum": ({ sheet, connection }) => {
    const end = sheet.lastIndexOf("合计");
    if (end < 0 || connection.isBad || !sheet[0]?.endsWith("收费单") || hasOldSums(sheet)) return undefined;
    const above = sheet.slice(0, end);
    const cards = above.map((text) => /^(?:\d+种，)?¥([\d.,]+)$/.exec(text)?.[1]);
    // the clinic's own fees for processing and delivery have rows of their own, without an amount until it is chosen
    const fees = ["加工", "快递"].map((name) => {
      const row = above.lastIndexOf(name) + 1;
      return above.slice(row, row && row + 3).find((text) => /^([\d.,]+|加工费?|快递费)$/.test(text));
    });
    const sum = sumOf([...cards, ...fees]);
    return sum !== amountIn(sheet[end + 1]) && `${sum} isn't ${sheet[end + 1]}`;
  },

  /** until it is paid: then its rows tell what was paid */
  "a doctor's sheet costs as much as its rows": ({ sheet }) => {
    const end = sheet.lastIndexOf("合计");
    if (end < 0 || !sheet.includes("就诊信息")) return undefined;
    const isAmount = (text: string, place: number) => /^¥[\d.,]+(，已退费)?$/.test(text) || sheet[place + 1] === "元";
    const sum = sumOf(sheet.slice(0, end).map((text, place) => (isAmount(text, place) ? text.split("，")[0] : "-")));
    return sum !== amountIn(sheet[end + 2]) && `${sum} isn't ${sheet[end + 2]}`;
  },

  /** The page hears of each change at once, so it never sends an old sum. */
  "the service agrees with the sums on the screen": ({ texts }) =>
    texts.find((text) => /金额已变|已发生变化|不能超过应/.test(text)),

  "what is due can be paid, and what was paid can be paid back": ({ client, sheet, texts, offers }) => {
    const isOffered = (...steps: string[]) => offers.some(({ text }) => steps.includes(text));
    if (!client.userCenter.clinic?.isChargeEmployee) return undefined;
    if (sheet[0] === "挂号单") return texts.includes("待退费") && !isOffered("退费") && "待退费, but no 退费";
    // one that a colleague has changed meanwhile is refreshed first
    if (!isBill(texts) || texts.includes("收费单已在别处修改，点击刷新")) return undefined;
    const due = texts.includes("应收") && amountIn(texts[texts.lastIndexOf("应收") + 2]);
    if (due && due > 0 && !isOffered("收费", "重新打开", "取消支付")) return `应收 ${due}, but no 收费`;
    return texts.includes("已收") && !isOffered("退费", "取消支付") && "已收, but no 退费";
  },

  "what was paid for can be refunded unless the patient has it": ({ said, lastRow }, world) => {
    const bill = billsOf(world).find(({ id }) => id === lastRow);
    const isHandedOut = !bill || linesOf(bill).some(({ dispensedCount }) => dispensedCount > 0);
    return said.includes("没有可退费的项目") && !isHandedOut && said;
  },

  // ------------------------------------------------------------ visits and registrations

  "a doctor sees how the skin tests of his patient have ended": ({ sheet, lastRow, clinicNow }, world) => {
    const { order } = world.store(Consultations).find(clinicNow.chainId, lastRow) ?? {};
    if (sheet[0] !== "门诊单" || !order) return undefined;
    const lines = world.store(Charges).ofOrder(order).flatMap(linesOf);
    const ended = lines.filter(({ id }) => world.store(Executions).skinTestOf(id));
    return sheet.filter((text) => /^皮试./.test(text)).length < ended.length && sheet.join(" ");
  },

  "earlier prescriptions are shown as the clinic allows": ({ sheet }) => {
    const { historyPrescription } = dataPermissionsOf(exampleClinics.riverside).outpatient;
    const isHidden = historyPrescription === OutpatientDataPermissionHistoryPrescriptionType.notAllowed;
    return isHidden && sheet[0] === "就诊历史" && sheet.find((text) => /^.{2}处方$/.test(text));
  },

  "an open registration shows how it stands": ({ sheet, lastRow, clinicNow, connection }, world) => {
    const registrations = world.store(Registrations);
    const open = registrations.find(clinicNow.clinicId, lastRow);
    if (sheet[0] !== "挂号单" || !open || connection.isBad) return undefined;
    const { statusName } = new RegistrationRecords(world, registrations).line(open);
    // one that was opened from the board is in no row
    const isMeant =
      sheet.includes(open.order.patient.name) &&
      sheet.find((text) => /^\d{4}-/.test(text))?.startsWith(toDay(open.day));
    return isMeant && !sheet.includes(statusName) && `${sheet.join(" ")} is ${statusName}`;
  },

  "who asks for a therapy isn't sent to a doctor": ({ sheet, clinicNow }, world) => {
    if (sheet[0] !== "挂号单" || !sheet.includes("待确认")) return undefined;
    const shown = world
      .store(Registrations)
      .requestsOf(clinicNow)
      .filter(
        ({ order, day }) => sheet.includes(order.patient.name) && sheet.some((text) => text.startsWith(toDay(day))),
      );
    const isTherapy = shown.length > 0 && shown.every(({ type }) => type === RegistrationType.therapyAppointment);
    return isTherapy && sheet.join(" ");
  },

  // ------------------------------------------------------------ pharmacies and store rooms

  "cashiers hand out only where the pharmacy lets them": ({ sheet, clinicNow }, world) => {
    const rooms = world.store(Pharmacies).of(clinicNow.clinicId);
    const isBarred = rooms.every(({ externalPharmacyConfig: rules }) => rules.chargeDisableAutoDispense);
    return isBarred && sheet.includes("同时发药") && sheet.join(" ");
  },

  "a pharmacist is told of granules among pieces": ({ pageName, sheet, lastRow, clinicNow }, world) => {
    const open = pageName === "发药单" ? world.store(Dispensings).find(clinicNow.clinicId, lastRow) : undefined;
    const odd = open?.items.find(({ goods, formId }) => {
      const isAmongPieces = open.sheet.forms.find(({ id }) => id === formId)?.specification === "中药饮片";
      // the same herb may stand among others as pieces
      const told = sheet.filter((_, place) => sheet[place - 1] === nameOf(goods));
      const isGranule = goods.typeId === GoodsTypeId.medicineChineseGranule;
      return isGranule && isAmongPieces && told.length > 0 && !told.includes("颗粒");
    });
    return odd && `${nameOf(odd.goods)} in ${sheet.join(" ")}`;
  },

  "a goods has as much as its batches": ({ texts }) => {
    if (!texts[0]?.endsWith("详情") || !texts.includes("库存批次")) return undefined;
    const spec = texts.find((text) => text.includes("*") && text.includes("，"))?.split("，")[1];
    const batches = texts.slice(texts.indexOf("库存批次"));
    const held = batches.flatMap((text, place) => {
      // its place may stand between them, or that it has expired
      const count = batches.slice(place + 1).find((other) => /^[\d.]+\D/.test(other));
      return /^(批号 |无批号)/.test(text) ? (piecesIn(count, spec) ?? []) : [];
    });
    const all = piecesIn(texts[texts.indexOf("当前库存") + 1], spec);
    // a long list isn't drawn to its end
    return all !== undefined && held.length < 10 && add(...held) !== all && `${held.join("+")} isn't ${all}`;
  },

  "goods leave only store rooms that let them": ({ pageName, offers, clinicNow }, world) => {
    const rooms = world.store(Pharmacies).of(clinicNow.clinicId);
    const isOffered = pageName === "药品/物资详情" && offers.some(({ text }) => text === "出库");
    return isOffered && rooms.every((room) => "enableLossOutInOnlyView" in room) && "出库 is offered";
  },

  "who may set prices can do so": ({ client, texts }) =>
    client.userCenter.employee?.id === examplePeople.stockKeeper.id &&
    texts.find((text) => text.endsWith("没有修改价格的权限")),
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

  "herbs are processed once, by who prepares them": (world) => {
    for (const { forms } of billsOf(world)) {
      const processed = forms
        .filter(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.decoction)
        .filter(({ chargeFormItems }) => !chargeFormItems.every(isTakenBack))
        .map(({ processInfo }) => forms.find(({ id }) => id === processInfo?.chargeFormId));
      if (processed.some((herbs, place) => !herbs || herbs.pharmacyType || processed.indexOf(herbs) < place))
        return `${processed.length} are processed: ${processed.map((herbs) => herbs?.pharmacyName ?? herbs?.id)}`;
    }
    return undefined;
  },

  "what is paid for at an outside pharmacy has an address": (world) =>
    billsOf(world)
      .flatMap(({ forms }) => forms)
      .filter(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.airPharmacy)
      .filter(({ chargeFormItems }) => !chargeFormItems.every((line) => isUncharged(line) || isTakenBack(line)))
      .find(({ deliveryInfo }) => !deliveryInfo?.addressDetail)?.id,

  "what patients have from a pharmacy is paid, and has left the stock": (world) => {
    const dispensings = billsOf(world).flatMap((bill) => world.store(Dispensings).of(bill));
    for (const item of dispensings.filter(({ pharmacy }) => pharmacy).flatMap(({ items }) => items)) {
      const { goods, handed, kept, cuts } = item;
      if (handed > kept) return `of ${kept} ${nameOf(goods)} that are paid, ${handed} are out`;
      // what was sold out before the day began has no batch any more
      if (world.store(Stock).everyBatchOf(goods.id).length === 0) continue;
      // a box stays a box when its size is corrected
      const due = handed && demandFor({ ...item, goods: world.store(Catalogue).find(goods.id)! }, handed).pieces;
      const taken = add(...cuts.map(({ pieces }) => pieces));
      if (due !== taken) return `${due} ${nameOf(goods)} are out, but ${taken} have left the stock`;
    }
    return undefined;
  },

  "nothing is reserved for patients who have all of their medicine": (world) => {
    const stock = world.store(Stock);
    for (const bill of billsOf(world)) {
      const items = world
        .store(Dispensings)
        .of(bill)
        .flatMap((one) => one.items);
      if (items.some(({ handed, kept }) => handed < kept)) continue;
      for (const { goods } of items) {
        const batches = stock.everyBatchOf(goods.id);
        if (stock.levelOf(batches).locked > stock.levelOf(batches, bill.id).locked)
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

  "a doctor's number belongs to one patient": (world) => {
    const type = RegistrationType.outpatientRegistration;
    // in each clinic, those without a doctor have numbers of their own
    const numbers = Object.values(exampleClinics).flatMap((clinic) =>
      world
        .store(Registrations)
        .list(clinic, { type })
        .filter(({ withdrawn, orderNo }) => !withdrawn && orderNo)
        .map((one) => `${clinic.clinicId} ${doctorOf(one)?.employee.name} ${one.day.toDateString()} ${one.orderNo}`),
    );
    return numbers.find((number, place) => numbers.indexOf(number) < place);
  },

  "nobody's file is changed by entering him as new": (world) => {
    const { sex, company } = world.store(Patients).find(exampleClinics.riverside.chainId, "patient-li") ?? {};
    return (sex !== "女" || !company) && `李婉清 is ${sex} and works at ${company}`;
  },
};

/** Everything that is wrong just now. */
export function wrongIn({ noticed, phones, service: { world } }: Clinic): string[] {
  const told = (law: string, wrong: Wrong) => (wrong ? `${law}: ${wrong}` : []);
  return [
    ...noticed,
    ...Object.entries(inRecords).flatMap(([law, check]) => told(law, check(world))),
    ...[...phones.values()].flatMap((phone) =>
      Object.entries(onScreens).flatMap(([law, check]) => told(law, check(phone, world))),
    ),
  ];
}
