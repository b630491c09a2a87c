/*
 * Checks the values that payment records derive while or after JsonMapper builds them. Masking
 * happens during deserialization, while the flags are getters, so each case needs a real class
 * instance rather than a plain object.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PayMethod } from "../charge-codes";
import { ChargeSettlementExceptionItem, PaymentSummaryInfo, RefundAuditorItem } from "./payment-records";

const auditor = (mobile?: string) => JsonMapper.deserialize(RefundAuditorItem, { mobile });

// At most three digits stay in front, fewer for short numbers: 12345678 has 8 digits, so (8 - 4) /
// 2 = 2 stay. Under five digits the text is returned unchanged, separators included.
test.each([
  ["13812345678", "138****5678"],
  ["+86 13812345678", "861****345678"],
  ["138123456789", "138****56789"],
  ["12345678", "12****78"],
  ["12345", "****5"],
  ["12-34", "12-34"],
  [undefined, ""],
])("an approver's number %s shows as %s", (mobile, shown) => {
  expect(auditor(mobile).mobile).toBe(shown);
  // A copied record is deserialized again. Without the check for an asterisk, 138****5678 would
  // shrink to 1****78.
  expect(auditor(auditor(mobile).mobile).mobile).toBe(shown);
});

test.each([
  [PayMethod.payHealthCard, 1, { shebaoChargeAbnormal: true, shebaoRefundAbnormal: false }],
  [PayMethod.payHealthCard, 3, { shebaoChargeAbnormal: false, shebaoRefundAbnormal: true }],
  [PayMethod.payWechat, 2, { shebaoChargeAbnormal: false, shebaoRefundAbnormal: false }],
])("a settlement by mode %i of type %i", (payMode, payType, expected) => {
  expect(JsonMapper.deserialize(ChargeSettlementExceptionItem, { payMode, payType })).toMatchObject(expected);
});

test.each([
  [0, { memberCardNotRefund: false, thirdPartyNotRefund: false }],
  [10, { memberCardNotRefund: false, thirdPartyNotRefund: true }],
  [20, { memberCardNotRefund: true, thirdPartyNotRefund: false }],
])("a mode that takes nothing back for reason %i", (disableRefundCode, expected) => {
  expect(JsonMapper.deserialize(PaymentSummaryInfo, { isCanRefund: 0, disableRefundCode })).toMatchObject(expected);
});
