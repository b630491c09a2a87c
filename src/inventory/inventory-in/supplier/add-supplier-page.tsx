/*
 * Draws the form for a new supplier from the state of its bloc. Typing and ticking reach the bloc
 * as edits, and a row with a check asks for it when its input loses the focus. The page keeps no
 * values of its own, so what it shows follows the bloc's updates. Saving is left to the bloc too,
 * which closes the page with the result that the caller of show is waiting for.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { keyboardPutAway } from "@/base-business/native/keyboard-listener";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { RowGroup, textRow } from "@/base-ui/settings/form-rows";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { GoodsTypeId, type PharmacyType } from "@/data/goods/goods-types";
import type { SupplierItem } from "@/data/goods/supplier";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { AddSupplierBloc } from "./add-supplier-bloc";

/**
 * The choices offered for a virtual pharmacy. Their type values are what restrictGoodsTypeIds
 * collects.
 */
const suppliedTypes = [
  { type: GoodsTypeId.medicineChinesePiece, name: "中药饮片" },
  { type: GoodsTypeId.medicineChineseGranule, name: "中药颗粒" },
];

export class AddSupplierPage extends BaseBlocPage<AddSupplierBloc, { pharmacyType: PharmacyType | undefined }> {
  /**
   * Created once with the page, so a pharmacyType that changes later has no effect.
   */
  override bloc = new AddSupplierBloc(this.props.pharmacyType);

  /** Returns the saved supplier, or undefined if the user leaves. */
  static show(pharmacyType?: PharmacyType): Promise<SupplierItem | undefined> {
    return KIVNavigator.navigateToPage(<AddSupplierPage pharmacyType={pharmacyType} />);
  }

  /**
   * On some phones, an input keeps the focus when the keyboard is closed. The value is only checked when the focus is
   * lost, so it is removed here.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    // The blur triggers the row's onBlur and with it requestCheck. The subscription sits in the
    // page's disposable bag, so that it ends with the page.
    keyboardPutAway.subscribe(() => KivTextInput.focusInput?.blur()).addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return "新增供应商";
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { supplier, errors } = bloc.currentState;
    // Each change carries a single member, such as { mark: "x" }, so the bloc leaves the other
    // values and their errors alone.
    const change = (member: keyof SupplierItem) => (text: string) => void bloc.requestEdit({ [member]: text });
    // Only members with an entry in the bloc's checks may use this row, because its onBlur asks
    // for that check by name.
    const checkedRow = (title: string, member: "name" | "license" | "mobile") =>
      textRow(title, supplier[member], change(member), {
        required: member === "name",
        maxLength: 50,
        error: errors[member],
        onBlur: () => void bloc.requestCheck(member),
      });
    // If no types are needed, the second entry is false instead of a row.
    const rows = [
      checkedRow("名称", "name"),
      bloc.needsSuppliedTypes && this.renderSuppliedTypes(),
      checkedRow("许可证号", "license"),
      textRow("联系人", supplier.contact, change("contact"), { maxLength: 20 }),
      checkedRow("联系方式", "mobile"),
      textRow("备注", supplier.mark, change("mark"), { maxLength: 100 }),
    ];
    return (
      <>
        <KivScrollView style={{ flex: 1, marginTop: Sizes.dp8 }}>
          <RowGroup rows={rows} />
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1 text="保存" onClick={() => void bloc.requestSubmit()} />
        </ToolBar>
      </>
    );
  }

  /**
   * The ticks come from the bloc's state. The error appears on submitting without a type and goes
   * with the next tick or untick, since that edit replaces extendInfo.
   */
  private renderSuppliedTypes(): ReactNode {
    const { supplier, errors } = this.bloc.currentState;
    return (
      <ListSettingItem
        key="types"
        title="供应类型"
        starTitle
        showErrorBorder={!!errors.extendInfo}
        contentBuilder={() => (
          <>
            <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp16 }}>
              {suppliedTypes.map(({ type, name }) => (
                <KivCheckbox
                  key={type}
                  text={name}
                  check={supplier.extendInfo?.restrictGoodsTypeIds?.includes(type)}
                  onChange={(check) => void this.bloc.requestSelectSuppliedType(type, check)}
                />
              ))}
            </View>
            {errors.extendInfo && <KivText style={TextStyles.t12NR2}>{errors.extendInfo}</KivText>}
          </>
        )}
      />
    );
  }
}
