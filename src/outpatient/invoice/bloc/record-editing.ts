/*
 * Edits one section of the medical record at a time and writes the answer into the sheet. The
 * event's class picks the section from recordSections, the draft wraps the time in which its page
 * is open, and write then applies the answer to a record. If the record changed meanwhile, the
 * answer goes into a copy of the old record first and is merged from there. Sections with rows of
 * teeth also pass their tooth numbers on through sharedTeeth.
 */
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import type * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { recordSections, type Section } from "./record-sections";
import { SharedTeeth, type ToothField } from "./shared-teeth";
import { mergeRecords } from "./sheet-merge";
import type { VisitDraft } from "./visit-draft";

type Row = DentistryMedicalRecordItem<any>;

/** The medical record: each section is edited on an input page of its own. */
export class RecordEditing {
  private readonly sharedTeeth = new SharedTeeth();

  constructor(
    private readonly visit: OpenVisit,
    private readonly draft: VisitDraft,
  ) {}

  @actionEvent(...recordSections.keys())
  async editSection(event: events._EventSaveSection): Promise<void> {
    const { visit } = this;
    // The handler is registered for exactly the keys of this map, so the lookup finds a section as
    // long as the event is an instance of the key class itself and not of a subclass.
    const section = recordSections.get(event.constructor as typeof events._EventSaveSection)!;
    const put = (sheet: OutpatientInvoiceDetail, value: unknown) => {
      sheet.medicalRecord ??= new MedicalRecord();
      this.write(sheet.medicalRecord, section, value, event);
    };
    const opened = JsonMapper.copy(visit.medicalRecord);
    // A missing record is replaced by a blank one for the page only. The sheet gets its own record
    // in put, when there is a value to write.
    const open = () => section.open(visit.sheet.medicalRecord ?? new MedicalRecord(), event);
    const value = await this.draft.whileWriting(open, put);
    // Only undefined means closed. An empty text passes and clears the field.
    if (value === undefined) return;
    // Compared as JSON text, so even a different order of keys leads to the merge, which takes the
    // opening copy as its base.
    if (JSON.stringify(visit.medicalRecord) === JSON.stringify(opened)) put(visit.sheet, value);
    else {
      // the doctor hasn't seen what has been written meanwhile
      const edited = JsonMapper.copy(opened);
      this.write(edited, section, value, event);
      Object.assign(visit.medicalRecord, mergeRecords(visit.medicalRecord, edited, opened));
    }
    OutpatientUtils.asyncOutpatientMedicineRecordTooth.next();
    visit.recordChanged();
  }

  private write(record: MedicalRecord, section: Section, value: any, event: events._EventSaveSection): void {
    const { toothField } = section;
    const rows = (toothField && record[toothField]) ?? [];
    // A row without an index is a new one: with two rows, index is 2 and former is undefined. The
    // list is read before section.write, which puts a new list in its place.
    const { index = rows.length } = event as events._EventSaveRow;
    const former = rows[index];
    section.write(record, value, event);
    if (toothField) this.shareTeeth(record, toothField, index, value, former);
  }

  private shareTeeth(record: MedicalRecord, field: ToothField, index: number, row: Row, former: Row | undefined): void {
    const { visit, sharedTeeth } = this;
    // a late result must not change sections that can't be edited any more
    if (!userCenter.clinic?.isDentistryClinic || !visit.canEditRecord) return;
    if (!sharedTeeth.confirm(record, field, index, row, former)) return;
    const waiting = visit.state.asyncToothNosMap;
    // Teeth of the confirmed row join those already waiting under other indexes, or replace those
    // under its own. A row without teeth withdraws the former ones instead. Then everything
    // waiting is copied, and the map is emptied so that the next confirmation doesn't copy it
    // again.
    if (row.toothNos?.length) waiting.set(index, row.toothNos);
    else sharedTeeth.withdraw(record, field, index, former);
    for (const [place, toothNos] of waiting) sharedTeeth.copy(record, place, toothNos);
    waiting.clear();
  }
}
