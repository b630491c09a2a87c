import type { GoodsInfo } from "@/data/goods/goods-info";
import { multiply, splitPieces, toPieces } from "@/data/goods/quantities";
import { WesternMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { Freq } from "@/data/medicine/usage-records";

/** The frequency that a line stores as its code. */
export function frequencyOf(code: string | undefined): Freq {
  const known = WesternMedicineConfigProvider.getConfig().freq.find(({ en }) => en === code);
  return known ? { ...known } : { en: code };
}

/** How often something is taken or done during a course; nothing while that is open. */
export function takes(freq: Freq | undefined, days: number | undefined): number | undefined {
  if (!freq?.time) return undefined;
  if (freq.hMultiple === 0) return freq.time;
  if (!days || !freq.hMultiple) return undefined;
  return wholeUnits(multiply(days, 24, freq.time), freq.hMultiple);
}

/** As many as hold the whole quantity: an opened one counts. */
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

/** What a nurse injects or lets run in comes from newly opened pieces each time: the rest isn't kept. */
function isOpenedForEachTake(usage: string | undefined): boolean {
  const type = WesternMedicineConfigProvider.getConfig().usage.find(({ name }) => name === usage)?.type;
  return type === 1 || type === 2;
}

export interface Course {
  usage?: string;
  /** for one take */
  dosage?: number;
  dosageUnit?: string;
  freq?: Freq;
  days?: number;
  /** in which the medicine is handed out */
  unit?: string;
}

/** How much a course of a medicine takes. Nothing when a part of it is open, or is not measured ("适量"). */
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
