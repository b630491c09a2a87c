import { GoodsSubType, GoodsType, GoodsTypeId } from "./goods-types";

/** What kind of goods it is, by the service's classification. */
export class GoodsKind {
  type?: GoodsType;
  subType?: GoodsSubType;
  /** the form of herbal medicine: "中药饮片" or "中药颗粒" */
  cMSpec?: string;
  typeId?: GoodsTypeId;
  /** 1: packages may be opened and sold by the piece */
  dismounting?: number;

  get canDismounting(): boolean {
    return this.dismounting === 1;
  }

  get isWesternMedicine(): boolean {
    return this.isOf(GoodsType.medicine, GoodsSubType.medicineWestern);
  }
  /** Chinese patent medicine */
  get isChineseWesternMedicine(): boolean {
    return this.isOf(GoodsType.medicine, GoodsSubType.medicineChinesePatent);
  }
  get isMedicineWestAndChinesePatent(): boolean {
    return this.isWesternMedicine || this.isChineseWesternMedicine;
  }
  /** Herbal medicine, as pieces or granules. It is counted and sold only in its piece unit. */
  get isChineseMedicine(): boolean {
    return this.isOf(GoodsType.medicine, GoodsSubType.medicineChinese);
  }
  get isMedicineChinesePiece(): boolean {
    return this.knownTypeId === GoodsTypeId.medicineChinesePiece;
  }
  get isMedicineChineseGranule(): boolean {
    return this.knownTypeId === GoodsTypeId.medicineChineseGranule;
  }
  get isMedicineChineseNonFormula(): boolean {
    return this.isOf(GoodsType.medicine, GoodsSubType.medicineChineseNonFormula);
  }

  get isMaterial(): boolean {
    return this.type === GoodsType.material;
  }
  get isMedicalMaterial(): boolean {
    return this.isOf(GoodsType.material, GoodsSubType.materialMedical);
  }
  get isMaterialLogistics(): boolean {
    return this.isOf(GoodsType.material, GoodsSubType.materialLogistics);
  }
  get isMaterialFixedAssets(): boolean {
    return this.isOf(GoodsType.material, GoodsSubType.materialFixedAssets);
  }
  get isMaterialDisinfectant(): boolean {
    return this.isOf(GoodsType.material, GoodsSubType.materialDisinfectant);
  }

  get isGoods(): boolean {
    return this.type === GoodsType.goods;
  }
  get isGoodsHomemade(): boolean {
    return this.isOf(GoodsType.goods, GoodsSubType.goodsHomemade);
  }
  get isHealthMedicine(): boolean {
    return this.isOf(GoodsType.goods, GoodsSubType.goodsHealthMedicine);
  }
  get isHealthGood(): boolean {
    return this.isOf(GoodsType.goods, GoodsSubType.goodsHealthFood);
  }
  get isOtherGood(): boolean {
    return this.isOf(GoodsType.goods, GoodsSubType.goodsOther);
  }
  get isGlasses(): boolean {
    return this.type === GoodsType.glasses;
  }

  get isTreatment(): boolean {
    return this.isOf(GoodsType.treatment, GoodsSubType.treatment);
  }
  get isPhysiotherapy(): boolean {
    return this.isOf(GoodsType.treatment, GoodsSubType.treatmentPhysiotherapy);
  }
  get isTreatmentOther(): boolean {
    return this.isOf(GoodsType.treatment, GoodsSubType.treatmentOther);
  }
  /** a laboratory test (检验), which is also assumed if the sub-type is missing */
  get isExamination(): boolean {
    return this.type === GoodsType.examination && !this.isExaminationTest;
  }
  /** an examination (检查) */
  get isExaminationTest(): boolean {
    return this.isOf(GoodsType.examination, GoodsSubType.examinationTest);
  }
  get isPackage(): boolean {
    return this.type === GoodsType.package;
  }
  get isNurseFee(): boolean {
    return this.type === GoodsType.nurseProduct;
  }
  get isSurgery(): boolean {
    return this.type === GoodsType.surgery;
  }
  get isOtherFee(): boolean {
    return this.type === GoodsType.otherGoods49;
  }

  /** The type id; worked out from type and sub-type for lines of older sheets, which lack it. */
  private get knownTypeId(): GoodsTypeId | undefined {
    return this.typeId ?? GoodsType.GoodsTypeAndSubType2TypeId(this);
  }

  private isOf(type: GoodsType, subType: GoodsSubType): boolean {
    return this.type === type && this.subType === subType;
  }
}
