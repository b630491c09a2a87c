/*
 * Asks whether a changed package spec should be applied although clinics still have stock, showing
 * the packing before and after. The caller gets the pressed button's index and decides what
 * follows.
 */
import { View } from "@host";
import { type DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivText } from "@/base-ui/views/kiv-text";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { MedicineSpecChangeDetail } from "../archive/data/archive-records";

/** The units in which the stock is counted, as text. */
function packing(goods: GoodsInfo | undefined): string {
  const { pieceNum = 1, pieceUnit = "", packageUnit = "" } = goods ?? {};
  // A package of 24 becomes "24粒/盒". Chinese medicine shows its piece unit alone, and a missing
  // pieceNum counts as 1.
  return goods?.isChineseMedicine ? pieceUnit : `${pieceNum}${pieceUnit}/${packageUnit}`;
}

export class MedicineSpecChangeDialog {
  static show({ clinics = [], oldInfo, newInfo }: MedicineSpecChangeDetail): Promise<DialogIndex | undefined> {
    // An empty short name also falls back to the full name.
    const names = clinics.map(({ shortName, name }) => shortName || name).join("、");
    const content = (
      <View style={{ gap: Sizes.dp4 }}>
        <KivText style={TextStyles.t16NT2}>修改前：{packing(oldInfo)}</KivText>
        <KivText style={TextStyles.t16NT1}>修改后：{packing(newInfo)}</KivText>
        <KivText style={[TextStyles.t14NT2, { marginTop: Sizes.dp8 }]}>{names}有该商品的库存，将按新规格计算</KivText>
      </View>
    );
    return showQueryDialog("修改规格？", content, "修改");
  }
}
