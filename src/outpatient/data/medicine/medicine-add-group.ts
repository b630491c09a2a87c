import { KivMap } from "@/base-ui/utils/collections";
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { ExternalPRUsageTypeEnum, TieFuUsageSubTypeEnum } from "@/data/medicine/external-treatment";
import type { PrescriptionFormItem } from "../prescription/prescription-form-item";
import type { VendorInfo } from "../prescription/prescription-forms";
import { type ChinesePrescriptionUsage, InfusionPrescriptionUsage } from "../prescription/prescription-usage";
import { MedicineUsage } from "./medicine-usage";

/** Goods that an editor treats together: one infusion, a herbal prescription, or the lines that belong to no group. */
export class MedicineAddGroup {
  /** `maxGroupId`: no group */
  groupId?: number;
  selectedMedicines: GoodsInfo[] = [];
  inputUsages = new KivMap<GoodsInfo, MedicineUsage>();
  infusionPrescriptionUsage?: InfusionPrescriptionUsage;
  chinesePrescriptionUsage?: ChinesePrescriptionUsage;
  /** the outside pharmacy */
  vendor?: VendorInfo;
  /** of an external treatment */
  usageType?: number;
  usageSubType?: number;
  specification?: string;

  /** a plaster that is freshly prepared from herbs */
  get isSelfPrepared(): boolean {
    return this.usageType === ExternalPRUsageTypeEnum.tieFu && this.usageSubType === TieFuUsageSubTypeEnum.xianPeiTie;
  }

  /** The groups of a form's lines, in the order of their first ones. The goods are the editor's own copies. */
  static fromFormItems(items: readonly PrescriptionFormItem[] = []): MedicineAddGroup[] {
    const groups = new Map<number, MedicineAddGroup>();
    for (const item of items) {
      if (!item.goodsInfo) continue;
      const goods = JsonMapper.deserialize(GoodsInfo, { ...item.goodsInfo, ...contentsOf(item) });
      // by which the editor's result finds the line again
      goods.keyId = item.keyId ?? goods.keyId;

      const groupId = item.groupId ?? maxGroupId;
      let group = groups.get(groupId);
      if (!group) {
        group = new MedicineAddGroup();
        group.groupId = groupId;
        group.infusionPrescriptionUsage = InfusionPrescriptionUsage.fromPrescriptionFormItem(item);
        groups.set(groupId, group);
      }
      group.selectedMedicines.push(goods);
      group.inputUsages.set(goods, MedicineUsage.fromPrescriptionFormItem(item));
    }
    return [...groups.values()];
  }
}

/** What a line holds for its goods: the parts of a package, the application for an operation. */
function contentsOf({ goodsInfo, children, composeChildren, surgeryDetail }: PrescriptionFormItem) {
  return {
    children: children ?? goodsInfo?.children,
    composeChildren: composeChildren ?? goodsInfo?.composeChildren,
    surgeryDetail: surgeryDetail ?? goodsInfo?.surgeryDetail,
  };
}
