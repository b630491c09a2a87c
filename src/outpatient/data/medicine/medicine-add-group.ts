import { KivMap } from "@/base-ui/utils/collections";
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { ExternalPRUsageTypeEnum, TieFuUsageSubTypeEnum } from "@/data/medicine/external-treatment";
import type { PrescriptionFormItem } from "../prescription/prescription-form-item";
import type { VendorInfo } from "../prescription/prescription-forms";
import { type ChinesePrescriptionUsage, InfusionPrescriptionUsage } from "../prescription/prescription-usage";
import { MedicineUsage } from "./medicine-usage";

/** Goods that belong together in an editor: an infusion, a herbal prescription, or all ungrouped lines. */
export class MedicineAddGroup {
  /** `maxGroupId` for ungrouped lines */
  groupId?: number;
  selectedMedicines: GoodsInfo[] = [];
  inputUsages = new KivMap<GoodsInfo, MedicineUsage>();
  infusionPrescriptionUsage?: InfusionPrescriptionUsage;
  chinesePrescriptionUsage?: ChinesePrescriptionUsage;
  /** set for an outside pharmacy */
  vendor?: VendorInfo;
  /** set for an external treatment */
  usageType?: number;
  usageSubType?: number;
  specification?: string;

  /** whether it is a plaster freshly made from herbs */
  get isSelfPrepared(): boolean {
    return this.usageType === ExternalPRUsageTypeEnum.tieFu && this.usageSubType === TieFuUsageSubTypeEnum.xianPeiTie;
  }

  /**
   * Groups a form's lines, in the order in which groups first appear. The goods are copied, so that the editor can
   * change them.
   */
  static fromFormItems(items: readonly PrescriptionFormItem[] = []): MedicineAddGroup[] {
    const groups = new Map<number, MedicineAddGroup>();
    for (const item of items) {
      if (!item.goodsInfo) continue;
      const goods = JsonMapper.deserialize(GoodsInfo, { ...item.goodsInfo, ...contentsOf(item) });
      // needed to find the line again when the editor returns its result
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

/**
 * The parts of a line that its goods must contain for the editor: contents of a package deal, request for an operation.
 */
function contentsOf({ goodsInfo, children, composeChildren, surgeryDetail }: PrescriptionFormItem) {
  return {
    children: children ?? goodsInfo?.children,
    composeChildren: composeChildren ?? goodsInfo?.composeChildren,
    surgeryDetail: surgeryDetail ?? goodsInfo?.surgeryDetail,
  };
}
