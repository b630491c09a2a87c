/*
 * Draws the dialog that asks where a prescription is dispensed, with one tab for each kind of
 * pharmacy that the caller permits. The constructor fixes the tabs and the first page and gives
 * the bloc a matching pharmacy type; from then on everything is drawn from the bloc's
 * `currentState`. Taps go back to the bloc as requests, and only the tab whose type the bloc holds
 * has content. Outside pharmacies appear as a tree of categories and offers, the others as a plain
 * list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { KIVNetworkErrorView } from "@/base-ui/pages/network-view";
import { RadioButtonGroup } from "@/base-ui/settings/radio-box";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import type { AirPharmacyDetail } from "./pharmacy-choice";
import { MultiplePharmacyItem, PharmacyItem } from "./pharmacy-items";
import { type PharmacyChoiceOptions, SelectAirPharmacyDialogBloc } from "./select-air-pharmacy-dialog-bloc";
import { TreeSelect } from "./tree-select";

/**
 * The flags only decide which tabs exist. The inherited options go on to the bloc.
 */
export interface SelectAirPharmacyDialogProps extends PharmacyChoiceOptions {
  /** false if the clinic's own pharmacies can't be chosen */
  isEditLocalPharmacy?: boolean | undefined;
  /**
   * Like the two flags after it, hides its tab when left out.
   */
  showCoClinicPharmacy?: boolean | undefined;
  ableUseAirPharmacy?: boolean | undefined;
  showVirtualPharmacy?: boolean | undefined;
  /** whether the employee may see prices */
  showTotalPrice: boolean;
}

/** The kinds of pharmacies to choose from, in the order of the tabs. */
export function createShowPharmacyOption(props: Omit<SelectAirPharmacyDialogProps, keyof PharmacyChoiceOptions>) {
  // The local tab is there unless the caller passes false; the other three have to be asked for.
  const { isEditLocalPharmacy = true, showCoClinicPharmacy, ableUseAirPharmacy, showVirtualPharmacy } = props;
  // A tab's position is an index into the filtered list, so hidden kinds leave no gap: with only
  // partners and air pharmacies permitted, air is at position 1.
  return [
    { type: PharmacyType.normal, label: "本地药房", show: isEditLocalPharmacy },
    { type: PharmacyType.coClinic, label: "合作药店", show: showCoClinicPharmacy },
    { type: PharmacyType.air, label: "空中药房", show: ableUseAirPharmacy },
    { type: PharmacyType.virtual, label: "代煎代配", show: showVirtualPharmacy },
  ].filter(({ show }) => show);
}

/** Asks where a prescription is dispensed. */
export class SelectAirPharmacyDialog extends BaseBlocComponent<
  SelectAirPharmacyDialogBloc,
  SelectAirPharmacyDialogProps
> {
  /**
   * Initialized right after `super(props)`, so the rest of the constructor can use it. It is
   * computed once, which keeps tab positions valid while the dialog is open.
   */
  private readonly pharmacyOption = createShowPharmacyOption(this.props);
  private readonly initialPage: number;

  constructor(props: SelectAirPharmacyDialogProps) {
    super(props);
    const { pharmacyType = PharmacyType.normal } = props.prescriptInfo;
    // `findIndex` gives -1 when the prescription's kind isn't offered, and `Math.max` turns that
    // into the first tab. A virtual prescription with only partners and air pharmacies permitted
    // thus opens on partners.
    this.initialPage = Math.max(
      0,
      this.pharmacyOption.findIndex(({ type }) => type === pharmacyType),
    );
    // The bloc gets the type of the tab that is really shown, not the prescription's, or it would
    // load one kind while another tab is open. Without any tabs the type is undefined and the bloc
    // falls back to the normal one.
    const shown = { ...props.prescriptInfo, pharmacyType: this.pharmacyOption[this.initialPage]?.type };
    this.bloc = new SelectAirPharmacyDialogBloc({ ...props, prescriptInfo: shown });
  }

  /** Answers nothing when the dialog is closed. */
  static show(props: SelectAirPharmacyDialogProps): Promise<AirPharmacyDetail | undefined> {
    return showBottomPanel(<SelectAirPharmacyDialog {...props} />);
  }

  override renderContent(): ReactNode {
    const { pharmacyType, isOutside, selectVendor } = this.bloc.currentState;
    // Own and partner pharmacies can be confirmed with nothing selected, because the clinic's
    // rules may decide. An outside pharmacy needs an offer, which is absent while loading and
    // after an error.
    const isReady = !isOutside || !!selectVendor;
    // A tab that was just opened stays empty until the bloc has taken over its type, so it never
    // shows the previous tab's content. Without an `onClick` the confirm button does nothing.
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("选择药房")}
        <Tabs
          initialPage={this.initialPage}
          scrollEnabled={false}
          onChange={(position) => this.bloc.requestLoadVendorList(this.pharmacyOption[position]!.type)}
        >
          {this.pharmacyOption.map(({ type, label }) => (
            <Tab key={type} title={label}>
              {type === pharmacyType && (isOutside ? this._renderAirPharmacyTreeView() : this.renderOwnPharmacies())}
            </Tab>
          ))}
        </Tabs>
        <ToolBar>
          <ToolBarButtonStyle1 text="确定" onClick={isReady ? () => this.bloc.requestConfirmVendor() : undefined} />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }

  // ------------------------------------------------------------ the clinic's own pharmacies, and its partners

  private renderOwnPharmacies(): ReactNode {
    const { bloc } = this;
    const { isChinesePrescription, isPartner, localPharmacyType, pharmacies, selectMultiplePharmacy } =
      bloc.currentState;
    // The kind of herbs serves as an index into `displayNames`, and `typeFromName` leads back from
    // the label to the kind, so the labels must keep that order. Partners get no such choice
    // because they have pieces only.
    return (
      <KivScrollView>
        {isChinesePrescription && !isPartner && (
          <RadioButtonGroup
            labels={ChineseMedicineSpecType.displayNames()}
            picked={ChineseMedicineSpecType.displayNames()[localPharmacyType]}
            style={{ ...KIVStyles.bottomLine, paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp13 }}
            onChanged={(name) => bloc.requestChangeMultiplePharmacyType(ChineseMedicineSpecType.typeFromName(name))}
          />
        )}
        {pharmacies.map((pharmacy) => (
          <MultiplePharmacyItem
            key={pharmacy.no}
            pharmacyInfo={pharmacy}
            selected={pharmacy.no === selectMultiplePharmacy?.no}
            onClick={() => bloc.requestChangePharmacy(pharmacy)}
          />
        ))}
        {pharmacies.length === 0 && this._renderEmptyMultiplePharmacyView()}
      </KivScrollView>
    );
  }

  private _renderEmptyMultiplePharmacyView(): ReactNode {
    // The list can be empty although the clinic has several pharmacies, as for western medicines.
    // The text then says that the rules pick one; otherwise, also without a configuration, it
    // names the local pharmacy.
    const tips = this.bloc.currentState.pharmacyInfoConfig?.isOpenMultiplePharmacy
      ? "将根据下达规则，发往对应药房发药\n可在 [管理] - [开出设置] - [下达规则设置] 中设置"
      : "将下达至本地药房发药";
    return <KivEmptyItemView tips={tips} style={{ flex: 0, paddingTop: pxToDp(93), textAlign: "center" }} />;
  }

  // ------------------------------------------------------------ pharmacies outside the clinic

  private _renderAirPharmacyTreeView(): ReactNode {
    const { bloc } = this;
    const { usageList = [], selectCategory, loadError, pharmacyType } = bloc.currentState;
    // Compared with undefined because anything can be thrown, even a falsy value. A tap requests
    // the current type again, which clears the error and reloads.
    if (loadError !== undefined)
      return (
        <KivView style={{ flex: 1 }} onClick={() => bloc.requestLoadVendorList(pharmacyType)}>
          <KIVNetworkErrorView error={loadError} canRefresh />
        </KivView>
      );
    // Categories are passed as names and come back as an index, so the names must match
    // `usageList` one to one. The index is -1 as long as no category is selected.
    return (
      <TreeSelect
        categoryList={usageList.map(({ moxDisplayName, name = "" }) => moxDisplayName ?? name)}
        selectCategory={usageList.findIndex(({ id }) => id === selectCategory?.id)}
        onCategoryChanged={(index) => bloc.requestChangeCategory(usageList[index]!)}
      >
        {this.renderVendors()}
      </TreeSelect>
    );
  }

  private renderVendors(): ReactNode {
    const { vendorsList, selectVendor } = this.bloc.currentState;
    // Checked before the length: an absent list means that offers are loading, an empty one that
    // no pharmacy can make the prescription.
    if (!vendorsList)
      return (
        <View style={{ ...KIVStyles.centerChild, flex: 1 }}>
          <LoadingView size={Sizes.dp24} color={Colors.mainColor} />
        </View>
      );
    if (vendorsList.length === 0) return <KivEmptyItemView tips="没有药房能配制" style={{ paddingTop: pxToDp(93) }} />;
    // One vendor may have several offers, so its id alone wouldn't be a unique key. Comparing
    // `selectVendor` by identity works because it is taken from this same list.
    return (
      <KivScrollView>
        {vendorsList.map((vendor) => (
          <PharmacyItem
            key={`${vendor.vendorId}-${vendor.vendorUsageScopeId}`}
            pharmacyInfo={vendor}
            selected={vendor === selectVendor}
            showTotalPrice={this.props.showTotalPrice}
            missing={this.missingAt(vendor)}
            onClick={() => this.bloc.requestChangeVendor(vendor)}
          />
        ))}
      </KivScrollView>
    );
  }

  /**
   * Names the prescription's medicines that an offer lacks, for display beside it; the offer can
   * be chosen all the same.
   */
  private missingAt({ pharmacyType, orderItems = [] }: AirPharmacyVendor): string[] {
    // Virtual pharmacies don't price single items, so comparing with their items would report
    // medicines as missing without reason.
    if (pharmacyType === PharmacyType.virtual) return [];
    const supplied = new Set(orderItems.map(({ displayName }) => displayName));
    const names = this.props.prescriptInfo.prescriptForms?.map(({ displayName = "" }) => displayName) ?? [];
    // Compares by display name and keeps duplicates: lines A, B, B against an offer of A give B
    // twice.
    return names.filter((name) => !supplied.has(name));
  }
}
