import type { GoodsInfo } from "@/data/goods/goods-info";
import { multiply, splitPieces, toPieces } from "@/data/goods/quantities";
import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { Freq } from "@/data/medicine/usage-records";

/** The frequency with this code. */
export function frequencyOf(code: string | undefined): Freq {
  const known = WesternMedicineConfigProvider.getConfig().freq.find(({ en }) => en === code);
  return known ? { ...known } : { en: code };
}

/** How many times something is taken or done in a number of days; undefined if the usage is incomplete. */
export function takes(freq: Freq | undefined, days: number | undefined): number | undefined {
  if (!freq?.time) return undefined;
  if (freq.hMultiple === 0) return freq.time;
  if (!days || !freq.hMultiple) return undefined;
  return wholeUnits(multiply(days, 24, freq.time), freq.hMultiple);
}

/** The number of packages or pieces needed for a quantity; an opened one counts as a whole. */
function wholeUnits(quantity: number, size: number): number {
  const { packageCount, pieceCount } = splitPieces(quantity, size);
  return packageCount + (pieceCount > 0 ? 1 : 0);
}

function piecesOf(goods: GoodsInfo, dose: number, doseUnit: string): number | undefined {
  const { packageUnit, pieceUnit, pieceNum, medicineDosageUnit, medicineDosageNum } = goods;
  const { componentContentUnit, componentContentNum } = goods;
  if (doseUnit === pieceUnit) return wholeUnits(dose, 1);
  if (doseUnit === medicineDosageUnit && medicineDosageNum) return wholeUnits(dose, medicineDosageNum);
  if (doseUnit === componentContentUnit && componentContentNum) return wholeUnits(dose, componentContentNum);
  return doseUnit === packageUnit ? wholeUnits(toPieces(dose, 0, pieceNum || 1), 1) : undefined;
}

/** Whether a new piece is opened for each use: for injections and infusions, whose remainder can't be kept. */
function isOpenedForEachTake(usage: string | undefined): boolean {
  const type = WesternMedicineConfigProvider.getConfig().usage.find(({ name }) => name === usage)?.type;
  return type === 1 || type === 2;
}

export interface Course {
  usage?: string;
  /** for one intake */
  dosage?: number;
  dosageUnit?: string;
  freq?: Freq;
  days?: number;
  /** the unit in which it is dispensed */
  unit?: string;
}

/** The quantity of a medicine needed for all days. Undefined if the usage is incomplete or can't be measured ("适量"). */
export function amountOfCourse(goods: GoodsInfo, course: Course): number | undefined {
  const { usage, dosage, dosageUnit, unit } = course;
  const times = takes(course.freq, course.days);
  if (!dosage || !dosageUnit || !unit || !times) return undefined;
  const [atOnce, afterwards] = isOpenedForEachTake(usage) ? [1, times] : [times, 1];
  const opened = piecesOf(goods, multiply(dosage, atOnce), dosageUnit);
  if (opened === undefined) return undefined;
  const pieces = opened * afterwards;
  if (unit === goods.pieceUnit) return pieces;
  return unit === goods.packageUnit ? wholeUnits(pieces, goods.pieceNum || 1) : undefined;
}
