/*
 * Keeps the herb results in step with the text being typed. `again` clears the old results and
 * fires the trigger; the pipeline subscribed in `start` waits, runs the search and merges its
 * outcome into the shared `state` before calling `update`. `start` has to be subscribed before
 * `again` is called, because a Subject doesn't replay a trigger to later subscribers.
 */
import { NEVER, Subject, type Subscription, switchMap, timer } from "rxjs";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseGoodType, ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";

/** The search's part of an editor's state. */
export interface HerbSearchState {
  keyword: string;
  /** pieces or granules, whatever the prescription is made of */
  searchSpecType: ChineseMedicineSpecType;
  loading: boolean;
  loadError?: unknown;
  searchInfo: GoodsInfo[];
  searchListNoStock: GoodsInfo[];
}

/** Identifies the pharmacy whose herbs are searched. */
type Place = Pick<
  PrescriptionChineseForm,
  "pharmacyType" | "pharmacyNo" | "vendorId" | "usageScopeId" | "vendorUsageScopeId"
>;

/** Looks for herbs while the doctor types. Only the latest text is searched for. */
export class HerbSearch {
  private readonly trigger = new Subject<void>();

  constructor(
    private readonly state: HerbSearchState,
    private readonly place: () => Place,
    private readonly update: () => void,
    private readonly clinicId?: string,
  ) {}

  start(): Subscription {
    // A new trigger drops the waiting timer and ignores an answer still on its way: with triggers
    // at 0 and 150 ms, one search starts at 350 ms. An empty keyword switches to NEVER, so a late
    // answer can't refill the lists that `again` has just cleared.
    return this.trigger
      .pipe(switchMap(() => (this.state.keyword ? timer(200).pipe(switchMap(() => this.search())) : NEVER)))
      .subscribe((found) => {
        Object.assign(this.state, found, { loading: false });
        this.update();
      });
  }

  again(): void {
    const loading = this.state.keyword !== "";
    Object.assign(this.state, { loading, loadError: undefined, searchInfo: [], searchListNoStock: [] });
    this.update();
    this.trigger.next();
  }

  private async search(): Promise<Partial<HerbSearchState>> {
    try {
      const found = await this.find();
      return {
        searchInfo: found.filter(({ inStock }) => inStock),
        searchListNoStock: found.filter(({ inStock }) => !inStock),
      };
    } catch (loadError) {
      // Returned instead of thrown, since an error in the stream would end the subscription and
      // later triggers would find nobody listening.
      return { loadError };
    }
  }

  private find(): Promise<GoodsInfo[]> {
    const { keyword, searchSpecType } = this.state;
    const { pharmacyType, pharmacyNo, vendorId, usageScopeId, vendorUsageScopeId } = this.place();
    if (pharmacyType === PharmacyType.air || pharmacyType === PharmacyType.virtual) {
      const { chinesePiece, chineseGranule } = ChineseGoodType;
      const typeId = searchSpecType === ChineseMedicineSpecType.chinesePiece ? chinesePiece : chineseGranule;
      return GoodsAgent.searchAirPharmacyMedicines(
        ...([keyword, typeId, vendorId, undefined, usageScopeId, vendorUsageScopeId] as const),
      );
    }
    const spec = ChineseMedicineSpecType.fullNames()[searchSpecType];
    return GoodsAgent.searchChineseMedicine(keyword, this.clinicId, spec, pharmacyNo);
  }
}
