/*
 * Offers the labels of a fixed list in a bottom sheet and turns the chosen position back into that
 * entry's value, so labels and values must come from the same list in the same order.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { PsychotropicNarcoticTypeList } from "../../data/outpatient-constants";

/** Asks on which kind of form a prescription is written: 普通, 儿科, 麻醉 ... */
export class PrescriptionTypeDialog {
  static async show(
    current: PsychotropicNarcoticTypeEnum = PsychotropicNarcoticTypeEnum.PUTONG,
  ): Promise<PsychotropicNarcoticTypeEnum | undefined> {
    const chosen = await showOptionsBottomSheet({
      title: "处方类型",
      options: PsychotropicNarcoticTypeList.map(({ label }) => label),
      crossAxisCount: 3,
      initialSelectIndexes: [PsychotropicNarcoticTypeList.findIndex(({ value }) => value === current)],
    });
    // An empty selection also ends as undefined, since its missing first index finds no entry.
    return chosen && PsychotropicNarcoticTypeList[chosen[0]!]?.value;
  }
}
