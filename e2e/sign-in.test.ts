/*
 * Tests how employees get in, stay in and get out: by SMS code, by link, with a session that has
 * no clinic yet, and one after another on the same phone. Some tests prepare or read the service's
 * state directly, the rest go through the pages. What they share is the question which clinic and
 * which person the client holds at the moment.
 */
import { type ClinicKey, exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { Sessions } from "@service/world/people/sessions";
import { expect, test } from "vitest";
import { App } from "./app";
import { smsCode, system } from "./system";

test("an SMS code signs in, a wrong one doesn't, and a reload finds the employee still there", async () => {
  const app = await App.open();
  await app.openSignInForm();
  await app.type("手机号", examplePeople.nurse.mobile);
  await app.tap("获取验证码");
  const code = await smsCode("nurse");
  // Differs from the real code in either case, even if that happens to be 000000.
  await app.type("验证码", code === "000000" ? "000001" : "000000");
  await app.tap("登录");
  await app.told("验证码错误");

  // The failed attempt must not have used up the code.
  await app.type("验证码", code);
  await app.tap("登录");
  await app.see("赵雨桐");
  await app.page.reload();
  await app.see("赵雨桐");
});

test("a lost network is told, and signs in nobody", async () => {
  const app = await App.open();
  await app.openSignInForm();
  await app.type("手机号", examplePeople.nurse.mobile);
  // Cut off only now, since page and form have to load first.
  await app.page.context().setOffline(true);
  await app.tap("获取验证码");
  await app.told("网络错误");
  // the user can request it again
  await app.text("获取验证码").waitFor();
});

test("each clinic has its own settings", async () => {
  const app = await App.open();
  await app.signIn("travellingDoctor");
  // Leaves the settings page open, so the caller can change the setting there or has to go back.
  const readSetting = async () => {
    await app.tap("我");
    await app.tap("设置");
    await app.see("网络接诊");
    return app.page.getByLabel("网络接诊").last().innerText();
  };
  expect(await readSetting()).toContain("关闭");
  await app.tap("网络接诊");
  await app.tap("开启");
  // Waits until the new value is shown before the page is left.
  await app.text("开启").waitFor();
  await app.back();

  await app.switchClinic("安平诊所", "安平诊所");
  // What was turned on before must not carry over to this clinic.
  expect(await readSetting()).toContain("关闭");
  await app.back();
  await app.switchClinic("青禾中医湖滨诊所", "湖滨诊所");
  expect(await readSetting()).toContain("开启");
});

test("a link to another of the employee's clinics leads there first, one to a foreign clinic nowhere", async () => {
  const app = await App.open();
  await app.signIn("travellingDoctor");
  // Loads the client anew with the link as its action. The link has a query of its own and must be
  // encoded to stay one parameter.
  const follow = (clinic: ClinicKey) => {
    const link = `kiv://registration/tab?clinicId=${exampleClinics[clinic].clinicId}`;
    return app.page.goto(`${system.address}?action=${encodeURIComponent(link)}`);
  };
  await follow("dental");
  await app.told("没有加入这家门店");

  await follow("riverside");
  // A clinic of the employee's own is entered only after he agrees.
  await app.see("需要切换到“滨江诊所”");
  await app.tap("确定");
  await app.see("理疗预约");
  await app.back();
  await app.text("滨江诊所").waitFor();
});

test("the next employee on the phone finds nothing of the one before", async () => {
  const app = await App.open();
  await app.signIn("manager");
  await app.switchClinic("青禾中医湖滨诊所", "湖滨诊所");
  await app.signOut();
  await app.back();
  await app.see("手机号登录");

  // Looks through the whole visible text for the earlier employee's name and clinic.
  const findNothing = async () => expect(await app.page.locator("body").innerText()).not.toMatch(/沈若兰|湖滨/);
  await app.signIn("doctor");
  await findNothing();
  await app.tap("我");
  await app.tap("切换门店");
  // The list must have loaded, or the check would pass on an empty page.
  await app.see("青禾中医滨江诊所");
  await findNothing();
  // After a reload the page is built from what the client has kept, which is checked as well.
  await app.page.reload();
  await app.see("林知远");
  await findNothing();
});

test("whoever closed the client before he had chosen a clinic chooses it now", async () => {
  const { world } = system.service;
  const { id } = examplePeople.travellingDoctor;
  const { employee } = world.store(People).members.find((member) => member.employee.id === id)!;
  const { token } = world.store(Sessions).openWithoutClinic(employee);
  // The client starts as if it had stopped halfway: a token is there, but it belongs to no clinic.
  const app = await App.with({ license_agree_flag: 1, appToken: token, isGlobalToken: true });
  await app.tap("安平诊所");
  await app.see(examplePeople.travellingDoctor.name);
});
