/*
 * Shows a bottom sheet with the usage types on one side and the subtypes of the selected one on
 * the other, and resolves to the combination that was tapped. A choice that is complete closes the
 * sheet at once, so there is no confirm button. Two choices keep it open: a type that has
 * subtypes, and the freshly prepared plaster, which still needs a specification. Until then the
 * partial choice lives in the component's state, and the opener learns of it only through the
 * answer.
 */
import { View } from "@host";
import { Fragment, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivDialog } from "@/base-ui/dialog/kiv-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { PositiveSelectView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import {
  ExternalPRUsageTypeEnum,
  type ExternalTypeOption,
  TieFuUsageSubTypeEnum,
  UsageTypeOptions,
} from "@/data/medicine/external-treatment";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { TreeSelect } from "../prescription-editor/pharmacy/tree-select";

/** What kind of treatment an external prescription orders. */
export interface ExternalType {
  /**
   * Matched against the values in `UsageTypeOptions`; undefined as long as no type was chosen.
   */
  usageType?: number | undefined;
  /**
   * One of the children of the usage type, or 0 for a type that has none.
   */
  usageSubType?: number | undefined;
  /** of the herbs, for a plaster that is freshly prepared */
  specification?: string | undefined;
}

interface Props {
  current: ExternalType;
}

/**
 * Both values have to match, because a subtype is looked up among the children of its own type.
 */
const isXianPeiTie = ({ usageType, usageSubType }: ExternalType): boolean =>
  usageType === ExternalPRUsageTypeEnum.tieFu && usageSubType === TieFuUsageSubTypeEnum.xianPeiTie;

/** Lets the doctor choose the kind of an external treatment. */
export class ExternalPrescriptionTypeDialog extends BaseComponent<Props, { prescriptionType: ExternalType }> {
  /**
   * Resolves to what `answer` hands to the navigator. Callers have to expect undefined as well,
   * and keep the type they had.
   */
  static show(current: ExternalType): Promise<ExternalType | undefined> {
    return KivDialog.showBottomSheet(<ExternalPrescriptionTypeDialog current={current} />);
  }

  /**
   * Starts with the opener's own object. The handlers replace it instead of changing it, so the
   * opener's type stays as it was if nothing is answered.
   */
  override state = { prescriptionType: this.props.current };

  private answer(prescriptionType: ExternalType): void {
    KIVNavigator.pop(prescriptionType);
  }

  /**
   * The index is a position in `UsageTypeOptions`, since the category list is mapped from it in
   * the same order.
   */
  private readonly handleChangeUsageType = (index: number): void => {
    const { value: usageType, children } = UsageTypeOptions[index]!;
    // Storing just the type drops the former subtype and specification, which would otherwise stay
    // marked under the new type.
    if (children.length === 0) this.answer({ usageType, usageSubType: 0, specification: undefined });
    else this.setState({ prescriptionType: { usageType } });
  };

  private handleChangeUsageSubType({ value: usageSubType }: ExternalTypeOption): void {
    // Without a type the sheet shows the first category, so a subtype tapped there has to belong
    // to that one.
    const { usageType = UsageTypeOptions[0]!.value } = this.state.prescriptionType;
    // The specification is named even though it is undefined, so that assigning the answer to an
    // older type clears the old one.
    const chosen: ExternalType = { usageType, usageSubType, specification: undefined };
    // a fresh plaster also needs the kind of its herbs
    if (isXianPeiTie(chosen)) this.setState({ prescriptionType: chosen });
    else this.answer(chosen);
  }

  override render(): ReactNode {
    const { prescriptionType } = this.state;
    // a new prescription begins with the first
    const index = Math.max(
      0,
      UsageTypeOptions.findIndex(({ value }) => value === prescriptionType.usageType),
    );
    // The scroll view is keyed by the category, so each category gets a new one that starts at the
    // top instead of keeping the last position.
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("选择类别")}
        <View style={{ height: Sizes.listItemHeight * 8, flexShrink: 1 }}>
          <TreeSelect
            categoryList={UsageTypeOptions.map(({ label }) => label)}
            selectCategory={index}
            onCategoryChanged={this.handleChangeUsageType}
          >
            <KivScrollView key={index}>
              {UsageTypeOptions[index]?.children.map((option) => (
                <Fragment key={option.value}>{this.renderSubType(option)}</Fragment>
              ))}
            </KivScrollView>
          </TreeSelect>
        </View>
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderSubType(option: ExternalTypeOption): ReactNode {
    const { prescriptionType } = this.state;
    // Right after a change of type the subtype is undefined, so no row is marked and no
    // specifications are open.
    const isChosen = prescriptionType.usageSubType === option.value;
    return (
      <>
        <KivView
          style={{
            ...KIVStyles.rowAlignCenterSpaceBetween,
            height: Sizes.listItemHeight,
            paddingHorizontal: Sizes.dp16,
          }}
          onClick={() => this.handleChangeUsageSubType(option)}
        >
          <KivText style={isChosen ? TextStyles.t16NM : TextStyles.t16NT1}>{option.label}</KivText>
          {isChosen && <PositiveSelectView />}
        </KivView>
        {isChosen && isXianPeiTie(prescriptionType) && this.renderSpecifications()}
      </>
    );
  }

  /**
   * Shown only below the chosen fresh plaster, so type and subtype are already in the state and a
   * tap on a tag completes the answer. If the sheet was opened for such a plaster, the tags are
   * there from the start with its specification checked.
   */
  private renderSpecifications(): ReactNode {
    const { prescriptionType } = this.state;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp8,
          paddingHorizontal: Sizes.dp16,
          paddingBottom: Sizes.dp12,
          backgroundColor: Colors.white,
        }}
      >
        {ChineseMedicineSpecType.fullNames().map((specification) => (
          <KivTag
            key={specification}
            text={specification}
            checked={prescriptionType.specification === specification}
            onClick={() => this.answer({ ...prescriptionType, specification })}
          />
        ))}
      </View>
    );
  }
}
