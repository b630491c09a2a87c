import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import { DispensingForm } from "../../data/dispensing-form";
import { DispensingFormItem } from "../../data/dispensing-form-item";
import type { DispensingSheet } from "../../data/dispensing-sheet";

// Decides which lines of a sheet are handed out next.

/** The parts of a package deal, which are handed out one by one, or else the line itself. */
export const partsOf = (item: DispensingFormItem): readonly DispensingFormItem[] =>
  item.isPackage ? (item.composeChildren ?? []) : [item];

export const isDispensable = (item: DispensingFormItem): boolean =>
  partsOf(item).some(({ canDispense }) => canDispense);

const isChosenPart = (part: DispensingFormItem): boolean => part.canDispense && part.checked;

export const isChosen = (item: DispensingFormItem): boolean => partsOf(item).some(isChosenPart);

export function setChosen(item: DispensingFormItem, isWanted: boolean): void {
  for (const part of partsOf(item)) if (part.canDispense) part.checked__ = isWanted;
}

const itemsOf = ({ dispensingFormItems = [] }: DispensingForm): DispensingFormItem[] => dispensingFormItems;

/** The state of a check box that selects several lines: none, some or all of them are selected. */
export function checkOf(chosen: number, all: number): IndeterminateCheckboxStatus {
  if (chosen === 0) return IndeterminateCheckboxStatus.none;
  return chosen === all ? IndeterminateCheckboxStatus.all : IndeterminateCheckboxStatus.some;
}

export function choiceOf(forms: readonly DispensingForm[]): IndeterminateCheckboxStatus {
  const open = forms.flatMap(itemsOf).filter(isDispensable);
  return checkOf(open.filter(isChosen).length, open.length);
}

/** Copies the forms with only the wanted lines and parts of package deals. The sheet isn't changed. */
export function formsWith(
  { dispensingForms = [] }: DispensingSheet,
  isWanted: (part: DispensingFormItem) => boolean,
): DispensingForm[] {
  const wantedItem = (item: DispensingFormItem) =>
    Object.assign(new DispensingFormItem(), item, { composeChildren: item.composeChildren?.filter(isWanted) });
  return dispensingForms
    .map((form) =>
      Object.assign(new DispensingForm(), form, {
        dispensingFormItems: itemsOf(form)
          .filter((item) => partsOf(item).some(isWanted))
          .map(wantedItem),
      }),
    )
    .filter((form) => form.dispensingFormItems.length > 0);
}

export const chosenForms = (sheet: DispensingSheet): DispensingForm[] => formsWith(sheet, isChosenPart);

/**
 * Sets the initial quantities, so that everything that is left is handed out. Doses that only the herbs tell are also
 * those of their prescription.
 */
export function startCounts({ dispensingForms = [] }: DispensingSheet): void {
  for (const form of dispensingForms) {
    const parts = itemsOf(form).flatMap(partsOf);
    for (const item of parts) {
      if (!item.canDispense) continue;
      item.unitCount = item.remainingUnitCount || item.unitCount;
      item.remainingUnitCount = item.unitCount;
      item.remainingDoseCount ??= item.doseCount;
    }
    if (form.isChinesePrescription) form.doseCount ??= Math.max(...parts.map(({ doseCount = 1 }) => doseCount));
  }
}

/** Why the chosen lines can't be handed out; undefined if they can. */
export function faultOf(forms: readonly DispensingForm[]): string | undefined {
  const parts = forms.flatMap(itemsOf).flatMap(partsOf);
  if (parts.length === 0) return "请选择发药项目";
  const short = parts.find(({ stockInfo }) => !stockInfo.stockEnough);
  return short && short.displayName + (short.stockInfo.tips ?? "库存不足");
}

/**
 * Copies the pharmacist's choices and quantities to a newly loaded sheet, for lines that haven't changed on the service.
 * Answers whether there is still the same to hand out.
 */
export function keepChoices(
  { dispensingForms = [] }: DispensingSheet,
  edited: DispensingSheet,
  received: DispensingSheet,
): boolean {
  const linesOf = (sheet: DispensingSheet) =>
    new Map(
      (sheet.dispensingForms ?? [])
        .flatMap(itemsOf)
        .flatMap(partsOf)
        .map((item) => [item.id, item]),
    );
  const [before, own] = [linesOf(received), linesOf(edited)];
  const now = new Set(
    dispensingForms
      .flatMap(itemsOf)
      .flatMap(partsOf)
      .map(({ id }) => id),
  );
  let isAllKept = [...before.values()].every(({ id, canDispense }) => !canDispense || now.has(id));
  for (const form of dispensingForms) {
    let isSame = true;
    for (const item of itemsOf(form).flatMap(partsOf)) {
      const [old, mine] = [before.get(item.id), own.get(item.id)];
      if (!old || !mine || !isUnchanged(item, old)) {
        if (item.canDispense || old?.canDispense) isSame = false;
        continue;
      }
      item.checked__ = mine.checked__;
      item.unitCount = mine.unitCount;
      item.doseCount = mine.doseCount;
    }
    const [old, mine] = [received, edited].map((sheet) => sheet.dispensingForms?.find(({ id }) => id === form.id));
    if (isSame && mine && form.doseCount === old?.doseCount) form.doseCount = mine.doseCount;
    isAllKept &&= isSame;
  }
  return isAllKept;
}

/** Compares the lines as the service has sent them, without typed quantities. */
const isUnchanged = (item: DispensingFormItem, old: DispensingFormItem): boolean =>
  item.status === old.status &&
  item.unitCount === (old.remainingUnitCount || old.unitCount) &&
  item.doseCount === old.doseCount;
