/*
 * Runs one table of sheets through both delivery checks: the silent one, and the one that also
 * shows a toast. An empty message in a row means that nothing is missing, so both must answer
 * true. All rows share one mocked toast, so it is cleared for each row, and the silent check has
 * to run first.
 */
import { expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { ChargeStatus } from "../data/charge-codes";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { checkDeliveryAndDecoctionForCharge, validateDeliveryInfoForCharge } from "./delivery";

/**
 * vi.mock is lifted above the other statements, so its factory needs a function that is hoisted as
 * well.
 */
const show = vi.hoisted(() => vi.fn());
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show } }));

const { cashNow, freightCollect } = DeliveryPayType;
const complete = {
  addressDetail: "文一路 1 号",
  deliveryMobile: "13900000001",
  deliveryCountryCode: "86",
  deliveryCompany: { id: "1" },
  deliveryPayType: freightCollect,
};

// Rows that lack two details pin the order: address before phone, phone format before courier.
test.each([
  [{ deliveryInfo: complete }, ""],
  [{ deliveryInfo: { ...complete, deliveryPayType: cashNow }, deliveryFee: 0 }, ""],
  [{ deliveryType__: 0 }, ""],
  [{}, "收货地址不能为空"],
  [{ deliveryInfo: { ...complete, addressDetail: "", deliveryMobile: "" } }, "收货地址不能为空"],
  [{ deliveryInfo: { ...complete, deliveryMobile: "" } }, "收货人电话号码不能为空"],
  [{ deliveryInfo: { ...complete, deliveryMobile: "139000", deliveryCompany: {} } }, "收货人电话号码格式错误"],
  [{ deliveryInfo: { ...complete, deliveryCompany: {} } }, "请选择快递公司"],
  [{ deliveryInfo: { ...complete, deliveryPayType: cashNow } }, "快递费不能为空"],
  [
    { deliveryInfo: { ...complete, deliveryPayType: cashNow }, status: ChargeStatus.partCharged },
    "已收部分款项，不能加收快递费，请选择到付",
  ],
])("a delivery with %o: %s", (json, message) => {
  // The row is spread last, so that deliveryType__ 0 can switch the delivery off.
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, { deliveryType__: 1, ...json });
  show.mockClear();
  expect(validateDeliveryInfoForCharge(sheet)).toBe(!message);
  expect(show).not.toHaveBeenCalled();
  expect(checkDeliveryAndDecoctionForCharge(sheet)).toBe(!message);
  expect(show.mock.calls.map(([text]) => text).join()).toBe(message);
});
