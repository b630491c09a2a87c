import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { OptionChooseBottomSheet } from "@/base-ui/sheet/options-sheet";
import { ingredientNames } from "@/data/goods/goods-codes";

const bits = Object.keys(ingredientNames).map(Number);

/** Lets the user choose the controlled ingredients of a medicine. */
export class InventoryNarcoticsDangerousDrugsReleaseDialog extends OptionChooseBottomSheet {
  /** Returns the new `dangerIngredient`, which is 0 for none, or undefined if the sheet was closed. */
  static async show({ dangerIngredient = 0 }: { dangerIngredient?: number | undefined }): Promise<number | undefined> {
    const chosen = await showBottomSheet<number[]>(
      <InventoryNarcoticsDangerousDrugsReleaseDialog
        title="精麻毒放"
        rawOptions={bits.map((bit) => ingredientNames[bit]!)}
        initialSelectIndexes={[...bits.keys()].filter((index) => dangerIngredient & bits[index]!)}
        multiSelect
        showConfirmBtn
      />,
    );
    return chosen?.reduce((all, index) => all | bits[index]!, 0);
  }
}
