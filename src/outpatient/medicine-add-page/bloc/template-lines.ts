/*
 * Brings the prescriptions of a template into the one that is edited. formsFrom comes first: it
 * copies the stored forms, gives their lines new ids and refreshes their goods. addForm then sorts
 * the lines of one such form into groups, which groupFor finds or creates, and changes the state's
 * groups in place.
 */
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { MedicineAddGroup, type MedicineUsage } from "../../data/medicine-usage-params";
import type { PrescriptionWesternForm } from "../../data/prescription-forms";
import type { PrescriptionTemplateInfo } from "../../data/prescription-templates";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { linesOfForm } from "../../utils/sheet-forms";
import { addLine, newGroup, nextGroupId, sameMedicine } from "./editor-groups";
import type { State } from "./medicine-add-state";
import { formListOf } from "./prescription-form";

/** The template's prescriptions of the kind that is edited, with the goods that the clinic has now. */
export async function formsFrom(
  template: PrescriptionTemplateInfo,
  kind: Parameters<typeof formListOf>[0],
): Promise<readonly PrescriptionWesternForm[]> {
  const stored: PrescriptionWesternForm[] = template[formListOf(kind)] ?? [];
  // Ids and goods are changed below, and the copies keep these changes out of the template.
  const forms = stored.map((form) => JsonMapper.copy(form));
  // With new ids the same template can be added twice and takePrices still tells the lines apart.
  for (const line of forms.flatMap(linesOfForm)) line.keyId = UUIDGen.generate();
  await OutpatientUtils.refreshGoodsInfo(forms);
  return forms;
}

/** Adds the lines, and answers the usages that came with them. */
export function addForm(state: State, form: PrescriptionWesternForm): [GoodsInfo, MedicineUsage][] {
  return MedicineAddGroup.fromFormItems(linesOfForm(form)).flatMap((added) => {
    const group = groupFor(state, added);
    return added.selectedMedicines.flatMap((goods) => {
      // A western prescription takes a medicine a second time; herbs and infusions skip it, and it
      // is missing from the answer too.
      const isThere = !state.isWesternPrescription && sameMedicine(group, goods);
      if (isThere) return [];
      const usage = added.inputUsages.get(goods)!;
      // Western amounts are worked out anew from the usage; the others stay as the template has
      // them.
      if (state.isWesternPrescription) usage.computeUnitCount({ goodsInfo: goods });
      return [[addLine(group, goods, usage, goods.keyId), usage] as [GoodsInfo, MedicineUsage]];
    });
  });
}

/** Herbs have one group, and so have lines without any; a template's group never joins one that is there. */
function groupFor(state: State, { groupId, infusionPrescriptionUsage }: MedicineAddGroup): MedicineAddGroup {
  const { groups } = state;
  if (state.isChinesePrescription) return groups[0]!;
  const loose = groups.find((group) => group.groupId === maxGroupId);
  if (state.isWesternPrescription && groupId === maxGroupId && loose) return loose;
  const taken = groups.map((group) => group.groupId);
  // With groups 1 and 2 present, a template's group 3 keeps its number, while its group 2 gets the
  // one from nextGroupId. The push below makes the new number count as taken for the next group.
  const group = newGroup(taken.includes(groupId) ? nextGroupId(groups) : groupId);
  if (state.isInfusionPrescription) Object.assign(group, { infusionPrescriptionUsage });
  groups.push(group);
  return group;
}
