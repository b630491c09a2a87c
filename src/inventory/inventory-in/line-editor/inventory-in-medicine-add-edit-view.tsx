/*
 * Draws the form for one line from the state of its BLoC and sends what the user enters back as
 * requests, keeping no values of its own. The builder draws all groups again for each new state,
 * so a row shows a change only after the BLoC has stored it. Whether the rows can be edited comes
 * from the state, while the group for the central purchase depends on the options with which the
 * BLoC was created.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { RowGroup, readRow, textRow } from "@/base-ui/settings/form-rows";
import { ListSettingRadiosItem } from "@/base-ui/settings/list-setting-radios-item";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocBuilder } from "@/bloc/bloc-builder";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { kindText } from "@/data/goods/goods-texts";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { deliveryRows, readDeliveryRows } from "./delivery-rows";
import type { InventoryInMedicineAddEditViewBloc } from "./inventory-in-medicine-add-edit-view-bloc";

/** the texts for `emergencyFlag` 0 and 1 */
const urgencies = ["否", "是"];

/** The form for a line. The owner has to dispose the BLoC. */
export const InventoryInMedicineAddEditView = ({ bloc }: { bloc: InventoryInMedicineAddEditViewBloc }): ReactNode => (
  <KivScrollView style={{ flex: 1 }}>
    <BlocBuilder bloc={bloc} condition={() => true} build={() => renderGroups(bloc)} />
  </KivScrollView>
);

function renderGroups(bloc: InventoryInMedicineAddEditViewBloc): ReactNode {
  const state = bloc.currentState;
  const { goodsInfo: goods, showErrorHint } = state;
  // The state has no goods until the BLoC has taken over the line, and the form stays empty for
  // that long.
  if (!goods) return null;
  // The BLoC itself is the editor to which the rows send their changes. Rows for reading get
  // neither an editor nor the error hints.
  const rows = state.isEdit ? deliveryRows(state, { goods, showErrorHint, editor: bloc }) : readDeliveryRows(state);
  return (
    <>
      <GoodsHead goods={goods} />
      <RowGroup rows={rows} />
      {bloc.options.isYiBaoCollect && <RowGroup title="医保集采" rows={purchaseRows(bloc)} />}
    </>
  );
}

function purchaseRows(bloc: InventoryInMedicineAddEditViewBloc): ReactNode[] {
  const { isEdit, extendData = {} } = bloc.currentState;
  // The flag is the index into the texts: 0 gives "否" and 1 gives "是". An unset flag becomes -1,
  // where the array has no element, so no radio is checked. The radios turn the chosen word back
  // into the flag with `indexOf`, so the order of `urgencies` must not change.
  const urgency = urgencies[extendData.emergencyFlag ?? -1];
  const idRow = (title: string, member: "erpGoodsId" | "erpOrderItemId") => {
    // Holds only the edited member; the BLoC merges it into the others. " A1 " is stored as "A1",
    // and text of nothing but spaces as undefined.
    const change = (text: string) => void bloc.requestModifyPurchase({ [member]: text.trim() || undefined });
    return isEdit ? textRow(title, extendData[member], change, { maxLength: 50 }) : readRow(title, extendData[member]);
  };
  return [
    idRow("产品编号", "erpGoodsId"),
    idRow("明细编号", "erpOrderItemId"),
    isEdit ? (
      <ListSettingRadiosItem
        key="urgency"
        title="是否应急"
        options={urgencies}
        check={urgency}
        onChanged={(word) => void bloc.requestModifyPurchase({ emergencyFlag: urgencies.indexOf(word) })}
      />
    ) : (
      readRow("是否应急", urgency)
    ),
  ];
}

/**
 * An unknown kind or manufacturer is filtered out before joining, so that no comma is left over.
 */
const GoodsHead = ({ goods }: { goods: GoodsInfo }): ReactNode => (
  <View style={{ padding: Sizes.listHorizontalMargin, marginBottom: Sizes.dp8, backgroundColor: Colors.white }}>
    <KivText style={TextStyles.t18MT1}>{goods.displayName}</KivText>
    <KivText style={TextStyles.t14NT3}>{[kindText(goods), goods.manufacturer].filter(Boolean).join("，")}</KivText>
  </View>
);
