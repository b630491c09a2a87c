import { newId } from "../ids";
import { withPinyin } from "../pinyin";
import type { PatientOrder } from "./patient-orders";
import type { World } from "./world";

export interface Examination {
  id: string;
  order: PatientOrder;
  name: string;
  namePy: string;
  namePyFirst: string;
  /** the line of the consultation sheet; nothing when it was sold without a consultation */
  outpatientFormItemId?: string | undefined;
  created: Date;
}

/** Laboratory tests and examinations of all visits. */
export class Examinations {
  private readonly examinations: Examination[] = [];

  constructor(private readonly world: World) {}

  request(order: PatientOrder, name: string, outpatientFormItemId?: string): Examination {
    const examination = withPinyin({ id: newId(), order, name, outpatientFormItemId, created: this.world.now() });
    this.examinations.push(examination);
    return examination;
  }

  of(order: PatientOrder): Examination[] {
    return this.examinations.filter((examination) => examination.order === order);
  }
}
