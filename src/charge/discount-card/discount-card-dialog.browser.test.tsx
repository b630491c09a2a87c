/*
 * Draws the discount dialog in a browser and chooses two member cards in a row while the price
 * requests are still open. The test answers these in reverse order, to prove that a late answer to
 * an older choice can't replace the newer price.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeCalculateRspData } from "../data/charge-calculation";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { ClinicMemberSearchPage } from "../promotion/clinic-member-search-page";
import { DiscountCardDialog } from "./discount-card-dialog";

// The whole agent is replaced by this single function, so no other request of it can be made here.
vi.mock(import("../data/charge-agent"), () => ({ ChargeAgent: { postChargeInvoiceCalculate: vi.fn() } }) as any);

test("a member's card lowers the price, and of two choices the last counts", async () => {
  const screen = draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />
    </View>,
  );
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, { id: "1", chargeSheetSummary: { needPayFee: 100 } });
  // Holds one function per request, in the order sent. Calling it answers that request with the
  // given price.
  const replies: ((needPayFee: number) => void)[] = [];
  const calculate = vi.mocked(ChargeAgent.postChargeInvoiceCalculate).mockImplementation(
    () =>
      new Promise((answer) => {
        replies.push((needPayFee) =>
          answer(JsonMapper.deserialize(ChargeCalculateRspData, { chargeSheetSummary: { needPayFee } })),
        );
      }),
  );
  const members = vi.spyOn(ClinicMemberSearchPage, "show");
  // Not awaited, as the panel stays open during the test.
  void DiscountCardDialog.show({ detailData: sheet, canModify: true });
  for (const id of ["silver", "gold"]) {
    members.mockResolvedValueOnce({ id } as any);
    await tap("会员卡");
    // The next card is only chosen once the request for this one has left. Otherwise `replies`
    // might not hold one entry per card.
    await expect.poll(() => calculate.mock.lastCall?.[0]).toMatchObject({ memberId: id });
  }
  // The answer for "gold" comes first with 80, then the one for "silver" with 90. Without the
  // dropping of old answers the sheet would end at 90.
  replies[1]!(80);
  replies[0]!(90);
  await expect.poll(() => screen.textContent).toContain("80.00");
  expect(calculate).toHaveBeenCalledTimes(2);
  expect(sheet.chargeSheetSummary!.needPayFee).toBe(80);
});
