import { catchError, from, of, Subject, switchMap } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { type DeliveryCompany, DeliveryInfo } from "@/data/patient/delivery-info";
import type { Patient } from "@/data/patient/patient";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { expectedDeliveryFee } from "../utils/delivery-fee";
import { AddressEditPage } from "./address-edit-page";
import { AddressSelectPage } from "./address-select-page";
import { type Couriers, couriersTo, deliveryFeeOf } from "./couriers";

export interface DeliveryInfoEditOptions {
  patient?: Patient;
  deliveryInfo?: DeliveryInfo;
  /** Whether the user can choose who pays. By default the sender pays. */
  payTypeMutable?: boolean;
  /** the sheet for which the delivery fee is calculated */
  chargeData?: ChargeInvoiceDetailData;
  /** an outside pharmacy's order, which has its own delivery */
  chargeForm?: ChargeForm;
}

export interface DeliveryInfoEditResult {
  deliverInfo?: DeliveryInfo;
}

export class State {
  /** absent until the couriers are known */
  deliveryCompanyList?: DeliveryCompany[];
  loadError: unknown;
  ruleInfos: Couriers["ruleInfos"] = new Map();
  deliveryFee?: number | undefined;
  calculateDeliveryFee = false;
  calculateDeliveryFeeFailed: unknown;
  /** whether missing fields are marked */
  showErrorHint = false;
  /** Whether the courier chosen before doesn't deliver to the address. */
  isCourierLost = false;

  /** `deliveryInfo`: shared by all states, and changed in place */
  constructor(readonly deliveryInfo: DeliveryInfo) {}

  get ruleInfo(): string | undefined {
    return this.ruleInfos.get(this.deliveryInfo.deliveryCompany?.id);
  }

  clone(): State {
    return Object.assign(new State(this.deliveryInfo), this);
  }
}

/** Couriers also use other codes: only 0 means payment on delivery. */
export const payTypeOf = (code: number): DeliveryPayType =>
  code ? DeliveryPayType.cashNow : DeliveryPayType.freightCollect;

class _EventInit extends BlocEvent {}
class _EventSelectDeliveryAddress extends BlocEvent {}
class _EventSubmit extends BlocEvent {}
class _EventBack extends BlocEvent {}
class _EventUpdateDeliveryFee extends BlocEvent {
  constructor(readonly fee: number) {
    super();
  }
}
class _EventUpdate extends BlocEvent {
  constructor(readonly change: Partial<Pick<DeliveryInfo, "deliveryCompany" | "deliveryPayType" | "deliveryOrderNo">>) {
    super();
  }
}

/** Works on a copy: whoever goes back has changed nothing, but for the order of an outside pharmacy. */
export class DeliveryInfoEditPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  private isEdited = false;
  private readonly _byExpressGetAvailableCompanyList = new Subject<void>();
  private readonly _calculateDeliveryFeeTrigger = new Subject<void>();

  constructor(private readonly options: DeliveryInfoEditOptions) {
    super();
    this.innerState = new State(JsonMapper.copy(options.deliveryInfo ?? new DeliveryInfo()));
    const { chargeData, chargeForm } = options;
    const expectDeliverFee__ = chargeData && expectedDeliveryFee(chargeData, chargeForm);
    Object.assign(this.innerState.deliveryInfo, { expectDeliverFee__ });
    this.followTriggers();
    void this.dispatch(new _EventInit());
  }

  /** Loads couriers and fees after changes. Answers for a former address or courier are dropped. */
  private followTriggers(): void {
    const { deliveryInfo } = this.innerState;
    const { chargeData, chargeForm } = this.options;
    const formKey = chargeForm?.compareKey();
    this._byExpressGetAvailableCompanyList
      .pipe(
        switchMap(() =>
          from(couriersTo(deliveryInfo, chargeForm)).pipe(catchError((loadError: unknown) => of({ loadError }))),
        ),
      )
      .subscribe((answer) => ("loadError" in answer ? this.update(answer) : this.takeCouriers(answer)))
      .addToDisposableBag(this);
    this._calculateDeliveryFeeTrigger
      .pipe(
        switchMap(() =>
          from(deliveryFeeOf(JsonMapper.copy(chargeData!), deliveryInfo, formKey)).pipe(
            switchMap((deliveryFee) => of({ deliveryFee, calculateDeliveryFeeFailed: undefined })),
            catchError((calculateDeliveryFeeFailed: unknown) => of({ calculateDeliveryFeeFailed })),
          ),
        ),
      )
      .subscribe((answer) => this.update({ calculateDeliveryFee: false, ...answer }))
      .addToDisposableBag(this);
  }

  override get hasUnsavedWork(): boolean {
    return this.isEdited;
  }

  requestLoad(): void {
    void this.dispatch(new _EventInit());
  }
  requestSelectDeliveryAddress(): void {
    void this.dispatch(new _EventSelectDeliveryAddress());
  }
  requestSelectDeliveryCompany(deliveryCompany: DeliveryCompany): void {
    void this.dispatch(new _EventUpdate({ deliveryCompany }));
  }
  requestSelectPayType(deliveryPayType: DeliveryPayType): void {
    void this.dispatch(new _EventUpdate({ deliveryPayType }));
  }
  requestUpdateDeliveryNo(deliveryOrderNo: string): void {
    void this.dispatch(new _EventUpdate({ deliveryOrderNo }));
  }
  requestUpdateDeliveryFee(fee: number): void {
    void this.dispatch(new _EventUpdateDeliveryFee(fee));
  }
  requestSubmit(): Promise<void> {
    return this.dispatch(new _EventSubmit());
  }
  requestBack(): Promise<void> {
    return this.dispatch(new _EventBack());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.update({ loadError: undefined });
    this._byExpressGetAvailableCompanyList.next();
  }

  /** Medicines from online consultations are only sent to some areas. */
  private get scope(): 1 | undefined {
    return this.options.chargeData?.isOnline === 1 ? 1 : undefined;
  }

  @actionEvent(_EventSelectDeliveryAddress)
  protected async _mapEventSelectDeliveryAddress(): Promise<void> {
    const { patient } = this.options;
    const { deliveryInfo } = this.innerState;
    // a new patient has no file yet in which addresses could be stored
    const chosen = patient?.id
      ? await AddressSelectPage.show({ patient, deliveryInfo, type: this.scope })
      : await AddressEditPage.show({ ...(patient && { patient }), deliveryInfo, scopeCheck: this.scope === 1 });
    if (!chosen) return;
    this.isEdited = true;
    this.takeAddress(chosen.address);
    this.update();
    this._byExpressGetAvailableCompanyList.next();
  }

  /**
   * Changes the address. Courier, payment and parcel number are kept, but not a fee that was set for the former
   * address.
   */
  private takeAddress(address: DeliveryInfo = new DeliveryInfo()): void {
    const { id, deliveryName, deliveryMobile, deliveryCountryCode } = address;
    Object.assign(this.innerState.deliveryInfo, {
      id,
      deliveryName,
      deliveryMobile,
      deliveryCountryCode,
      ...address.address(),
      expectDeliverFee__: undefined,
    });
  }

  /** Removes the chosen courier if he doesn't deliver to the address. The user then chooses another one. */
  private takeCouriers({ companies, ruleInfos }: Couriers): void {
    const { deliveryCompany: before } = this.innerState.deliveryInfo;
    const company = companies.find(({ id }) => id === before?.id);
    this.takeCompany(company);
    const isCourierLost = !!before?.id && !company;
    this.update({ deliveryCompanyList: companies, ruleInfos, loadError: undefined, isCourierLost });
    this.calculateFee();
  }

  /**
   * Sets the courier. Who pays only follows the courier's terms if the user can change it, because otherwise it was
   * agreed with the patient.
   */
  private takeCompany(company: DeliveryCompany | undefined): void {
    const { deliveryInfo } = this.innerState;
    deliveryInfo.deliveryCompany = company;
    const { availablePayTypes = [] } = company ?? {};
    const { deliveryPayType = DeliveryPayType.cashNow } = deliveryInfo;
    const isOffered = availablePayTypes.length === 0 || availablePayTypes.some((type) => !type === !deliveryPayType);
    if (deliveryInfo.deliveryPayType !== undefined && (isOffered || !this.options.payTypeMutable)) return;
    deliveryInfo.deliveryPayType = isOffered ? deliveryPayType : payTypeOf(availablePayTypes[0]!);
  }

  @actionEvent(_EventUpdate)
  protected async _mapEventUpdate({ change }: _EventUpdate): Promise<void> {
    this.isEdited = true;
    Object.assign(this.innerState.deliveryInfo, change);
    if (change.deliveryCompany) {
      this.innerState.isCourierLost = false;
      this.takeCompany(change.deliveryCompany);
    }
    this.update();
    if (!("deliveryOrderNo" in change)) this.calculateFee();
  }

  @actionEvent(_EventUpdateDeliveryFee)
  protected async _mapEventUpdateDeliveryFee({ fee }: _EventUpdateDeliveryFee): Promise<void> {
    this.isEdited = true;
    this.innerState.deliveryInfo.expectDeliverFee__ = fee;
    this.calculateFee();
  }

  private calculateFee(): void {
    const { deliveryInfo } = this.innerState;
    if (!this.options.chargeData || !deliveryInfo.displayAddress() || !deliveryInfo.deliveryCompany) return;
    this.update({ calculateDeliveryFee: true });
    this._calculateDeliveryFeeTrigger.next();
  }

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { deliveryInfo } = this.innerState;
    const { addressDetail, deliveryCompany, deliveryPayType } = deliveryInfo;
    const hasAddress = deliveryInfo.displayAddress() && (addressDetail || this.options.chargeForm?.isAirPharmacy);
    if (hasAddress && deliveryCompany && deliveryPayType !== undefined) {
      closePageOf(this, { deliverInfo: deliveryInfo } satisfies DeliveryInfoEditResult);
      return;
    }
    this.update({ showErrorHint: true });
    if (this.options.chargeForm?.isAirPharmacy) void Toast.show("请完善必填项", { warning: true });
  }

  /**
   * Going back keeps the entries for an outside pharmacy's order, even if they are incomplete, because it needs a
   * delivery.
   */
  @actionEvent(_EventBack)
  protected async _mapEventBack(): Promise<void> {
    const { deliveryInfo } = this.innerState;
    const isKept = !!this.options.chargeForm && this.isEdited;
    closePageOf(this, isKept ? ({ deliverInfo: deliveryInfo } satisfies DeliveryInfoEditResult) : undefined);
  }
}
