/*
 * Runs the one shared settings provider against the development service with its example clinics,
 * and checks what it keeps, when it loads again and how it deals with failed or empty answers.
 * Settings are changed behind the provider's back to tell a kept answer from a fresh one, while
 * canned HTTP replies stand in for failures, delays and missing data. Every test starts as the
 * manager of the riverside clinic and switches clinic by signing in again.
 */
import { Properties } from "@service/world/clinic/properties";
import { exampleClinics } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { Completer } from "@/common-base-module/async";
import { KIVApiError } from "@/net/api-errors";
import { ApiMixService } from "./api-mix-service";
import { OnlinePropertyConfigProvider } from "./online-property-config-provider";

const settings = OnlinePropertyConfigProvider.instance;

/** Changes a setting of the riverside clinic or its chain, as if somebody else had done it. */
const change = async (scope: "clinic" | "chain", key: string, value: unknown) => {
  const { clinicId, chainId } = exampleClinics.riverside;
  const { world } = await developmentService();
  // Writes straight into the service's store, so the provider isn't told and goes on answering
  // from what it has kept.
  world.store(Properties).write(scope, scope === "clinic" ? clinicId : chainId, key, value);
};

beforeEach(async () => {
  resetHost();
  await signInAs("manager", "riverside");
});
afterEach(signOut);

test("settings that pages need often are loaded once, and again for another clinic", async () => {
  // The synchronous getter never starts a load: before the first load there is nothing to return.
  expect(settings.getChargeConfigSync()).toBeUndefined();
  expect((await settings.getChargeConfig())?.singleBargainSwitch).toBe(1);
  expect((await settings.getPharmacyConfig())?.showPriceType).toBe(2);
  await change("clinic", "chargeConfig.singleBargainSwitch", 0);
  await change("clinic", "dispensing.showPriceType", 0);
  // The stored values are now 0 and 0, so the old 1 and 2 can only come from what was kept.
  expect((await settings.getChargeConfig())?.singleBargainSwitch).toBe(1);
  expect((await settings.getPharmacyConfig())?.showPriceType).toBe(2);
  // Passing false forces a new load, and its result replaces the kept one, as the synchronous read
  // on the next line shows.
  expect((await settings.getChargeConfig(false))?.singleBargainSwitch).toBe(0);
  expect(settings.getChargeConfigSync()?.singleBargainSwitch).toBe(0);

  await signInAs("manager", "lakeside");
  expect(settings.getChargeConfigSync()).toBeUndefined();
  expect((await settings.getPharmacyConfig())?.showPriceType).toBe(1);
  expect((await settings.getChargeConfig())?.openWholeSheetOperateEnable).toBe(1);
});

test("an answer for the former clinic is only passed to its caller", async () => {
  const reply = new Completer<string>();
  answerHttp(async () => ({ text: await reply.promise }));
  // Not awaited on purpose: the request has to be still open when the clinic changes.
  const late = settings.getChargeConfig();
  await signInAs("manager", "lakeside");
  reply.resolve('{"data":{"bargainSwitch":1}}');
  expect((await late)?.bargainSwitch).toBe(1);
  // Were the late answer kept, lakeside would work with the price rules of riverside.
  expect(settings.getChargeConfigSync()).toBeUndefined();
});

test("the chain's switches are kept when the clinic changes, but not when the chain does", async () => {
  expect(await settings.getNurseExecuteCross()).toBe(true);
  expect(await settings.getPatientSnCanEditStatus()).toBe(true);
  await change("chain", "nurseExecute", {});
  await signInAs("manager", "lakeside");
  // Here true asks for the kept value. It is still true although the chain's setting has just been
  // emptied, because both clinics belong to one chain.
  expect(await settings.getNurseExecuteCross(true)).toBe(true);
  // Without an argument these chain switches are loaded anew, unlike the charge settings, which
  // are kept by default.
  expect(await settings.getNurseExecuteCross()).toBe(false);
  await signInAs("owner");
  // The owner signs in to another chain, so even a request for the kept value must not return the
  // former chain's true.
  expect(await settings.getPatientSnCanEditStatus(true)).toBe(false);
});

test("a failed load rejects, except for settings that pages can do without", async () => {
  answerHttp(({ url }) => (url.endsWith("deviceLogin") ? { text: '{"data":{}}' } : { ok: false, status: 500 }));
  await expect(settings.getChargeConfig()).rejects.toThrow(KIVApiError);
  await expect(settings.getChainBasicOutpatientSetting()).rejects.toThrow(KIVApiError);
  expect(await settings.getPharmacyConfig()).toBeUndefined();
  expect(await settings.getNurseStationConfig()).toBeUndefined();
  expect(await settings.getClinicDataPermission()).toBeUndefined();
  // A failure isn't kept as an answer: the next call without arguments loads again and gets the 1.
  answerHttp(() => ({ text: '{"data":{"showPriceType":1}}' }));
  expect((await settings.getPharmacyConfig())?.showPriceType).toBe(1);
  await signOut();
  // Only failed loads are turned into undefined. Asking while signed out is a mistake of the
  // caller and still rejects.
  await expect(settings.getPharmacyConfig()).rejects.toThrow("Nobody is signed in");
});

test("missing settings have their default meaning", async () => {
  answerHttp(() => ({ text: "{}" }));
  expect(await settings.getChargeRequiredSeller()).toBe(false);
  expect(await settings.getNurseExecuteCross()).toBe(false);
  // The stored switch is a prohibition, so its absence means that the number can be changed, while
  // the two switches above are off when absent.
  expect(await settings.getPatientSnCanEditStatus()).toBe(true);
  expect(await settings.getTreatRule()).toBeUndefined();
  expect(await settings.getClinicDispensingConfig()).toBeUndefined();
  expect(await settings.getChainBasicOutpatientSetting()).toBeUndefined();
  answerHttp(() => ({ text: '{"data":{"outpatient":null}}' }));
  // toEqual ignores undefined members, so this holds whether the null group is dropped or set to
  // undefined.
  expect(await settings.getChainBasicOutpatientSetting()).toEqual({});
  // A null list of employees has to count as an empty one: the manager is refused, and no error is
  // thrown.
  answerHttp(() => ({ text: '{"data":{"crm":{"modifySn":{"type":2,"employees":null}}}}' }));
  expect((await settings.getClinicDataPermission())?.can("modifySn")).toBe(false);
});

test("the example clinics have different settings", async () => {
  const read = async () => {
    const dispensing = await settings.getClinicDispensingConfig();
    return {
      seller: await settings.getChargeRequiredSeller(),
      consultations: (await settings.getTreatRule())?.treatOnlineSwitch,
      fee: (await settings.getClinicBasicSetting())?.registrationFeeStr,
      delivery: [dispensing?.isToHome, dispensing?.isOpenTakeMedicationTime, dispensing?.distributionScope?.city],
      nursesOpenSheets: (await settings.getNurseStationConfig())?.enableOpenSheet,
      payment: (await ApiMixService.getWeChatPayConfig())?.weChatPayEnable,
      patientsOnline: (await ApiMixService.getQuorinConfig())?.isQuorinOpen,
    };
  };
  // Payment is true only if weChatPaySwitch and jsapiPayStatus are both 2, whereas consultations
  // shows the raw switch.
  expect(await read()).toEqual({
    seller: false,
    consultations: 1,
    fee: "挂号费",
    delivery: [true, false, "杭州市"],
    nursesOpenSheets: 1,
    payment: true,
    patientsOnline: true,
  });
  await signInAs("owner");
  expect(await read()).toEqual({
    seller: true,
    consultations: 0,
    fee: "诊查费",
    delivery: [false, true, "杭州市"],
    nursesOpenSheets: 0,
    payment: false,
    patientsOnline: false,
  });
});

test("an employee's setting is stored only for him", async () => {
  const key = "clinicEmployeeChargeSettings";
  const paid = { sameTimeDispensing: 1 };
  // The empty id stands for the signed-in employee, and the update answers with the value as
  // stored.
  expect(await ApiMixService.updateProper("cli_emp", "", key, { paid })).toEqual({ paid });
  expect(await ApiMixService.getPropertyV3("cli_emp", "", key)).toEqual({ paid });
  // This older call answers the parent of the last name in the key, so asking for "paid" gives an
  // object that has "paid" as a member.
  expect(await ApiMixService.getProperty("cli_emp", "", `${key}.paid`)).toMatchObject({ paid });
  await signInAs("cashier");
  // The same path read by the cashier leads into another employee's tree, so the manager's 1
  // doesn't appear there.
  expect(await ApiMixService.getPropertyV3("cli_emp", "", `${key}.paid.sameTimeDispensing`)).toBe(0);
});

test("a doctor's choice of fields is stored for the clinic, and the clinic's rules apply", async () => {
  const config = await settings.getOutpatientConfig();
  expect([config.showDiagnosis, config.showTongue, config.prescription?.showWesternSwitch]).toEqual([
    true,
    false,
    true,
  ]);
  expect(config.getCurrentOnlineMedicalRecordConfig("diagnosis")?.required).toBe(1);
  config.currentMedicalRecordConfig = { tongue: 1, syndrome: 0 };
  // a changed copy has no effect until it is saved
  expect((await settings.getOutpatientConfig()).showTongue).toBe(false);
  // This 2 doesn't survive saving: the config read back below has 1.
  config.revisit = 2;
  await settings.updateOutpatientConfig({ scope: "", config });
  // Object.assign empties the prescription of config itself, so this save must come after the one
  // for the main scope. The check of westernSwitch below shows that the template's version didn't
  // overwrite the main one.
  await settings.updateOutpatientConfig({ scope: "template", config: Object.assign(config, { prescription: {} }) });

  const stored = await settings.getOutpatientConfig();
  expect([stored.showTongue, stored.showSyndrome, stored.revisit]).toEqual([true, false, 1]);
  expect(stored.prescription?.westernSwitch).toBe(1);
  expect(settings.getLastOutpatientConfig("template")?.prescription).toEqual({});
  expect(settings.getLastOutpatientConfig("other")).toBeUndefined();
  await signInAs("manager", "lakeside");
  expect((await settings.getOutpatientConfig()).showTongue).toBe(false);
  // The last used configs belong to a clinic as well, so none may be left after the change to
  // lakeside.
  expect(settings.getLastOutpatientConfig("template")).toBeUndefined();
});

test("histories required by the chain are shown even if the doctor has switched them off", async () => {
  await signInAs("owner");
  const config = await settings.getOutpatientConfig();
  config.currentMedicalRecordConfig = { pastHistory: 0, presentHistory: 0 };
  await settings.updateOutpatientConfig({ scope: "", config });
  expect((await settings.getChainBasicOutpatientSetting())?.outpatient?.requiredPastHistory).toBe(1);
  const { showPastHistory, showEpidemiologicalHistory, showPresentHistory } = await settings.getOutpatientConfig();
  // Both histories were saved as 0. The past history is shown because the chain requires it, while
  // the present history stays hidden.
  expect([showPastHistory, showEpidemiologicalHistory, showPresentHistory]).toEqual([true, true, false]);

  // Saves the same 0 once more, now that the chain's rule is already loaded, to make sure that a
  // later save can't undo the requirement.
  await settings.updateOutpatientConfig({ scope: "", config });
  await settings.getChainBasicOutpatientSetting();
  expect((await settings.getOutpatientConfig()).showPastHistory).toBe(true);
});
