/*
 * Plays the address picker through taps on a drawn navigator. Each step opens the sheet and keeps
 * its promise, taps, and only then awaits the answer, because the promise settles when the sheet
 * closes.
 */
import { Text } from "@host";
import { regions } from "@service/world/clinic/regions";
import { draw } from "@testing/draw";
import { tap, tapAt } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { AddressInfoCache } from "./address-info-cache";
import { AddressPickerAddressInfo, showAddressPicker } from "./address-picker";

beforeEach(() => {
  // With the table already in memory, the cache asks neither the file nor the service.
  AddressInfoCache._addressInfoCache = regions;
  draw(<KIVNavigator initialRoute={{ page: <Text>page</Text> }} />);
});

test("an address is chosen from province to district, and is shown when the picker opens again", async () => {
  const picked = showAddressPicker();
  // The order matters: the cities of a province are on the second wheel only after it is chosen,
  // and likewise the districts.
  for (const area of ["浙江省", "宁波市", "鄞州区", "确定"]) await tap(area);
  const address = (await picked)!;
  expect(address.displayString).toBe("浙江省/宁波市/鄞州区");
  expect(address.districtInfo?.id).toBe("330212");

  const unchanged = showAddressPicker(address);
  await tap("确定");
  expect(await unchanged).toEqual(address);

  const moved = showAddressPicker(address);
  // No district is tapped. A new city puts the last wheel back to its first entry, here 越城区.
  for (const area of ["绍兴市", "确定"]) await tap(area);
  expect((await moved)!.displayString).toBe("浙江省/绍兴市/越城区");
});

test("the picker answers an empty address if nothing was chosen, and undefined if the user left it", async () => {
  const nothing = showAddressPicker();
  await tap("确定");
  expect(await nothing).toEqual(new AddressPickerAddressInfo());
  expect((await nothing)!.isUseStoreAddress).toBe(true);

  const left = showAddressPicker();
  await tapAt(200, 200);
  expect(await left).toBeUndefined();
});
