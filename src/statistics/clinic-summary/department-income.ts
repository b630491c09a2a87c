import { type NamedAmount, undeterminedDepartment } from "../data/revenue-records";
import { sumOf } from "../data/shares";

const rowsInCard = 5;

/** What no department has earned comes last, under one name. */
function named(departments: readonly NamedAmount[]): NamedAmount[] {
  const nameless = departments.filter(({ name }) => !name);
  const undetermined = nameless.length > 0 ? [{ name: undeterminedDepartment, value: sumOf(nameless) }] : [];
  return [...departments.filter(({ name }) => name), ...undetermined];
}

/** The card shows the first departments that have earned anything, the panel behind it all. */
export function departmentIncome(departments: readonly NamedAmount[]) {
  const earning = named(departments.filter(({ value }) => value));
  return {
    totalFee: sumOf(departments),
    inCard: earning.slice(0, rowsInCard),
    isShowMore: earning.length > rowsInCard,
    all: named(departments),
  };
}
