/*
 * Runs the registration row and its bottom sheet in a real browser. One test passes the
 * registration in and changes the kind of visit, the other loads it by orderId with a failure
 * first. Both watch what onChange reports.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { goBack, quiet, tap } from "@testing/user";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import { PatientHospitalDetailView } from "./patient-hospital-detail-view";

// Otherwise the spy on HospitalAgent would outlast its test.
afterEach(() => vi.restoreAllMocks());

/**
 * The view calls format on the times, so the texts given here have to be converted by the mapper
 * first.
 */
const registration = (details: object = {}) =>
  JsonMapper.deserialize(HospitalRegisterDetail, { id: "care-1", statusDisplayName: "在院", ...details });

const show = (props: PatientHospitalDetailView["props"]) => {
  // Within this function, the name hides the page imported from vitest.
  const page = (
    <View style={{ flex: 1, paddingTop: 40 }}>
      <PatientHospitalDetailView {...props} />
    </View>
  );
  draw(<KIVNavigator initialRoute={{ page }} />);
};

/** Chooses a kind of visit by its text. A real click would hit the touch area of the checkbox above it. */
const choose = async (kind: string) => {
  await quiet();
  // The exact match leaves out a row text with a status, such as 普通门诊(在院).
  (page.getByText(kind, { exact: true }).last().element() as HTMLElement).click();
};

test("the employee takes a visit out of the care, and back into it", async () => {
  const reported: (string | undefined)[] = [];
  const period = { inpatientDays: 14, registerTime: "2024-03-01T09:00:00+08:00" };
  show({ hospitalDetail: registration(period), editable: true, onChange: ({ id }) => reported.push(id) });
  await tap("长护门诊(在院)");
  await expect.element(page.getByText("(2024-03-01入院)")).toBeVisible();
  // Going back to the care has to restore care-1 after the id was emptied, which the reported ids
  // below show.
  for (const kind of ["普通门诊", "长护门诊", "普通门诊"]) await choose(kind);
  await goBack();
  await expect.element(page.getByText("普通门诊(在院)")).toBeVisible();
  expect(reported).toEqual(["", "care-1", ""]);
});

test("a registration that fails to load can be asked for again, and is reported once it is there", async () => {
  // The first load fails and the second succeeds. With an empty status, the row reads just 长护门诊,
  // without brackets.
  vi.spyOn(HospitalAgent, "getHospitalRegDetail")
    .mockRejectedValueOnce("没有住院登记")
    .mockResolvedValueOnce(registration({ statusDisplayName: "" }));
  const onChange = vi.fn();
  show({ orderId: "order-1", onChange });
  await tap("没有住院登记，点击刷新");
  await tap("长护门诊");
  // The single call comes from the successful load; neither the failure nor opening the sheet adds
  // one.
  expect(onChange).toHaveBeenCalledOnce();
  // without `editable`, the kind of visit can't be changed
  await choose("普通门诊");
  expect(onChange).toHaveBeenCalledOnce();
});
