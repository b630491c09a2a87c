/*
 * Exercises the clinic routes through a whole service, signed in as people from the example data.
 * The first test walks through the start-up requests of each person who works somewhere, the
 * second checks the staff filters, and the third follows an invitation from refusal to membership.
 * Each test creates its own service. The expected names and counts depend on the example people,
 * so changing those can break these tests.
 */
import { expect, test, vi } from "vitest";
import { createService } from "../../app";
import { signIn } from "../../testing";
import { examplePeople, type PersonKey } from "../../world/people/example-people";

test("whoever signs in gets everything that the client loads first", async () => {
  // Stands in for the service's log, so that the test can check at the end that nothing was logged
  // during any load.
  const log = vi.fn();
  const service = createService({ log });
  // People with an empty works list are left out.
  const everybody = (Object.keys(examplePeople) as PersonKey[]).filter((key) => examplePeople[key].works.length);
  for (const person of everybody) {
    const asker = signIn(service, person);
    const loads = [
      `usercenter/getuserinfo/${examplePeople[person].id}`,
      "clinics/employees/me",
      "clinics/current/config",
      "goods/config",
      "goods/dictionary-info",
      "goods/approval-settings",
      "registrations/config?registrationType=0",
      "property?scope=chain&scopeId=&key=chainBasic",
      "order-cloud/ec-auth-bind/list?type=1",
      "shebao/clinic/config",
      "property?scope=clinic&scopeId=&key=outpatient.customUsages",
      "property/v3?scope=clinic&scopeId=&key=traceCodeConfig",
      "plugin/latestPluginList",
    ];
    // The second argument labels a failure with the person and the path, which the loop would
    // otherwise hide.
    for (const path of loads) expect(await asker.get(path), `${person}: ${path}`).toBeTruthy();
  }
  expect(log).not.toHaveBeenCalled();
});

test("staff lists hold the clinic's own people, found by role, module and pinyin", async () => {
  const service = createService();
  const nurse = signIn(service, "nurse");
  // Some rows call the field employeeName and others name; the helper reads either, so one check
  // fits all the lists.
  const names = async (path: string) =>
    (await nurse.get(path)).rows.map((row: { name?: string; employeeName?: string }) => row.employeeName ?? row.name);

  expect(await names("clinics/employees?role=2")).toEqual(["赵雨桐"]);
  // The repeated moduleId asks for members who hold module 3 or module 4, not both. toEqual also
  // fixes the order of the names.
  expect(await names("clinics/employees?moduleId=3&moduleId=4&showDisable=1")).toEqual(["苏晓雯", "陈柏年", "沈若兰"]);
  expect(await names("clinics/employees?isDoctor=1")).toEqual(["林知远", "曾慕白"]);
  expect(await names("clinics/employees/list-by-chain")).not.toContain("何安平");
  const { rows } = await nurse.get("clinics/employees/doctors-with-department?allEmployee=1");
  // Two doctors give three rows, since a doctor has one entry for each department row, not one per
  // person.
  expect(rows).toHaveLength(3);
  // the surname 曾 is read zeng, not ceng as in the everyday word
  expect(rows).toContainEqual(expect.objectContaining({ doctorNamePy: "zengmubai", doctorNamePyFirst: "zmb" }));
});

test("only a manager invites, and nobody twice", async () => {
  const service = createService();
  const invitation = {
    name: "江南",
    mobile: examplePeople.newcomer.mobile,
    extendInfo: { roles: [2], moduleIds: ["5"] },
  };
  // The refused attempt comes first and must leave no membership behind, or the manager's
  // invitation below would fail as a duplicate.
  await expect(signIn(service, "nurse").post("clinics/employees/invite", invitation)).rejects.toMatchObject({
    status: 403,
  });
  const manager = signIn(service, "manager");
  // The invitation carries no employee id, so getting the newcomer's id back shows that the
  // existing person was recognised from the details sent.
  expect(await manager.post("clinics/employees/invite", invitation)).toMatchObject({
    employeeId: examplePeople.newcomer.id,
  });
  await expect(manager.post("clinics/employees/invite", invitation)).rejects.toMatchObject({ status: 400 });
  // Module ids go in as a list, ["5"], and come back as text, "5".
  expect(await signIn(service, "newcomer").get("clinics/employees/me")).toMatchObject({
    clinicInfo: { moduleIds: "5" },
  });
});
