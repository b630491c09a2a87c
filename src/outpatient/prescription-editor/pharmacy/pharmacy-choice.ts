import type { AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import type { ChineseGoodType, ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import type { MedicineAddType } from "../../data/outpatient-constants";

/** A prescription for which a pharmacy is chosen, with the choice until now. */
export interface SelectAirPharmacy {
  prescriptForms?: PrescriptionFormItem[] | undefined;
  medicineType?: MedicineAddType | undefined;
  doseCount?: number | undefined;
  goodsTypeId?: ChineseGoodType | undefined;
  pharmacyType?: PharmacyType | undefined;
  pharmacyNo?: number | undefined;
  /** a `UsageScopeId` */
  usageScopeId?: string | undefined;
  /** a `MedicineScopeId` */
  medicineStateScopeId?: string | undefined;
  vendorId?: string | undefined;
  vendorName?: string | undefined;
  /** with `vendorId` it names one offer */
  vendorUsageScopeId?: string | undefined;
}

export interface AirPharmacyDetail {
  /** The lines as that pharmacy supplies them. One that it doesn't have is without goods. */
  prescriptForms?: PrescriptionFormItem[] | undefined;
  pharmacyType?: PharmacyType | undefined;
  pharmacyNo?: number | undefined;
  usageScopeId?: string | undefined;
  usageScopeName?: string | undefined;
  medicineStateScopeId?: string | undefined;
  /** pieces or granules */
  prescriptFormType?: ChineseMedicineSpecType | undefined;
  /** an outside pharmacy */
  vendor?: AirPharmacyVendor | undefined;
  /** one of the clinic's own, or a partner's */
  multiplePharmacyInfo?: PharmacyListItem | undefined;
}
