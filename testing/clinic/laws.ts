import { dataPermissionsOf } from "@service/areas/people/data-permissions";
import { RegistrationRecords } from "@service/areas/registration/registration-records";
import { toDay } from "@service/dates";
import type { Json } from "@service/http";
import { type ChargeSheet, isTakenBack, isUncharged, linesOf } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { ordersOf } from "@service/world/consultation/consultation-charges";
import { Consultations } from "@service/world/consultation/consultations";
import { Catalogue, nameOf } from "@service/world/goods/goods";
import { Executions } from "@service/world/nurse/executions";
import { Patients } from "@service/world/patients/patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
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

/** Answers what is wrong in the clinic, or nothing. */
type Law = (clinic: Clinic) => string | undefined;

/** Asks the law of each phone's screen. */
const onEachScreen =
  (check: (phone: Phone, world: World) => string | undefined): Law =>
  ({ phones, service: { world } }) =>
    [...phones.values()].map((phone) => check(phone, world)).find(Boolean);

/** The ids of the clinic in which somebody works. */
const clinicOf = ({ client }: Phone) => ({ clinicId: "", chainId: "", ...client.userCenter.clinic });

const billsOf = (world: World): ChargeSheet[] =>
  Object.values(exampleClinics).flatMap(({ clinicId }) => world.store(Charges).list(clinicId, {}));

const amountIn = (text: string | undefined) => Number(text?.replaceAll(/[¥,]/g, "").replace("−", "-"));

/** The pieces in a text like 2盒3粒, of goods with such a specification: 0.25g*24粒/盒. */
function piecesIn(text: string | undefined, spec: string | undefined): number | undefined {
  const [, size = "", piece, pack] = /\*(\d+)([^\d/]+)\/(\S+)$/.exec(spec ?? "") ?? [];
  const count = (unit: string | undefined) => Number(new RegExp(`([\\d.]+)${unit}`).exec(text ?? "")?.[1] ?? 0);
  return size && text ? add(count(pack) * Number(size), count(piece)) : undefined;
}

/** What must always be so. Each is asked after every step. To add one, write it here. */
const laws: Record<string, Law> = {
  // ------------------------------------------------------------ every screen

  /** or says why it can't */
  "every page can be loaded and drawn": onEachScreen(({ texts, connection }) => {
    const isBarred = texts.some((text) => /(已被删除|没有使用该功能的权限)$/.test(text));
    return texts.find((text) => text.startsWith("错误详情") || (text === "点击刷新" && !connection.isBad && !isBarred));
  }),

  /** Whoever is told why, or that a colleague was quicker, can help himself. */
  "what is offered works": onEachScreen(({ said }) =>
    /40\d-(?!.*库存不足)|undefined|NaN|null/.test(said) ? said : undefined,
  ),

  // ------------------------------------------------------------ bills

  /** of a bill: from 合计 to 应收 or 实收 */
  "the rows of a bill add up to the amount in its bar": onEachScreen(({ texts, connection }) => {
    // a price below nothing is told in place of new sums
    if (connection.isBad || texts.includes("计算费用失败，点击重试")) return undefined;
    if (!texts.some((text) => text.endsWith("收费单"))) return undefined;
    const [first, last] = [
      texts.lastIndexOf("合计"),
      texts.findLastIndex((text) => ["应收", "实收", "欠费"].includes(text)),
    ];
    if (first < 0 || last < first) return undefined;
    const rows = texts.slice(first, last);
    const amounts = rows.map(amountIn).filter((amount) => !Number.isNaN(amount));
    const bar = amountIn(texts[last + 2]);
    // once all is paid or owed, the debt stands beside the whole sum
    if (texts[last] === "欠费" && !rows.includes("已收")) return undefined;
    // before, it may count as received
    const due = texts[last] === "欠费" ? [bar, 0] : [bar];
    return due.includes(add(...amounts)) ? undefined : `${rows.join(" ")} isn't ${texts[last]} ${bar}`;
  }),

  /** The clinic's own fees for processing and delivery have rows of their own. */
  "the cards of a bill add up to its sum": onEachScreen(({ sheet, connection }) => {
    const end = sheet.lastIndexOf("合计");
    if (end < 0 || connection.isBad || !sheet[0]?.endsWith("收费单")) return undefined;
    const cards = sheet.slice(0, end).flatMap((text) => /^(?:\d+种，)?¥([\d.,]+)$/.exec(text)?.[1] ?? []);
    const fees = ["加工", "快递"].flatMap((name) => {
      const row = sheet.slice(0, end).lastIndexOf(name);
      // a delivery that isn't chosen yet has no fee: the next row may
      const next = row < 0 ? [] : sheet.slice(row + 1, row + 4);
      const value = next.find((text) => /^([\d.,]+|加工费?|快递费)$/.test(text));
      return value && /\d/.test(value) ? value : [];
    });
    const sum = add(...[...cards, ...fees].map((text) => amountIn(text)!));
    return sum === amountIn(sheet[end + 1]) ? undefined : `${[...cards, ...fees].join(" + ")} isn't ${sheet[end + 1]}`;
  }),

  /** until it is paid: then its rows tell what was paid */
  "a doctor's sheet costs as much as its rows": onEachScreen(({ sheet }) => {
    const end = sheet.lastIndexOf("合计");
    if (end < 0 || !sheet.includes("就诊信息")) return undefined;
    const amounts = sheet
      .slice(0, end)
      .filter((text, index) => /^¥[\d.,]+(，已退费)?$/.test(text) || sheet[index + 1] === "元")
      .map((text) => amountIn(text.split("，")[0]));
    const total = amountIn(sheet[end + 2]);
    return add(...amounts) === total ? undefined : `${amounts.join(" + ")} isn't ${total}`;
  }),

  /** The page hears of each change at once, so it never sends an old sum. */
  "the service agrees with the sums on the screen": onEachScreen(({ texts }) =>
    texts.find((text) => /金额已变|已发生变化|不能超过应/.test(text)),
  ),

  "what is due on a bill can be paid, and what was paid can be paid back": onEachScreen((phone) => {
    const { texts, offers } = phone;
    // one that a colleague has changed meanwhile is refreshed first
    const isOld = texts.includes("收费单已在别处修改，点击刷新");
    const isBill = texts.some((text) => text.endsWith("收费单")) && texts.includes("合计") && !isOld;
    const isCashier = phone.client.userCenter.clinic?.isChargeEmployee;
    if (
      isCashier &&
      phone.sheet[0] === "挂号单" &&
      texts.includes("待退费") &&
      !offers.some(({ text }) => text === "退费")
    )
      return "待退费, but no 退费";
    const amountOf = (caption: string) => amountIn(texts[texts.lastIndexOf(caption) + 2]) || 0;
    const isOffered = (...steps: string[]) => offers.some(({ text }) => steps.includes(text));
    if (!isBill || !isCashier) return undefined;
    if (texts.includes("应收") && amountOf("应收") > 0 && !isOffered("收费", "重新打开", "取消支付"))
      return `应收 ${amountOf("应收")}, but only ${offers.map(({ text }) => text).join(" ")}`;
    if (texts.includes("已收") && !isOffered("退费", "取消支付")) return "已收, but no 退费";
    return undefined;
  }),

  "what was paid for can be refunded unless the patient has it": onEachScreen(({ said, lastRow }, world) => {
    const bill = billsOf(world).find(({ id }) => id === lastRow);
    const isHandedOut = !bill || linesOf(bill).some(({ dispensedCount }) => dispensedCount > 0);
    return said.includes("没有可退费的项目") && !isHandedOut ? said : undefined;
  }),

  "each order of a doctor stands on one bill, once": ({ service: { world } }) => {
    for (const consultation of world.store(Consultations).registered) {
      const { diagnosed, order } = consultation;
      if (!diagnosed || !order) continue;
      const linesIn = (forms: Json[]): Json[] => forms.flatMap(({ chargeFormItems }) => chargeFormItems);
      const billed = world
        .store(Charges)
        .ofOrder(order)
        .flatMap(({ forms }) => linesIn(forms));
      for (const { sourceFormItemId: id, name } of linesIn(ordersOf(consultation))) {
        const { length } = billed.filter(({ sourceFormItemId }) => sourceFormItemId === id);
        if (id && length !== 1) return `${name} ${length} times`;
      }
    }
    return undefined;
  },

  // ------------------------------------------------------------ pharmacies

  "what patients have from a pharmacy is paid, and has left the stock": ({ service: { world } }) => {
    for (const { clinicId } of Object.values(exampleClinics)) {
      const items = world
        .store(Dispensings)
        .list(clinicId, {})
        .flatMap((one) => (one.pharmacy ? one.items : []));
      for (const item of items) {
        const { goods, handed, kept, cuts } = item;
        if (handed > kept) return `of ${kept} ${nameOf(goods)} that are paid, ${handed} are out`;
        // what was sold out before the day began has no batch any more
        if (world.store(Stock).everyBatchOf(goods.id).length === 0) continue;
        // a box stays a box when its size is corrected
        const asNow = { ...item, goods: world.store(Catalogue).find(goods.id)! };
        const due = handed > 0 ? demandFor(asNow, handed).pieces : 0;
        const taken = add(...cuts.map(({ pieces }) => pieces));
        if (due !== taken) return `${due} ${nameOf(goods)} are out, but ${taken} have left the stock`;
      }
    }
    return undefined;
  },

  "nothing is reserved for patients who have all of their medicine": ({ service: { world } }) => {
    const stock = world.store(Stock);
    for (const sheet of billsOf(world)) {
      const items = world
        .store(Dispensings)
        .of(sheet)
        .flatMap((one) => one.items);
      if (items.some(({ handed, kept }) => handed < kept)) continue;
      for (const { goods } of items) {
        const batches = stock.everyBatchOf(goods.id);
        if (stock.levelOf(batches).locked > stock.levelOf(batches, sheet.id).locked)
          return `${nameOf(goods)} for ${sheet.patient?.name}`;
      }
    }
    return undefined;
  },

  "cashiers hand out only where the pharmacy lets them": onEachScreen((phone, world) => {
    const rooms = world.store(Pharmacies).of(clinicOf(phone).clinicId);
    const isAllowed = rooms.some(({ externalPharmacyConfig: rules }) => !rules.chargeDisableAutoDispense);
    return !isAllowed && phone.sheet.includes("同时发药") ? phone.sheet.join(" ") : undefined;
  }),

  "herbs are processed once, by who prepares them": ({ service: { world } }) => {
    for (const { forms } of billsOf(world)) {
      const processed = forms
        .filter(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.decoction)
        .filter(({ chargeFormItems }) => !chargeFormItems.every(isTakenBack))
        .map(({ processInfo }) => forms.find(({ id }) => id === processInfo?.chargeFormId));
      if (processed.some((herbs, index) => !herbs || herbs.pharmacyType || processed.indexOf(herbs) < index))
        return `${processed.length} are processed: ${processed.map((herbs) => herbs?.pharmacyName ?? herbs?.id)}`;
    }
    return undefined;
  },

  "what is paid for at an outside pharmacy has an address": ({ service: { world } }) =>
    billsOf(world)
      .flatMap(({ forms }) => forms)
      .filter(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.airPharmacy)
      .filter(({ chargeFormItems }) => !chargeFormItems.every((line) => isUncharged(line) || isTakenBack(line)))
      .find(({ deliveryInfo }) => !deliveryInfo?.addressDetail)?.id,

  "a pharmacist is told of granules among pieces": onEachScreen((phone, world) => {
    const { pageName, sheet, lastRow } = phone;
    const open = pageName === "发药单" ? world.store(Dispensings).find(clinicOf(phone).clinicId, lastRow) : undefined;
    const odd = open?.items.find(({ goods, formId }) => {
      const isAmongPieces = open.sheet.forms.find(({ id }) => id === formId)?.specification === "中药饮片";
      const isGranule = goods.typeId === GoodsTypeId.medicineChineseGranule;
      // the same herb may stand among others as pieces
      const told = sheet.flatMap((text, place) => (text === nameOf(goods) ? sheet[place + 1] : []));
      return isGranule && isAmongPieces && told.length > 0 && !told.includes("颗粒");
    });
    return odd && `${nameOf(odd.goods)} in ${sheet.join(" ")}`;
  }),

  // ------------------------------------------------------------ visits and registrations

  "a doctor sees how the skin tests of his patient have ended": onEachScreen((phone, world) => {
    const { sheet, lastRow } = phone;
    const { order } = world.store(Consultations).find(clinicOf(phone).chainId, lastRow) ?? {};
    if (sheet[0] !== "门诊单" || !order) return undefined;
    const lines = world.store(Charges).ofOrder(order).flatMap(linesOf);
    const ended = lines.filter(({ id }) => world.store(Executions).skinTestOf(id));
    return sheet.filter((text) => /^皮试./.test(text)).length < ended.length ? sheet.join(" ") : undefined;
  }),

  "earlier prescriptions are shown as the clinic allows": onEachScreen(({ sheet }) => {
    const { historyPrescription } = dataPermissionsOf(exampleClinics.riverside as never).outpatient;
    const isHidden = historyPrescription === OutpatientDataPermissionHistoryPrescriptionType.notAllowed;
    return isHidden && sheet[0] === "就诊历史" ? sheet.find((text) => /^.{2}处方$/.test(text)) : undefined;
  }),

  "an open registration shows how it stands": ({ phones, service: { world } }) => {
    const store = world.store(Registrations);
    const records = new RegistrationRecords(world, store);
    for (const { sheet, lastRow } of [...phones.values()].filter((phone) => !phone.connection.isBad)) {
      const clinic = world.store(People).clinics.find(({ clinicId }) => store.find(clinicId, lastRow));
      if (sheet[0] !== "挂号单" || !clinic) continue;
      const registration = store.find(clinic.clinicId, lastRow)!;
      const { statusName } = records.line(registration);
      // one that was opened from the board is in no row
      const isMeant =
        sheet.includes(registration.order.patient.name) &&
        sheet.find((text) => /^\d{4}-/.test(text))?.startsWith(toDay(registration.day));
      if (isMeant && !sheet.includes(statusName)) return `${sheet.join(" ")} is ${statusName}`;
    }
    return undefined;
  },

  "who asks for a therapy isn't sent to a doctor": onEachScreen((phone, world) => {
    const { sheet } = phone;
    const clinic = world.store(People).clinic(clinicOf(phone).clinicId);
    if (sheet[0] !== "挂号单" || !sheet.includes("待确认") || !clinic) return undefined;
    const requests = world.store(Registrations).requestsOf(clinic);
    const own = requests.filter(
      ({ order, day }) => sheet.includes(order.patient.name) && sheet.some((text) => text.startsWith(toDay(day))),
    );
    const isTherapy = own.length > 0 && own.every(({ type }) => type === RegistrationType.therapyAppointment);
    return isTherapy ? sheet.join(" ") : undefined;
  }),

  "a doctor's number belongs to one patient": ({ service: { world } }) => {
    const store = world.store(Registrations);
    const taken = new Set<string>();
    for (const clinic of world.store(People).clinics)
      for (const one of store.list(clinic, { type: RegistrationType.outpatientRegistration })) {
        if (one.withdrawn || !one.orderNo) continue;
        // in each clinic, those without a doctor have numbers of their own
        const place = `${clinic.clinicId} ${doctorOf(one)?.employee.name} ${one.day.toDateString()} ${one.orderNo}`;
        if (taken.has(place)) return `${one.order.patient.name} has ${place} too`;
        taken.add(place);
      }
    return undefined;
  },

  "nobody's file is changed by entering him as new": ({ service: { world } }) => {
    const { sex, company } = world.store(Patients).find(exampleClinics.riverside.chainId, "patient-li") ?? {};
    return sex === "女" && company ? undefined : `李婉清 is ${sex} and works at ${company}`;
  },

  // ------------------------------------------------------------ stock

  "no batch holds less than nothing, or than is reserved in it": ({ service: { world } }) => {
    const stock = world.store(Stock);
    for (const { id } of world.store(Catalogue).all)
      for (const batch of stock.everyBatchOf(id)) {
        const { total, locked } = stock.levelOf([batch]);
        if (total < 0 || locked > total) return `${id} in ${batch.clinicId}: ${locked} of ${total} are reserved`;
      }
    return undefined;
  },

  "a goods has as much as its batches": onEachScreen(({ texts }) => {
    if (!texts[0]?.endsWith("详情") || !texts.includes("库存批次")) return undefined;
    const spec = texts.find((text) => text.includes("*") && text.includes("，"))?.split("，")[1];
    const batches = texts.slice(texts.indexOf("库存批次"));
    const held = batches.flatMap((text, index) => {
      if (!/^(批号 |无批号)/.test(text)) return [];
      // its place may stand between them, or that it has expired
      return (
        piecesIn(
          batches.slice(index + 1).find((other) => /^[\d.]+\D/.test(other)),
          spec,
        ) ?? []
      );
    });
    const all = piecesIn(texts[texts.indexOf("当前库存") + 1], spec);
    return all === undefined || held.length > 9 || add(...held) === all ? undefined : `${held.join("+")} isn't ${all}`;
  }),

  "goods leave only store rooms that let them": onEachScreen((phone, world) => {
    const isBarred = world
      .store(Pharmacies)
      .of(clinicOf(phone).clinicId)
      .every((room) => "enableLossOutInOnlyView" in room);
    const isOffered = phone.pageName === "药品/物资详情" && phone.offers.some(({ text }) => text === "出库");
    return isBarred && isOffered ? "出库 is offered" : undefined;
  }),

  "who may set prices can do so": onEachScreen(({ client, texts }) =>
    client.userCenter.employee?.id === examplePeople.stockKeeper.id
      ? texts.find((text) => text.endsWith("没有修改价格的权限"))
      : undefined,
  ),
};

export const wrongIn = (clinic: Clinic): string[] => [
  ...clinic.noticed,
  ...Object.entries(laws).flatMap(([law, check]) => {
    const wrong = check(clinic);
    return wrong ? `${law}: ${wrong}` : [];
  }),
];
