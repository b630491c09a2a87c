import { differenceInCalendarDays } from "date-fns";
import { limitDays, type OutpatientLimitType } from "../../../src/outpatient/data/outpatient-codes";
import { type Json, ServiceError } from "../../http";
import { Properties } from "../clinic/properties";
import { nameOf } from "../goods/goods";
import type { World } from "../world";
import { orderedForms } from "./consultation-forms";
import { recordOf } from "./consultation-sheet";
import type { Consultation } from "./consultations";

// Limits how long ended visits can be changed; the clinic sets this. Clients always send whole sheets, so unchanged
// parts are allowed.

const day = 24 * 60 * 60 * 1000;

const settingsOf = (world: World, { clinic }: Consultation): Json =>
  world.store(Properties).read("clinic", clinic.clinicId, "clinicBasic.outpatient.settings") as Json;

/** Whether the limit has passed, counted from the start of the visit. */
const isTooOld = (world: World, { created, diagnosed }: Consultation, days: unknown): boolean =>
  !!diagnosed && Number(days) > 0 && world.now().getTime() - created.getTime() >= Number(days) * day;

/** Whether the limit has passed, counted from the day on which the visit ended. */
const isSettled = (world: World, { diagnosed }: Consultation, isOpen: unknown, limit: OutpatientLimitType): boolean =>
  !!diagnosed && (isOpen === 0 || differenceInCalendarDays(world.now(), diagnosed) >= (limitDays[limit] ?? Infinity));

export function requireRecordInTime(world: World, consultation: Consultation, sent: Json | undefined): void {
  const { sheet } = consultation;
  const settings = settingsOf(world, consultation);
  const isClosed = isTooOld(world, consultation, settings.medicalRecordUpdateLimitTime);
  const { isOpenEditMedicalRecord, medicalRecordUpdateLimit } = settings;
  if (!isClosed && !isSettled(world, consultation, isOpenEditMedicalRecord, medicalRecordUpdateLimit)) return;
  // results and pictures of examinations may be added later
  const changes = isClosed ? recordOf(sheet, sent) : { ...recordOf(sheet, sent), ...resultsOf(sheet.medicalRecord) };
  if (contentOf(changes) !== contentOf(sheet.medicalRecord)) throw new ServiceError(400, "病历已超过可修改的时间");
}

const resultsOf = ({ auxiliaryExaminations, attachments }: Json): Json => ({ auxiliaryExaminations, attachments });

/** Refuses late additions. What was ordered in time can still be corrected or withdrawn. */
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
  const known = orderedNames(sheet);
  if (orderedNames(sent).some((name) => !known.includes(name))) throw new ServiceError(400, "已不能添加处方");
}

/** By their names, since the same herb may come from another pharmacy, or as granules. */
const orderedNames = (sheet: Json): string[] =>
  orderedForms(sheet).flatMap(({ lines }) =>
    lines.map(({ displayName, productInfo, ...line }) => displayName || nameOf(productInfo ?? line)),
  );

/** A text to compare values. It ignores the order of members and different forms of empty values. */
function contentOf(value: unknown): string {
  if (typeof value !== "object" || !value) return value ? JSON.stringify(String(value)) : "";
  const members = Object.entries(value).flatMap(([name, member]) => {
    const content = contentOf(member);
    return content ? `${name}:${content}` : [];
  });
  return members.length > 0 ? `{${members.sort()}}` : "";
}
