/*
 * Carries out what the cashier does with processing, delivery and the details of orders from
 * outside pharmacies. A request method only wraps its arguments in an event; the handler marked
 * with `actionEvent` for that event class then works on `this.sheet` or on the form given.
 * Requests that change the sheet go through `edit`, while the parcel query is dispatched directly
 * because it changes nothing. A handler reports its change as its last step, and one that got no
 * answer to its question returns before that.
 */
import { errorSummary } from "@/base-business/error-text";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { showParcel } from "@/views/patient/show-parcel";
import { ChargeAgent } from "../../data/charge-agent";
import { type ChargeForm, ChargeFormMedicalRecord } from "../../data/charge-records";
import { chooseDelivery, setDecoctionSwitch, setDeliverySwitch } from "../../utils/charge-ui-utils";
import { setDeliveryInfo, setDeliveryInfoWithChargeForm } from "../../utils/delivery";
import { refreshUsageDays } from "../../utils/herbal-forms";
import { ChargePeopleBloc } from "./charge-people-bloc";
import * as events from "./sheet-events";

/** The part of the sheet for processing, delivery, and the details that outside pharmacies need. */
export abstract class ChargeDetailsBloc extends ChargePeopleBloc {
  /** Switches processing or delivery on or off. Switching it on asks for the details. */
  requestToggleDecoctionDelivery(change: events._EventToggleDecoctionDelivery["change"]): void {
    this.edit(new events._EventToggleDecoctionDelivery(change));
  }
  requestUpdateDeliveryInfo(chargeForm?: ChargeForm): void {
    this.edit(new events._EventUpdateDeliveryInfo(chargeForm));
  }

  requestChangeMedicineState(chargeForm: ChargeForm, medicineStateId: string): void {
    this.edit(new events._EventChangeMedicineState(chargeForm, medicineStateId));
  }
  requestUpdateMedicalRecord(chargeForm: ChargeForm, change: Partial<ChargeFormMedicalRecord>): void {
    this.edit(new events._EventUpdateMedicalRecord(chargeForm, change));
  }
  requestCheckExpressInfo(chargeForm: ChargeForm): void {
    void this.dispatch(new events._EventCheckExpressInfo(chargeForm));
  }

  // ------------------------------------------------------------ processing and delivery

  @actionEvent(events._EventToggleDecoctionDelivery)
  protected async _mapEventToggleDecoctionDelivery(event: events._EventToggleDecoctionDelivery): Promise<void> {
    const { decoction, delivery } = event.change;
    // `undefined` means that the switch isn't part of the change, so `{ delivery: false }` leaves
    // processing alone. If delivery is refused, processing isn't tried.
    if (delivery !== undefined && !(await setDeliverySwitch(this.sheet, delivery))) return;
    if (decoction !== undefined && !(await this.setDecoction(decoction))) return;
    this._medicineChanged();
  }

  private async setDecoction(decoction: boolean): Promise<boolean> {
    // The switch doesn't depend on this configuration being readable: without one, the last
    // argument below is simply `false`.
    const config = await OnlinePropertyConfigProvider.instance.getClinicDispensingConfig().catchIgnore();
    return setDecoctionSwitch(this.sheet, decoction, !!config?.isOpenTakeMedicationTime);
  }

  @actionEvent(events._EventUpdateDeliveryInfo)
  protected async _mapEventUpdateDeliveryInfo({ chargeForm }: events._EventUpdateDeliveryInfo): Promise<void> {
    const info = await chooseDelivery(this.sheet, chargeForm);
    if (!info) return;
    // The same `chargeForm` decides what is asked about and where the answer goes: to that one
    // order, or without it to the sheet.
    if (chargeForm) setDeliveryInfoWithChargeForm(chargeForm, true, info);
    else setDeliveryInfo(this.sheet, true, info);
    this._medicineChanged();
  }

  // ------------------------------------------------------------ orders from outside pharmacies

  @actionEvent(events._EventChangeMedicineState)
  protected async _mapEventChangeMedicineState(event: events._EventChangeMedicineState): Promise<void> {
    const { chargeForm, medicineStateId } = event;
    chargeForm.medicineStateScopeId = medicineStateId;
    // Has to follow the assignment, since the form is all that `refreshUsageDays` gets to see the
    // new state.
    refreshUsageDays(chargeForm);
    this._setHasChanged();
  }

  @actionEvent(events._EventUpdateMedicalRecord)
  protected async _mapEventUpdateMedicalRecord(event: events._EventUpdateMedicalRecord): Promise<void> {
    const { chargeForm, change } = event;
    const { chiefComplaint, ...others } = change;
    // a sale has only one complaint, which applies to all orders
    const isOfSale = this.sheet.isSale && "chiefComplaint" in change;
    // The test for the key, not for its value, lets a complaint be cleared: `{ chiefComplaint:
    // undefined }` overwrites the sheet's, while a change without the key leaves it.
    if (isOfSale) Object.assign(this.sheet, { chiefComplaint });
    const record = isOfSale ? others : change;
    // Later sources win, so fields missing from the change keep their old values. A form without a
    // record is fine too, as `Object.assign` skips `undefined`.
    chargeForm.medicalRecord = Object.assign(new ChargeFormMedicalRecord(), chargeForm.medicalRecord, record);
    this.changed();
  }

  @actionEvent(events._EventCheckExpressInfo)
  protected async _mapEventCheckExpressInfo({ chargeForm }: events._EventCheckExpressInfo): Promise<void> {
    const { id, vendorId } = chargeForm;
    // Drops a further tap while a slow step is under way, so queries don't pile up.
    if (this.slowStep.isRunning) return;
    try {
      const parcel = await this.slowStep.run("正在查询", () => ChargeAgent.getAirPharmacyLogisticsTrace(id, vendorId));
      // Awaited within the `try`, so that a failure to show the parcel is told just like a failed
      // query.
      await showParcel(parcel, chargeForm.getDeliveryInfo()?.deliveryCompany?.name);
    } catch (error) {
      void Toast.show(`查询失败：${errorSummary(error)}`, { warning: true });
    }
  }
}
