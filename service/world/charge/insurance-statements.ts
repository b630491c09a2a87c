/*
 * Builds example statements once, in the constructor, and afterwards only filters them by clinic.
 * Each insurance is paired with each kind of visit, and figures are derived by formula for the
 * months before the current one, newest first. The clock is read only at construction, so the
 * months don't move on later.
 */
import { addMonths, format, startOfMonth } from "date-fns";
import { SettlementStatus } from "../../../src/statistics/settlement/data/settlement-codes";
import { product, total } from "../../money";
import { exampleClinics } from "../people/example-people";
import type { World } from "../world";

/** The amount that an insurance owes a clinic for one kind of visit in a month. */
export interface InsuranceStatement {
  id: string;
  clinicId: string;
  clinicName: string;
  /** the first day of the month */
  month: Date;
  insuranceName: string;
  visitKindName: string;
  status: SettlementStatus;
  visitCount: number;
  totalAmount: number;
  fundAmount: number;
  accountAmount: number;
  cashAmount: number;
}

const insurances = ["市职工医保", "市居民医保", "省直医保", "异地医保"];
const visitKinds = ["普通门诊", "门诊慢特病", "中医治疗"];
const monthsInsured = 8;

/** The insurances' monthly statements. Only the lakeside clinic has some, and the latest ones aren't all paid. */
export class InsuranceStatements {
  readonly all: InsuranceStatement[] = [];

  constructor(world: World) {
    const { clinicId, name: clinicName } = exampleClinics.lakeside;
    const kinds = insurances.flatMap((insuranceName) =>
      visitKinds.map((visitKindName) => ({ insuranceName, visitKindName })),
    );
    for (let back = 1; back <= monthsInsured; back++) {
      const month = addMonths(startOfMonth(world.now()), -back);
      // Each step back drops one more pair from the end: 12 remain for last month, 5 for the
      // eighth month back. A pair keeps its index and so its number in the id.
      for (const [index, kind] of kinds.slice(0, kinds.length + 1 - back).entries()) {
        // Last month the first pair has 91 visits and the second 46, from 45.5 rounded up.
        const visitCount = Math.ceil((96 - back * 5) / (index + 1));
        const totalAmount = product(visitCount, 86.4 + (index % 3) * 23.5);
        const fundAmount = product(totalAmount, 0.6);
        const accountAmount = product(totalAmount, 0.25);
        // Cash is the remainder, so that the three parts add up to the total despite rounding.
        this.all.push({
          id: `QS${format(month, "yyyyMM")}${String(index + 1).padStart(3, "0")}`,
          clinicId,
          clinicName,
          month,
          ...kind,
          visitCount,
          totalAmount,
          fundAmount,
          accountAmount,
          cashAmount: total([totalAmount, -fundAmount, -accountAmount]),
          status: back === 1 && index >= 3 ? SettlementStatus.waiting : SettlementStatus.settled,
        });
      }
    }
  }

  of(clinicId: string): InsuranceStatement[] {
    return this.all.filter((statement) => statement.clinicId === clinicId);
  }
}
