import type { MedicalRecord } from "@/data/medical-record/medical-record";
import { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import { DentistryMedicalRecordKey } from "../../data/outpatient-constants";

export type ToothField = (typeof DentistryMedicalRecordKey)[number];
export type ToothRow = DentistryMedicalRecordItem<{ length: number }>;

const rowsOf = (record: MedicalRecord, field: ToothField): ToothRow[] => record[field] ?? [];
export const teethOf = (row: ToothRow | undefined): string => (row?.toothNos ?? []).map(Number).sort().join();
const hasText = (row: ToothRow | undefined): boolean => !!row?.value?.length;

/**
 * The rows of one index in the sections of a dentist's record are usually about the same teeth, so these are chosen
 * once. What the doctor has chosen for a row is never replaced by a copy.
 */
export class SharedTeeth {
  /** Which rows only have copied teeth. This isn't stored: after loading, rows without text count as copies. */
  private readonly isCopy = new WeakMap<ToothRow, boolean>();

  /** Call it when `row` replaces `former`. Answers whether its teeth are to be copied to the other sections. */
  confirm(
    record: MedicalRecord,
    field: ToothField,
    index: number,
    row: ToothRow,
    former: ToothRow | undefined,
  ): boolean {
    if (teethOf(row) === teethOf(former)) {
      if (former) this.isCopy.set(row, this.carries(former, former));
      return false;
    }
    this.isCopy.set(row, false);
    return DentistryMedicalRecordKey.filter((other) => other !== field)
      .map((other) => rowsOf(record, other)[index])
      .every((other) => !teethOf(other) || teethOf(other) === teethOf(row) || this.carries(other!, former));
  }

  copy(record: MedicalRecord, index: number, toothNos: readonly number[]): void {
    for (const field of DentistryMedicalRecordKey) {
      const rows = rowsOf(record, field);
      // a gap would be stored as null
      const filled = Array.from(
        { length: Math.max(rows.length, index + 1) },
        (_, at): ToothRow => rows[at] ?? new DentistryMedicalRecordItem(),
      );
      Object.assign(record, { [field]: filled });
      const row = filled[index]!;
      if (teethOf(row) === teethOf({ toothNos: [...toothNos] })) continue;
      row.toothNos = [...toothNos];
      this.isCopy.set(row, true);
    }
  }

  /** Call it when the teeth of `former` were removed: this also removes their copies from rows without text. */
  withdraw(record: MedicalRecord, field: ToothField, index: number, former: ToothRow | undefined): void {
    for (const other of DentistryMedicalRecordKey) {
      const rows = rowsOf(record, other);
      const row = rows[index];
      if (other === field || !row || hasText(row) || !this.carries(row, former)) continue;
      Object.assign(record, { [other]: rows.toSpliced(index, 1) });
    }
  }

  private carries(row: ToothRow, source: ToothRow | undefined): boolean {
    return teethOf(row) === teethOf(source) && (this.isCopy.get(row) ?? !hasText(row));
  }
}
