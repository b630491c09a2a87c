import { GoodsTypeId, PharmacyType } from "../../../src/data/goods/goods-types";
import { exampleClinics } from "../people/example-people";

export interface Pharmacy {
  /** the number by which stock, prescriptions and orders name it */
  no: number;
  name: string;
  /** normal: a room of the clinic's own; virtual: goods are received there for somebody else to prepare */
  type: PharmacyType.normal | PharmacyType.virtual;
  status: 1;
  enableDispense: 1;
  enableDepartmentOut: 1;
  /** everybody with inventory rights belongs to it */
  defaultMember: 1;
  /** 1: somebody checks each prescription there, and once more what was put together for it */
  externalPharmacyConfig: { chargeDisableAutoDispense: 0; forceOpenAuditAndCompound: 0 | 1 };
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
const herbRoom = pharmacy(1, "中药房", 1);
const materialRoom = pharmacy(1, "总部物资库");

/** The goods types that a pharmacy alone keeps. A clinic's first one keeps all others. */
const ownTypes = new Map<Pharmacy, number[]>([
  [herbRoom, [medicineChinesePiece, medicineChineseGranule]],
  [materialRoom, [materialMedical, materialDisinfectant]],
]);

/** A clinic's pharmacies: one, except in the example clinic that keeps its herbs apart, and at its head office. */
export class Pharmacies {
  private readonly single = [pharmacy(0, "药房")];
  private readonly several: Record<string, Pharmacy[]> = {
    [exampleClinics.lakeside.clinicId]: [pharmacy(0, "西药房"), herbRoom],
    [exampleClinics.headOffice.clinicId]: [pharmacy(0, "总部药库"), materialRoom],
  };
  private readonly virtual: Pharmacy = { ...pharmacy(20, "代煎中心"), type: PharmacyType.virtual };

  /** Its own rooms. */
  of(clinicId: string): Pharmacy[] {
    return this.several[clinicId] ?? this.single;
  }

  /** Wherever its stock may lie. */
  stockedBy(clinicId: string): Pharmacy[] {
    return clinicId === exampleClinics.lakeside.clinicId ? [...this.of(clinicId), this.virtual] : this.of(clinicId);
  }

  /** Drugstores that hand out what a clinic prescribes. They are played: they have enough of everything. */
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
    return ownTypes.get(pharmacy) ?? [];
  }
}
