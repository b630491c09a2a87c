/*
 * Runs the patient agent and the request built by `UpdatePatientByIdReq.of` against a simulated
 * host, from the search for patients to the removal of a delivery address. Each test starts on a
 * reset host with the cashier signed in, and some sign in as someone else or replace the host's
 * answers. Records found in one step are edited and sent back in the next, so the order of the
 * steps within a test matters. Errors are checked by the message with which the promise rejects.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { DeliveryInfo } from "./delivery-info";
import { Patient, PatientSource } from "./patient";
import { PatientAgent, UpdatePatientByIdReq } from "./patient-agent";

// The sign-in is awaited so that a test's first request already runs as the cashier.
beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
afterEach(signOut);

/**
 * `queryPatients` can answer with a list whose `rows` is undefined. The helpers would then fail,
 * so a search without hits must give an empty array.
 */
const find = async (key: string) => (await PatientAgent.queryPatients(key)).rows!;
const names = async (key: string) => (await find(key)).map(({ name }) => name);

test("patients of the whole chain are found by name, pinyin, mobile and file number", async () => {
  expect(await names("张伟")).toEqual(["张伟", "张伟"]);
  // The key is also passed as the message of `expect`, so a failure inside the loop tells which of
  // the three searches went wrong.
  for (const key of ["shanyuxin", "SYX", "61234567"]) expect(await names(key), key).toEqual(["单雨欣"]);
  const [patient] = await find("林秀英");
  expect(patient).toBeInstanceOf(Patient);
  expect(patient?.age).toMatchObject({ year: 58, month: 9 });
  expect(patient?.address?.addressDisplay).toBe("浙江省杭州市上城区柳荫街35号");
  expect(await names(patient!.sn!)).toEqual(["林秀英"]);
  expect(await names("钱志明")).toEqual([]);
  expect((await find("")).length).toBeGreaterThan(10);
});

test("a new patient is stored with all details, and only once", async () => {
  const patient = new Patient();
  Object.assign(patient, { name: "周小白", sex: "女", mobile: "13911112222", birthday: "1990-05-20", marital: 1 });
  // `patient` has no address yet; the setter on the prototype creates one, and `of` later spreads
  // that record into the request.
  patient.addressDistrictName = "滨江区";
  // `of` sends only the source's two ids, as `sourceId` and `sourceFrom`. The names in the
  // `sourceDisplay` checked below therefore come from the answer.
  patient.patientSource = Object.assign(new PatientSource(), { id: "source-doctor", sourceFrom: "employee-lin" });
  const stored = await PatientAgent.createPatient(UpdatePatientByIdReq.of(patient));
  expect(stored).toMatchObject({ name: "周小白", birthday: "1990-05-20", marital: 1, isMember: 0 });
  expect(stored.address?.addressDistrictName).toBe("滨江区");
  expect(stored.patientSource?.sourceDisplay).toBe("医生推荐 - 林知远");

  // Sending the same details again isn't an error: the answer carries the id of the patient
  // already stored.
  const again = await PatientAgent.createPatient(UpdatePatientByIdReq.of(patient));
  expect(again.id).toBe(stored.id);
  expect(await names("周小白")).toHaveLength(1);
  await expect(PatientAgent.createPatient(new UpdatePatientByIdReq())).rejects.toThrow("请输入患者姓名");
});

test("an edit changes only the details that were changed or cleared", async () => {
  // Two searches give two separate objects. With a single one, clearing a detail would clear it in
  // `before` too, and `of` would leave it out instead of sending null.
  const [before, edited] = [(await find("王小满"))[0]!, (await find("王小满"))[0]!];
  edited.weight = "17";
  edited.remark = undefined;
  // The street is now undefined in `edited` but still set in `before`, so `of` sends null for it.
  // The address stored afterwards ends with the district.
  edited.address!.addressDetail = undefined;
  const request = UpdatePatientByIdReq.of(edited, before);
  const stored = await PatientAgent.updatePatientById(edited.id!, request);
  expect(stored?.remark).toBeUndefined();
  expect(stored?.address?.addressDisplay).toBe("浙江省杭州市滨江区");
  expect(stored).toMatchObject({ weight: "17", birthday: before.birthday, sn: before.sn });

  const [other] = await find("李婉清");
  // `Object.assign` changes `edited` itself. Without `before`, cleared details are merely left
  // out, which is enough here because the request is to be rejected for its file number.
  const taken = UpdatePatientByIdReq.of(Object.assign(edited, { sn: other!.sn }));
  await expect(PatientAgent.updatePatientById(edited.id!, taken)).rejects.toThrow("档案号已被李婉清使用");
});

test("a detail that the clinic lets only others correct stays as it is", async () => {
  await signInAs("travellingDoctor", "lakeside");
  const { id } = examplePatients.hypertensive;
  // Fills in only the given details; the rest stay undefined and so don't count as changes.
  const change = (details: Partial<UpdatePatientByIdReq>) =>
    PatientAgent.updatePatientById(id, Object.assign(new UpdatePatientByIdReq(), details));
  // The same employee is refused the identity card number but may change the name, so the
  // permission depends on the detail and not on the patient.
  await expect(change({ idCard: "330108196409160007" })).rejects.toThrow("没有修改该患者资料的权限");
  expect(await change({ name: "孙国胜" })).toMatchObject({ name: "孙国胜" });
});

test("a member's type and balance are loaded; other patients have none", async () => {
  const member = await PatientAgent.getMemberInfoById(examplePatients.hypertensive.id);
  expect(member).toMatchObject({ principal: 1200, present: 180, memberType: { name: "金卡会员" } });
  expect(await PatientAgent.getMemberInfoById(examplePatients.child.id)).toBeUndefined();
  await expect(PatientAgent.getMemberInfoById(examplePatients.single.id)).rejects.toThrow("患者不存在");
  // From here on the host answers with an empty object whatever the id is. The result must be
  // undefined, not an error.
  answerHttp(() => ({ text: "{}" }));
  expect(await PatientAgent.getMemberInfoById("anybody")).toBeUndefined();
});

test("delivery addresses are added, changed and deleted", async () => {
  const patientId = examplePatients.hypertensive.id;
  // The district is left out on purpose: the display text must have one space between its parts
  // and no second one where the district would be.
  const info = Object.assign(new DeliveryInfo(), {
    deliveryName: "孙国强",
    deliveryMobile: "13900000001",
    addressProvinceId: "330000",
    addressProvinceName: "浙江省",
    addressCityName: "杭州市",
    addressDetail: "江畔路16号",
    deliveryFee__: 12,
  });
  expect(info.displayAddress(" ")).toBe("浙江省 杭州市 江畔路16号");
  // Province and city are equal, and the set in `displayAddress` keeps the name once: 北京市, 北京市,
  // 朝阳区 becomes 北京市朝阳区.
  const inBeijing = { addressProvinceName: "北京市", addressCityName: "北京市", addressDistrictName: "朝阳区" };
  expect(Object.assign(new DeliveryInfo(), inBeijing).displayAddress()).toBe("北京市朝阳区");
  const created = await PatientAgent.createDeliverInfo(patientId, info);
  // `createDeliverInfo` writes to the object it is given, while the chain's real id is only in the
  // answer.
  expect(info.chainId).toBe("");
  expect(created).toMatchObject({ chainId: "chain-qinghe", deliveryMobile: "13900000001" });
  expect(created.deliveryFee__).toBeUndefined();

  // The edit goes on with `created` because `info` never got an id, and `updateDeliverInfo` needs
  // one for its path.
  created.addressDetail = "江畔路18号";
  expect((await PatientAgent.updateDeliverInfo(patientId, created)).displayAddress()).toBe("浙江省杭州市江畔路18号");
  expect((await PatientAgent.deleteDeliverInfo(patientId, created.id!)).id).toBe(created.id);
  await expect(PatientAgent.updateDeliverInfo(patientId, created)).rejects.toThrow("收货地址不存在");
});
