/*
 * Holds a patient's delivery addresses and decides what the page showing them answers when it
 * closes. Requests from the page become events, and the handler bound to an event's class does the
 * work. An addition, edit or deletion that goes through ends in a fresh load, so the list comes
 * from the service and isn't patched here. An edit or deletion of the address chosen before is
 * also kept in `changed`, because closing without a new pick must still report it. The answer is
 * an address to use, an empty object that drops the former choice, or undefined, which leaves it
 * alone.
 */
import { failedChange } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { ChargeAgent } from "../data/charge-agent";
import { AddressEditPage } from "./address-edit-page";

export interface AddressSelectOptions {
  patient: Patient;
  /** includes the address chosen before */
  deliveryInfo: DeliveryInfo;
  /** 1: only addresses to which the clinic delivers */
  type?: 1 | undefined;
}

export interface AddressChoice {
  /** missing if the address chosen before doesn't exist any more */
  address?: DeliveryInfo | undefined;
}

export class State {
  loading = true;
  loadError: unknown;
  addresses: DeliveryInfo[] = [];

  /**
   * An address without `isAvailable` counts as available. Only an explicit 0 puts it in the other
   * group, so the two getters split the list without overlap or loss.
   */
  get availableDeliverInfo(): DeliveryInfo[] {
    return this.addresses.filter(({ isAvailable }) => isAvailable !== 0);
  }
  get unAvailableDeliverInfo(): DeliveryInfo[] {
    return this.addresses.filter(({ isAvailable }) => isAvailable === 0);
  }

  /**
   * The copy is shallow and shares the `addresses` array, so a change must replace the array, as
   * loading does, and not edit it in place.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventAddAddress extends BlocEvent {}
class _EventBack extends BlocEvent {}
class AddressEvent extends BlocEvent {
  constructor(readonly address: DeliveryInfo) {
    super();
  }
}
class _EventUseAddress extends AddressEvent {}
class _EventModifyAddress extends AddressEvent {}
class _EventDeleteAddress extends AddressEvent {}

export class AddressSelectPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();
  private readonly request = new OneRequest(this);
  /** Set if the address chosen before was changed or deleted here. */
  private changed?: AddressChoice;

  constructor(private readonly options: AddressSelectOptions) {
    super();
    this.requestLoad();
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  requestUseAddress(address: DeliveryInfo): void {
    void this.dispatch(new _EventUseAddress(address));
  }
  requestAddAddress(): void {
    void this.dispatch(new _EventAddAddress());
  }
  requestModifyAddress(address: DeliveryInfo): void {
    void this.dispatch(new _EventModifyAddress(address));
  }
  requestDeleteAddress(address: DeliveryInfo): void {
    void this.dispatch(new _EventDeleteAddress(address));
  }
  requestBack(): void {
    void this.dispatch(new _EventBack());
  }

  /**
   * The id must exist, otherwise two addresses without ids would count as the same one.
   */
  isChosen({ id }: DeliveryInfo): boolean {
    return !!id && id === this.options.deliveryInfo.id;
  }
  /**
   * Being out of reach only matters when `type` is 1: with `isAvailable` 0, type 1 gives false and
   * a missing type gives true.
   */
  canUse({ isAvailable }: DeliveryInfo): boolean {
    return isAvailable !== 0 || this.options.type !== 1;
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { patient, type } = this.options;
    try {
      const addresses = await ChargeAgent.getDeliverList({ patientId: patient.id, type });
      this.update({ addresses, loading: false, loadError: undefined });
    } catch (loadError) {
      // Addresses from an earlier load stay in the state. `_mapEventBack` therefore looks at
      // `loadError` before it relies on the list.
      this.update({ loading: false, loadError });
    }
  }

  @actionEvent(_EventUseAddress)
  protected async _mapEventUseAddress({ address }: _EventUseAddress): Promise<void> {
    if (this.canUse(address)) closePageOf(this, { address } satisfies AddressChoice);
  }

  @actionEvent(_EventAddAddress)
  protected async _mapEventAddAddress(): Promise<void> {
    const { patient } = this.options;
    // A new address isn't picked by itself. The user still has to tap it in the reloaded list.
    if (await AddressEditPage.show({ patient })) await this._mapEventInit();
  }

  @actionEvent(_EventModifyAddress)
  protected async _mapEventModifyAddress({ address: deliveryInfo }: _EventModifyAddress): Promise<void> {
    const { patient, type } = this.options;
    // the chosen address stays chosen, so it must remain in the area of delivery
    const scopeCheck = type === 1 && this.isChosen(deliveryInfo);
    const edited = await AddressEditPage.show({ patient, deliveryInfo, scopeCheck });
    if (!edited) return;
    // The comparison uses the id from the options, so a second edit replaces the first, and a
    // later deletion replaces both with an empty object.
    if (this.isChosen(deliveryInfo)) this.changed = edited;
    await this._mapEventInit();
  }

  @actionEvent(_EventDeleteAddress)
  protected async _mapEventDeleteAddress({ address }: _EventDeleteAddress): Promise<void> {
    if ((await showQueryDialog("删除收货地址？", address.displayAddress(), "删除")) !== DialogIndex.positive) return;
    try {
      const remove = () => PatientAgent.deleteDeliverInfo(this.options.patient.id!, address.id!);
      if (!(await this.request.complete("正在删除", remove))) return;
    } catch (error) {
      void Toast.show(failedChange("删除失败", error).join("："), { warning: true });
      // `changed` stays untouched after a failed deletion, and the reload shows what the service
      // really holds.
      return this._mapEventInit();
    }
    if (this.isChosen(address)) this.changed = {};
    await this._mapEventInit();
  }

  /** Going back removes the chosen address if it was changed or deleted, or isn't in the area of delivery. */
  @actionEvent(_EventBack)
  protected async _mapEventBack(): Promise<void> {
    const { loading, loadError, addresses } = this.innerState;
    const { deliveryInfo: chosen } = this.options;
    // Without a complete list, or without an id to look for, nothing can be said about the former
    // choice, so it is kept unless `changed` is set.
    const isUnknown = loading || loadError !== undefined || !chosen.id;
    // The id alone isn't enough: if the stored address now reads differently, the former choice no
    // longer matches it.
    const isSame = (address: DeliveryInfo) =>
      address.id === chosen.id && address.displayAddress() === chosen.displayAddress();
    const isLeft = isUnknown || addresses.some((address) => isSame(address) && this.canUse(address));
    // `changed` comes first because it holds the newer data. Without it, a chosen id "7" and a
    // loaded list with only "8" give an empty object, which removes the choice.
    closePageOf(this, this.changed ?? (isLeft ? undefined : ({} satisfies AddressChoice)));
  }
}
