/*
 * Lets the user edit a copy of an address and answers the stored result to the page that opened
 * it. Input goes through `change` into the one `info` object. Saving checks the fields, merges the
 * edits with the address as it is stored now, optionally checks the delivery scope, and then
 * updates or creates the address. The page closes only when this yields an address; otherwise it
 * stays open with the user's input.
 */
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { DigitsOnlyFormatter } from "@/base-ui/text-input/formatters";
import { openLate } from "@/base-ui/toast/load-to-open";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import type { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { PhoneCountryCodeSelectView } from "@/views/phone-country-code";
import { ChargeAgent } from "../data/charge-agent";
import type { AddressChoice } from "./address-select-page-bloc";
import { deliveryToSave } from "./delivery-to-save";

export interface AddressEditOptions {
  /** the patient whose file keeps the address; without an id it isn't kept */
  patient?: Patient;
  /** the address to change; a new one without it */
  deliveryInfo?: DeliveryInfo;
  /** Whether the clinic must deliver to the address. */
  scopeCheck?: boolean;
}

/** Edits one address to which medicines are sent. */
export class AddressEditPage extends BasePage<AddressEditOptions> {
  /**
   * A copy, so `props.deliveryInfo` keeps the values with which the page was opened.
   * `onTopOfStored` needs those besides the edited ones.
   */
  private readonly info = addressToEdit(this.props);
  private readonly request = new SureRequest();
  /**
   * Set only by `change`, so details that were filled in from the patient don't count as unsaved
   * work.
   */
  private _hasChanged = false;

  /** Answers the address as it is kept now; nothing when the user goes back. */
  static show(options: AddressEditOptions): Promise<AddressChoice | undefined> {
    return KIVNavigator.navigateToPage(<AddressEditPage {...options} />);
  }

  override getAppBarTitle(): string {
    // Uses the same test as `addressToEdit`: an address that has nothing to display is treated as
    // a new one, even if an object was passed.
    return this.props.deliveryInfo?.displayAddress() ? "编辑收货地址" : "新增收货地址";
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="save" text="保存" onClick={() => void this.save()} />];
  }

  override hasUnsavedWork(): boolean {
    return this._hasChanged;
  }

  override async onBackClick(): Promise<void> {
    // Without changes `answer` is false and the page closes at once. Otherwise only the positive
    // button closes it; any other answer keeps the page and its input.
    const answer = this.hasUnsavedWork() && (await showQueryDialog("放弃修改？", "地址还没有保存", "放弃"));
    if (answer === false || answer === DialogIndex.positive) closePageOf(this);
  }

  private async save(): Promise<void> {
    const { props } = this;
    // Comes before any request, so incomplete input costs no call to the service.
    const missing = missingOf(this.info);
    if (missing) {
      void Toast.show(missing, { warning: true });
      return;
    }
    try {
      const info = await this.onTopOfStored();
      if (!info) return;
      // Checks the merged address and not the input alone, because a part that the user didn't
      // touch may come from the stored version. `requireInScope` returns no value, so what is
      // tested here is the answer of `complete`.
      if (props.scopeCheck && !(await this.request.complete("正在保存", () => requireInScope(info)))) return;
      // `findKept` accompanies the sending function because creating an address twice would leave
      // two entries in the patient's file.
      const address = await this.request.once(
        "正在保存",
        () => keepAddress(info, props),
        () => findKept(info, props),
      );
      if (address) closePageOf(this, { address } satisfies AddressChoice);
    } catch (error) {
      void Toast.show(`保存失败：${errorSummary(error)}`, { warning: true });
    }
  }

  /** The address with what colleagues have changed meanwhile. Nothing if it isn't to be saved. */
  private async onTopOfStored(): Promise<DeliveryInfo | undefined> {
    const { info, props } = this;
    const { patient, deliveryInfo: opened } = props;
    // There is nothing to merge with when no patient's file keeps the address, or when the address
    // is new.
    if (!patient?.id || !opened || !info.id) return info;
    const read = () => ChargeAgent.getDeliverList({ patientId: patient.id });
    const addresses = await this.request.run("正在核对", read);
    const stored = addresses?.find(({ id }) => id === info.id);
    // Two cases end here. If the list couldn't be had, `addresses` is undefined and so is the
    // answer, which stops the save. If the list came but lacks this address, the edited one is
    // used as it is.
    if (!stored) return addresses && info;
    // Three versions go in: the stored one, the edited one and the one first opened. Comparing the
    // last two tells which fields this user changed.
    return deliveryToSave(stored, info, opened);
  }

  /**
   * Undefined is allowed as a value so that a field can be cleared. `info` is changed in place,
   * which is why the page has to be asked to render again.
   */
  private change(change: { [field in keyof DeliveryInfo]?: DeliveryInfo[field] | undefined }): void {
    Object.assign(this.info, change);
    this._hasChanged = true;
    this.requestRender();
  }

  private readonly chooseRegion = async (): Promise<void> => {
    const { info } = this;
    // begins with the patient's home region, where most parcels go
    const region = await openLate(
      () => import("@/outpatient/patient-edit/patient-region"),
      ({ chooseRegion }) => chooseRegion(info.addressProvinceId ? info : (this.props.patient ?? info)),
    );
    // Leaving the choice without a region changes nothing and doesn't mark the page as changed.
    if (region) this.change(region as Partial<DeliveryInfo>);
  };

  override renderContent(): ReactNode {
    const { info } = this;
    return (
      <KivScrollView style={{ flex: 1 }}>
        <ListSettingEditItem
          title="收货人"
          style={{ marginTop: Sizes.dp8 }}
          content={info.deliveryName}
          contentHint="填写收货人姓名"
          maxLength={20}
          bottomLine
          onChanged={(deliveryName) => this.change({ deliveryName })}
        />
        <ListSettingEditItem
          title="手机号"
          content={info.deliveryMobile}
          contentHint="填写收货人手机号"
          keyboardType="phone-pad"
          maxLength={11}
          formatter={DigitsOnlyFormatter()}
          bottomLine
          endIcon={() => (
            <PhoneCountryCodeSelectView
              code={info.deliveryCountryCode}
              onChange={(deliveryCountryCode) => this.change({ deliveryCountryCode })}
            />
          )}
          onChanged={(deliveryMobile) => this.change({ deliveryMobile })}
        />
        <ListSettingItem
          title="所在地区"
          content={info.displayAddress(" ", false)}
          contentHint="选择省、市、区"
          itemStyle={ListSettingItemStyle.expandIcon}
          bottomLine
          onClick={() => void this.chooseRegion()}
        />
        <ListSettingEditItem
          title="详细地址"
          content={info.addressDetail}
          contentHint="如道路、门牌号、小区、楼栋号等"
          maxLength={100}
          multiline
          onChanged={(addressDetail) => this.change({ addressDetail })}
        />
      </KivScrollView>
    );
  }
}

/** A copy of the address. A new one begins with the patient's own details. */
export function addressToEdit({ patient, deliveryInfo }: AddressEditOptions): DeliveryInfo {
  const info = JsonMapper.copy(deliveryInfo ?? new DeliveryInfo());
  // An address that already has something to display isn't completed from the patient's details,
  // as it may be meant for another recipient.
  if (info.displayAddress()) return info;
  // `??=` fills only missing fields; an empty text stays empty. The country code below uses `||`
  // for the patient's value, so an empty one becomes "86" too.
  info.deliveryName ??= patient?.name;
  info.deliveryMobile ??= patient?.mobile;
  info.deliveryCountryCode ??= patient?.countryCode || "86";
  return info;
}

/**
 * Answers the message for the first field that fails, from top to bottom of the page, or undefined
 * if the address is complete. Texts of blanks alone count as missing.
 */
function missingOf(info: DeliveryInfo): string | undefined {
  if (!info.deliveryName?.trim()) return "请填写收货人姓名";
  // The number is judged together with its country code, so changing the code alone can make the
  // same digits valid or invalid.
  if (!StringUtils.validateMobile(info.deliveryMobile, info.deliveryCountryCode)) return "请填写正确的手机号";
  if (!info.addressProvinceId) return "请选择所在地区";
  return info.addressDetail?.trim() ? undefined : "请填写详细地址";
}

async function requireInScope(info: DeliveryInfo): Promise<void> {
  // Only an explicit 0 refuses the address; an answer without `isAvailable` lets it pass. Throwing
  // carries the reason as an error instead of a return value.
  if ((await ChargeAgent.deliveryScopeCheck(info))?.isAvailable === 0) throw new Error("地址超出配送范围");
}

/** Looks for a new address whose reply was lost, so that it isn't stored twice. Changes can simply be sent again. */
async function findKept(info: DeliveryInfo, { patient }: AddressEditOptions): Promise<DeliveryInfo | undefined> {
  // Without a patient nothing was stored, and an address with an id is a change rather than a new
  // entry.
  if (!patient?.id || info.id) return undefined;
  // Two addresses are the same if name, number and displayed address agree after trimming, with a
  // missing text equal to an empty one. The line break keeps the parts apart: "ab" and "c" would
  // otherwise match "a" and "bc".
  const facts = (address: DeliveryInfo) =>
    [address.deliveryName, address.deliveryMobile, address.displayAddress()].map((text = "") => text.trim()).join("\n");
  const addresses = await ChargeAgent.getDeliverList({ patientId: patient.id });
  return addresses.find((address) => facts(address) === facts(info));
}

/**
 * Without a patient's id the address is handed back unstored, so the caller still gets it.
 * Otherwise the id of the address decides between updating and creating, and a new one also gets
 * the chain of the current clinic.
 */
async function keepAddress(info: DeliveryInfo, { patient }: AddressEditOptions): Promise<DeliveryInfo> {
  if (!patient?.id) return info;
  if (info.id) return PatientAgent.updateDeliverInfo(patient.id, info);
  return PatientAgent.createDeliverInfo(patient.id, info, userCenter.clinic?.chainId);
}
