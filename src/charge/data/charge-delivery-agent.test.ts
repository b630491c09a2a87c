/*
 * Checks the requests about couriers, delivery addresses, prepaid cards and outside pharmacies,
 * which are all called through `ChargeAgent`. The tests work in two ways: some let `answerHttp`
 * give a fixed reply, to see which queries go out and what becomes of empty replies, while others
 * use the example data of the development service. Everything runs as a signed-in employee, since
 * the results depend on the clinic. The last test follows one herbal order from the pharmacy's
 * offer through calculation and payment, and each of its steps needs the results of the ones
 * before.
 */
import { Charges } from "@service/world/charge/charges";
import { goodsId } from "@service/world/goods/example-goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { exampleClinics } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { PharmacyOrders } from "@service/world/pharmacy/pharmacy-orders";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { ChineseGoodType, PharmacyType } from "@/data/goods/goods-types";
import { MedicineScopeId, UsageScopeId } from "@/data/medicine/air-pharmacy-codes";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { PatientAgent } from "@/data/patient/patient-agent";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { calculatingPrice, syncChargeInvoiceDetail } from "../utils/sheet-calculation";
import { ChargeAgent } from "./charge-agent";
import { ChargeSourceFormType, PayMethod } from "./charge-codes";
import { ChargeInvoiceDetailData } from "./charge-records";
import { CombinedPayItem } from "./payment/combined-pay-item";

// Tests that need another employee or clinic sign in again themselves, which replaces the cashier.
beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
afterEach(() => signOut());

const { hypertensive, worker, lakeside } = examplePatients;

/** Records the queries sent from now on, and answers them with `data`. */
function sentQueries(data?: object): string[] {
  // The array is returned before anything is sent and fills up as requests go out, so compare it
  // only after awaiting the calls. Requests to other addresses get the same reply but aren't
  // recorded.
  const queries: string[] = [];
  answerHttp(({ url }) => {
    if (/charge|promotions/.test(url)) queries.push(url.replace(/.*\/api\/v2\/mobile\//, ""));
    return { text: JSON.stringify(data ? { data } : {}) };
  });
  return queries;
}

// The expected order of the ids is province, district, city, although the methods take the city
// before the district. `scene` is 0 unless it is given, and the fee query has none.
test("missing ids of a region are sent as empty texts, other missing values aren't sent", async () => {
  const queries = sentQueries({ deliveryCompanies: [], companies: [] });
  await ChargeAgent.getDeliverCompanies("33", undefined, "330108");
  await ChargeAgent.getAvailableCompaniesByExpress(undefined, "3301", undefined, 1);
  await ChargeAgent.getDeliveryRule();
  expect(await ChargeAgent.getDeliverList({ patientId: "1", type: undefined })).toEqual([]);
  expect(queries).toEqual([
    "charge/delivery/companies?addressProvinceId=33&addressDistrictId=330108&addressCityId=&scene=0",
    "charge/rule/express/available-companies?addressProvinceId=&addressDistrictId=&addressCityId=3301&scene=1",
    "charge/rule/express/find-company?addressProvinceId=&addressDistrictId=&addressCityId=",
    "charge/delivery/address?patientId=1",
  ]);

  // Now the reply has no `data` at all. The clinic's couriers are read without a fallback, so that
  // promise rejects, while both card lists become empty.
  sentQueries();
  await expect(ChargeAgent.getDeliverCompanies()).rejects.toThrow();
  expect(await ChargeAgent.getChargePatientCard("1")).toEqual([]);
  expect(await ChargeAgent.getOtherPatientCardListByMobile("1")).toEqual([]);
  expect(await ChargeAgent.getAirPharmacyLogisticsTrace("", "1")).toBeUndefined();
  // `toEqual` ignores undefined members but not null, so this shows that a null list doesn't get
  // through the mapping as null.
  sentQueries({ rows: [{ id: "1", deductItems: null }] });
  expect(await ChargeAgent.getOtherPatientCardListByMobile("1")).toEqual([{ id: "1" }]);
});

test("couriers, fees and the delivery area depend on the address", async () => {
  const address = Object.assign(new DeliveryInfo(), {
    deliveryName: "孙国强",
    deliveryMobile: hypertensive.mobile,
    addressDetail: "人民路1号",
    addressProvinceId: "440000",
    addressProvinceName: "广东省",
    addressCityName: "广州市",
  });
  // The address must be saved first, because `getDeliverList` reads the patient's stored
  // addresses.
  await PatientAgent.createDeliverInfo(hypertensive.id, address);
  const isAvailable = async (type?: number) =>
    (await ChargeAgent.getDeliverList({ patientId: hypertensive.id, type })).map((info) => info.isAvailable);
  // The same address comes back from both queries. Without a type it is marked 1, and with type 1
  // it is marked 0, which agrees with the scope check below.
  expect([await isAvailable(), await isAvailable(1)]).toEqual([[1], [0]]);
  expect(await ChargeAgent.deliveryScopeCheck(address)).toEqual({ isAvailable: 0 });
  expect(await ChargeAgent.getAvailableCompaniesByExpress("440000")).toHaveLength(1);
  expect(await ChargeAgent.getAvailableCompaniesByExpress("330000")).toHaveLength(2);
  // The fee is 18 for this province and 12 when no region is given.
  expect([(await ChargeAgent.getDeliveryRule("440000"))!.price, (await ChargeAgent.getDeliveryRule())!.price]).toEqual([
    18, 12,
  ]);
});

test("members and prepaid cards are found by the holder's number, only within the chain", async () => {
  const names = async (key: string) => (await ChargeAgent.searchClinicMembersByPhone(key)).map(({ name }) => name);
  // The last four digits are enough to find the member, whereas a single digit finds nobody.
  expect(await names(hypertensive.mobile.slice(-4))).toEqual(["孙国强"]);
  expect(await names("1")).toEqual([]);
  const [card] = await ChargeAgent.getOtherPatientCardListByMobile(worker.mobile);
  expect(card).toMatchObject({ cardName: "推拿次卡", patientName: worker.name });
  expect(await ChargeAgent.queryPatientCardDetailById(card!.id!)).toMatchObject({ deductItems: [{ leftCount: 2 }] });
  const { chainId } = exampleClinics.riverside;
  expect(await ChargeAgent.getChargePatientCardList(chainId, hypertensive.id)).toMatchObject([{ cardBalance: 450 }]);
  const { result } = await ChargeAgent.getChargeInvoiceList({ keyword: hypertensive.name });
  const { id, patientOrderId } = result![0]!;
  // The card is reached in two ways, by chain and patient above and by charge sheet here, and both
  // must show the same balance of 450.
  expect(await ChargeAgent.getChargePatientCard(id!)).toMatchObject([{ availableBalance: 450 }]);
  expect(await ChargeAgent.queryChargeSheetsByPatientOrderId(patientOrderId!)).toMatchObject([{ id }]);

  // From here on the employee belongs to another chain. Even the full number finds no member, and
  // an id that was valid a moment ago is refused with the message that the card doesn't exist.
  await signInAs("travellingDoctor", "single");
  expect(await names(hypertensive.mobile)).toEqual([]);
  await expect(ChargeAgent.queryPatientCardDetailById(card!.id!)).rejects.toThrow("卡项不存在");
});

test("the products of outside pharmacies are cached for the run, their settings for the clinic", async () => {
  const rows = await ChargeAgent.getUsageScopes();
  expect(rows[0]!.children![0]!.id).toBe(MedicineScopeId.daiJian);
  const queries = sentQueries({ rows: [] });
  // `toBe` demands the very same array, so the cached call can't have loaded a new one. Of the
  // three calls made since recording began, only the one without `true` sends a query, and its
  // empty result replaces the cached rows.
  expect(await ChargeAgent.getUsageScopes(true)).toBe(rows);
  expect([await ChargeAgent.getUsageScopes(), await ChargeAgent.getUsageScopes(true)]).toEqual([[], []]);
  expect(queries).toHaveLength(1);
  answerHttp();
  // Loads the products once more, because the cache would otherwise keep the empty list for
  // whatever runs later.
  await ChargeAgent.getUsageScopes();

  const settings = vi.fn(() => ({ text: JSON.stringify({ data: {} }) }));
  answerHttp(settings);
  // The first call asks the service, the second is answered from the cache, and `false` asks
  // again. With the call after the cache is cleared, that makes three requests.
  for (const useCache of [undefined, undefined, false]) await ChargeAgent.fetchAirPharmacySystemConfig(useCache);
  clinicScopeMemoryCache.clear();
  await ChargeAgent.fetchAirPharmacySystemConfig();
  expect(settings).toHaveBeenCalledTimes(3);

  // A failed request for offers gives an empty list instead of an error.
  answerHttp(() => ({ ok: false, status: 500, text: "{}" }));
  expect(await ChargeAgent.getVendors({})).toEqual([]);
});

test("an outside pharmacy's price is the same in its offer, in the calculation and on the bill", async () => {
  await signInAs("manager", "lakeside");
  const items = [{ productId: goodsId("astragalus"), unit: "g", unitCount: 15 }];
  // The region and the way of payment go into the separate price request and the sheet, but not
  // into the request for offers. That is why the offer's total lacks the 12 for delivery, which is
  // added in the comparison below.
  const deliveryInfo = { addressProvinceId: "330000", deliveryPayType: DeliveryPayType.cashNow };
  const form = { usageScopeId: UsageScopeId.zhiWan, medicineStateScopeId: MedicineScopeId.shuiWan };
  const [vendor] = await ChargeAgent.getVendors({
    ...form,
    doseCount: 7,
    airPharmacyFormItems: items,
    goodsTypeId: ChineseGoodType.chinesePiece,
  });
  expect(vendor).toMatchObject({ checked: true, finishedRate: 0.85, processPrice: 56 });
  const { vendorId } = vendor!;
  const [priced] = await ChargeAgent.getAirPharmacyCalculate({
    forms: [{ ...form, vendorId: vendorId!, keyId: "a", items, deliveryInfo, usageInfo: { doseCount: 7 } as any }],
  });
  expect(priced).toMatchObject({ keyId: "a", deliveryPrice: 12, totalPrice: vendor!.totalPrice! + 12 });

  // The seven doses are given differently each time: beside the items for the offer, in
  // `usageInfo` for the price, and on every line of the sheet.
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    patient: { id: lakeside.id },
    chargeForms: [
      {
        ...form,
        vendorId,
        keyId: "form",
        deliveryInfo,
        sourceFormType: ChargeSourceFormType.airPharmacy,
        pharmacyType: PharmacyType.air,
        chargeFormItems: items.map((item) => ({ ...item, doseCount: 7 })),
      },
    ],
  });
  const calculation = await calculatingPrice(sheet);
  expect(calculation.chargeSheetSummary).toMatchObject({ totalFee: priced!.totalPrice });
  // The sheet starts with one line. Copying the calculation into it adds two more, 56 for
  // processing and 12 for delivery. It must happen before `needPayFee` is read, as the payment
  // below uses that amount.
  syncChargeInvoiceDetail(sheet, calculation);
  expect(sheet.chargeForms![0]!.chargeFormItems).toMatchObject([{}, { totalPrice: 56 }, { totalPrice: 12 }]);
  const receivableFee = sheet.chargeSheetSummary!.needPayFee!;
  const combinedPayItems = [new CombinedPayItem(PayMethod.payCash, undefined, receivableFee)];
  const paid = await ChargeAgent.postChargeInvoiceDirectPaid({ sheet, combinedPayItems, receivableFee });
  expect(paid).toMatchObject({ isContainAirPharmacy: 1 });

  // next, the clinic pays the pharmacy
  const payOrder = await ChargeAgent.airPharmacyPay(paid.airPharmacyOrderIds!);
  expect(payOrder).toMatchObject({ totalFee: priced!.totalPrice, accountBalance: 500 });
  expect((await ChargeAgent.getAirPharmacyOrders(payOrder.id!)).orders).toMatchObject([{ vendorId, doseCount: 7 }]);
  // Fetches the sheet anew on every call, because it is needed both before and after the pharmacy
  // is paid.
  const order = async () => (await ChargeAgent.getChargeInvoiceDetail(paid.id!)).chargeForms![0]!;
  const { id, isAirPharmacyNeedPaid, chargeFormItems } = await order();
  expect(isAirPharmacyNeedPaid).toBe(1);
  // The medicine can be refunded by dose, up to 7, while the processing and courier fees count
  // once each.
  expect(chargeFormItems!.map(({ name, canRefundDoseCount }) => [name, canRefundDoseCount])).toEqual([
    ["黄芪", 7],
    ["加工费", 1],
    ["快递费", 1],
  ]);
  const { world } = await developmentService();
  const orders = world.store(PharmacyOrders);
  const { clinicId } = exampleClinics.lakeside;
  // Settles the order directly in the service's own stores, in place of a real payment by the
  // clinic. After that, asking to pay the same orders again is rejected as a repeated payment.
  orders.pay(orders.findPayOrder(world.store(People).clinic(clinicId)!, payOrder.id!)!, world.store(Charges));
  await expect(ChargeAgent.airPharmacyPay(paid.airPharmacyOrderIds!)).rejects.toThrow("请勿重复支付");
  expect(await ChargeAgent.getAirPharmacyLogisticsTrace(id, vendorId)).toMatchObject({ traces: [{}] });
  // it can't be refunded before the pharmacy has taken it back
  expect((await order()).chargeFormItems!.some((item) => item.canRefund)).toBe(false);
});
