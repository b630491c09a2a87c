import { PharmacyType } from "@/data/goods/goods-types";
import type { State } from "../bloc/editor-state";

/** `title`, or the name of the other pharmacy that dispenses the prescription. */
export function titleOf(title: string, state: State): string {
  const name = state.formDetail?.pharmacyName;
  if (state.pharmacyType === PharmacyType.normal || !name) return title;
  if (state.isWesternPrescription) return `成药-${name}`;
  return state.isInfusionPrescription ? `输注-${name}` : name;
}
