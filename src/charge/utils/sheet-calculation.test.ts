/*
 * Sends sheets to the service for calculation and checks what is written back. All tests but the
 * last pick goods for a new sheet with saleOf, and may then type amounts or agreed totals into it.
 * Calculating repeatedly shows what carries over from one answer to the next request. Forms and
 * lines are taken from the sheet before the calculation and checked afterwards, so the tests rely
 * on the sync changing them in place.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { signInAs } from "@testing/sign-in";
import { beforeAll, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { fillChargeRequest } from "../data/charge-requests";
import { DirectChargeMedicineAddInfo } from "../data/picked-goods";
import { setDeliveryInfo, validateDeliveryInfoForCharge } from "./delivery";
import { calculatingPrice, syncChargeInvoiceDetail } from "./sheet-calculation";
import { addMedicinesToChargeInvoice } from "./sheet-goods";

beforeAll(async () => {
  await signInAs("cashier");
});

/**
 * Uses the function that also saves the picker's result, so forms and lines get their keys. No
 * counts are passed, which makes one unit of each: an untouched line of amoxicillin costs 12.8.
 */
async function saleOf(...keys: GoodsKey[]): Promise<ChargeInvoiceDetailData> {
  const sheet = new ChargeInvoiceDetailData();
  const medicines = new DirectChargeMedicineAddInfo();
  medicines.goods = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key)) });
  addMedicinesToChargeInvoice({ detailData: sheet, medicines });
  return sheet;
}

async function calculate(sheet: ChargeInvoiceDetailData): Promise<void> {
  syncChargeInvoiceDetail(sheet, await calculatingPrice(sheet));
}

test("the sheet takes over what the service has worked out", async () => {
  const sheet = await saleOf("amoxicillin", "isatis");
  const [form] = sheet.chargeForms!;
  const [amoxicillin, isatis] = form!.chargeFormItems!;
  amoxicillin!.unitCount = 2;
  // The form's total below is 2 × 12.8 = 25.6 plus the 10 agreed on here, which makes 35.6.
  isatis!.expectedTotalPrice = 10;
  await calculate(sheet);
  expect(sheet.chargeForms).toEqual([form]);
  expect(form).toMatchObject({ totalPrice: 35.6 });
  expect(amoxicillin).toMatchObject({ unitPrice: 12.8, totalPrice: 25.6, localAdd: true });
  expect(isatis).toMatchObject({ totalPrice: 10, sourceUnitPrice: 13.8 });

  // The lines come to 35.6, so the reduction to request is 30 - 35.6 = -5.6.
  sheet.chargeSheetSummary!.expectedTotalPrice__ = 30;
  await calculate(sheet);
  expect(sheet.chargeSheetSummary).toMatchObject({
    needPayFee: 30,
    draftAdjustmentFee: -5.6,
    expectedTotalPrice__: 30,
  });
});

test("a new total can be agreed on when the goods cost less than the former reduction", async () => {
  const sheet = await saleOf("amoxicillin");
  const [item] = sheet.chargeForms![0]!.chargeFormItems!;
  item!.unitCount = 5;
  await calculate(sheet);
  sheet.chargeSheetSummary!.expectedTotalPrice__ = 2;
  await calculate(sheet);
  // The former reduction was 5 × 12.8 - 2 = 62, more than the 12.8 that one unit costs. It must be
  // worked out anew from an unadjusted price: 5 - 12.8 = -7.8.
  item!.unitCount = 1;
  sheet.chargeSheetSummary!.expectedTotalPrice__ = 5;
  await calculate(sheet);
  expect(sheet.chargeSheetSummary).toMatchObject({ needPayFee: 5, draftAdjustmentFee: -7.8 });
});

test("granules are charged for the herbs that they stand for", async () => {
  const sheet = await saleOf("astragalusGranule");
  const item = sheet.chargeForms![0]!.chargeFormItems![0]!;
  // Lines with this amount take their unitCount from the answer: 30 of the herb become 7.5 of the
  // granules.
  item.eqUnitCount = 30;
  await calculate(sheet);
  expect(item).toMatchObject({ eqUnitCount: 30, unitCount: 7.5, totalPrice: 4.65 });
});

test("a total bargained on a form holds for its lines until the service has forgotten it", async () => {
  const sheet = await saleOf("amoxicillin");
  const form = sheet.chargeForms![0]!;
  form.expectedTotalPrice = 10;
  await calculate(sheet);
  expect(form).toMatchObject({ totalPrice: 10, expectedTotalPrice: 10 });
  // The bargained price per unit stays, so two units cost 2 × 10 = 20 and not 25.6.
  form.chargeFormItems![0]!.unitCount = 2;
  await calculate(sheet);
  expect(form.totalPrice).toBe(20);
  // The answer to this has no agreed total any more. The sync copies that field even if it is
  // undefined, so the form returns to 2 × 12.8 = 25.6.
  form.expectedPriceFlag = 1;
  await calculate(sheet);
  expect(form).toMatchObject({ totalPrice: 25.6, expectedTotalPrice: undefined });
});

test("an amount that was typed while the service was calculating stays", async () => {
  const sheet = await saleOf("amoxicillin");
  const answer = await calculatingPrice(sheet);
  const item = sheet.chargeForms![0]!.chargeFormItems![0]!;
  // Typed after the request and before its answer is copied. The sync must not put back the amount
  // that was sent.
  item.unitCount = 3;
  syncChargeInvoiceDetail(sheet, answer);
  expect(item.unitCount).toBe(3);
});

test("switching the delivery on or off adds or removes its fee", async () => {
  const sheet = await saleOf("amoxicillin");
  const info = JsonMapper.deserialize(DeliveryInfo, {
    addressDetail: "文一路 1 号",
    deliveryMobile: examplePatients.hypertensive.mobile,
    deliveryCompany: { id: "1" },
    deliveryPayType: DeliveryPayType.cashNow,
  });
  setDeliveryInfo(sheet, true, info);
  expect(validateDeliveryInfoForCharge(sheet)).toBe(false);
  await calculate(sheet);
  // The second run shows that the delivery form is recognized by its key and not added again.
  await calculate(sheet);
  expect(validateDeliveryInfoForCharge(sheet)).toBe(true);
  expect(sheet.chargeForms!.map(({ isDelivery }) => isDelivery)).toEqual([false, true]);
  // 12.8 for the goods and 12 for the delivery make 24.8.
  expect(sheet).toMatchObject({ deliveryFee: 12, chargeSheetSummary: { needPayFee: 24.8 } });

  setDeliveryInfo(sheet, false, info);
  await calculate(sheet);
  // Only the fee and its form go, while the address that was entered stays on the sheet.
  expect(sheet).toMatchObject({ deliveryFee: undefined, chargeSheetSummary: { needPayFee: 12.8 }, deliveryInfo: info });
  expect(sheet.chargeForms).toHaveLength(1);
});

test("a request is told of the delivery only when there is one", () => {
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    deliveryType__: 0,
    diagnosis: "感冒",
    promotions: [{}],
  });
  const request = { deliveryInfo: undefined };
  fillChargeRequest(request, sheet);
  expect(request).toMatchObject({ deliveryInfo: undefined, diagnosis: "感冒", promotions: [{}], couponPromotions: [] });
  sheet.deliveryType__ = 1;
  fillChargeRequest(request, sheet);
  // The sheet has no delivery info of its own, so an empty one is filled in once the type says
  // that there is a delivery.
  expect(request.deliveryInfo).toEqual(new DeliveryInfo());
});
