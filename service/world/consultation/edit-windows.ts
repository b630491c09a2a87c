import { type Json, ServiceError } from "../../http";
import { Properties } from "../clinic/properties";
import type { World } from "../world";
import { goodsIdOf, orderedForms } from "./consultation-forms";
import { recordOf } from "./consultation-sheet";
import type { Consultation } from "./consultations";

// For so many days a clinic lets a visit that has ended be changed. Sheets travel whole: what comes back as it was is no change.

const day = 24 * 60 * 60 * 1000;

function isOver(world: World, { clinic, created, diagnosed }: Consultation, setting: string): boolean {
  const days = Number(
    world.store(Properties).read("clinic", clinic.clinicId, `clinicBasic.outpatient.settings.${setting}`),
  );
  return !!diagnosed && days > 0 && world.now().getTime() - created.getTime() >= days * day;
}

export function requireRecordInTime(world: World, consultation: Consultation, sent: Json | undefined): void {
  const { sheet } = consultation;
  if (!isOver(world, consultation, "medicalRecordUpdateLimitTime")) return;
  if (contentOf(recordOf(sheet, sent)) !== contentOf(sheet.medicalRecord))
    throw new ServiceError(409, "病历已超过可修改的时间");
}

/** Prescriptions stay as they are. Treatments and goods can still be corrected, but none added. */
export function requireOrdersInTime(world: World, consultation: Consultation, sent: Json): void {
  const { sheet } = consultation;
  if (!isOver(world, consultation, "prescriptionUpdateLimitTime")) return;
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
