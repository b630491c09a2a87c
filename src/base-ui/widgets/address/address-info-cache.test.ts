/*
 * Checks how the area cache chooses between memory, its file and the service. The tests take these
 * sources away one at a time: `restart` empties the memory, `loseNetwork` makes requests fail, and
 * a test can spoil the file. Each begins with a reset host, an empty memory and a signed-in user.
 */
import { signInAs } from "@testing/sign-in";
import { answerHttp, hostCalls, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test } from "vitest";
import { FileUtils } from "@/common-base-module/file-utils";
import { AddressInfoCache } from "./address-info-cache";

/** As if the client started again: the files stay, the memory doesn't. */
const restart = () => {
  AddressInfoCache._addressInfoCache = undefined;
};
const file = async () => (await AddressInfoCache.getAddressDataFile())!;
/**
 * The cache doesn't wait for its file to be written, so a test must wait for this call before it
 * reads the file or restarts.
 */
const written = () => expect.poll(() => hostCalls.at(-1)?.method).toBe("writeText");
const loseNetwork = () => answerHttp(() => Promise.reject(new Error("offline")));

beforeEach(async () => {
  resetHost();
  restart();
  await signInAs("doctor");
});

test("the areas are loaded from the service once, and can then be read without it", async () => {
  // The provinces have to come first: this call loads the table that the lists of cities and
  // districts read.
  const provinces = await AddressInfoCache.getProvincesInfoList();
  expect(provinces[0]).toEqual({ id: "110000", name: "北京市" });
  expect((await AddressInfoCache.getCityList("330000"))[1]).toEqual({ id: "330200", name: "宁波市" });
  expect((await AddressInfoCache.getDistrictInfoList("330200"))[0]).toEqual({ id: "330203", name: "海曙区" });
  expect(await AddressInfoCache.getDistrictInfoList("no such city")).toEqual([]);
  await written();

  loseNetwork();
  restart();
  expect(await AddressInfoCache.getProvincesInfoList()).toEqual(provinces);
});

test("a broken file is replaced by the service's table, and an empty reply changes nothing", async () => {
  // The text breaks off inside the JSON, so parsing it throws, and the cache has to go on to the
  // service.
  await FileUtils.writeAsString(await file(), '{"100000":{"11');
  expect(await AddressInfoCache.getProvincesInfoList()).toHaveLength(34);
  await written();
  const kept = await FileUtils.readAsString(await file());
  expect(Object.keys(JSON.parse(kept)["100000"])).toHaveLength(34);

  answerHttp(() => ({ text: '{"data":{}}' }));
  // Called directly, because `getProvincesInfoList` would answer from memory and send no request.
  // The empty table has no provinces, so it replaces neither the memory nor the file.
  await AddressInfoCache.getPropertyAddressInfo();
  expect(await AddressInfoCache.getProvincesInfoList()).toHaveLength(34);
  expect(await FileUtils.readAsString(await file())).toBe(kept);
});

test("without a file and the service the lists are empty until the service is back", async () => {
  loseNetwork();
  await expect(AddressInfoCache.getProvincesInfoList()).rejects.toThrow();
  // Ends the failing answers. The memory isn't cleared here, which shows that a failed load
  // doesn't stop the next one from trying again.
  resetHost();
  await signInAs("doctor");
  expect(await AddressInfoCache.getProvincesInfoList()).toHaveLength(34);
});
