/*
 * Sends the pharmacy's requests to the service and turns most replies into instances of their
 * classes. A sheet is typically found in the list, read in full, and then dispensed or returned by
 * its id; checking, compounding, processing and delivery are separate requests for the same id.
 * Dispensing and returning also announce their result on the shared `publisher`, the only state
 * kept here. If the service refuses a request, the promise rejects and nothing is announced.
 */
import { Subject } from "rxjs";
import type { Range } from "@/base-ui/utils/collections";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { DispensingForm } from "./dispensing-form";
import { type DispensingDrugReq, formsToSend, type RefundDrugReq } from "./dispensing-requests";
import { DispensingSheet } from "./dispensing-sheet";
import { type DrugOperationRecord, GetDrugOperationRecordsRsp } from "./operation-records";
import type { DispensingStatus, PharmacyTabType } from "./pharmacy-codes";
import {
  DispensingCancelRsp,
  DispensingDrugRsp,
  GetDrugInvoiceListRsp,
  type PharmacyDataEvent,
  PharmacyDataEventDispense,
  PharmacyDataEventRefund,
  PharmacyUpdateDeliveryInfoRsp,
  RefundDrugRsp,
  RefundPreCheckRsp,
} from "./pharmacy-replies";
import { type DispensingSheetCalculateResult, ReDispenseCheckDetail } from "./re-dispense-records";

export interface DispensingListQuery {
  /** a patient, a medicine or the number of a visit */
  keyword?: string | undefined;
  tab?: PharmacyTabType | undefined;
  /** absent: all */
  status?: DispensingStatus[] | undefined;
  pharmacyNo?: number | undefined;
  timeRange?: Range<Date> | undefined;
  offset?: number;
  limit?: number;
}

/** The requests to the dispensing service. */
export class PharmacyDataAgent {
  /** Emits what was dispensed or returned on this device, before the caller gets the answer. */
  static readonly publisher = new Subject<PharmacyDataEvent>();

  /**
   * Without a query this gives the first 20 sheets; raise `offset` by `limit` to get the next
   * ones.
   */
  static getDispensingList(query: DispensingListQuery = {}): Promise<GetDrugInvoiceListRsp> {
    const { keyword = "", tab, status, pharmacyNo, timeRange, offset = 0, limit = 20 } = query;
    // Several statuses are joined by commas, such as "0,3" for waiting and partly dispensed. The
    // time range is sent as whole days, without the time.
    return KIVApiNetwork.get("pharmacy/dispensings", {
      queryParameters: {
        keyword,
        tab,
        status: status?.join(),
        pharmacyNo,
        beginDate: timeRange?.start?.format("yyyy-MM-dd"),
        endDate: timeRange?.end?.format("yyyy-MM-dd"),
        offset,
        limit,
      },
      clazz: GetDrugInvoiceListRsp,
      clearUndefined: true,
    });
  }

  /** The dispensing sheets of a visit, as the service sends them. */
  static async queryDispensingListByPatientOrderId(patientOrderId: string): Promise<Record<string, any>[]> {
    const path = `pharmacy/dispensings/list/by-patient-order-id/${patientOrderId}`;
    // These stay plain objects without the getters of `DispensingSheet`. An empty reply becomes an
    // empty list.
    return (await KIVApiNetwork.get<{ result?: Record<string, any>[] } | undefined>(path))?.result ?? [];
  }

  /**
   * Rejects if the service answers with nothing, so callers can rely on getting a sheet.
   */
  static async getDispensingSheet(id: string): Promise<DispensingSheet> {
    const options = { clazz: DispensingSheet };
    const sheet = await KIVApiNetwork.get<DispensingSheet | undefined>(`pharmacy/dispensings/${id}`, options);
    if (!sheet) throw new Error("发药单不存在");
    if (sheet.isVirtualPharmacy) {
      for (const item of sheet.dispensingForms?.flatMap((form) => form.dispensingFormItems ?? []) ?? []) {
        // Marks the lines and the contents of package deals alike. The mark is worked out once on
        // reading, so it doesn't follow a status that is changed later.
        for (const part of [item, ...(item.composeChildren ?? [])]) part.virtualChecked = part.canDispense;
      }
    }
    return sheet;
  }

  static async getDrugOperationRecords(dispensingSheetId: string): Promise<DrugOperationRecord[]> {
    const path = `pharmacy/dispensings/${dispensingSheetId}/operation/record`;
    const options = { clazz: GetDrugOperationRecordsRsp };
    return (await KIVApiNetwork.get<GetDrugOperationRecordsRsp | undefined>(path, options))?.records ?? [];
  }

  /**
   * Sends the request as it is. Unlike `refundMedicine`, it leaves it to the caller to prepare the
   * forms with `formsToSend`.
   */
  static async dispenseMedicine(id: string, request: DispensingDrugReq): Promise<DispensingDrugRsp> {
    const options = { body: request, clazz: DispensingDrugRsp };
    const path = `pharmacy/dispensings/${id}/dispense`;
    // An empty reply is replaced by an empty object, so that the listeners and the caller get one
    // in either case.
    const rsp = (await KIVApiNetwork.put<DispensingDrugRsp | undefined>(path, options)) ?? new DispensingDrugRsp();
    // Reached only after the service has accepted the request, since a refusal throws at the
    // `await` above.
    PharmacyDataAgent.publisher.next(new PharmacyDataEventDispense(rsp));
    return rsp;
  }

  /** Records the return of the forms' lines, with the quantities that were typed (`count__`). */
  static async refundMedicine(id: string, forms: readonly DispensingForm[]): Promise<RefundDrugRsp> {
    // A typed 0 is sent as 0; only a missing `count__` falls back to `unitCount`. With 3 on the
    // line and 2 typed, 2 go back. The rule holds for the contents of package deals too.
    const body: RefundDrugReq = {
      dispensingForms: formsToSend(forms, ({ count__, unitCount }) => count__ ?? unitCount),
    };
    const options = { body, clazz: RefundDrugRsp };
    const path = `pharmacy/dispensings/${id}/undispense`;
    const rsp = (await KIVApiNetwork.put<RefundDrugRsp | undefined>(path, options)) ?? new RefundDrugRsp();
    PharmacyDataAgent.publisher.next(new PharmacyDataEventRefund(rsp));
    return rsp;
  }

  /** Whether the social insurance allows these lines to be returned without others. */
  static checkRefund(
    id: string,
    list: { dispensingFormItemId: string; doseCount?: number; unitCount?: number }[],
  ): Promise<RefundPreCheckRsp | undefined> {
    // `unitCount` is the quantity to be returned, not the one on the line. The reply names what
    // would still have to be returned along with it.
    const options = { body: { list }, clazz: RefundPreCheckRsp };
    return KIVApiNetwork.post(`pharmacy/dispensings/${id}/undispense/pre-check`, options);
  }

  /**
   * Calculates how returned medicines would be dispensed again. Pass an earlier result to calculate with the changes
   * made in it.
   */
  static reDispenseDetailCalculate(
    id: string,
    dispensingSheetCalculateResult?: DispensingSheetCalculateResult,
  ): Promise<ReDispenseCheckDetail | undefined> {
    // Without an earlier result the service proposes the batches itself. Otherwise change the
    // lines inside that result and pass it whole.
    return KIVApiNetwork.post(`pharmacy/dispensings/${id}/re-dispense/calculate`, {
      body: { dispensingSheetCalculateResult },
      clazz: ReDispenseCheckDetail,
    });
  }

  // further steps, such as delivery and processing

  static updateDeliveryInfo(id: string, info: DeliveryInfo): Promise<PharmacyUpdateDeliveryInfoRsp> {
    // Pass the complete details, not only the changed ones: missing parts of the address, the
    // recipient or the courier are sent as empty strings instead of being left out.
    const { deliveryCompany, deliveryOrderNo, deliveryPayType } = info;
    const body = {
      deliveryCompanyId: deliveryCompany?.id ?? "",
      deliveryCompanyName: deliveryCompany?.name ?? "",
      deliveryOrderNo,
      addressProvinceId: info.addressProvinceId ?? "",
      addressProvinceName: info.addressProvinceName ?? "",
      addressCityId: info.addressCityId ?? "",
      addressCityName: info.addressCityName ?? "",
      addressDistrictId: info.addressDistrictId ?? "",
      addressDistrictName: info.addressDistrictName ?? "",
      addressDetail: info.addressDetail ?? "",
      deliveryName: info.deliveryName ?? "",
      deliveryMobile: info.deliveryMobile ?? "",
      deliveryPayType,
    };
    const options = { body, clazz: PharmacyUpdateDeliveryInfoRsp };
    return KIVApiNetwork.put(`pharmacy/dispensings/${id}/delivery`, options);
  }

  /** Records that the parcel was sent. */
  static completeDelivery(id: string): Promise<unknown> {
    // The service refuses this until the sheet has been dispensed.
    return KIVApiNetwork.put(`pharmacy/dispensings/${id}/delivered`);
  }

  /** `additionalList` tells when patients can collect their medicine. */
  static updateProcessStatus(
    id: string,
    formIds: string[] = [],
    operatorId?: string,
    additionalList?: { formId: string; takeMedicationTime?: string }[],
  ): Promise<unknown> {
    // The collection times are given for each form, so one request can hold different times.
    const body = { formIds, operatorId, additionalList };
    return KIVApiNetwork.put(`pharmacy/dispensings/${id}/processed`, { body });
  }

  /**
   * Records that the prescriptions were checked. Where a clinic requires this, compounding and
   * dispensing are refused until it is done.
   */
  static updatePrescriptionStatus(id: string, formIds: string[] = [], operatorId?: string): Promise<unknown> {
    return KIVApiNetwork.put(`pharmacy/dispensings/${id}/audit`, { body: { formIds, operatorId } });
  }

  /**
   * Takes the check back. Compounding builds on it, so that must be canceled first.
   */
  static cancelPrescriptionStatus(id: string): Promise<DispensingCancelRsp | undefined> {
    return KIVApiNetwork.put(`pharmacy/dispensings/${id}/audit/cancel`, { clazz: DispensingCancelRsp });
  }

  /**
   * Records that the medicines were compounded, which has to follow the check. Several people can
   * be named here, but only one for the check.
   */
  static updatePrescriptionCompoundStatus(
    id: string,
    formIds: string[] = [],
    operatorIds?: string[],
  ): Promise<unknown> {
    return KIVApiNetwork.put(`pharmacy/dispensings/${id}/compound`, { body: { formIds, operatorIds } });
  }

  /**
   * Sets compounding back to waiting, after which it can be recorded again. This is refused once
   * the medicines have been dispensed.
   */
  static cancelPrescriptionCompoundStatus(id: string): Promise<DispensingCancelRsp | undefined> {
    return KIVApiNetwork.put(`pharmacy/dispensings/${id}/compound/cancel`, { clazz: DispensingCancelRsp });
  }
}
