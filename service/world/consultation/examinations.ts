/*
 * Keeps the examinations of all visits in one list in memory and brings it into line with a
 * consultation sheet whenever the watched consultations report one. Examinations can also be
 * requested directly, without a sheet. Reports are not stored as a state: whether one exists
 * follows from the creation time and the world's clock.
 */
import { addHours } from "date-fns";
import { ReportType } from "../../../src/data/examination/report-type";
import { GoodsSubType, GoodsType } from "../../../src/data/goods/goods-types";
import { newId } from "../../ids";
import { withPinyin } from "../../pinyin";
import { Catalogue, nameOf } from "../goods/goods";
import type { PatientOrder } from "../patients/patient-orders";
import type { World } from "../world";
import { goodsIdOf, orderedForms } from "./consultation-forms";
import { type Consultation, Consultations } from "./consultations";

export interface Examination {
  id: string;
  order: PatientOrder;
  name: string;
  namePy: string;
  namePyFirst: string;
  type: ReportType;
  /** the line of the consultation sheet; undefined if it was sold without a consultation */
  outpatientFormItemId?: string | undefined;
  created: Date;
}

/** Laboratory tests and examinations of all visits. */
export class Examinations {
  private examinations: Examination[] = [];

  constructor(private readonly world: World) {
    world.store(Consultations).watch((consultation) => this.follow(consultation));
  }

  request(order: PatientOrder, details: Pick<Examination, "name" | "type"> & Partial<Examination>): Examination {
    // The details come last, so a caller can replace the creation time, as follow does.
    const examination = withPinyin({ id: newId(), order, created: this.world.now(), ...details });
    this.examinations.push(examination);
    return examination;
  }

  of(order: PatientOrder): Examination[] {
    // Compares by identity, so it needs the same order object, not a copy.
    return this.examinations.filter((examination) => examination.order === order);
  }

  find(chainId: string, id: string | undefined): Examination | undefined {
    return this.examinations.find((one) => one.id === id && one.order.clinic.chainId === chainId);
  }

  /** The time of the report, an hour after the request; undefined until then. */
  reportedAt({ created }: Examination): Date | undefined {
    const reported = addHours(created, 1);
    return reported <= this.world.now() ? reported : undefined;
  }

  /** Creates the examinations that a consultation sheet orders, and removes those that it no longer orders. */
  private follow({ order, diagnosed, sheet }: Consultation): void {
    const catalogue = this.world.store(Catalogue);
    const ordered = new Map<string, Pick<Examination, "name" | "type">>();
    for (const line of orderedForms(sheet).flatMap(({ lines }) => lines)) {
      const goods = catalogue.find(goodsIdOf(line));
      if (goods?.type !== GoodsType.examination) continue;
      const isTest = goods.subType !== GoodsSubType.examinationTest;
      ordered.set(line.id, { name: nameOf(goods), type: isTest ? ReportType.inspection : ReportType.check });
    }
    // Examinations sold without a consultation have no line and are left out here, so a changed
    // sheet cannot remove them.
    const before = this.of(order!).filter(({ outpatientFormItemId }) => outpatientFormItemId);
    // Once the report is out, the examination stays even if its line is gone.
    const dropped = before.filter((one) => !ordered.has(one.outpatientFormItemId!) && !this.reportedAt(one));
    this.examinations = this.examinations.filter((examination) => !dropped.includes(examination));
    for (const [lineId, details] of ordered) {
      // A line that is already known keeps its examination with its id and time, so saving a sheet
      // again creates no duplicates.
      const isKnown = before.some(({ outpatientFormItemId }) => outpatientFormItemId === lineId);
      // The hour until the report counts from the end of the visit: if it ended at 10:00, the
      // report is out at 11:00.
      if (!isKnown) this.request(order!, { ...details, outpatientFormItemId: lineId, created: diagnosed! });
    }
  }
}
