/*
 * Draws the settings of a herbal prescription as a card of rows: form of the herbs, doses and
 * usage, pharmacy, and then what depends on the pharmacy. The rows read the form directly, while
 * taps and new values go to the bloc as requests. Since the form is changed in place, the panel is
 * memoized on a text made by `shownOf`, which the parent has to compute anew for each render.
 * `MedicineStateRow` is the only part that loads something itself, namely the names of the
 * medicine states.
 */
import { memo, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { ListSettingItem, type ListSettingItemProps, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingRadiosItem } from "@/base-ui/settings/list-setting-radios-item";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import type { UsageScopesItem } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { NumberUtils } from "@/common-base-module/number-utils";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import type { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";
import { OutpatientChinesePrescriptionUsageView } from "./chinese-prescription-usage-view";
import { ChinesePrescriptionInfoFooter } from "./finished-rate";
import { InfoButton } from "./info-button";

/**
 * `memo` compares these props one by one, and `form` stays the same object when its fields change.
 * So `shown` has to carry the change, although the panel never reads it. A new row that shows
 * something beyond the form's own fields, the weight or the bloc's fixed options needs that value
 * in `shownOf` too, or it goes stale.
 */
interface HerbalPanelProps {
  bloc: BaseMedicineAddPageBloc;
  /** changed in place */
  form: PrescriptionChineseForm;
  /** What the panel shows: it is only drawn again when this changes, and not with each key typed into a herb. */
  shown: string;
}

/** All of the form but its herbs, of which only the weight counts. Warnings wait until the typing has ended. */
export const shownOf = (form: PrescriptionChineseForm): string =>
  JSON.stringify([
    { ...form, prescriptionFormItems: undefined },
    focusedInput.current ? undefined : form.computePrescriptionDosageWeight(),
  ]);

/**
 * Makes a new object for each row, so no two rows share a style.
 */
const inCard = () => ({ minHeight: Sizes.dp44, paddingHorizontal: Sizes.dp12 });

/**
 * A row that opens something when tapped. It sets the style and the arrow itself, and the type
 * keeps callers from passing their own.
 */
const Row = (props: Omit<ListSettingItemProps, "itemStyle" | "style">): ReactNode => (
  <ListSettingItem {...props} itemStyle={ListSettingItemStyle.expandIcon} style={inCard()} />
);

/** How a herbal prescription is taken, and who dispenses it. */
export const HerbalPanel = memo(function HerbalPanel({ bloc, form }: HerbalPanelProps): ReactNode {
  // The vendor decides on the last rows. With one, there are the medicine state and, unless
  // hidden, the delivery address. Without one, there is the processing, unless that is hidden.
  const { vendorId } = form;
  const { isHideProcessInfo, isHideExpressInfo } = bloc.options;
  // A form without a vendor has no rate. A missing rate and a rate of 0 both leave the usage row
  // without its icon.
  const { finishedRate } = form.vendor ?? {};
  // The radios work with names and the form's specification is a text, so both are converted: the
  // specification to a type, the type to an index into `names`, and a chosen name back to a type
  // for the bloc.
  const specType = ChineseMedicineSpecType.typeFromName(form.specification);
  const names = ChineseMedicineSpecType.displayNames();
  // A process name alone is not enough to be shown: unless `isDecoction` is set, the row says 不加工.
  const { isDecoction, processName } = form.processInfo;
  // the name of a clinic's only store room says nothing
  const hasNoChoice = !form.pharmacyType && !userCenter.inventoryClinicConfig?.isOpenMultiplePharmacy;
  return (
    <KivBasePanel panelStyle={{ marginHorizontal: Sizes.dp8, marginTop: Sizes.dp8 }}>
      {bloc.currentState.canSearchOtherSpec && (
        <ListSettingRadiosItem
          title="剂型"
          options={names}
          check={names[specType]}
          style={inCard()}
          onChanged={(name) => bloc.requestChineseMedicineSpecType(ChineseMedicineSpecType.typeFromName(name))}
        />
      )}
      <OutpatientChinesePrescriptionUsageView
        usageInfo={form}
        isAirPharmacy={form.isAirPharmacy}
        chineseSpecType={specType}
        medicineStateScopeId={form.medicineStateScopeId}
        doseCount={form.doseCount}
        dosageWeight={form.computePrescriptionDosageWeight()}
        minimum={form.vendor?.minimum}
        style={inCard()}
        endIcon={finishedRate ? () => <ChinesePrescriptionInfoFooter finishedRate={finishedRate} /> : undefined}
        onDoseCountChanged={(count = 0) => bloc.requestUpdateChinesePrescriptionDosageAmount(count)}
        onClick={(tab) => bloc.requestAddChineseMedicineUsage(tab)}
      />
      <Row
        title="药房"
        content={(hasNoChoice ? undefined : form.pharmacyName || form.vendorName) || "本地药房"}
        onClick={() => bloc.requestNewModifyPharmacyType()}
      />
      {vendorId && <MedicineStateRow form={form} onClick={() => bloc.requestUpdateMedicineStateScopedId()} />}
      {vendorId && !isHideExpressInfo && (
        <Row
          title="配送地址"
          content={form.deliveryInfo?.displayAddress()}
          contentHint="选择配送地址"
          onClick={() => bloc.requestSelectAirExpress()}
        />
      )}
      {!vendorId && !isHideProcessInfo && (
        <Row
          title="加工"
          content={(isDecoction && processName) || "不加工"}
          onClick={() => bloc.requestModifyProcess()}
        />
      )}
    </KivBasePanel>
  );
});

/** The state in which an outside pharmacy hands the medicine over, and its fee. */
class MedicineStateRow extends BaseComponent<{ form: PrescriptionChineseForm; onClick: () => void }> {
  /**
   * Empty until the request has answered. Until then `medicineState` finds no name, and the row
   * has to do with the bags or the hint.
   */
  private usageScopes: UsageScopesItem[] = [];

  override componentDidMount(): void {
    super.componentDidMount();
    void this.loadScopes();
  }

  /**
   * Runs once for each mounting. A request that yields nothing leaves an empty list, so the row
   * still works without the name. The list is a plain field, which is why a render has to be asked
   * for.
   */
  private async loadScopes(): Promise<void> {
    this.usageScopes = (await ChargeAgent.getUsageScopes(true).catchIgnore()) ?? [];
    this.requestRender();
  }

  /**
   * Looks the name up in two steps, first the category by `usageScopeId` and then its child by
   * `medicineStateScopeId`, so a state is only found within the form's own category. The display
   * name goes before the plain one.
   */
  private medicineState(): string | undefined {
    const { usageScopeId, medicineStateScopeId } = this.props.form;
    const category = this.usageScopes.find(({ id }) => id === usageScopeId);
    const state = category?.children?.find(({ id }) => id === medicineStateScopeId);
    return state?.moxDisplayName ?? state?.name;
  }

  override render(): ReactNode {
    const { form, onClick } = this.props;
    const { medicineStateScopeId: id, processBagUnitCount, totalProcessCount, processPrice = 0 } = form;
    // Bags are told for both `daiJian` and `keLi`, but the button with the fee appears for
    // `daiJian` alone.
    const isDecocted = id === MedicineScopeId.daiJian;
    const isBagged = isDecocted || id === MedicineScopeId.keLi;
    // With 3 bags a dose and 15 in all, the texts are "1剂3袋" and "共15袋". For another state, or a
    // count that is missing or 0, the value is `false` and not a text.
    const perDose = isBagged && !!processBagUnitCount && `1剂${processBagUnitCount}袋`;
    const inAll = isBagged && !!totalProcessCount && `共${totalProcessCount}袋`;
    const fee = `加工费${NumberUtils.formatMaxFixed(processPrice, 2)}`;
    return (
      <Row
        title="药态"
        content={joinTexts([this.medicineState(), perDose, inAll])}
        contentHint="请选择"
        endIcon={isDecocted ? () => <InfoButton label="加工费" text={fee} /> : undefined}
        onClick={onClick}
      />
    );
  }
}
