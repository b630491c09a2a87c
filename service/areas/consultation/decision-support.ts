/*
 * Answers the doctor's lookups while a consultation is written: how a medicine is usually taken,
 * which diagnoses fit the symptoms, which diseases match a text, where acupuncture points lie, and
 * what speaks against the orders. The handlers turn the query or body into arguments for the
 * consultation world and reshape its results for the client. Both diagnosis routes run through
 * `suggested`, so their entries have the same form. The review also gets the health notes that
 * `knownOf` gathers.
 */
import { area, body, type Json, ok, requireMembers, type ServiceContext } from "../../http";
import { acupuncture, bodyPosition, schoolAcupuncture } from "../../world/consultation/acupoints";
import { lineOf } from "../../world/consultation/consultation-forms";
import { possibleDiagnoses } from "../../world/consultation/diagnoses";
import { searchDiseases } from "../../world/consultation/diseases";
import { usualUsage } from "../../world/consultation/medicine-usages";
import { reviewOf } from "../../world/consultation/prescription-review";
import { goodsIdIn } from "../../world/goods/example-goods";
import { Catalogue } from "../../world/goods/goods";
import { Patients } from "../../world/patients/patients";
import type { World } from "../../world/world";
import { GoodsRecords } from "../goods/goods-records";

/** Suggestions for the doctor, and the review of prescriptions. */
export function decisionSupport(world: World) {
  const catalogue = world.store(Catalogue);
  const goodsRecords = new GoodsRecords(world);

  // Herbs come as pairs of key and grams, and become lines with the goods of the session's chain
  // and the clinic's goods record.
  const suggested = (c: ServiceContext, text: string) => {
    const { chainId, clinicId } = c.var.session.clinic;
    // The `!` relies on the chain's catalogue holding every herb that a formula names, so a new
    // formula needs its herbs there first.
    const herb = ([key, unitCount]: readonly [string, number]) => {
      const goods = catalogue.find(goodsIdIn(chainId, key))!;
      return lineOf(goods, { unit: "g", unitCount, productInfo: goodsRecords.goods(clinicId, goods) });
    };
    // The order of the diagnoses is their rank: the first gets level 1, the third level 3. The
    // name doubles as the id.
    return possibleDiagnoses(text, c.req.query("sex")).map((diagnosis, index) => ({
      diseaseGuid: diagnosis.name,
      diseaseName: diagnosis.name,
      isSerious: diagnosis.isSerious ? 1 : 0,
      level: index + 1,
      concomitantSymptom: named(diagnosis.symptoms),
      physicalExam: named(diagnosis.physical),
      biochemicalExam: named(diagnosis.tests),
      therapyExam: named(diagnosis.treatment),
      prescriptionExam: diagnosis.formulas.map(({ syndrome, herbs }) => ({
        symptomName: syndrome,
        prescriptionFormItems: herbs.map(herb),
      })),
    }));
  };

  return (
    area()
      // the client expects this reply without the usual `data` envelope
      .get("/cdss/medicine/usage", (c) => {
        requireMembers(c.req.query(), "medicineCadn", "goodsId", "type", "weight", "sex", "age", "usageFrom");
        const { medicineCadn, goodsId, age, weight } = c.req.query();
        // The catalogue's name wins. The name in the query counts only if the goods id is absent
        // or unknown.
        const name = catalogue.find(goodsId ?? "")?.medicineCadn ?? medicineCadn;
        // Age "0" stays 0, because a non-empty string is truthy, while an empty age becomes
        // undefined. A weight of 0, an empty one or one that isn't a number becomes undefined.
        const person = { age: age ? Number(age) : undefined, weight: Number(weight) || undefined };
        return c.json({ goodsId, ...usualUsage(name, person) });
      })
      .get("/cdss/diagnosis", (c) => {
        requireMembers(c.req.query(), "q", "sex", "age");
        return ok(c, suggested(c, c.req.query("q")!));
      })
      .get("/cdss/prescription", (c) => {
        // Sex must not end up in the searched text; `suggested` reads it from the query itself.
        // All other parameters are joined, whatever their names.
        const { sex, ...texts } = c.req.query();
        return ok(c, { list: suggested(c, Object.values(texts).join(" ")) });
      })
      .post("/cdss/outpatient/verify", async (c) => {
        // The flag travels beside the sheet's members and is split off, so that the review gets
        // the sheet alone.
        const { isControlledSubstances, ...sheet } = await body(c);
        requireMembers({ isControlledSubstances }, "isControlledSubstances");
        const findings = reviewOf(catalogue, sheet, knownOf(c, sheet), !!isControlledSubstances);
        // `detail` goes out as JSON text, not as a nested object.
        return ok(
          c,
          findings.map(({ detail, ...finding }) => ({ ...finding, detail: JSON.stringify(detail) })),
        );
      })
      .get("/cdss/suggests/disease", (c) => {
        requireMembers(c.req.query(), "q");
        // The scores fall with the position, so sorting by score keeps the search's order: three
        // hits get 3, 2 and 1.
        const hits = searchDiseases(c.req.query("q")).slice(0, 20);
        return ok(
          c,
          hits.map(({ code, name }, index) => ({
            index: "disease",
            type: "disease",
            id: code,
            score: hits.length - index,
            source: { diseaseId: code, diseaseName: name },
          })),
        );
      })
      .get("/cdss/acupuncture", (c) => ok(c, { acupuncture, schoolAcupuncture, bodyPosition }))
  );

  /** What is known about the patient's health, from the sheet and from the patient's record. */
  function knownOf(c: ServiceContext, { patient, medicalRecord = {} }: Json): string {
    const file = world.store(Patients).find(c.var.session.clinic.chainId, patient?.id);
    const { allergicHistory, pastHistory, personalHistory, diagnosis } = medicalRecord;
    // Empty notes are dropped before joining, so no stray separators appear. With nothing known
    // the result is an empty text.
    return [file?.pastHistory, allergicHistory, pastHistory, personalHistory, diagnosis].filter(Boolean).join("；");
  }
}

const named = (names: readonly string[]) => names.map((name) => ({ name }));
