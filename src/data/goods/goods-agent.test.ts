/*
 * Calls `GoodsAgent` as different employees and checks what comes back from the development
 * service, which has example clinics, goods and stock. Some tests change that world directly
 * before they sign in; others replace the service by a fixed answer, to look at the requests or at
 * how the agent takes empty and failing answers. Expected figures such as 72 packages come from
 * the example data, so a change there shows up here.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { Catalogue } from "@service/world/goods/goods";
import { exampleClinics } from "@service/world/people/example-people";
import { Stock } from "@service/world/stock/stock";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { CreateGoodsScene, PriceAdjustmentItemStatus } from "@/data/goods/stock-codes";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import type { KIVApiError } from "@/net/api-errors";
import { HisType } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import type { HostHttpRequest } from "../../../host/toolkit/face";
import { GoodsAgent } from "./goods-agent";
import { GoodsInfo } from "./goods-info";
import { GoodsSubType, GoodsType, GoodsTypeId, PharmacyType } from "./goods-types";

// The tests change prices and stock and rely on a fresh start: one sets the package price of
// cefixime to 40, and a later one finds 28.5 again.
beforeEach(resetHost);
afterEach(signOut);

const names = (goods: GoodsInfo[]) => goods.map(({ displayName }) => displayName);

/**
 * Answers each request from now on with the same `data` and returns the list of requests, which
 * goes on filling while the test runs. A later `answerHttp` takes over, and this list then stops
 * growing.
 */
const answerData = (data: unknown) => {
  const requests: HostHttpRequest[] = [];
  answerHttp((request) => {
    // The login is answered but not recorded, so positions and counts in the list concern only the
    // calls under test.
    if (!request.url.endsWith("deviceLogin")) requests.push(request);
    return { text: JSON.stringify({ data }) };
  });
  return requests;
};
/**
 * Gives the part behind the API's prefix, decoded so that it can be compared as readable text.
 */
const pathOf = (request: HostHttpRequest) => decodeURIComponent(request.url.split("/api/v2/mobile/")[1]!);

test("medicines are found by Chinese name, by initials and by bar code", async () => {
  await signInAs("doctor");
  // Pinyin initials: 阿莫西林 is a mo xi lin. Below, "gc" also finds 炙甘草 (zhi gan cao), so the
  // initials needn't match from the start of the name.
  expect(names(await GoodsAgent.searchWesternMedicine("amxl"))).toEqual(["阿莫西林胶囊"]);
  expect(names(await GoodsAgent.searchChineseMedicine("黄芪", undefined, "中药饮片"))).toEqual(["黄芪"]);
  expect(names(await GoodsAgent.searchStockGoods({ keyword: "gc", spec: "中药饮片" }))).toEqual(["甘草", "炙甘草"]);
  expect(names(await GoodsAgent.searchAllGoods("针", [GoodsType.treatment, GoodsType.medicine]))[0]).toBe("针刺治疗");
  expect(names(await GoodsAgent.searchPackage("感冒"))).toEqual(["感冒调理套餐"]);

  const [medicine] = await GoodsAgent.searchGoodsByIds({ goodsIds: [goodsId("amoxicillin")] });
  // The bar code is taken from the goods loaded just before, so the test holds no copy of it.
  expect(names(await GoodsAgent.searchWithInStockByQRCode({ key: medicine!.barCode! }))).toEqual(["阿莫西林胶囊"]);
  expect(medicine!.displayStockInfo()).toBe("72盒");
  const [soldOut] = await GoodsAgent.searchWesternMedicine("阿奇霉素");
  expect([soldOut!.inStock, medicine!.inStock]).toEqual([false, true]);
});

test("an opened package counts as packages and pieces, and only whole packages are sold as packages", async () => {
  const { world } = await developmentService();
  const room = { clinicId: exampleClinics.riverside.clinicId, pharmacyNo: 0 };
  // there are 72 packages with 24 capsules each
  world.store(Stock).take(room, [{ goods: world.store(Catalogue).find(goodsId("amoxicillin"))!, pieces: 29 }]);
  await signInAs("doctor");
  const [medicine] = await GoodsAgent.searchWesternMedicine("阿莫西林");
  expect([medicine!.displayStockInfo(), medicine!.displayStockInfo(true, true)]).toEqual(["70盒19粒", "70盒19粒"]);
  // Counted in capsules, the stock is 72 × 24 − 29 = 1699, which is 70 × 24 + 19. Counted in
  // packages it is 70, since the opened one is left out; 71 packages are therefore too many,
  // although capsules are left.
  expect(["盒", "粒"].map((unit) => medicine!.stockCountWithUnit(unit))).toEqual([70, 1699]);
  expect(medicine!.stockInfo("盒", 71).tips).toBe("库存不足，剩余70盒19粒");
});

test("goods are found by type, and only those in stock if asked for", async () => {
  await signInAs("stockKeeper");
  const search = (options: object) => GoodsAgent.searchWithInStockByQRCode({ key: "三七粉", ...options });
  // The goods is sold out: empty strings leave the stock out of account and find it, while "1" for
  // `onlyStock` below drops it.
  expect(await search({ withStock: "", onlyStock: "" })).toHaveLength(1);
  expect(await search({ onlyStock: "1" })).toEqual([]);
  const granules = await GoodsAgent.smartSearchMedicine({ typeId: [GoodsTypeId.medicineChineseGranule] });
  expect(granules.every(({ isMedicineChineseGranule }) => isMedicineChineseGranule)).toBe(true);
  const jsonType = [
    { type: GoodsType.medicine, subType: [GoodsSubType.medicineChinesePatent] },
    { type: GoodsType.goods },
  ];
  const mixed = await GoodsAgent.searchStockGoods({ jsonType });
  // Comparing sets leaves order and repetition out of account; what counts is that no other type
  // gets in and none of these is absent.
  expect(new Set(mixed.map(({ typeId }) => typeId))).toEqual(new Set([16, 25, 27, 28]));
});

test("the goods of each prescription have the stock of its own pharmacy", async () => {
  await signInAs("manager", "lakeside");
  // The same goods is asked for three times, and the answers come in the order of the queries.
  // Pharmacy 0 has 25 bags and pharmacy 1 has 15; −1 stands for both together, 25 + 15 = 40.
  const query = (pharmacyNo: number) => ({ pharmacyNo, goodsIds: [goodsId("isatis", "lakeside")] });
  const list = await GoodsAgent.searchGoodsByIds({ queryGoodsList: [query(0), query(1), query(-1)] });
  expect(list.map((goods) => goods.displayStockInfo())).toEqual(["25包", "15包", "40包"]);
  const [herb] = await GoodsAgent.searchChineseMedicine("当归", "", "中药饮片");
  expect([herb!.pharmacyName, herb!.displayStockInfo()]).toEqual(["中药房", "5000g"]);
});

test("a search within a pharmacy sends the pharmacy's type", async () => {
  await signInAs("doctor");
  // Without this configuration the type of pharmacy 3 is unknown, and the first search sends 0 for
  // it.
  userCenter.inventoryClinicConfig = undefined;
  const requests = answerData({ list: [], rows: [{ id: "a" }] });
  // The goods are read from `list`; the entry in `rows` is ignored.
  expect(await GoodsAgent.searchStockGoods({ pharmacyNo: 3 })).toEqual([]);
  // Now the configuration says that pharmacy 3 is a `coClinic` one, so the second search has to
  // send that type, 10, for the same number.
  answerHttp(() => ({ text: JSON.stringify({ data: { pharmacyList: [{ no: 3, type: PharmacyType.coClinic }] } }) }));
  await userCenter.getInventoryChainConfig();
  const later = answerData({});
  await GoodsAgent.searchStockGoods({ keyword: "a", pharmacyNo: 3 });
  const query = "clinicId=clinic-riverside&pharmacyNo=3&pharmacyType";
  expect([pathOf(requests[0]!), pathOf(later[0]!)]).toEqual([
    `goods/search/stock-goods?keyword=&diagnosis=&spec=&${query}=0`,
    `goods/search/stock-goods?keyword=a&diagnosis=&spec=&${query}=10`,
  ]);
});

test("batches are listed by pages, and tell from which ones a quantity would be taken", async () => {
  await signInAs("stockKeeper");
  const id = goodsId("paracetamol");
  const first = await GoodsAgent.searchGoodInfoBatch({ goodsId: id, limit: 2 });
  // `total` counts all three batches although the page holds two. The first of them, with 5
  // packages, is past its expiry date.
  expect([first!.total, first!.rows!.map(({ packageCount }) => packageCount)]).toEqual([3, [5, 8]]);
  expect(first!.rows![0]!.expiryDate!.getTime()).toBeLessThan(Date.now());

  const { items } = await GoodsAgent.searchGoodInfoWithBatch({ goodsIds: [id] });
  // The expired batch is missing here, so 8 and 30 packages remain.
  expect(items!.map(({ medicineCadn, packageCount }) => [medicineCadn, packageCount])).toEqual([
    ["对乙酰氨基酚片", 8],
    ["对乙酰氨基酚片", 30],
  ]);

  const { clinicId } = userCenter.clinic!;
  // A negative quantity counts as 40 wanted packages. The two usable batches hold 8 + 30 = 38,
  // hence the shortage of 2.
  const goodsList = [{ goodsId: id, packageCount: -40 }];
  const [row] = await GoodsAgent.queryGoodsStocksBatchesInfo({ clinicId, pharmacyNo: 0, goodsList });
  expect([row!.batchList!.length, row!.shortagePackageCount]).toEqual([2, 2]);
  // An answer without a list becomes an empty array, so callers can loop over it without a check.
  answerData({});
  expect(await GoodsAgent.queryGoodsStocksBatchesInfo({})).toEqual([]);
});

test("a new goods can be found and changed, and deleted values are cleared", async () => {
  await signInAs("stockKeeper");
  const draft = Object.assign(new GoodsInfo(), {
    type: GoodsType.medicine,
    subType: GoodsSubType.medicineWestern,
    medicineCadn: "维生素B6片",
    packageUnit: "瓶",
    packagePrice: 5,
    remark: "试用",
    manufacturer: "青山制药",
    medicineNmpnEndExpiryDate: new Date(2030, 0, 31, 23),
  });
  const created = (await GoodsAgent.createGoods(draft, CreateGoodsScene.MANUAL))!;
  expect((await GoodsAgent.searchWesternMedicine("wssb"))[0]?.id).toBe(created.id);
  expect(created.medicineNmpnEndExpiryDate!.format("yyyy-MM-dd")).toBe("2030-01-31");

  // Copies the draft into a new object, so the draft itself keeps its valid price.
  const wrong = Object.assign(new GoodsInfo(), draft, { packagePrice: -5 });
  await expect(GoodsAgent.createGoods(wrong, CreateGoodsScene.MANUAL)).rejects.toThrow("不能小于0");

  // An undefined value has to reach the service as a deletion; if it were merely left out of the
  // request, the old remark would stay.
  created.remark = undefined;
  await GoodsAgent.updateGoodsInfo(created);
  const changed = await GoodsAgent.getGoodsInfo(created.id!);
  expect([created.manufacturerFull, changed!.manufacturerFull, changed!.remark]).toEqual([
    "青山制药",
    "青山制药",
    undefined,
  ]);
});

test("the stock stays the same when the number of pieces in a package is corrected", async () => {
  await signInAs("stockKeeper");
  const goods = (await GoodsAgent.getGoodsInfo(goodsId("ibuprofen")))!;
  goods.pieceNum = 24;
  // Turns the rejection into a value, so that its code and both versions of the goods can be
  // examined.
  const refusal: KIVApiError = await GoodsAgent.updateGoodsInfo(goods).catch((error) => error);
  const { code, detail } = refusal.detail.error;
  expect([code, detail.oldInfo.pieceNum, detail.newInfo.pieceNum]).toEqual([
    InventoryApiErrorCode.goodsSpecChanged,
    20,
    24,
  ]);
  // `force` confirms the new package size. The 35 packages stay 35; if the number of pieces were
  // kept instead, 35 × 20 = 700 pieces would become 29 packages and 4 pieces.
  goods.force = true;
  expect((await GoodsAgent.updateGoodsInfo(goods))!.displayStockInfo(true)).toBe("35盒");
  const adjustment = await GoodsAgent.fetchPriceItemInfo(goods.priceAdjustItemId!);
  expect([adjustment!.status, adjustment!.afterPackagePrice]).toEqual([PriceAdjustmentItemStatus.REVIEW, 19.8]);
});

test("a change that a colleague has made meanwhile is kept", async () => {
  await signInAs("stockKeeper");
  const opened = (await GoodsAgent.getGoodsInfo(goodsId("cefixime")))!;
  for (const change of [{ remark: "避光" }, { position: "A-3" }])
    await GoodsAgent.updateGoodsInfo(Object.assign(JsonMapper.copy(opened), change), opened);
  expect(await GoodsAgent.getGoodsInfo(opened.id!)).toMatchObject({ remark: "避光", position: "A-3" });
});

// Each edit carries a piece price that fits only its own view: 24 / 24 = 1 for the new price with
// the old size, and 1.28 for the new size with the old price. Once both are saved, neither is
// right, and the piece must cost 24 / 10 = 2.4, whichever edit came first.
test.each([
  ["price", { packagePrice: 24, piecePrice: 1 }, "size", { pieceNum: 10, piecePrice: 1.28, force: true }],
  ["size", { pieceNum: 10, piecePrice: 1.28, force: true }, "price", { packagePrice: 24, piecePrice: 1 }],
])(
  "a piece costs its part of the package when one colleague changes its %s and another one its %s",
  async (...edits) => {
    await signInAs("manager", "headOffice");
    const opened = (await GoodsAgent.getGoodsInfo(goodsId("amoxicillin")))!;
    // The arguments alternate between a word for the test's name and an edit, so the edits are at
    // 1 and 3.
    for (const edit of [edits[1], edits[3]])
      await GoodsAgent.updateGoodsInfo(Object.assign(JsonMapper.copy(opened), edit), opened);
    const { packagePrice, pieceNum, piecePrice } = (await GoodsAgent.getGoodsInfo(opened.id!))!;
    expect([packagePrice, pieceNum, piecePrice]).toEqual([24, 10, 2.4]);
  },
);

test("colleagues set the prices of different member levels, also while the retail price changes", async () => {
  await signInAs("manager", "headOffice");
  const id = goodsId("cefixime");
  // Saved without an original first, so that all edits below start from no member prices and the
  // single tag "a".
  const opened = Object.assign((await GoodsAgent.getGoodsInfo(id))!, {
    multiPriceList: undefined,
    goodsTagIdList: ["a"],
  });
  await GoodsAgent.updateGoodsInfo(opened);
  // With `discountType` 0 the value is a factor on the retail price.
  const discount = (memberTypeId: string, discountValue: number) => ({ memberTypeId, discountType: 0, discountValue });
  const edits = [
    { multiPriceList: [discount("gold", 0.8)], goodsTagIdList: ["a", "b"] },
    { multiPriceList: [discount("silver", 0.9)], goodsTagIdList: ["c"] },
    { packagePrice: 40 },
  ];
  for (const edit of edits) await GoodsAgent.updateGoodsInfo(Object.assign(JsonMapper.copy(opened), edit), opened);
  const { multiPriceList, goodsTagIdList } = (await GoodsAgent.getGoodsInfo(id))!;
  // Both levels survive although each edit knew only its own, and they follow the last retail
  // price: 40 × 0.8 = 32 and 40 × 0.9 = 36.
  expect(multiPriceList).toMatchObject([
    { memberTypeId: "gold", discountValue: 0.8, packagePrice: 32 },
    { memberTypeId: "silver", discountValue: 0.9, packagePrice: 36 },
  ]);
  // Tags are merged as additions and removals: the first edit adds "b", the second one removes "a"
  // and adds "c".
  expect(goodsTagIdList).toEqual(["b", "c"]);
});

test("a branch changes only its own price, and employees without inventory rights change nothing", async () => {
  await signInAs("manager", "lakeside");
  const id = goodsId("cefixime");
  const goods = (await GoodsAgent.getGoodsInfo(id))!;
  goods.packagePrice = 30;
  const changed = (await GoodsAgent.updateGoodsInfo(goods))!;
  // The branch's price is 30 while the chain's price stays 28.5, which is also what the doctor
  // sees after signing in below.
  expect([changed.packagePrice, changed.chainPackagePrice]).toEqual([30, 28.5]);
  await signInAs("doctor");
  expect((await GoodsAgent.getGoodsInfo(id))!.packagePrice).toBe(28.5);
  await expect(GoodsAgent.updateGoodsInfo(goods)).rejects.toMatchObject({ code: 403 });
});

test("the classification is loaded once for each clinic, with the names of its edition", async () => {
  await signInAs("stockKeeper");
  // Names are looked up in the loaded classification without a request, so there is no answer
  // before the first load.
  expect(GoodsAgent.transGoodsClassifyName({ typeId: ["12"] })).toBeUndefined();
  const types = await GoodsAgent.getGoodsClassification();
  // `toBe` compares identity: the second call gives the very same object, while `false` loads a
  // new one.
  expect(await GoodsAgent.getGoodsClassification()).toBe(types);
  expect(await GoodsAgent.getGoodsClassification(false)).not.toBe(types);
  const classify = (typeId: string[], customTypeId: string[] = []) =>
    GoodsAgent.transGoodsClassifyName({ typeId, customTypeId });
  // The names follow the order of the classification, not of the ids passed, and a custom type
  // comes right after the type it belongs to. With more than three, as in the next line, the first
  // three are named and the total is added.
  expect(classify(["16", "12"], ["custom-chronic"])).toBe("西药，慢病用药，中成药");
  expect(classify(["12", "14", "15", "16", "17"])).toBe("西药，中成药，中药饮片等5种类型");
  // Type ids and custom type ids are looked up separately, so swapped ones match nothing.
  expect(classify(["custom-chronic"], ["12"])).toBeUndefined();

  userCenter.clinic!.hisType = HisType.drumelo;
  // The edition is applied while loading, so the new name appears only after a fresh load.
  await GoodsAgent.getGoodsClassification(false);
  expect(classify(["14"])).toBe("配方饮片");
  const [withStock] = await GoodsAgent.getGoodsClassificationWithStock();
  expect([withStock!.name, withStock!.count]).toEqual(["西药", 21]);

  await signInAs("manager", "lakeside");
  // The classification loaded for the previous clinic isn't used for this one.
  expect(classify(["14"])).toBeUndefined();
  const requests = answerData({ list: [] });
  await GoodsAgent.getGoodsClassification();
  await GoodsAgent.getGoodsClassification();
  // An empty classification isn't kept, so the second call asks again.
  expect(requests).toHaveLength(2);
});

test("purchase figures warn of low stock, and are empty when they can't be loaded", async () => {
  await signInAs("stockKeeper");
  const id = goodsId("atorvastatin");
  const info = (await GoodsAgent.getGoodsInfoPurchaseInfo(id, userCenter.clinic!.clinicId, 0))!;
  expect([info.displayStockInfo, info.shortageWarnFlag, info.turnoverDays]).toEqual(["3盒", true, 3]);
  expect(await GoodsAgent.getGoodsInfoMaxCost(id)).toEqual({ packageCostPrice: 18.4, clinicName: "青禾中医滨江诊所" });
  // A goods that can't be loaded gives an object with empty figures rather than a rejection.
  expect((await GoodsAgent.getGoodsInfoPurchaseInfo("missing"))!.displayStockInfo).toBe("");
});

test("members get the discount of the goods' type unless the goods has its own", async () => {
  await signInAs("manager", "headOffice");
  const goods = (await GoodsAgent.getGoodsInfo(goodsId("isatis"), { withMemberTypeInfo: 1 }))!;
  const gold = goods.multiPriceList!.find(({ memberCardName }) => memberCardName === "金卡会员")!;
  // The goods has no discount of its own yet, so the 0.95 comes from its type; a retail price of
  // 13.8 gives 13.8 × 0.95 = 13.11.
  expect([gold.discountValue, gold.packagePrice]).toEqual([0.95, 13.11]);
  // With `discountType` 1 the value is the price itself. The package then costs 12, and one of its
  // 20 pieces 12 / 20 = 0.6.
  goods.multiPriceList = [{ memberTypeId: gold.memberTypeId!, discountType: 1, discountValue: 12 }];
  await GoodsAgent.updateGoodsInfo(goods);
  const query = { goodsId: goods.id!, memberTypeId: gold.memberTypeId! };
  expect((await GoodsAgent.calculateGoodsMemberPrice([query]))[0]).toMatchObject({ packagePrice: 12, piecePrice: 0.6 });
  const request = { memberTypeId: gold.memberTypeId!, goodsType: GoodsType.treatment };
  expect(await GoodsAgent.calculateGoodsTypeMemberPrice(request)).toEqual({ discountValue: 0.85 });
});

test("medicines searched by name are answered with the keys of their lines", async () => {
  await signInAs("doctor");
  const list = [
    { keyId: "1", medicineCadn: "黄芪" },
    { keyId: "2", medicineCadn: "冬虫夏草" },
  ];
  const typeId = GoodsTypeId.medicineChineseGranule;
  const found = await GoodsAgent.postGoodsFindMedicinesByNameInfo({ list, typeId });
  // A medicine that isn't found keeps its line and key but has no `goods`, so callers can match
  // answers to their lines by `keyId`.
  expect(found!.list!.map(({ keyId, goods }) => [keyId, goods?.isMedicineChineseGranule])).toEqual([
    ["1", true],
    ["2", undefined],
  ]);
});

test("goods that are off the shelf can't be prescribed, but stay in stock", async () => {
  await signInAs("stockKeeper");
  const key = "氯霉素";
  expect(await GoodsAgent.searchWesternMedicine(key)).toEqual([]);
  // `disable: 0` leaves out goods that are off the shelf; the next search doesn't send it and
  // finds them.
  expect(await GoodsAgent.searchWithInStockByQRCode({ key, disable: 0 })).toEqual([]);
  expect(names(await GoodsAgent.searchWithInStockByQRCode({ key, onlyStock: "1" }))).toEqual(["氯霉素滴眼液"]);
});

test("finds an outside vendor's herbs, shared stock checks and trace codes", async () => {
  await signInAs("doctor");
  const [herb] = await GoodsAgent.searchAirPharmacyMedicines(
    ...(["三七粉", GoodsTypeId.medicineChinesePiece, "vendor", 0, "usage", "offer"] as const),
  );
  expect(herb!.inStock).toBe(true);

  await signInAs("stockKeeper");
  expect((await GoodsAgent.searchInventoryTask("货架"))[0]!.create).toBeInstanceOf(Date);
  expect(await GoodsAgent.searchInventoryTask("", "2")).toEqual([]);

  const lines = [
    { keyId: "a", goodsId: goodsId("amoxicillin"), packageCount: 1, pieceCount: 6 },
    { keyId: "b", goodsId: goodsId("astragalus"), pieceCount: 90 },
  ];
  const counts = await GoodsAgent.getCollectCodeCountList({ list: lines });
  // The first line needs a code for the whole package and one for the package from which the 6
  // pieces come. The herb, given in pieces only, needs none.
  expect(counts.map(({ keyId, traceableCodeNum }) => [keyId, traceableCodeNum])).toEqual([
    ["a", 2],
    ["b", 0],
  ]);
});

test("a surgery is loaded with its stock and for the consultation unless told otherwise", async () => {
  await signInAs("doctor");
  expect((await GoodsAgent.querySurgeryApplicationForm({ id: goodsId("moleRemoval") }))!.isSurgery).toBe(true);
  const requests = answerData({});
  await GoodsAgent.querySurgeryApplicationForm({ id: "1" });
  // Options that are passed reach the query as they are, here a 0 that must not be taken for a
  // missing value.
  await GoodsAgent.getGoodsInfo("1", { withShebaoCode: 0 });
  // Set only now, because the edition of the clinic has a say in what the last call asks for by
  // default.
  userCenter.clinic!.hisType = HisType.drumelo;
  await GoodsAgent.getGoodsInfo("1");
  expect(requests.map(pathOf)).toEqual([
    "goods/1?withStock=1&sceneType=1",
    "goods/1?withShebaoCode=0",
    "goods/1?withShebaoCode=1&withMemberTypeInfo=1",
  ]);
});

test("lists suppliers, pharmacies, fee types, units and the clinic's services", async () => {
  await signInAs("manager", "lakeside");
  const { clinicId } = userCenter.clinic!;
  // Suppliers with status 0 are in the list too, so a caller that wants only those with status 1
  // has to filter.
  expect((await GoodsAgent.getSupplierList(clinicId!)).map(({ status }) => status)).toEqual([1, 1, 1, 0, 1]);
  expect((await GoodsAgent.getPharmacyList())!.rows!.map(({ name }) => name)).toEqual(["西药房", "中药房", "代煎中心"]);
  const clinics = await GoodsAgent.getClinicListByPharmacyType({ pharmacyType: PharmacyType.normal });
  expect(clinics!.rows!.map(({ pharmacyList }) => pharmacyList!.length)).toEqual([2, 1, 2]);
  expect((await GoodsAgent.getGoodsFeeTypeList({ scopeId: 4 })).map(({ name }) => name)).toEqual([
    "挂号费",
    "诊察费",
    "其他费用",
  ]);
  expect((await GoodsAgent.getGoodsCustomUnit())!.rows![0]!.name).toBe("次");
  const services = await GoodsAgent.getClinicExamTreatList(clinicId!);
  expect(services.find(({ displayName }) => displayName === "针刺治疗")).toMatchObject({
    packagePrice: 100,
    customTypeName: "针灸外治",
  });
  // From here on each request fails, so this has to stay at the end of the test. The agent answers
  // a failed load of the units with undefined instead of rejecting.
  answerHttp(() => ({ status: 500, ok: false, text: "{}" }));
  expect(await GoodsAgent.getGoodsCustomUnit(false)).toBeUndefined();
});
