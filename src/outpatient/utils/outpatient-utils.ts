/*
 * Gathers the outpatient helpers under one class, so that callers need a single import. Most
 * members are plain references to functions of neighbouring modules, and a change in behaviour
 * belongs there. The class adds the list of treatment kinds, for which sheets and charge records
 * are both reduced to their goods and then share one method, and the blank request for an
 * operation. Everything is static, and the tooth subject is one stream for the whole program.
 */
import { Subject } from "rxjs";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { SurgeryArrangement, SurgeryRequest } from "@/data/goods/surgery-request";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { initPrescriptionPharmacyInfo } from "../data/medicine/default-pharmacy";
import { DentistryMedicalRecordKey } from "../data/outpatient-constants";
import { allergicHistoryWaring, regex1, regex2, regex3, regex4 } from "./allergic-history";
import {
  createPrescriptionChineseForm,
  createPrescriptionExternalForm,
  createPrescriptionProductForm,
} from "./editor-forms";
import {
  canEditWithChargeStatus,
  checkPrescriptionFormHasExpected,
  checkPrescriptionFormItemHasExpected,
  clearOutpatientDetailAllExpectedPrice,
  clearPrescriptionFormExpected,
} from "./expected-prices";
import { fillItemFromPrescription, fillPrescriptionFromItem } from "./line-conversion";
import { refreshGoodsInfo } from "./refresh-goods";
import { formsOf, linesOfForm } from "./sheet-forms";

/** What the consultation sheet and the editors around it share. */
export class OutpatientUtils {
  /**
   * Static fields read their imports while this class is being set up. A module named here that
   * imports this one back can therefore meet a constant that has no value yet.
   */
  static readonly DentistryMedicalRecordKey = DentistryMedicalRecordKey;
  /** Fires when the tooth positions of the edited medical record have changed. */
  static readonly asyncOutpatientMedicineRecordTooth = new Subject<void>();

  static readonly regex1 = regex1;
  static readonly regex2 = regex2;
  static readonly regex3 = regex3;
  static readonly regex4 = regex4;
  static readonly allergicHistoryWaring = allergicHistoryWaring;

  /**
   * This and the next function form a pair: the first reads a line into `inputUsages`, the second
   * writes such a usage back together with the goods. Both change the given line and return it.
   * Without a usage, the second writes an empty one, which clears members like the unit and the
   * days.
   */
  static readonly fillItemFromPrescription = fillItemFromPrescription;
  static readonly fillPrescriptionFromItem = fillPrescriptionFromItem;
  static readonly createPrescriptionExternalForm = createPrescriptionExternalForm;
  static readonly createPrescriptionChineseForm = createPrescriptionChineseForm;
  static readonly createPrescriptionProductForm = createPrescriptionProductForm;
  static readonly initPrescriptionPharmacyInfo = initPrescriptionPharmacyInfo;
  /**
   * Changes the lines of the given forms in place, so callers must await it before they read them.
   * It rejects when a lookup fails, and no line has changed by then.
   */
  static readonly refreshGoodsInfo = refreshGoodsInfo;

  static readonly canEditWithChargeStatus = canEditWithChargeStatus;
  static readonly clearPrescriptionFormExpected = clearPrescriptionFormExpected;
  /**
   * Accepts an undefined sheet and leaves charged forms with their prices.
   */
  static readonly clearOutpatientDetailAllExpectedPrice = clearOutpatientDetailAllExpectedPrice;
  /**
   * Looks at the form's own request and at those of its lines; a requested price of 0 counts.
   */
  static readonly checkPrescriptionFormHasExpected = checkPrescriptionFormHasExpected;
  static readonly checkPrescriptionFormItemHasExpected = checkPrescriptionFormItemHasExpected;

  static hasPrescription(sheet: OutpatientInvoiceDetail): boolean {
    // Counts forms, not lines, so a form that is still empty is enough.
    return formsOf(sheet).length > 0;
  }

  static treatmentOptions(sheet: OutpatientInvoiceDetail): string[] {
    // Lines without goods may pass through here, since the shared method drops them.
    const lines = formsOf(sheet).flatMap(linesOfForm);
    return OutpatientUtils.treatmentOptionsFromGoodsInfo(lines.map(({ goodsInfo }) => goodsInfo));
  }

  static treatmentOptionsFromChargeData(sheet: ChargeInvoiceDetailData): string[] {
    // A record without forms, or a form without items, adds nothing.
    const items = (sheet.chargeForms ?? []).flatMap(({ chargeFormItems = [] }) => chargeFormItems);
    return OutpatientUtils.treatmentOptionsFromGoodsInfo(items.map(({ goodsInfo }) => goodsInfo));
  }

  /** In which ways a patient is treated: 西药, 中药饮片, 理疗 ... */
  static treatmentOptionsFromGoodsInfo(goods: readonly (GoodsInfo | undefined)[]): string[] {
    // `flatMap` adds a name as it is and nothing for an empty array, so missing goods and missing
    // or empty names both vanish. The set keeps the order of first appearance: western, none,
    // western, examination gives western, examination.
    return [...new Set(goods.flatMap((item) => item?.displayTypeName || []))];
  }

  /** An empty application for an operation. */
  static getInitSurgeryReq(date = new Date()): SurgeryRequest {
    // The values are assigned to new instances, so the request and its arrangement keep their
    // classes. Each call also makes its own arrays, which an editor may fill without touching
    // another request. Without an argument, the date is that of the call, because the default is
    // evaluated each time.
    return Object.assign(new SurgeryRequest(), {
      isInit: true,
      name: "",
      surgeryDepartmentId: "",
      surgeryDoctorId: "",
      assistantEmployeeIds: [],
      preoperativeDiagnosis: [],
      intendedSurgeries: [],
      type: "",
      isDaytimeSurgery: 0,
      surgeryPosture: "",
      estimateMinutes: "",
      surgicalRequirements: "",
      surgeryArrangement: Object.assign(new SurgeryArrangement(), {
        surgeryDate: date.format("yyyy-MM-dd"),
        operatingRoomId: "",
        operatingRoomName: "",
        anesthesiaDoctorId: "",
        anesthesiaAssistantEmployeeIds: [],
        surgeryNurseEmployeeIds: [],
        circulatingNurseEmployeeIds: [],
        anesthesiaMethod: "",
        asaLevel: "",
        preoperativeFastingFlag: "",
      }),
    });
  }
}
