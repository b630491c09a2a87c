import { GoodsTypeId, PharmacyType } from "../../../src/data/goods/goods-types";
import { exampleClinics } from "../people/example-people";

export interface Pharmacy {
  /** the number that stock, prescriptions and orders refer to */
  no: number;
  name: string;
  /** normal: a room of the clinic; virtual: its goods are received here but prepared by somebody else */
  type: PharmacyType.normal | PharmacyType.virtual;
  status: 1;
  enableDispense: 1;
  enableDepartmentOut: 1;
  /** everybody with inventory rights belongs to it */
  defaultMember: 1;
  externalPharmacyConfig: {
    /** 1: cashiers can't hand out with the payment */
    chargeDisableAutoDispense: 0 | 1;
    /** 1: a second person checks each prescription, and later the prepared medicine */
    forceOpenAuditAndCompound: 0 | 1;
  };
}

const pharmacy = (no: number, name: string, forceOpenAuditAndCompound: 0 | 1 = 0): Pharmacy => ({
  no,
  name,
  type: PharmacyType.normal,
  status: 1,
  enableDispense: 1,
  enableDepartmentOut: 1,
  defaultMember: 1,
  externalPharmacyConfig: { chargeDisableAutoDispense: 0, forceOpenAuditAndCompound },
});

const { medicineChinesePiece, medicineChineseGranule, materialMedical, materialDisinfectant } = GoodsTypeId;

/**
 * The clinics' pharmacies. Most clinics have one; one example clinic keeps herbs separately, and the head office has
 * several too.
 */
export class Pharmacies {
  private readonly herbRoom = pharmacy(1, "中药房", 1);
  private readonly materialRoom = pharmacy(1, "总部物资库");
  /** The types of goods that only this pharmacy keeps. All other types are in the clinic's first pharmacy. */
  private readonly ownTypes = new Map<Pharmacy, number[]>([
    [this.herbRoom, [medicineChinesePiece, medicineChineseGranule]],
    [this.materialRoom, [materialMedical, materialDisinfectant]],
  ]);
  private readonly single = [pharmacy(0, "药房")];
  private readonly several: Record<string, Pharmacy[]> = {
    [exampleClinics.lakeside.clinicId]: [pharmacy(0, "西药房"), this.herbRoom],
    [exampleClinics.headOffice.clinicId]: [pharmacy(0, "总部药库"), this.materialRoom],
  };
  private readonly virtual: Pharmacy = { ...pharmacy(20, "代煎中心"), type: PharmacyType.virtual };

  /** The clinic's own pharmacies. */
  of(clinicId: string): Pharmacy[] {
    return this.several[clinicId] ?? this.single;
  }

  /** All pharmacies in which the clinic can have stock, including virtual ones. */
  stockedBy(clinicId: string): Pharmacy[] {
    return clinicId === exampleClinics.lakeside.clinicId ? [...this.of(clinicId), this.virtual] : this.of(clinicId);
  }

  /** Drugstores that hand out a clinic's prescriptions. They are simulated and have enough of everything. */
  partnersOf(clinicId: string) {
    const partner = { no: 10, name: "桂花巷药店", type: PharmacyType.coClinic, status: 1 };
    return clinicId === exampleClinics.single.clinicId ? [partner] : [];
  }

  partner(clinicId: string, pharmacyNo: number | undefined) {
    return this.partnersOf(clinicId).find(({ no }) => no === pharmacyNo);
  }

  /** The pharmacy that keeps goods of a type. */
  homeOf(clinicId: string, typeId: number): Pharmacy {
    const pharmacies = this.of(clinicId);
    return pharmacies.find((one) => this.ownTypesOf(one).includes(typeId)) ?? pharmacies[0]!;
  }

  ownTypesOf(pharmacy: Pharmacy): number[] {
    return this.ownTypes.get(pharmacy) ?? [];
  }
}
