/*
 * Plays the user in a browser: taps and types on the real pages and checks the answer that the
 * opener gets. Spies give the agents' answers, so the tests choose which patients, sources and
 * doctors exist. The navigator is drawn anew before each test, with a plain sheet for the pages to
 * open on. Pages and dialogs are opened without awaiting them at once, since their promises settle
 * only after the taps that follow.
 */
import { Text } from "@host";
import { draw, labelled } from "@testing/draw";
import { quiet, tap } from "@testing/user";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { noPatientId, Patient, type PatientSource } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { CrmAgent } from "@/patients/data/crm-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { DoctorDetailInfo } from "@/user-center/staff-records";
import { openPatient } from "./open-patient";
import { PatientSourceTypeSelectDialog } from "./patient-source-type-select-dialog";

const sun = JsonMapper.deserialize(Patient, { id: "sun", name: "孙国强", sex: "男", mobile: "13900000001" });

beforeEach(() => {
  // Only the exact key "sun" finds somebody. Other texts give an empty result, from which the
  // first test goes on to a new patient.
  vi.spyOn(PatientAgent, "queryPatients").mockImplementation(async (key) => ({ rows: key === "sun" ? [sun] : [] }));
  draw(<KIVNavigator initialRoute={{ page: <Text>sheet</Text> }} />);
});
afterEach(() => vi.restoreAllMocks());

test("who isn't found is filled in, stored, and handed to the sheet", async () => {
  const create = vi.spyOn(PatientAgent, "createPatient");
  // Returns what it was given plus an id, so the final check sees the details that the page really
  // sent.
  create.mockImplementation(async (details) => JsonMapper.deserialize(Patient, { ...details, id: "new" }));
  const nobody = JsonMapper.deserialize(Patient, { id: noPatientId });
  // Hiding IdCard must remove both the type and the number of the card, which is why the check
  // below looks for the part that both titles share.
  const chosen = openPatient(nobody, { patientSwitchable: true, hiddenDetails: ["IdCard"] });
  await page.getByPlaceholder("姓名、手机号、档案号").fill("周小白");
  await expect.element(page.getByText("没有找到患者")).toBeInTheDocument();
  await tap("新建患者");
  await expect.element(page.getByText("更多资料")).toBeInTheDocument();
  expect(document.body.textContent).toContain("详细地址");
  expect(document.body.textContent).not.toContain("证件");
  await quiet();
  await userEvent.click(labelled("女"));
  // the focus has moved on to the mobile number
  await userEvent.keyboard("13911112222");
  await tap("保存");
  expect(await chosen).toMatchObject({ id: "new", name: "周小白", sex: "女", mobile: "13911112222" });
  await expect.element(page.getByText("更多资料")).not.toBeInTheDocument();
});

test("another patient takes the place of the one who is shown", async () => {
  const patient = JsonMapper.deserialize(Patient, { id: "li", name: "李婉清" });
  // openPatient loads the file again before it shows the page, so this call needs an answer too.
  vi.spyOn(CrmAgent, "getPatientById").mockResolvedValue(patient);
  const chosen = openPatient(patient, { patientSwitchable: true });
  await tap("更换患者");
  await page.getByPlaceholder("姓名、手机号、档案号").fill("sun");
  await tap("孙国强");
  // The very object from the search comes back through both pages, not a copy.
  expect(await chosen).toBe(sun);
  await expect.element(page.getByText("患者资料")).not.toBeInTheDocument();
});

test("a source consists of a type and a person or choice", async () => {
  // The ids count from 1, so 网络平台 gets "3", the id under which the next spy supplies its children.
  const types = ["医生推荐", "顾客推荐", "网络平台", "路过"].map((name, index) => ({ id: `${index + 1}`, name }));
  vi.spyOn(CrmAgent, "getPatientSourceTypes").mockResolvedValue(types as PatientSource[]);
  vi.spyOn(ClinicAgent, "getPatientRelativeAdvise").mockResolvedValue([
    { id: "3", name: "网络平台", children: [{ id: "map", name: "地图导航", relatedType: 7 }] },
  ]);
  const doctor = { id: "lin", name: "林知远", namePy: "linzhiyuan", namePyFirst: "LZY" };
  vi.spyOn(ClinicAgent, "getCurrentDoctors").mockResolvedValue([Object.assign(new DoctorDetailInfo(), doctor)]);
  const choose = async (source: PatientSource | undefined, ...taps: string[]) => {
    const chosen = PatientSourceTypeSelectDialog.show(source);
    for (const text of taps) await tap(text);
    return chosen;
  };
  const byMap = await choose(undefined, "网络平台", "地图导航");
  // The type gives id and name; the choice below it gives sourceFrom, sourceFromName and
  // relatedType.
  expect(byMap).toEqual({ id: "3", name: "网络平台", relatedType: 7, sourceFrom: "map", sourceFromName: "地图导航" });
  // Starting from byMap, a type without children must not keep the details of the earlier choice.
  expect(await choose(byMap, "路过")).toEqual({ id: "4", name: "路过" });
  // The empty id is what the patient's page takes as a wish for no source.
  expect(await choose(byMap, "不指定")).toMatchObject({ id: "" });

  const byDoctor = choose(byMap, "医生推荐");
  // Small letters find the doctor by the initials LZY.
  await page.getByPlaceholder("搜索姓名").fill("lzy");
  await tap("林知远");
  expect((await byDoctor)?.sourceDisplay).toBe("医生推荐 - 林知远");

  const byCustomer = choose(undefined, "顾客推荐");
  await page.getByPlaceholder("搜索顾客").fill("li");
  // Tapping the type once more empties the search, so "li" doesn't linger in the next one.
  await tap("顾客推荐");
  await expect.element(page.getByPlaceholder("搜索顾客")).toHaveValue("");
  await page.getByPlaceholder("搜索顾客").fill("sun");
  await tap("孙国强");
  expect((await byCustomer)?.sourceDisplay).toBe("顾客推荐 - 孙国强");
});
