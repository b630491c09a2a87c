/*
 * Tests which shops and platforms the filters offer, and which reports the bloc loads again after
 * each kind of change. The second test is one continuous story: its call counts add up from step
 * to step, and later results are compared with earlier ones, so its steps can't be reordered.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CommonFilterId } from "@/base-ui/widgets/filter/filters";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { EcAuthBindListRsp } from "@/data/settings/ec-auth-bind";
import { userCenter } from "@/user-center/user-center";
import { IncomeTrendStatType } from "../data/income-trend";
import { OrderCloudAgent } from "../data/order-cloud-agent";
import { periodFilters, shopFilters } from "./order-cloud-filters";
import { OrderCloudPageBloc } from "./order-cloud-page-bloc";

beforeEach(resetHost);
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

test("each shop and platform that has statistics is offered once", () => {
  // Shop "a" occurs twice: it keeps its first place but takes the later name. The types 1 and "1"
  // count as one platform, and the row with type 4 adds neither a platform nor a shop.
  const rows = [
    { ecMallId: "a", ecType: 1, mallName: "旧名" },
    { ecMallId: "b", ecType: "1", mallName: "乙" },
    { ecMallId: "c", ecType: 4, mallName: "外卖" },
    { ecMallId: "a", ecType: 1, mallName: "甲" },
  ];
  const { filters } = shopFilters(JsonMapper.deserialize(EcAuthBindListRsp, { rows }));
  expect(filters.map((group) => group.filters.map(({ title }) => title))).toEqual([
    ["全部平台", "拼多多"],
    ["全部店铺", "甲", "乙"],
  ]);
});

test("the period leaves the trend alone, a shop narrows all reports, and one that fails leaves the others", async () => {
  await signInAs("manager", "headOffice");
  const trend = vi.spyOn(OrderCloudAgent, "getActualPriceTrend");
  const summary = vi.spyOn(OrderCloudAgent, "getOrderSummary");
  const bloc = new OrderCloudPageBloc();
  // The counts are checked before the loading flags, because right after a request the flags may
  // still be false from the previous load. A failed expectation makes `waitFor` try again.
  const loaded = (trends: number, summaries: number) =>
    vi.waitFor(() => {
      expect([trend.mock.calls.length, summary.mock.calls.length]).toEqual([trends, summaries]);
      const { orderSummaryData, orderCloudSaleTopData, orderCloudDailyRevenueList: points } = bloc.currentState;
      expect([orderSummaryData, orderCloudSaleTopData, points].some(({ loading }) => loading)).toBe(false);
      return { ...orderSummaryData.data, top: orderCloudSaleTopData.data, today: points.data?.at(-1)?.total };
    });
  const ofDay = await loaded(1, 1);
  // The trend's last point is today, so its total must equal the day's orders minus refunds. Sums
  // of fractions may differ slightly, hence `toBeCloseTo`.
  expect(ofDay.today).toBeCloseTo(ofDay.orderAmount! - ofDay.refundOrderAmount!);

  const periods = periodFilters();
  periods.check(periods.getFilterItemById(CommonFilterId.timeThisYear)!);
  bloc.requestUpdateFilter(periods.getSelection(), false);
  // The trend stays at one call, as it doesn't follow the page's period.
  const ofYear = await loaded(1, 2);
  expect(summary.mock.lastCall![0].beginDate).toEqual(new Date(new Date().getFullYear(), 0, 1));

  const shops = shopFilters(await userCenter.getEcAuthBindList());
  // Group 1 holds the shops. Its last item is a real shop, since "all" comes first.
  shops.check(shops.filters[1]!.filters.at(-1)!);
  bloc.requestUpdateFilter(shops.getSelection(), true);
  const ofShop = await loaded(2, 3);
  expect(ofShop.orderNumber).toBeGreaterThan(0);
  expect(ofShop.orderNumber).toBeLessThan(ofYear.orderNumber!);
  expect(ofShop.top).not.toEqual(ofYear.top);
  expect(ofShop.today).toBeLessThan(ofDay.today!);

  // Fails just the next call, which the change of the trend type causes.
  trend.mockRejectedValueOnce(new Error("断网"));
  bloc.requestUpdateIncomeTrendLabelType(IncomeTrendStatType.monthTrend);
  // The failed trend has lost its points, so `today` is undefined, while summary and top list are
  // those of the shop as before.
  expect(await loaded(3, 3)).toEqual({ ...ofShop, today: undefined });
  expect(bloc.currentState.orderCloudDailyRevenueList.error).toEqual(new Error("断网"));
  bloc.dispose();
});
