/*
 * Lets the user choose a province, city and district on three linked wheels in a bottom sheet.
 * After mounting, the view loads the provinces and moves the wheels to the initial address. A
 * change on one wheel refills those after it from the cache and sets them to their first entry;
 * the chain ends in `onChangeDistricts`, which redraws. Lists and positions are plain fields, so a
 * change shows only after `forceUpdate`. On confirming, the entries at the three positions become
 * the answer.
 */
import { View } from "@host";
import { Component, type ReactNode } from "react";
import { type CityInfo, type DistrictInfo, ProvinceInfo } from "@/data/patient/patient";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { Wheel } from "../../host-views/wheel";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { PickerSheet } from "../../pickers/wheel-sheet";
import { BottomSheetHelper } from "../../sheet/sheet-bars";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";
import { LoadingView } from "../../views/loading-view";
import { AddressInfoCache, unchosen } from "./address-info-cache";

export class AddressPickerAddressInfo {
  constructor(
    public provinceInfo?: ProvinceInfo | undefined,
    public cityInfo?: CityInfo | undefined,
    public districtInfo?: DistrictInfo | undefined,
  ) {}

  /**
   * Ordered from the largest area to the smallest, which gives `displayString` its order.
   */
  private get parts() {
    return [this.provinceInfo, this.cityInfo, this.districtInfo];
  }

  /**
   * Missing parts leave no gap: a province alone gives "浙江省", without a slash.
   */
  get displayString(): string {
    const names = this.parts.map((part) => part?.name);
    return names.filter(Boolean).join("/");
  }

  /** Whether no area was chosen, so that the clinic's own address is used. */
  get isUseStoreAddress(): boolean {
    // Goes by the ids, so a part that has only a name counts as not chosen.
    return !this.parts.some((part) => part?.id);
  }
}

/** Answers with the chosen address, which may be empty, or with undefined if the user left the sheet. */
export function showAddressPicker(
  initialInfo?: AddressPickerAddressInfo,
): Promise<AddressPickerAddressInfo | undefined> {
  return KIVNavigator.showBottomSheet<AddressPickerAddressInfo>(<AddressPickerView initialInfo={initialInfo} />);
}

/**
 * The wheel position of the chosen area. If it isn't in the list, `findIndex` gives -1, which
 * `Math.max` turns into 0, the first entry.
 */
const positionOf = (list: { id?: string }[], chosen: { id?: string } | undefined) =>
  Math.max(
    list.findIndex(({ id }) => id === chosen?.id),
    0,
  );

/** Three wheels: each shows the areas within the one chosen on the wheel before it. */
export class AddressPickerView extends Component<{ initialInfo?: AddressPickerAddressInfo | undefined }> {
  private provincesList: ProvinceInfo[] = [];
  private citiesList: CityInfo[] = [];
  private districtsList: DistrictInfo[] = [];
  private provincesInit = 0;
  private cityInit = 0;
  private districtsInit = 0;
  /**
   * Matters only while `provincesList` is empty; it then decides between the loading picture and
   * the offer to try again.
   */
  private failed = false;

  override componentDidMount(): void {
    void this._initLoadAddressInfo();
  }

  /**
   * Runs at mounting and again when the user taps the failure message. Resetting `failed` and
   * redrawing first brings the loading picture back for the new attempt.
   */
  private readonly _initLoadAddressInfo = async (): Promise<void> => {
    this.failed = false;
    this.forceUpdate();
    const provinces = await AddressInfoCache.getProvincesInfoList().catchIgnore();
    if (!provinces) {
      this.failed = true;
      this.forceUpdate();
      return;
    }
    const { provinceInfo, cityInfo, districtInfo } = this.props.initialInfo ?? {};
    // The added entry has no id, and it moves each province down by one, so the first real one is
    // at position 1. Positions must therefore be looked up in this list, not in `provinces`.
    this.provincesList = [Object.assign(new ProvinceInfo(), { name: unchosen }), ...provinces];
    // These steps must run from province to district, each awaited. Each fills the list that the
    // next `positionOf` searches and puts the later wheels back to 0; in another order the initial
    // city or district would be lost.
    await this.onChangeProvince(positionOf(this.provincesList, provinceInfo));
    await this.onChangeCity(positionOf(this.citiesList, cityInfo));
    this.onChangeDistricts(positionOf(this.districtsList, districtInfo));
  };

  private readonly onChangeProvince = async (index: number): Promise<void> => {
    this.provincesInit = index;
    // The entry at position 0 has no id, so the cache answers with a single "请选择" for the city,
    // and that in turn gives the same for the district.
    this.citiesList = await AddressInfoCache.getCityList(this.provincesList[index]!.id);
    await this.onChangeCity(0);
  };

  private readonly onChangeCity = async (index: number): Promise<void> => {
    this.cityInit = index;
    const city = this.citiesList[index];
    // A province without cities leaves `city` undefined. The districts are then empty, whereas
    // asking the cache with an undefined id would put "请选择" on the wheel.
    this.districtsList = city ? await AddressInfoCache.getDistrictInfoList(city.id) : [];
    this.onChangeDistricts(0);
  };

  private readonly onChangeDistricts = (index: number): void => {
    this.districtsInit = index;
    this.forceUpdate();
  };

  /**
   * Entries without an id are dropped, so "请选择" never gets into the answer. If nothing was chosen,
   * all three parts are undefined, but the answer is still an object, which sets it apart from the
   * undefined of a user who left the sheet. A province chosen alone brings the first city and
   * district with it, as their wheels stand at 0.
   */
  private readonly confirm = (): void => {
    const chosen = [
      this.provincesList[this.provincesInit],
      this.citiesList[this.cityInit],
      this.districtsList[this.districtsInit],
    ];
    KIVNavigator.pop(new AddressPickerAddressInfo(...chosen.map((part) => (part?.id ? part : undefined))));
  };

  override render(): ReactNode {
    const loaded = this.provincesList.length > 0;
    return (
      <PickerSheet>
        {BottomSheetHelper.createDefaultHandleBar({
          // Until the provinces are there, a tap must do nothing: confirming would answer with an
          // empty address, as if the user had chosen none.
          onClick: () => loaded && this.confirm(),
          color: loaded ? undefined : Colors.P1,
        })}
        <View style={{ flexDirection: "row", height: 220 }}>{loaded ? this.renderWheels() : this.renderWaiting()}</View>
      </PickerSheet>
    );
  }

  private renderWheels(): ReactNode {
    // A missing name becomes an empty string rather than being left out, so that positions on the
    // wheel match those in the list.
    const wheel = (list: CityInfo[], index: number, onChange: (index: number) => void) => (
      <Wheel
        // fits seven characters, and few names are longer
        style={{ flex: 1, fontSize: Sizes.dp15 }}
        items={list.map(({ name }) => name ?? "")}
        initialIndex={index}
        onSelectChanged={onChange}
      />
    );
    return (
      <>
        {wheel(this.provincesList, this.provincesInit, this.onChangeProvince)}
        {wheel(this.citiesList, this.cityInit, this.onChangeCity)}
        {wheel(this.districtsList, this.districtsInit, this.onChangeDistricts)}
      </>
    );
  }

  private renderWaiting(): ReactNode {
    if (!this.failed)
      return (
        <View accessibilityLabel="加载中" style={{ ...KIVStyles.centerChild, flex: 1 }}>
          <LoadingView size={Sizes.dp24} color={Colors.mainColor} />
        </View>
      );
    return (
      <KivView style={{ ...KIVStyles.centerChild, flex: 1, gap: Sizes.dp8 }} onClick={this._initLoadAddressInfo}>
        <KivText style={TextStyles.t14NT3}>地区加载失败</KivText>
        <KivText style={TextStyles.t14NM}>点击刷新</KivText>
      </KivView>
    );
  }
}
