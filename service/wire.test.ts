/*
 * Signs in and fetches the employee through the client's own network code, so that a difference in
 * how the two sides encrypt or sign makes the test fail.
 */
import { device, resetHost } from "@testing/toolkit";
import { afterEach, expect, test } from "vitest";
import { environment } from "@/base-business/environment";
import { session } from "@/base-business/session";
import { EncryptUtils } from "@/net/encrypt-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { examplePeople } from "./world/people/example-people";

afterEach(() => {
  session.appToken = undefined;
  device.settings.signKey = undefined;
  resetHost();
});

test("the service reads what the client encrypts and signs", async () => {
  device.settings.signKey = "shared";
  await environment.init();
  const { mobile, name } = examplePeople.doctor;
  const password = EncryptUtils.aesEncrypt("example", EncryptUtils.passwordKey);
  const signedIn = await KIVApiNetwork.post<{ token: string }>("usercenter/login/password", {
    body: { mobile, countryCode: "86", password },
  });
  // The token is part of the signed text, so the next request also checks that both sides include
  // it.
  session.appToken = signedIn.token;
  // An apostrophe, a space and a Chinese character test that both sides sign the same escaped
  // path.
  const queryParameters = { keyword: "O'Neill 张" };
  expect(await KIVApiNetwork.get("/clinics/employees/me", { queryParameters })).toMatchObject({ name });
});
