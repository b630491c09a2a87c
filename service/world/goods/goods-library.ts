/*
 * Lists the known goods and derives the insurance's catalogue from them. Medicines on the market
 * come first, then the stocked examples, once each and regardless of chain. Both lists are
 * calculated when the module loads, so goods saved later don't appear. Generated codes depend on
 * the position, so another market medicine shifts those after it.
 */
import { GoodsSubType, GoodsType } from "../../../src/data/goods/goods-types";
import type { GoodsSearchDomainMedicineCreateListItem } from "../../../src/inventory/inventory-goods/archive/data/inventory-goods-bean";
import type { Json } from "../../http";
import { marketMedicines } from "../clinic/dictionaries";
import { type ExampleGoods, exampleGoods } from "./example-goods";
import { isStocked, kindOf, nameOf } from "./goods";

const western = { type: GoodsType.medicine, subType: GoodsSubType.medicineWestern };

/**
 * `kindOf` has to come before the filter, because examples only have a `typeId` and `isStocked`
 * reads `type`.
 */
const inClinics: Json[] = Object.values<ExampleGoods>(exampleGoods)
  .map((example) => ({ ...example, ...kindOf(example), dispSpec: example.displaySpec ?? example.materialSpec }))
  .filter(isStocked);

const onTheMarket: GoodsSearchDomainMedicineCreateListItem[] = [
  ...marketMedicines.map((medicine) => ({
    ...western,
    medicineCadn: medicine.medicineCadn,
    manufacturer: medicine.medicineManufacturer,
    medicineNmpn: medicine.medicineApprovedCode,
    dispSpec: medicine.medicineSpec,
  })),
  { ...western, medicineCadn: "氯雷他定片", name: "敏舒", manufacturer: "青山制药", dispSpec: "10mg*12片/盒" },
  {
    ...western,
    medicineCadn: "磷酸奥司他韦胶囊",
    name: "感清",
    manufacturer: "柳荫药业有限公司",
    dispSpec: "75mg*10粒/盒",
  },
];

/** All known goods, whether or not a clinic has them. */
export const goodsLibrary: GoodsSearchDomainMedicineCreateListItem[] = [...onTheMarket, ...inClinics];

/** Additional conditions of the insurance, by the medicine's name. */
const terms: Record<string, Json> = {
  头孢克肟分散片: { priceLimit: 32, restriction: "限有明确药敏试验证据或重症感染的患者" },
  氯雷他定片: { priceLimit: 18.5, medicalFeeGrade: 1 },
  磷酸奥司他韦胶囊: { covidDictFlag: 1, restriction: "限重症流感高危人群及重症患者" },
};

/** The national insurance's catalogue. It contains the codes of the example goods. */
export const insuranceCodes: Json[] = goodsLibrary
  .filter(({ type, subType }) => type === GoodsType.medicine || subType === GoodsSubType.materialMedical)
  .map((goods: Json, index) => {
    const serial = String(index + 1).padStart(3, "0");
    // Codes of the examples win, so amoxicillin keeps YB0001. The others begin with YB1, which
    // keeps them apart: the twelfth entry without a code of its own gets YB1012.
    const shebaoCode = goods.shebao?.nationalCode ?? `YB1${serial}`;
    // `terms` is spread last and so replaces defaults: every 氯雷他定片 gets grade 1 instead of 2,
    // whoever makes it.
    return {
      shebaoCode,
      shebaoCodeId: `code-${shebaoCode}`,
      goodsType: goods.type,
      goodsSubType: goods.subType,
      medicineCadn: nameOf(goods),
      manufacturer: goods.manufacturer,
      spec: goods.dispSpec ?? goods.cMSpec,
      approvalCode: goods.medicineNmpn ?? `国药准字H00001${serial}`,
      standardCode: `86900000000${serial}`,
      medicalFeeGrade: goods.shebao?.medicalFeeGrade ?? 2,
      ...terms[nameOf(goods)],
    };
  });
