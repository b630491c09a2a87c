/*
 * Checks how the settings of the consultation sheet depend on the clinic in the session, the type
 * of record and the kind of visit. The getters read `session.clinic` at the moment they are
 * called, so a test sets the clinic first and reads afterwards. The session is shared, which is
 * why the clinic is removed after each test.
 */
import { afterEach, expect, test } from "vitest";
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientConfig, PrescriptionConfig } from "./field-config";

const general = {};
const dental = { isDentistryClinic: true };
const eyes = { isOphthalmologyClinic: true };

/**
 * Deserializing makes each part an instance of its class. The getters for fields of certain
 * clinics test this with `instanceof`, so plain objects would hide those fields.
 */
const configOf = (json: object) => JsonMapper.deserialize(OutpatientConfig, json);
/** the same switches for every type of clinic */
const everywhere = (switches: object) =>
  configOf({ medicalRecord: switches, dentistryMedicalRecord: switches, ophthalmologyMedicalRecord: switches });

afterEach(() => {
  session.clinic = undefined;
});

// The expected values are in the order general, dental, eyes. Most switches count as on unless
// they are zero, so 2 shows the diagnosis and the text "0" hides it. The auxiliary examinations
// are stricter, and 2 doesn't show them. Their other name counts in general clinics only.
test.each([
  ["showDiagnosis", { diagnosis: 2 }, [true, true, true]],
  ["showDiagnosis", { diagnosis: "0" }, [false, false, false]],
  ["showOnsetTime", { symptomTime: 1 }, [true, true, true]],
  ["showTongue", { tongue: 1 }, [true, false, false]],
  ["showBirthHistory", { birthHistory: 1 }, [true, true, false]],
  ["showTreatmentPlans", { treatmentPlans: 1 }, [false, true, true]],
  ["doctorAdvice", { doctorAdvice: 1 }, [false, true, false]],
  ["showEyeExamination", { eyeExamination: 1 }, [false, false, true]],
  ["showAuxiliaryExaminationInfo", { auxiliaryExaminations: 2 }, [false, false, false]],
  ["showAuxiliaryExaminationInfo", { auxiliaryExamination: 1 }, [true, false, false]],
] as const)("%s with %o, in general, dental and ophthalmology clinics: %o", (getter, switches, expected) => {
  const shown = [general, dental, eyes].map((clinic) => {
    session.clinic = clinic;
    return everywhere(switches)[getter];
  });
  expect(shown).toEqual(expected);
});

test("dentists choose fields separately for first visits and revisits", () => {
  session.clinic = dental;
  const config = configOf({
    dentistryMedicalRecord: { pastHistory: 1 },
    dentistryMedicalRecordRevisit: { pastHistory: 1, diagnosis: 1 },
  });
  config.revisit = 2;
  // The setter merges into the settings of the current kind of visit. With `revisit` 2 it hides
  // the past history there and keeps the diagnosis; the first visit's past history stays 1.
  config.currentMedicalRecordConfig = { pastHistory: 0 };
  expect([config.showPastHistory, config.showDiagnosis]).toEqual([false, true]);
  config.revisit = 1;
  expect([config.showPastHistory, config.showDiagnosis]).toEqual([true, false]);
});

// The record's type matters in general clinics only: absent or unknown types, such as 9, fall back
// to western, while dental and eye clinics ignore it.
test.each([
  [general, undefined, "western"],
  [general, 1, "chinese"],
  [general, 2, "dentistry"],
  [general, 9, "western"],
  [dental, 1, "dentistry"],
  [eyes, 1, "ophthalmology"],
])("in the clinic %o the rules of record type %s are those for %s", (clinic, type, rules) => {
  session.clinic = clinic;
  // Each set of rules carries its own name in `unmodifiable`, so the result reveals which set was
  // used.
  const medicalRecord = Object.fromEntries(
    ["western", "chinese", "dentistry", "ophthalmology"].map((name) => [name, { pulse: { unmodifiable: name } }]),
  );
  const config = configOf({ medicalRecord: { type }, onlineConfig: { medicalRecord } });
  expect(config.getCurrentOnlineMedicalRecordConfig("pulse")).toEqual({ unmodifiable: rules });
  expect(config.getCurrentOnlineMedicalRecordConfig("tongue")).toBeUndefined();
  expect(new OutpatientConfig().getCurrentOnlineMedicalRecordConfig("pulse")).toBeUndefined();
});

test("types of prescriptions are available until they are switched off", () => {
  const { showChineseSwitch, showExternalSwitch, showInfusionSwitch, showWesternSwitch } = new PrescriptionConfig();
  expect([showChineseSwitch, showExternalSwitch, showInfusionSwitch, showWesternSwitch]).not.toContain(false);
  expect(JsonMapper.deserialize(PrescriptionConfig, { westernSwitch: 0 }).showWesternSwitch).toBe(false);
});
