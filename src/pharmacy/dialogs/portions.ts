import { DispensingFormItemBatch } from "@/data/goods/goods-records";
import { canExist } from "@/data/goods/quantities";
import type { DispensingForm } from "../data/dispensing-form";
import type { DispensingFormItem } from "../data/dispensing-form-item";
import type { DispensingSheet } from "../data/dispensing-sheet";
import { formTypeDisplayName } from "../data/form-names";
import { formsWith, partsOf } from "../sheet/bloc/dispensing-choice";

interface Amount {
  /** in units; of herbs in doses */
  count: number;
  most: number;
  isChosen: boolean;
}

/** The chosen quantity of a line, or of a part of a package deal. */
export interface Portion extends Readonly<Amount> {
  readonly item: DispensingFormItem;
  readonly form: DispensingForm;
  /** Each herbal prescription has its own; all others of one kind have the same. */
  readonly title: string;
  readonly packageName: string | undefined;
}

/** All lines of a sheet that can be handed out or returned. */
export function portionsOf(
  sheet: DispensingSheet,
  amountOf: (item: DispensingFormItem, form: DispensingForm) => Amount,
): Portion[] {
  const titleOf = (form: DispensingForm) =>
    form.isChinesePrescription ? sheet.titleOf(form) : formTypeDisplayName(form.sourceFormType) || "商品";
  return (sheet.dispensingForms ?? [])
    .flatMap((form) =>
      (form.dispensingFormItems ?? []).flatMap((owner) =>
        partsOf(owner).map((item) => ({
          item,
          form,
          title: titleOf(form),
          packageName: item === owner ? undefined : owner.name,
          ...amountOf(item, form),
        })),
      ),
    )
    .filter(({ most }) => most > 0);
}

export interface PortionGroup {
  title: string;
  /** Whether the group is a herbal prescription, which has a number of doses. */
  isHerbs: boolean;
  portions: Portion[];
}

/** Groups the lines: each herbal prescription has its own group, all others are grouped by kind. */
export function groupsOf(portions: readonly Portion[]): PortionGroup[] {
  const groups = new Map<string, PortionGroup>();
  for (const portion of portions) {
    const { title, form } = portion;
    const group = groups.get(title) ?? { title, isHerbs: form.isChinesePrescription, portions: [] };
    group.portions.push(portion);
    groups.set(title, group);
  }
  return [...groups.values()];
}

/** Why the chosen lines can't be handed out or returned; undefined if they can. */
export function faultOf(chosen: readonly Portion[], doing: "退药" | "发药"): string | undefined {
  if (chosen.length === 0) return `请选择${doing}项目`;
  const empty = chosen.find(({ count }) => !(count > 0));
  if (empty) return `请输入${empty.form.isChinesePrescription ? "" : empty.item.displayName}${doing}数量`;
  const split = chosen.find(
    ({ form, item: { productInfo: goods, unit }, count, most }) =>
      !form.isChinesePrescription && !canExist(count, { goods, unit, held: most }),
  );
  return split && `${split.item.displayName}只能按最小单位的整数倍${doing}`;
}

/** The batch of goods whose stock is kept by batch. The quantity has to be set there too. */
function takeBatch(item: DispensingFormItem): DispensingFormItemBatch | undefined {
  const [batch, another] = item.dispensingFormItemBatches ?? [];
  if (item.productInfo?.lockBatchOps !== 1 || !batch || another) return undefined;
  item.__goodsBatchInfo ??= Object.assign(new DispensingFormItemBatch(), batch);
  return item.__goodsBatchInfo;
}

/**
 * Converts the chosen lines and quantities for the service. `sheet` must be the dialog's own copy, because it is
 * changed.
 */
export function formsOf(
  sheet: DispensingSheet,
  chosen: readonly Portion[],
  countKey: "count__" | "unitCount",
): DispensingForm[] {
  const doses = new Map<DispensingForm, number>();
  for (const { item, form, count } of chosen) {
    item.checked__ = true;
    if (form.isChinesePrescription) {
      item.doseCount = count;
      doses.set(form, Math.max(count, doses.get(form) ?? 0));
      continue;
    }
    const batch = takeBatch(item);
    if (batch) batch.__unitCount = count;
    if (!batch || countKey === "count__") item[countKey] = count;
  }
  for (const [form, doseCount] of doses) {
    form.doseCount = doseCount;
    if (form.usageInfo) form.usageInfo.doseCount__ = doseCount;
  }
  const items = new Set(chosen.map(({ item }) => item));
  return formsWith(sheet, (part) => items.has(part));
}
