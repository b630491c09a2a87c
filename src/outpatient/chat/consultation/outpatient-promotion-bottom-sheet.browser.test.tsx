/*
 * Plays through a gift that is booked although its reply gets lost, and checks that a second try
 * finds it instead of booking another.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KIVNetworkError } from "@/net/api-errors";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { OutpatientPromotionBottomSheet } from "./outpatient-promotion-bottom-sheet";

test("free time isn't given twice when the reply is lost", async () => {
  draw(<KIVNavigator initialRoute={{ page: <View /> }} />);
  const lost = new KIVNetworkError("网络错误", undefined, "", "");
  let given = 40;
  let isAway = true;
  // Adds the minutes before it throws, as a server does whose reply never arrives.
  const give = vi.spyOn(OutpatientAgent, "consultationPromotion").mockImplementation(async (_id, minutes) => {
    given += minutes;
    throw lost;
  });
  const readGiven = async () => {
    if (isAway) throw lost;
    return given;
  };
  const answer = OutpatientPromotionBottomSheet.show({ consultationId: "1", givenBefore: given, readGiven });
  await tap("赠送30分钟");
  await tap("确认赠送30分钟");
  await expect.element(page.getByText(/^赠送失败/)).toBeVisible();
  // From here the lookup works: it reads 70 against 40 before, so the answer is 30 and the chosen
  // hour isn't requested.
  isAway = false;
  await tap("赠送1小时");
  await tap("确认赠送1小时");
  expect(await answer).toBe(30);
  expect(give).toHaveBeenCalledTimes(1);
});
