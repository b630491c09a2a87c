/*
 * Turns a visit's prescriptions and products into picks that can be added to a sale. The different
 * kinds of forms are first brought into one shape, then all their goods are looked up in a single
 * search, and finally each form becomes one pick, in the same order. Only herbal formulas bring a
 * dose count and a usage; the others count as one dose. Lines without goods on sale leave just
 * their name, for the caller to report.
 */
import { GoodsAgent } from "@/data/goods/goods-agent";
import { add } from "@/data/goods/quantities";
import { HerbMeasure, typedForSale } from "@/data/medicine/herb-amount";
import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { DirectChargeMedicineAddInfo, DirectChargeUsage } from "../data/picked-goods";
import type { ChargeUsageInfo } from "../data/usage-info";
import { herbalUsageOf } from "./edit-herbs";

export interface CopiedPrescriptions {
  /** one for each prescription */
  picks: { medicines: DirectChargeMedicineAddInfo; usageInfo?: ChargeUsageInfo | undefined }[];
  /** the names of what the clinic no longer sells */
  gone: string[];
}

/** Converts a visit's prescriptions to the clinic's current goods. Former and bargained prices aren't copied. */
export async function copyPrescriptions(visit: OutpatientInvoiceDetail): Promise<CopiedPrescriptions> {
  const { prescriptionWesternForms = [], prescriptionInfusionForms = [], prescriptionExternalForms = [] } = visit;
  const { prescriptionChineseForms = [], productForms = [] } = visit;
  const forms: {
    lines?: PrescriptionFormItem[] | undefined;
    doses?: number | undefined;
    usageInfo?: ChargeUsageInfo;
  }[] = [
    ...[...prescriptionWesternForms, ...prescriptionInfusionForms, ...prescriptionExternalForms].map((form) => ({
      lines: form.prescriptionFormItems,
    })),
    ...prescriptionChineseForms.map((form) => ({
      lines: form.prescriptionFormItems,
      doses: form.doseCount,
      usageInfo: herbalUsageOf(form),
    })),
    ...productForms.map((form) => ({ lines: form.productFormItems })),
  ];
  // A line with neither id adds nothing to the search, because flatMap drops the empty list.
  const goodsIds = forms.flatMap(({ lines = [] }) => lines.flatMap((line) => idOf(line) ?? []));
  const known = goodsIds.length > 0 ? await GoodsAgent.searchGoodsByIds({ goodsIds }) : [];
  const gone: string[] = [];
  const picks = forms.map(({ lines = [], doses = 1, usageInfo }) => {
    const picked = Object.assign(new DirectChargeMedicineAddInfo(), { dosageCount: doses, measure: HerbMeasure.herb });
    // What the patient provides himself is passed over silently: it is neither picked nor named in
    // `gone`.
    for (const line of lines.filter(({ isSelfProvided }) => !isSelfProvided)) {
      const goods = known.find(({ id, disableSell }) => id === idOf(line) && disableSell !== 1);
      if (!goods) {
        gone.push(line.displayName ?? "");
        continue;
      }
      // the same solvent may be in several groups of an infusion
      const before = picked.usageOf(goods);
      const { unitCount, eqUnitCount, eqCoefficient } = line;
      const amount = typedForSale({ goodsInfo: goods, unitCount, eqUnitCount, eqCoefficient });
      // Counts add up only in the same unit: 1 bottle in one group and 2 bottles in the next give
      // 3. Without an earlier usage the sum starts from 0.
      const count = add(amount, before?.unit === line.unit ? before?.count : 0);
      picked.put(goods, new DirectChargeUsage(line.unit, count));
    }
    return { medicines: picked, usageInfo };
  });
  return { picks, gone };
}

const idOf = ({ goodsId, productId }: PrescriptionFormItem): string | undefined => goodsId ?? productId;
