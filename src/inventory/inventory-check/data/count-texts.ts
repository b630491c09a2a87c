import { splitPieces } from "@/data/goods/quantities";

/** What a goods is counted in. */
export interface CountUnits {
  packageUnit?: string | undefined;
  pieceUnit?: string | undefined;
  pieceNum?: number | undefined;
  /** counted in pieces only */
  isChineseMedicine?: boolean | undefined;
}

type Count = number | undefined;

const part = (count: Count, unit = "") => (count ? `${count}${unit}` : "");
const toFourDecimals = (count: number) => Number(count.toFixed(4)) + 0;

/** Which of the two numbers a count of the goods has. */
export function countFields({ packageUnit, pieceUnit, isChineseMedicine }: CountUnits = {}) {
  const packages = !isChineseMedicine && !!packageUnit;
  return { packages, pieces: !packages || (!!pieceUnit && pieceUnit !== packageUnit) };
}

/** 2盒3片, and 0盒0片 for nothing. */
export function stockText(packageCount: Count, pieceCount: Count, units: CountUnits = {}): string {
  const { packageUnit, pieceUnit = "" } = units;
  const { packages, pieces } = countFields(units);
  const nothing = `${packages ? `0${packageUnit}` : ""}${pieces ? `0${pieceUnit}` : ""}`;
  return part(packageCount, packageUnit) + part(pieceCount, pieceUnit) || nothing;
}

/** Both parts have the sign of the change. */
export function splitChange(pieces: number, { pieceNum, isChineseMedicine }: CountUnits = {}) {
  const { packageCount, pieceCount } = isChineseMedicine
    ? { packageCount: 0, pieceCount: pieces }
    : splitPieces(pieces, pieceNum);
  return { packageCountChange: packageCount, pieceCountChange: toFourDecimals(pieceCount) };
}

/** +1盒3片, -2.35g, 0盒 */
export function changeText(pieces: number, units: CountUnits = {}): string {
  const { packageUnit, pieceUnit = "" } = units;
  const { packageCountChange, pieceCountChange } = splitChange(Math.abs(pieces), units);
  const amount = part(packageCountChange, packageUnit || pieceUnit) + part(pieceCountChange, pieceUnit);
  if (!amount) return `0${countFields(units).packages ? packageUnit : pieceUnit}`;
  return `${pieces > 0 ? "+" : "-"}${amount}`;
}
