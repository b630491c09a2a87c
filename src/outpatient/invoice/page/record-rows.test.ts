/*
 * Checks which rows a medical record shows, in what order and with what text, and which BLoC
 * request each tap makes. Both tests sign in, build a config and a record from JSON, and pass them
 * through recordRows and shownRows. A fake BLoC notes the calls, so no real page or service is
 * needed.
 */
import { signInAs } from "@testing/sign-in";
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientConfig } from "@/data/medical-record/field-config";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { OutPatientInvoicePageBloc } from "../bloc/invoice-bloc";
import { shownRows } from "../bloc/record-texts";
import { recordRows } from "./record-rows";

/** A BLoC whose requests return their own name and arguments. */
function askedBloc() {
  // Filled by the proxy: reading any property gives a function that, when called, appends [name,
  // ...args]. The list therefore shows the calls in the order they were made.
  const asked: unknown[] = [];
  const bloc = new Proxy(
    {},
    {
      get:
        (_, name) =>
        (...args: unknown[]) =>
          asked.push([name, ...args]),
    },
  );
  return { asked, bloc: bloc as OutPatientInvoicePageBloc };
}

/**
 * Turns { tongue: 1 } into { medicalRecord: { western: { tongue: { sort: 1 } } } }.
 */
const rules = (places: Record<string, number>) => ({
  medicalRecord: { western: Object.fromEntries(Object.entries(places).map(([field, sort]) => [field, { sort }])) },
});

test("a record shows the fields that the doctor chose and those with a text, in the clinic's order", async () => {
  await signInAs("doctor");
  const config = JsonMapper.deserialize(OutpatientConfig, {
    onlineConfig: rules({ doctorAdvice: 4, chiefComplaint: 3, diagnosis: 1, tongue: 1, pulse: 0 }),
    medicalRecord: { chiefComplaint: 1, pastHistory: 1, tongue: 1, pulse: 0, diagnosis: 1, wearGlassesHistory: 1 },
  });
  // The therapy isn't chosen in the config and must appear because of its text. The diagnosis
  // carries entities and a line break tag, which must come out as plain characters and a newline.
  const record = JsonMapper.deserialize(MedicalRecord, { diagnosis: "高血压&lt;2级&gt;<br/>糖尿病", therapy: "平肝" });
  const { asked, bloc } = askedBloc();
  const rows = shownRows(recordRows(bloc, config, record), config);
  // Rows without a sort come first, then 1, 1, 3 and 4. The tongue and the diagnosis tie at 1 and
  // keep the order of recordRows. The pulse is set to 0 and has no text, so it is missing.
  expect(rows.map(({ title }) => title)).toEqual(["既往史", "治法", "舌象", "诊断", "主诉", "医嘱"]);
  expect(rows[3]!.text).toBe("高血压<2级>\n糖尿病");
  rows[2]!.edit!();
  expect(asked).toEqual([["saveTongueInfo"]]);
});

test("a dentist's record tells tooth by tooth, and offers another row", async () => {
  await signInAs("dentist", "dental");
  const config = JsonMapper.deserialize(OutpatientConfig, { dentistryMedicalRecord: { diagnosis: 1, disposals: 1 } });
  // The empty name in the middle must not leave a doubled separator; the second entry has teeth
  // but no value and still gets a row.
  const first = { toothNos: [46], value: [{ name: "龋病" }, { name: "" }, { name: "牙髓炎" }] };
  const record = JsonMapper.deserialize(MedicalRecord, { extendDiagnosisInfos: [first, { toothNos: [11] }] });
  const { asked, bloc } = askedBloc();
  const [diagnosis, disposals] = shownRows(recordRows(bloc, config, record), config);
  expect(diagnosis!.teeth!.map(({ toothNos, text }) => [toothNos, text])).toEqual([
    [[46], "龋病、牙髓炎"],
    [[11], ""],
  ]);
  // Editing passes the entry and its index, while adding calls the same request without arguments.
  // The disposals have no rows yet, so their edit falls back to adding.
  diagnosis!.teeth![1]!.edit();
  diagnosis!.addRow!();
  disposals!.edit!();
  expect(asked).toEqual([
    ["requestSaveDentistryDiagnosisInfo", record.extendDiagnosisInfos![1], 1],
    ["requestSaveDentistryDiagnosisInfo"],
    ["requestSaveDisposalsInfo"],
  ]);
});
