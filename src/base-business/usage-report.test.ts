import { answerHttp, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test } from "vitest";
import { environment } from "./environment";
import { reportPointApi, runFuncStatPoint, StatisticalPointKeyConstants } from "./usage-report";

const sent: { url: string; body: any; token: string | undefined }[] = [];

beforeEach(async () => {
  resetHost();
  await environment.init();
  sent.length = 0;
  answerHttp(({ url, body, headers }) => {
    sent.push({ url, body: JSON.parse(String(body)), token: headers?.["mox-weapp-token"] });
    throw new Error("the mall is closed");
  });
});

test("a usage event is sent to the mall's host, and a failure is ignored", async () => {
  expect(await reportPointApi({ key: "first", value: undefined })).toBeUndefined();
  expect(await reportPointApi({ key: "" })).toBeUndefined();
  expect(sent).toEqual([
    {
      url: "https://mall.example/api/report",
      token: "",
      body: { business: "", key: "first", time: expect.any(Number) },
    },
  ]);
});

test("a method marked with runFuncStatPoint works as before, and each call is reported", async () => {
  class Page {
    opened = 0;
    @runFuncStatPoint({ key: StatisticalPointKeyConstants.Inventory_TabPage })
    open(by: number): number {
      this.opened += by;
      return this.opened;
    }
  }
  const page = new Page();
  expect([page.open(1), page.open(2)]).toEqual([1, 3]);
  await expect.poll(() => sent.map(({ body }) => body.key)).toEqual(["Inventory_TabPage", "Inventory_TabPage"]);
});
