/*
 * Switches processing and delivery, stores addresses, and keeps what outside pharmacies need with
 * an order. Changes to a single order first ask `formNow` for the form to work on and stop without
 * one. An address goes either to one form and those sent with it, or to the whole sheet. Looking
 * up a parcel changes nothing on the bill.
 */
import { errorSummary } from "@/base-business/error-text";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { showParcel } from "@/views/patient/show-parcel";
import { ChargeAgent } from "../../data/charge-agent";
import { ChargeFormMedicalRecord } from "../../data/charge-records";
import { chooseDelivery, setDecoctionSwitch, setDeliverySwitch } from "../../utils/charge-ui-utils";
import { areSentTogether, lacksAddress, setDeliveryInfo, setDeliveryInfoWithChargeForm } from "../../utils/delivery";
import { refreshUsageDays } from "../../utils/herbal-forms";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";

/** Processing, delivery, and the details that outside pharmacies need. */
export class BillServices {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventToggleDecoctionDelivery)
  async toggle({ change: { decoction, delivery } }: events._EventToggleDecoctionDelivery): Promise<void> {
    const { bill } = this;
    // Undefined means that the switch was not touched, whereas false turns it off. A refusal here
    // ends the handler before processing is considered.
    if (delivery !== undefined && !(await setDeliverySwitch(bill.sheet, delivery))) return;
    if (decoction !== undefined && !(await setDecoctionSwitch(bill.sheet, decoction))) return;
    bill.linesChanged();
  }

  @actionEvent(events._EventUpdateDeliveryInfo)
  async changeDelivery({ chargeForm }: events._EventUpdateDeliveryInfo): Promise<void> {
    const { bill } = this;
    const info = await chooseDelivery(bill.sheet, chargeForm);
    if (!info) return;
    if (chargeForm) {
      setDeliveryInfoWithChargeForm(chargeForm, true, info);
      // Fills in the address for forms that go in the same parcel and have none. If A gets an
      // address and is sent together with B, which lacks one, and C, which has its own, only B is
      // filled. B gets a copy, so that a later edit of one form does not alter the other.
      for (const form of bill.sheet.chargeForms ?? [])
        if (areSentTogether(form, chargeForm) && lacksAddress(form))
          setDeliveryInfoWithChargeForm(form, true, JsonMapper.copy(info));
    } else setDeliveryInfo(bill.sheet, true, info);
    bill.linesChanged();
  }

  // ------------------------------------------------------------ orders from outside pharmacies

  @actionEvent(events._EventChangeMedicineState)
  async changePreparation({ chargeForm, medicineStateId }: events._EventChangeMedicineState): Promise<void> {
    const form = this.bill.formNow(chargeForm);
    if (!form) return;
    form.medicineStateScopeId = medicineStateId;
    // Follows the new preparation, so that the refresh reads the form with it.
    refreshUsageDays(form);
    this.bill.pricesChanged();
  }

  @actionEvent(events._EventUpdateMedicalRecord)
  async changeRecord({ chargeForm, change }: events._EventUpdateMedicalRecord): Promise<void> {
    const { sheet } = this.bill;
    const form = this.bill.formNow(chargeForm);
    if (!form) return;
    const { chiefComplaint, ...others } = change;
    // a sale has only one complaint, which applies to all orders
    const isOfSale = sheet.isSale && "chiefComplaint" in change;
    // The test above asks whether the key is there, not for its value, so an emptied complaint is
    // stored too.
    if (isOfSale) Object.assign(sheet, { chiefComplaint });
    // On a sale the complaint is kept out of the order's own record, so that it exists in one
    // place.
    const record = isOfSale ? others : change;
    // Later arguments win: fields in the change replace those of the former record, and the rest
    // are kept. Starting from a new object also serves a form without a record.
    form.medicalRecord = Object.assign(new ChargeFormMedicalRecord(), form.medicalRecord, record);
    this.bill.changed();
  }

  @actionEvent(events._EventCheckExpressInfo)
  async viewParcel({ chargeForm }: events._EventCheckExpressInfo): Promise<void> {
    const { slowStep } = this.bill;
    const { id, vendorId } = chargeForm;
    // A second tap during a slow step is ignored.
    if (slowStep.isRunning) return;
    try {
      const parcel = await slowStep.run("正在查询", () => ChargeAgent.getAirPharmacyLogisticsTrace(id, vendorId));
      // The answer is dropped if the cashier no longer waits for it. Awaiting `showParcel` here
      // lets the `catch` report its errors as well.
      if (slowStep.isAwaited) await showParcel(parcel, chargeForm.getDeliveryInfo()?.deliveryCompany?.name);
    } catch (error) {
      void Toast.show(`查询失败：${errorSummary(error)}`, { warning: true });
    }
  }
}
