import { differenceInCalendarDays } from "date-fns";
import { limitDays, type OutpatientLimitType } from "../../../src/outpatient/data/outpatient-codes";
import { type Json, ServiceError } from "../../http";
import { Properties } from "../clinic/properties";
import type { World } from "../world";
import { goodsIdOf, orderedForms } from "./consultation-forms";
import { recordOf } from "./consultation-sheet";
import type { Consultation } from "./consultations";

// A clinic may let a visit that has ended be changed for some days, or not at all. Sheets travel whole: what comes back as
// it was is no change.

const day = 24 * 60 * 60 * 1000;

const settingsOf = (world: World, { clinic }: Consultation): Json =>
  world.store(Properties).read("clinic", clinic.clinicId, "clinicBasic.outpatient.settings") as Json;

/** Counted from the visit's beginning. */
const isTooOld = (world: World, { created, diagnosed }: Consultation, days: unknown): boolean =>
  !!diagnosed && Number(days) > 0 && world.now().getTime() - created.getTime() >= Number(days) * day;

/** Counted from the day on which the doctor finished. */
const isSettled = (world: World, { diagnosed }: Consultation, isOpen: unknown, limit: OutpatientLimitType): boolean =>
  !!diagnosed && (isOpen === 0 || differenceInCalendarDays(world.now(), diagnosed) >= (limitDays[limit] ?? Infinity));

export function requireRecordInTime(world: World, consultation: Consultation, sent: Json | undefined): void {
  const { sheet } = consultation;
  const settings = settingsOf(world, consultation);
  const isClosed = isTooOld(world, consultation, settings.medicalRecordUpdateLimitTime);
  const { isOpenEditMedicalRecord, medicalRecordUpdateLimit } = settings;
  if (!isClosed && !isSettled(world, consultation, isOpenEditMedicalRecord, medicalRecordUpdateLimit)) return;
  // results of examinations come in later, and pictures of them
  const changes = isClosed ? recordOf(sheet, sent) : { ...recordOf(sheet, sent), ...resultsOf(sheet.medicalRecord) };
  if (contentOf(changes) !== contentOf(sheet.medicalRecord)) throw new ServiceError(409, "病历已超过可修改的时间");
}

const resultsOf = ({ auxiliaryExaminations, attachments }: Json): Json => ({ auxiliaryExaminations, attachments });

/** Prescriptions stay as they are. Treatments and goods can still be corrected, but none added. */
export function requireOrdersInTime(world: World, consultation: Consultation, sent: Json): void {
  const { sheet } = consultation;
  const { prescriptionUpdateLimitTime, isOpenEditPrescription, prescriptionUpdateLimit } = settingsOf(
    world,
    consultation,
  );
  if (
    !isTooOld(world, consultation, prescriptionUpdateLimitTime) &&
    !isSettled(world, consultation, isOpenEditPrescription, prescriptionUpdateLimit)
  )
    return;
  const known = productsOf(sheet);
  if (prescribed(sent) !== prescribed(sheet) || productsOf(sent).some((id) => !known.includes(id)))
    throw new ServiceError(409, "处方已超过可修改的时间");
}

const productsOf = ({ productForms }: Json): string[] =>
  orderedForms({ productForms }).flatMap(({ lines }) => lines.map(goodsIdOf));

const prescribed = ({ productForms, ...sheet }: Json): string =>
  orderedForms(sheet)
    .flatMap(({ form, lines }) =>
      lines.map((line) => {
        const { unit, unitCount, usage, freq, dosage, dosageUnit, days } = line;
        const amounts = { unit, unitCount, doseCount: form.doseCount || 1 };
        return contentOf({ goodsId: goodsIdOf(line), ...amounts, usage, freq, dosage, dosageUnit, days });
      }),
    )
    .sort()
    .join();

/** What a value says, whatever the order of its members and however its blanks are written. */
function contentOf(value: unknown): string {
  if (typeof value !== "object" || !value) return value ? JSON.stringify(String(value)) : "";
  const members = Object.entries(value).flatMap(([name, member]) => {
    const content = contentOf(member);
    return content ? `${name}:${content}` : [];
  });
  return members.length > 0 ? `{${members.sort()}}` : "";
}
