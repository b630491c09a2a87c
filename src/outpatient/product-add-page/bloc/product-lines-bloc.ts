/*
 * Turns requests about products into events whose handlers change the shared working state. Adding
 * and deleting change the group and ask for new prices directly. Other changes to a usage go
 * through `edit`, which asks for prices only if the unit, the quantity or the pharmacy number
 * differs afterwards. Dosage, days and frequency pass through `changeCourse`, which derives the
 * quantity from them. Acupuncture points and executors come from dialogs, so their handlers wait
 * for an answer and change nothing without one.
 */
import { actionEvent } from "@/bloc/bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { AcuPointsItem, PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { refusesAntibiotic } from "../../prescription-editor/bloc/antibiotic-rights";
import { addLine, removeLine } from "../../prescription-editor/bloc/editor-groups";
import { freqNamed } from "../../prescription-editor/bloc/usage-rules";
import type { Executor } from "../executors/product-add-executor-dialog";
import * as events from "./product-add-events";
import { productPages as pages } from "./product-pages";
import { ProductSearchBloc } from "./product-search-bloc";
import { allowsDecimals, changeCourse, newUsage } from "./product-usage";

/**
 * The part of the editor that changes the products and how they are carried out. Texts are passed as typed; an empty
 * one removes the value.
 */
export abstract class ProductLinesBloc extends ProductSearchBloc {
  /** Adds a product that was found. */
  requestAddSelectList(medicine: GoodsInfo): void {
    // The promise isn't awaited: callers get no result, and the effect shows up as a new state.
    void this.dispatch(new events._EventAddMedicine(medicine));
  }
  requestDeleteMedicine(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventDeleteMedicine(medicine));
  }
  /** Opens a product to be filled in. */
  requestFocusItem(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventFocusItem(medicine));
  }
  requestUpdateTreatmentAmount(medicine: GoodsInfo, count: string): void {
    void this.dispatch(new events._EventUpdateTreatmentAmount(medicine, count));
  }
  /**
   * May also clear the quantity, if it is a fraction that the new unit doesn't allow.
   */
  requestModifyGoodsUnit(medicine: GoodsInfo, unit: string): void {
    void this.dispatch(new events._EventModifyGoodsUnit(medicine, unit));
  }
  /**
   * Recalculates the quantity from the course, so a quantity typed before is overwritten as soon
   * as the days are known.
   */
  requestUpdateProductDailyDosage(medicine: GoodsInfo, dailyDosage: string): void {
    void this.dispatch(new events._EventUpdateProductDailyDosage(medicine, dailyDosage));
  }
  requestUpdateProductDays(medicine: GoodsInfo, days: string): void {
    void this.dispatch(new events._EventUpdateProductDays(medicine, days));
  }
  requestUpdateProductFreq(medicine: GoodsInfo, freq: string): void {
    void this.dispatch(new events._EventUpdateProductFreq(medicine, freq));
  }
  requestUpdateTreatmentRemark(medicine: GoodsInfo, remark: string): void {
    void this.dispatch(new events._EventUpdateTreatmentRemark(medicine, remark));
  }
  requestSelectAcupuncturePoints(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventSelectAcupuncturePoints(medicine));
  }
  requestModifyGoodsToothNos(medicine: GoodsInfo, tooth: number[]): void {
    void this.dispatch(new events._EventModifyGoodsToothNos(medicine, tooth));
  }
  /** Without `pharmacy`, the chosen one is removed. */
  requestModifyGoodsPharmacy(medicine: GoodsInfo, pharmacy: PharmacyListItem | undefined): void {
    void this.dispatch(new events._EventModifyGoodsPharmacy(medicine, pharmacy));
  }
  /** Asks which doctors and nurses carry the products out. */
  requestChangeProductDoctorInfo(): void {
    void this.dispatch(new events._EventChangeProductDoctorInfo());
  }

  @actionEvent(events._EventAddMedicine)
  protected _mapEventAddMedicine({ medicine }: events._EventAddMedicine): void {
    // Stops before the list is touched, so a refused product neither sets `hasChanged` nor asks
    // for a price.
    if (refusesAntibiotic(medicine, this.options.allowAntibiotic)) return;
    const { group } = this.innerState;
    // The usage starts with a quantity of 1 in the first sale unit, so the line can be priced
    // before anything is typed.
    addLine(group, medicine, newUsage(medicine, this.initProductPharmacyInfo(medicine)));
    this.ordersChanged();
  }

  /** Which pharmacy hands it out unless the doctor chooses another. */
  protected initProductPharmacyInfo(goods: GoodsInfo): PharmacyListItem | undefined {
    // Without a configuration the result is undefined and the usage starts without a pharmacy.
    // Otherwise the product's own pharmacy comes first, and the default for the department and
    // type is the fallback. The test `no != null` keeps a pharmacy without a number from matching
    // a product without one, since undefined equals undefined.
    const { pharmacyInfoConfig: config } = this.innerState;
    const typeId = goods.typeId ?? GoodsType.GoodsTypeAndSubType2TypeId(goods);
    return (
      config?.filterNormalPharmacyList.find(({ no }) => no != null && no === goods.pharmacyNo) ??
      config?.getDefaultPharmacy({
        departmentId: this.options.detailData.departmentId,
        goodsInfo: { typeId, customTypeId: goods.customTypeId },
      })
    );
  }

  @actionEvent(events._EventDeleteMedicine)
  protected _mapEventDeleteMedicine({ medicine }: events._EventDeleteMedicine): void {
    removeLine(this.innerState.group, medicine);
    // The total of the list changes even though the remaining lines don't. After the last product
    // is removed, `createForm` gives undefined and there is no sheet to price.
    this.ordersChanged();
  }

  @actionEvent(events._EventFocusItem)
  protected _mapEventFocusItem({ medicine }: events._EventFocusItem): void {
    // Moves only the focus: `hasChanged` stays as it is and no price is asked for.
    this.focus(medicine);
  }

  // ------------------------------------------------------------ amounts

  @actionEvent(events._EventUpdateTreatmentAmount)
  protected _mapEventUpdateTreatmentAmount({ medicine, value }: events._EventUpdateTreatmentAmount): void {
    this.edit(medicine, (usage) => {
      // "2.5" is stored as 2.5, while "", "0" and "abc" leave the product without a quantity,
      // because `numberOf` turns 0 and NaN into undefined. A typed quantity lasts until a change
      // of the course yields another.
      usage.unitCount = numberOf(value);
    });
  }

  @actionEvent(events._EventModifyGoodsUnit)
  protected _mapEventModifyGoodsUnit({ medicine, value: unit }: events._EventModifyGoodsUnit): void {
    this.edit(medicine, (usage) => {
      usage.unit = unit;
      // Checked against the new unit: 1.5 is cleared if that unit can't be split, while 2 stays.
      // The doctor then has to enter a quantity again, as rounding would change the order
      // unnoticed.
      if (!Number.isInteger(usage.unitCount) && !allowsDecimals(medicine, unit)) usage.unitCount = undefined;
    });
  }

  @actionEvent(events._EventUpdateProductDailyDosage)
  protected _mapEventUpdateProductDailyDosage({ medicine, value }: events._EventUpdateProductDailyDosage): void {
    // With 3 days and no frequency, a dosage of 2 gives a quantity of 6. Emptying the field gives
    // 3, since a missing dosage counts as 1.
    this.edit(medicine, (usage) => changeCourse(usage, { dailyDosage: numberOf(value) }));
  }

  @actionEvent(events._EventUpdateProductDays)
  protected _mapEventUpdateProductDays({ medicine, value }: events._EventUpdateProductDays): void {
    // Emptying the days keeps the last quantity: without a frequency, 3 days at 2 a day gave 6,
    // and 6 remains.
    this.edit(medicine, (usage) => changeCourse(usage, { days: numberOf(value) }));
  }

  @actionEvent(events._EventUpdateProductFreq)
  protected _mapEventUpdateProductFreq({ medicine, value }: events._EventUpdateProductFreq): void {
    // With a frequency, `takes` supplies the number of times for the days; without one, each day
    // counts once.
    this.edit(medicine, (usage) => changeCourse(usage, { freq: freqNamed(value) }));
  }

  // ------------------------------------------------------------ how it is done

  @actionEvent(events._EventUpdateTreatmentRemark)
  protected _mapEventUpdateTreatmentRemark({ medicine, value: name }: events._EventUpdateTreatmentRemark): void {
    this.edit(medicine, (usage) => {
      // The whole requirement is replaced, so nothing of an earlier one remains. It doesn't count
      // in `orderOf`, so prices are kept.
      usage.specialRequirement = { name };
    });
  }

  @actionEvent(events._EventSelectAcupuncturePoints)
  protected async _mapEventSelectAcupuncturePoints(event: events._EventSelectAcupuncturePoints): Promise<void> {
    const points = this.innerState.usageOf(event.medicine)?.acuPoints ?? [];
    const chosen = await pages.acupoints(points);
    // An empty choice is an array and passes this test, so it clears the points; only a closed
    // dialog stops here.
    if (!chosen) return;
    // points that were chosen before keep their sides
    const known = new Map(points.map((point) => [point.name, point]));
    // `edit` looks the usage up again after the wait, so nothing is written if the product has
    // been removed by then.
    this.edit(event.medicine, (usage) => {
      usage.acuPoints = chosen.map(
        ({ id, name, type }) => known.get(name) ?? Object.assign(new AcuPointsItem(), { id, name, type }),
      );
    });
  }

  @actionEvent(events._EventModifyGoodsToothNos)
  protected _mapEventModifyGoodsToothNos({ medicine, value }: events._EventModifyGoodsToothNos): void {
    this.edit(medicine, (usage) => {
      // The array is stored without a copy. If the caller changed it later, the usage would change
      // without `edit` noticing.
      usage.toothNos = value;
    });
  }

  @actionEvent(events._EventModifyGoodsPharmacy)
  protected _mapEventModifyGoodsPharmacy({ medicine, value }: events._EventModifyGoodsPharmacy): void {
    this.edit(medicine, (usage) => {
      // Another pharmacy number changes `orderOf`, so `edit` then clears the prices, including
      // bargained ones.
      usage.pharmacyInfo = value;
      // This line is temporary: it exists to call `resetStockByPharmacyNo` with the product and
      // the new number, and isn't added to the group.
      const line = Object.assign(new PrescriptionFormItem(), { productInfo: medicine, pharmacyNo: value?.no });
      if (value && medicine.pharmacyGoodsStockList) line.resetStockByPharmacyNo();
    });
  }

  @actionEvent(events._EventChangeProductDoctorInfo)
  protected async _mapEventChangeProductDoctorInfo(): Promise<void> {
    const { innerState } = this;
    // Read once, so the dialog and the loop after it work on the same products.
    const goodsInfoList = innerState.carriedOut;
    // Builds a map from `scrollKey` to a person. A product without a usage yields an empty array,
    // which `flatMap` drops.
    const currentOf = (personOf: (usage: MedicineUsage) => Executor) =>
      new Map(
        goodsInfoList.flatMap((goods): [string, Executor][] => {
          const usage = innerState.usageOf(goods);
          return usage ? [[goods.scrollKey, personOf(usage)]] : [];
        }),
      );
    // The usage's flat fields are reshaped into an `Executor` here and back again below. Only the
    // doctor brings a department.
    const chosen = await pages.executors({
      goodsInfoList,
      doctorList: currentOf(({ doctorId: id, doctorName: name, departmentId, departmentName }) => {
        return { id, name, departmentId, departmentName };
      }),
      nurseList: currentOf(({ nurseId: id, nurseName: name }) => ({ id, name })),
    });
    if (!chosen) return;
    for (const goods of goodsInfoList) {
      const {
        id: doctorId,
        name: doctorName,
        departmentId,
        departmentName,
      } = chosen.doctorList.get(goods.scrollKey) ?? {};
      const { id: nurseId, name: nurseName } = chosen.nurseList.get(goods.scrollKey) ?? {};
      // If nobody in particular is chosen as doctor, `doctorId` becomes "" and the department
      // undefined. `Object.assign` copies undefined as well, so the former department doesn't
      // linger.
      const people = { doctorId, doctorName, departmentId, departmentName, nurseId, nurseName };
      // People don't count in `orderOf`, so prices stay, but confirming the dialog marks the list
      // as changed even if the same people were kept.
      this.edit(goods, (usage) => Object.assign(usage, people));
    }
  }
}

/** 0 counts as an empty field. */
const numberOf = (text: string): number | undefined => Number(text) || undefined;
