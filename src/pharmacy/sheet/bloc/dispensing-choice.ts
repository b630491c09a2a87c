import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import { DispensingForm } from "../../data/dispensing-form";
import { DispensingFormItem } from "../../data/dispensing-form-item";
import type { DispensingSheet } from "../../data/dispensing-sheet";

// What of a sheet is handed over next.

/** The parts of a package go out one by one. */
export const partsOf = (item: DispensingFormItem): readonly DispensingFormItem[] => item.composeChildren ?? [item];

/** What the patient brings is already his. */
export const isDispensable = (item: DispensingFormItem): boolean =>
  !item.isSelfProvided && partsOf(item).some(({ canDispense }) => canDispense);

const isChosenPart = (part: DispensingFormItem): boolean => part.canDispense && part.checked;

export const isChosen = (item: DispensingFormItem): boolean => !item.isSelfProvided && partsOf(item).some(isChosenPart);

export function setChosen(item: DispensingFormItem, isWanted: boolean): void {
  for (const part of partsOf(item)) if (part.canDispense) part.checked__ = isWanted;
}

const itemsOf = ({ dispensingFormItems = [] }: DispensingForm): DispensingFormItem[] => dispensingFormItems;

/** What a check stands for that is to choose so many lines. */
export function checkOf(chosen: number, all: number): IndeterminateCheckboxStatus {
  if (chosen === 0) return IndeterminateCheckboxStatus.none;
  return chosen === all ? IndeterminateCheckboxStatus.all : IndeterminateCheckboxStatus.some;
}

export function choiceOf(forms: readonly DispensingForm[]): IndeterminateCheckboxStatus {
  const open = forms.flatMap(itemsOf).filter(isDispensable);
  return checkOf(open.filter(isChosen).length, open.length);
}

/** The wanted lines and parts of packages alone, in forms of their own. The sheet's stay as they are. */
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
          .filter((item) => !item.isSelfProvided && partsOf(item).some(isWanted))
          .map(wantedItem),
      }),
    )
    .filter((form) => form.dispensingFormItems.length > 0);
}

export const chosenForms = (sheet: DispensingSheet): DispensingForm[] => formsWith(sheet, isChosenPart);

/** Why the chosen lines can't be handed over, if they can't. */
export function faultOf(forms: readonly DispensingForm[]): string | undefined {
  const parts = forms.flatMap(itemsOf).flatMap(partsOf);
  if (parts.length === 0) return "请选择发药项目";
  const short = parts.find(({ stockInfo }) => !stockInfo.stockEnough);
  return short && `${short.name ?? ""}${short.stockInfo.tips ?? "库存不足"}`;
}
