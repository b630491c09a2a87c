/*
 * Checks what the wheel pickers answer when they are confirmed, cancelled or left. Each test draws
 * a navigator first, as the pickers open above its page, then taps labels and compares the answer
 * with the value given at the start.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { goBack, tap } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { GuardianTypePicker } from "./patient/guardian-type-picker";
import { PhoneCountryCodeSelectView, showPhoneCountryPicker } from "./phone-country-code";

beforeEach(() => {
  draw(<KIVNavigator initialRoute={{ page: <View /> }} />);
});

test("a calling code stays what it was until another is confirmed", async () => {
  const chosen: string[] = [];
  const select = <PhoneCountryCodeSelectView onChange={(code) => chosen.push(code)} />;
  draw(<KIVNavigator key="form" initialRoute={{ page: <View style={{ paddingTop: 40 }}>{select}</View> }} />);
  await tap("+86");
  await tap("中国香港+852");
  await tap("取消");
  await tap("+86");
  await tap("中国澳门+853");
  await tap("确定");
  // 852 was selected too, but then cancelled, so exactly one change may be reported.
  await expect.poll(() => chosen).toEqual(["853"]);
});

test("confirming without a choice answers what was given, listed or not", async () => {
  for (const code of ["852", "999"]) {
    const answer = showPhoneCountryPicker({ code });
    await tap("确定");
    expect(await answer).toBe(code);
  }
  const options = ["父亲", "母亲", "配偶"].map((label) => ({ label }));
  // A default that isn't among the options comes back unchanged instead of turning into the first
  // one. Only without a default does the first option count as chosen.
  for (const [defaultValue, expected] of [
    ["邻居", "邻居"],
    [undefined, "父亲"],
  ]) {
    const answer = KIVNavigator.showBottomSheet(<GuardianTypePicker options={options} defaultValue={defaultValue} />);
    await tap("确定");
    expect(await answer).toBe(expected);
  }
  const answer = KIVNavigator.showBottomSheet(<GuardianTypePicker options={options} defaultValue="父亲" />);
  await tap("母亲");
  await tap("确定");
  expect(await answer).toBe("母亲");
  // Going back must answer undefined and not "86", so that callers can tell it from a
  // confirmation.
  const left = showPhoneCountryPicker({ code: "86" });
  await goBack();
  expect(await left).toBeUndefined();
});
