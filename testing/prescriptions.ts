import { goodsId } from "@service/world/goods/example-goods";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { ExternalPRUsageTypeEnum } from "@/data/medicine/external-treatment";

/** One form of every kind, as the editors write them. */
export const prescriptions = {
  prescriptionWesternForms: [
    {
      keyId: "western",
      prescriptionFormItems: [
        {
          keyId: "w1",
          goodsId: goodsId("ibuprofen"),
          displayName: "布洛芬缓释胶囊",
          usage: "口服",
          freq: "bid",
          dosage: "0.3",
          dosageUnit: "g",
          days: 5,
          unit: "粒",
          unitCount: 10,
        },
        { keyId: "w2", goodsId: goodsId("isatis"), unit: "包", unitCount: 1, specialRequirement: "【自备】" },
      ],
    },
  ],
  prescriptionInfusionForms: [
    {
      keyId: "infusion",
      prescriptionFormItems: [
        { keyId: "i1", goodsId: goodsId("saline"), groupId: 1, usage: "静脉滴注", ivgtt: 60, unit: "瓶", unitCount: 3 },
        { keyId: "i2", goodsId: goodsId("ceftriaxone"), groupId: 1, ast: 1, unit: "支", unitCount: 6 },
      ],
    },
  ],
  prescriptionChineseForms: [
    {
      keyId: "herbal",
      specification: "中药饮片",
      doseCount: 7,
      usage: "煎服",
      usageDays: "约服7天",
      prescriptionFormItems: [
        { keyId: "c1", goodsId: goodsId("astragalus"), unit: "g", unitCount: 15 },
        { keyId: "c2", goodsId: goodsId("liquorice"), unit: "g", unitCount: 6, specialRequirement: "先煎" },
      ],
    },
  ],
  prescriptionExternalForms: [
    {
      keyId: "external",
      usageType: ExternalPRUsageTypeEnum.zhenCi,
      prescriptionFormItems: [
        {
          keyId: "e1",
          goodsId: goodsId("acupuncture"),
          unit: "次",
          unitCount: 2,
          dosage: "2",
          acupoints: [{ name: "合谷", position: "双", type: 1 }],
        },
      ],
    },
  ],
  productForms: [
    {
      keyId: "products",
      sourceFormType: ChargeSourceFormType.examination,
      productFormItems: [{ keyId: "p1", goodsId: goodsId("bloodCount"), unit: "次", unitCount: 1, remark: "空腹" }],
    },
  ],
};
