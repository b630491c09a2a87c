/*
 * Checks the title, the bottom bar and the menu of a charge sheet by their visible texts. stateOf
 * builds a real State around a deserialized sheet, so the rules that derive steps and permissions
 * from the sheet run too, not just the functions under test. The tables then compare whole
 * strings, which pins the order of buttons and menu items as well as their presence.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import {
  ChargeFormItemStatus,
  ChargeInvoiceType,
  ChargeLockStatus,
  ChargeSourceFormType,
  ChargeStatus,
} from "../../data/charge-codes";
import { ChargeInvoiceDetailData } from "../../data/charge-records";
import { State } from "../bloc/charge-invoice-page-bloc";
import { barOf, menuOf, titleOf } from "./sheet-bar";

const { outpatient, retail, therapy, clonePrescription } = ChargeInvoiceType;
const { unCharged, partCharged, charged, partRefunded, refunded, draft } = ChargeStatus;

/**
 * The given members come after the type, so a case can replace the outpatient default. canBargain
 * is true throughout; where 议价 is absent from a bar, it is because canEdit is false.
 */
const stateOf = (sheet: object | undefined) =>
  Object.assign(new State(), {
    canBargain: true,
    detailData: sheet && JsonMapper.deserialize(ChargeInvoiceDetailData, { type: outpatient, ...sheet }),
  });

// The therapy case is online too: the type decides before isOnline is looked at, so the title
// stays that of a sale.
test.each<[string, object | undefined]>([
  ["收费单", undefined],
  ["门诊收费单", {}],
  ["网诊收费单", { isOnline: 1 }],
  ["零售收费单", { type: therapy, isOnline: 1 }],
  ["长护欠费", { isHospitalizationSheet: true, isFromOweList: true }],
  ["续方收费", { type: clonePrescription }],
])("%s: %o", (title, sheet) => {
  expect(titleOf(stateOf(sheet))).toBe(title);
});

const herbs = [{ sourceFormType: ChargeSourceFormType.chinesePrescription, chargeFormItems: [{}] }];

/**
 * Once such a fee is paid, 取消快递 disappears from the menu of a partly charged sheet.
 */
const paidDelivery = {
  sourceFormType: ChargeSourceFormType.delivery,
  chargeFormItems: [{ status: ChargeFormItemStatus.charged }],
};

/** All that was paid is refunded, but the doctor has ordered more since. */
const returned = {
  chargeForms: [{ chargeFormItems: [{ status: ChargeFormItemStatus.refunded }, {}] }],
  chargeSheetSummary: { owedRefundFee: 0 },
};

// The second column is the caption, then the buttons from left to right with the main action last.
// An empty third column means that the menu offers nothing. A partly charged sheet can't be edited
// any more, yet its herbs can still be sent by 快递药品.
test.each<[object, string, string]>([
  [{ status: unCharged }, "应收 议价 收费", "添加收费项 关闭收费单"],
  [{ status: unCharged, chargeForms: herbs }, "应收 议价 收费", "添加收费项 加工中药 快递药品 关闭收费单"],
  // a sale that was opened again after it was closed
  [{ status: unCharged, type: retail }, "应收 议价 收费", "添加收费项 挂单 关闭收费单"],
  [{ status: unCharged, type: retail, isNetworkDraft: true }, "应收 议价 收费", "添加收费项 关闭收费单 删除挂单"],
  [{ status: draft, type: retail }, "应收 议价 收费", "添加收费项 挂单 删除草稿"],
  [{ status: unCharged, isDisabledOperate: true }, "应收 收费", ""],
  [{ status: unCharged, isClosed: true }, "应收 重新打开", ""],
  [{ status: unCharged, lockStatus: ChargeLockStatus.patientQuorin }, "应收 取消支付", ""],
  [
    { status: charged, lockStatus: ChargeLockStatus.patientQuorin, chargeSheetSummary: { oweFee: 5 } },
    "欠费 取消支付",
    "",
  ],
  [{ status: partCharged }, "应收 退费 收费", ""],
  [{ status: partCharged, chargeForms: herbs }, "应收 退费 收费", "快递药品"],
  [{ status: partCharged, deliveryType__: 1, chargeForms: herbs }, "应收 退费 收费", "取消快递"],
  [{ status: partCharged, deliveryType__: 1, chargeForms: [...herbs, paidDelivery] }, "应收 退费 收费", ""],
  [{ status: partCharged, isFromOweList: true }, "应收 退费 还款 收费", ""],
  [{ status: partCharged, ...returned }, "应收 重新收费 收费", ""],
  [{ status: charged }, "实收 退费", ""],
  [{ status: charged, isFromOweList: true }, "欠费 退费 还款", ""],
  [{ status: partRefunded }, "实收 退费", ""],
  [{ status: refunded, chargeSheetSummary: { owedRefundFee: 5 } }, "实收 退费", ""],
  [{ status: refunded, chargeSheetSummary: { owedRefundFee: 0 } }, "已退 重新收费", ""],
])("%o: %s, and in the menu: %s", (sheet, bar, menu) => {
  const state = stateOf(sheet);
  const { caption, others, main } = barOf(state)!;
  // A bar without a main action has undefined at the end, which flatMap drops.
  const texts = [...others, main].flatMap((button) => button?.text ?? []);
  expect([caption, ...texts].join(" ")).toBe(bar);
  expect(
    menuOf(state)
      .map(({ text }) => text)
      .join(" "),
  ).toBe(menu);
});

// The second column is for a bill with a registration fee and herbs, the third for one with the
// fee alone.
test.each<[State["settles"], bill: string, fee: string]>([
  ["bills", "议价 收费", "议价 收费"],
  ["registration fees", "", "收费"],
  ["nothing", "", ""],
])("who settles %s is offered no more than that", (settles, ofBill, ofFee) => {
  const fee = { sourceFormType: ChargeSourceFormType.registration, chargeFormItems: [{}] };
  // The caption is the same for whoever looks, since barOf takes it from the steps of the sheet
  // itself. Even a user who settles nothing sees 应收, just without buttons.
  const offered = (chargeForms: object[]) => {
    const { caption, others, main } = barOf(Object.assign(stateOf({ status: unCharged, chargeForms }), { settles }))!;
    expect(caption).toBe("应收");
    return [...others, main].flatMap((button) => button?.text ?? []).join(" ");
  };
  expect([offered([fee, ...herbs]), offered([fee])]).toEqual([ofBill, ofFee]);
});
