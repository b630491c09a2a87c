import { type NamedAmount, undeterminedDepartment } from "../data/revenue-records";
import { sumOf } from "../data/shares";

const rowsInCard = 5;

/** Combines income without a department into one entry at the end. */
function named(departments: readonly NamedAmount[]): NamedAmount[] {
  const nameless = departments.filter(({ name }) => !name);
  const undetermined = nameless.length > 0 ? [{ name: undeterminedDepartment, value: sumOf(nameless) }] : [];
  return [...departments.filter(({ name }) => name), ...undetermined];
}

/** The card only shows the first departments with income; the panel behind it shows all. */
export function departmentIncome(departments: readonly NamedAmount[]) {
  const earning = named(departments.filter(({ value }) => value));
  return {
    totalFee: sumOf(departments),
    inCard: earning.slice(0, rowsInCard),
    isShowMore: earning.length > rowsInCard,
    all: named(departments),
  };
}
