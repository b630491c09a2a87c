/*
 * Tests signing in and out, password reset, token age and the choice of a clinic against a whole
 * service with a controlled clock. Each test gets a fresh service and a guest client without a
 * token; SMS texts land in an array, from which the codes are read. Tests move time by adding to
 * the shared clock variable, so the order of their steps matters. Refused sign-ins are expected as
 * 400, ended or missing tokens as 401, and missing rights as 403.
 */
import { gcm } from "@noble/ciphers/aes.js";
import { managedNonce } from "@noble/ciphers/utils.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { beforeEach, expect, test } from "vitest";
import { createService, type Service } from "../../app";
import { client, signIn } from "../../testing";
import { exampleClinics, examplePeople } from "../../world/people/example-people";

const minute = 60 * 1000;
const { mobile } = examplePeople.doctor;

/**
 * These four are set anew before each test, so no codes, counted tries or tokens carry over.
 */
let now: number;
let messages: string[];
let service: Service;
let guest: ReturnType<typeof client>;

beforeEach(() => {
  now = Date.now();
  messages = [];
  service = createService({
    passwordKey: "shared",
    examplePassword: "example",
    // The closure reads the variable at each call, so adding to it later moves the clock of the
    // running service.
    now: () => now,
    // The text alone is kept; the number it was sent to is ignored.
    sendSms: (_, text) => messages.push(text),
  });
  guest = client(service);
});

/**
 * Hashing the shared key gives the 32 bytes of an AES-256 key. managedNonce draws a random nonce
 * and puts it before the ciphertext, so the same password encrypts differently each time.
 */
const encrypted = (password: string, key = "shared") =>
  bytesToHex(managedNonce(gcm)(sha256(utf8ToBytes(key))).encrypt(utf8ToBytes(password)));
/**
 * Reads the six digits from the newest message, so the request must have been answered first. The
 * path selects which of the two sendsms routes is tried.
 */
const requestCode = async (path = "clinics/employees/sendsms") => {
  await guest.post(path, { mobile, action: "", countryCode: "86" });
  return /\d{6}/.exec(messages.at(-1)!)![0];
};

const signInWith = (verifyCode: string) =>
  guest.post("usercenter/login/verify-code", { mobile, countryCode: "86", verifyCode });

test("an SMS code signs in once, while it is fresh, and only when it is the right one", async () => {
  const code = await requestCode();
  // The wrong code is chosen to differ from the real one in every case. The sign-in after it also
  // shows that one wrong guess does not use up the code.
  await expect(signInWith(code === "000000" ? "000001" : "000000")).rejects.toMatchObject({ status: 400 });
  const { token, clinic, clinicEmployee } = await signInWith(code);
  expect(clinic).toMatchObject({
    clinicId: exampleClinics.riverside.clinicId,
    moduleIds: expect.stringMatching(/^\d+(,\d+)*$/),
  });
  expect(clinicEmployee).toMatchObject({ id: examplePeople.doctor.id, name: "林知远" });
  await expect(client(service, token).post("deviceLogin", { guid: "1" })).resolves.toBeUndefined();
  await expect(signInWith(code)).rejects.toMatchObject({ status: 400 });

  const late = await requestCode();
  // Six minutes are enough to make the unused code expire.
  now += 6 * minute;
  await expect(signInWith(late)).rejects.toMatchObject({ status: 400, error: { message: "验证码已过期，请重新获取" } });
});

test("nobody finds an SMS code by guessing", async () => {
  const code = await requestCode();
  const wrong = code === "000000" ? "000001" : "000000";
  // Five wrong codes come first, and then even the right one is refused as the sixth.
  for (const tried of [...Array(5).fill(wrong), code])
    await expect(signInWith(tried)).rejects.toMatchObject({ status: 400 });
});

test("nobody finds a password by trying", async () => {
  const signInWith = (password: string) =>
    guest.post("usercenter/login/password", { mobile, countryCode: "86", password: encrypted(password) });
  // After eight wrong passwords the right one is refused as well, as the ninth try.
  for (const tried of [...Array(8).fill("wrong"), "example"])
    await expect(signInWith(tried)).rejects.toMatchObject({ status: 400 });
  // The block is temporary: six minutes later the same right password is accepted.
  now += 6 * minute;
  await expect(signInWith("example")).resolves.toMatchObject({ token: expect.any(String) });
});

test("a password signs in only encrypted and correct, and can be reset with an SMS code", async () => {
  // Unlike the helper in the test above, this one sends the password as given, so that an
  // unencrypted one can be tried too.
  const signInWith = (password: string) =>
    guest.post("usercenter/login/password", { mobile, countryCode: "86", password });

  await expect(signInWith(encrypted("example"))).resolves.toMatchObject({ token: expect.any(String) });
  // never 401: that reply would sign out whoever is signed in
  for (const refused of [encrypted("wrong"), encrypted("example", "other key"), "example", ""])
    await expect(signInWith(refused)).rejects.toMatchObject({ status: 400 });

  const reset = { mobile, password: encrypted("new one"), verify: await requestCode("global-auth/sendsms") };
  // This session is opened before the reset, to show that the reset ends it.
  const lostPhone = signIn(service, "doctor");
  await guest.put("global-auth/password/reset", reset);
  await expect(lostPhone.get("usercenter/list-clinic")).rejects.toMatchObject({ status: 401 });
  // The same request fails the second time because its SMS code is used up.
  await expect(guest.put("global-auth/password/reset", reset)).rejects.toMatchObject({ status: 400 });
  await expect(signInWith(encrypted("example"))).rejects.toMatchObject({ status: 400 });
  await expect(signInWith(encrypted("new one"))).resolves.toMatchObject({ token: expect.any(String) });
});

test("a token ends by sign-out and by age, unless it is renewed", async () => {
  const day = 24 * 60 * minute;
  const renewed = signIn(service, "doctor");
  const forgotten = signIn(service, "doctor");
  const signedOut = signIn(service, "doctor");
  const ask = (asker: typeof guest) => asker.get("usercenter/list-clinic");

  await signedOut.post("usercenter/logout");
  await expect(ask(signedOut)).rejects.toMatchObject({ status: 401 });
  // The token is renewed on day 6 and both are tried on day 8. The renewed one is then 2 days past
  // its renewal, while the forgotten one is 8 days old and refused.
  now += 6 * day;
  await renewed.post("usercenter/employees/refresh-token", { token: renewed.token });
  now += 2 * day;
  await expect(ask(renewed)).resolves.toBeDefined();
  await expect(ask(forgotten)).rejects.toMatchObject({ status: 401 });
  await expect(ask(guest)).rejects.toMatchObject({ status: 401 });
});

test("a change of clinic ends the old token at once; a foreign clinic changes nothing", async () => {
  const before = signIn(service, "travellingDoctor");
  // The same token is used again for the next switch, which shows that the refused one left it
  // valid.
  await expect(before.post("usercenter/switch-clinic", { clinicId: "clinic-dental" })).rejects.toMatchObject({
    status: 403,
  });

  const clinicId = exampleClinics.single.clinicId;
  const { token, clinic } = await before.post("usercenter/switch-clinic", { clinicId });
  expect(clinic.clinicId).toBe(clinicId);
  const after = client(service, token);
  await expect(before.get("usercenter/list-clinic")).rejects.toMatchObject({ status: 401 });
  expect((await after.get("usercenter/list-clinic")).clinicList).toHaveLength(3);
  // The log has one row, and it names the clinic that was just entered.
  expect((await after.get("clinics/employees/login-logs")).rows).toMatchObject([{ clinicId }]);
});

test("a global sign-in reaches nothing but the choice of a clinic", async () => {
  const verifyCode = await requestCode("global-auth/sendsms");
  const global = client(service, (await guest.post("global-auth/login/verify-code", { mobile, verifyCode })).token);
  // The token is valid but has no clinic, hence 403 and not 401.
  await expect(global.get("clinics/employees/me")).rejects.toMatchObject({ status: 403 });
  const { clinics } = await global.get("global-auth/clinic/joined");
  const chosen = await global.post("global-auth/clinic/choose", { clinicId: clinics[0].id });
  expect(chosen).toMatchObject({ regionHost: "localhost", clinic: { clinicId: clinics[0].id } });
});
