import type { ReactNode } from "react";
import { StatusTag } from "@/base-ui/views/status-mark";
import { userCenter } from "@/user-center/user-center";

interface Props {
  pharmacyNo: number | undefined;
  /** the pharmacy from which such a medicine usually comes */
  defaultPharmacyNo: number | undefined;
  /** in place of the pharmacy's name */
  text?: string | undefined;
}

/** Names the pharmacy of a medicine that doesn't come from the usual one. */
export function PharmacyTagView({ pharmacyNo, defaultPharmacyNo, text }: Props): ReactNode {
  const pharmacies = userCenter.inventoryClinicConfig?.pharmacyList ?? [];
  const isUsual = pharmacyNo === undefined || pharmacyNo === defaultPharmacyNo;
  const name = text ?? (isUsual ? undefined : pharmacies.find(({ no }) => no === pharmacyNo)?.name);
  return name ? <StatusTag text={name} /> : null;
}
