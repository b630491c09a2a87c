/*
 * Turns requests from the cards into events and lets the handlers change the lines of the form.
 * Edits to a single line, whether an amount, a remark or the points, run through edit into one
 * handler, which changes the line in place, works the total out again where needed and chooses how
 * the change is announced. New points and herbs go to the line in currentFocusItem, so one has to
 * be in focus before they are added.
 */
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { actionEvent } from "@/bloc/bloc";
import type { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { AcupunctureDialog } from "../acupoints/acupuncture-dialog";
import type { AcuPointsItem, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import type { AcupunctureNode } from "../data/reference/cdss-records";
import { refusesAntibiotic } from "../prescription-editor/bloc/antibiotic-rights";
import { cataloguePrice, newItem, orderOf } from "../prescription-editor/bloc/editor-lines";
import * as events from "./external-events";
import { calculationUnitCount, countedByHand, countsAnew, mergePoints, plasterHerb, pointOf } from "./external-lines";
import { ExternalSearchBloc } from "./external-search-bloc";

/** The part of the editor that changes the treatments, with their amounts, points and herbs. */
export abstract class ExternalLinesBloc extends ExternalSearchBloc {
  requestAddSelectGoods(goods: GoodsInfo): void {
    void this.dispatch(new events._EventAddSelectGoods(goods));
  }
  requestDeleteGoods(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventDeleteGoods(formItem));
  }
  /** With `calculation`, `count` is how often the treatment is given; otherwise it is the total amount. */
  requestChangeGoodsInfoUnitCount(formItem: PrescriptionFormItem, count: string, calculation: boolean): void {
    if (calculation) this.edit(formItem, { dosage: count || undefined });
    else this.edit(formItem, { unitCount: typedNumber(count) });
  }
  /** Changes the amount for one point and one time. */
  requestChangeGoodsExternalUnitCount(formItem: PrescriptionFormItem, count: string): void {
    this.edit(formItem, { externalUnitCount: typedNumber(count) });
  }
  requestChangeGoodsExternalUnit(formItem: PrescriptionFormItem, unit: string): void {
    this.edit(formItem, { unit });
  }
  requestChangeMedicineUsageFreq(formItem: PrescriptionFormItem, freq: string): void {
    // An empty choice is ignored: the frequency can be replaced but not cleared.
    if (freq) this.edit(formItem, { freq });
  }
  /** An empty text takes the remark away. */
  requestChangeRequirementText(formItem: PrescriptionFormItem, text: string): void {
    this.edit(formItem, { specialRequirement: text || undefined });
  }
  /** Chooses whether the amount is typed or calculated from the points. */
  requestChangeMedicineUsageBizExtension(formItem: PrescriptionFormItem, isByHand: boolean): void {
    // The total is dropped whichever way the switch goes, so a typed number isn't taken for a
    // calculated one, or the reverse.
    this.edit(formItem, { billingType: isByHand ? countedByHand : undefined, unitCount: undefined });
  }

  private edit(...change: ConstructorParameters<typeof events._EventChangeGoodsInfo>): void {
    void this.dispatch(new events._EventChangeGoodsInfo(...change));
  }

  @actionEvent(events._EventAddSelectGoods)
  protected _mapEventAddSelectGoods({ goods }: events._EventAddSelectGoods): void {
    // Stops before a line is created, so for a refused item this handler leaves the form as it
    // was.
    if (refusesAntibiotic(goods, this.pageProps.allowAntibiotic)) return;
    const { formDetail, items } = this.innerState;
    const line = newItem(goods, undefined);
    calculationUnitCount(line);
    formDetail.prescriptionFormItems = [...items, line];
    // Set before the change is announced, because the new card asks for it while mounting.
    this.added = line.keyId;
    this.ordersChanged();
    this.showLine(line);
  }

  @actionEvent(events._EventDeleteGoods)
  protected _mapEventDeleteGoods({ formItem }: events._EventDeleteGoods): void {
    const { formDetail, items } = this.innerState;
    formDetail.prescriptionFormItems = items.filter(({ keyId }) => keyId !== formItem.keyId);
    this.requestAddGroup();
    this.ordersChanged();
  }

  @actionEvent(events._EventChangeGoodsInfo)
  protected _mapEventChangeGoodsInfo({ formItem, details }: events._EventChangeGoodsInfo): void {
    // Must be taken before the assignment: the line is changed in place, and afterwards both sides
    // of the comparison would be the same.
    const before = orderOf(formItem);
    Object.assign(formItem, details);
    // A new unit brings its own catalogue price. Other edits, such as { dosage: "3" }, have no
    // unit and leave the price alone.
    if (details.unit) Object.assign(formItem, cataloguePrice(formItem.goodsInfo, details.unit));
    // Stands before the second orderOf so that a recalculated total is already in the line when
    // the two are compared.
    if (countsAnew(details)) calculationUnitCount(formItem);
    if (orderOf(formItem) === before) this.changed();
    else this.ordersChanged(formItem);
  }

  // ------------------------------------------------------------ points

  requestModifyAcuPointList(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventModifyAcuPointList(formItem));
  }
  requestAddSelectAcuPoint(acuPoint: AcupunctureNode): void {
    void this.dispatch(new events._EventAddSelectAcuPoint(pointOf(acuPoint)));
  }
  requestDeleteAcuPoint(formItem: PrescriptionFormItem, acuPoint: AcuPointsItem): void {
    // Compares the objects themselves, so the point passed in has to be the one in the line, not a
    // copy.
    this.edit(formItem, { acupoints: formItem.acupoints?.filter((point) => point !== acuPoint) });
  }
  requestModifyAcuPointInfo(formItem: PrescriptionFormItem, point: AcuPointsItem, position: string): void {
    // The position goes into a copy; writing to the point itself would change the line before the
    // handler has noted how it was.
    const changed = Object.assign(JsonMapper.copy(point), { position });
    this.edit(formItem, { acupoints: formItem.acupoints?.map((other) => (other === point ? changed : other)) });
  }

  @actionEvent(events._EventModifyAcuPointList)
  protected async _mapEventModifyAcuPointList({ formItem }: events._EventModifyAcuPointList): Promise<void> {
    const { acupoints = [] } = formItem;
    const picked = await AcupunctureDialog.show(acupoints);
    // When the dialog returns nothing the points stay as they are; otherwise the ones the line had
    // are handed to mergePoints too.
    if (picked) this.edit(formItem, { acupoints: mergePoints(acupoints, picked) });
  }

  @actionEvent(events._EventAddSelectAcuPoint)
  protected _mapEventAddSelectAcuPoint({ acuPoint }: events._EventAddSelectAcuPoint): void {
    const { currentFocusItem: line } = this.innerState;
    const { acupoints = [] } = line ?? {};
    // A point counts as present if the name matches. With no line in focus nothing is added
    // either, yet the search below is run again in each case.
    if (line && !acupoints.some(({ name }) => name === acuPoint.name)) {
      this.edit(line, { acupoints: [...acupoints, acuPoint] });
    }
    void this.searchAgain();
  }

  // ------------------------------------------------------------ herbs of a plaster

  requestAddSelectMedicine(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventAddSelectMedicine(medicine));
  }
  requestDeleteMedicine(formItem: PrescriptionFormItem, medicine: ExternalGoodsItem): void {
    this.edit(formItem, { externalGoodsItems: formItem.externalGoodsItems?.filter((herb) => herb !== medicine) });
  }
  requestModifyMedicineUnitCount(medicine: ExternalGoodsItem, count: string): void {
    void this.dispatch(new events._EventModifyMedicineUnitCount(medicine, count));
  }

  @actionEvent(events._EventAddSelectMedicine)
  protected _mapEventAddSelectMedicine({ medicine }: events._EventAddSelectMedicine): void {
    const { currentFocusItem: line } = this.innerState;
    if (!line) return;
    const { externalGoodsItems: herbs = [] } = line;
    const known = herbs.find(({ goodsId }) => goodsId === medicine.id);
    // A herb already in the plaster is used again and keeps its amount; its keyId is still noted
    // as added, and no second entry with the same goodsId appears.
    const herb = known ?? plasterHerb(medicine);
    this.added = herb.keyId;
    void this.search("");
    this.edit(line, { externalGoodsItems: known ? herbs : [...herbs, herb] });
  }

  @actionEvent(events._EventModifyMedicineUnitCount)
  protected _mapEventModifyMedicineUnitCount(event: events._EventModifyMedicineUnitCount): void {
    event.externalGoodsItem.unitCount = typedNumber(event.count);
    this.changed();
  }
}
