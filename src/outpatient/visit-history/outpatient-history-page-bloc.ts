/*
 * Loads a patient's visits page by page and runs the steps from tapping a visit to answering with
 * what was copied. The constructor starts the first load, and later requests arrive as events.
 * Opening a visit fetches its whole sheet, settles whether prescriptions may be seen, and then
 * waits for the dialog. If something was chosen, the page closes with that choice, after Chinese
 * forms have been adapted when the clinic has no air pharmacy. The state shares one list object
 * between its clones.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { readSkinTests } from "@/charge/data/skin-tests";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { Patient } from "@/data/patient/patient";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { ClinicAirPharmacyConfig } from "@/user-center/pharmacy-settings";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientHistoryDialogAction } from "../data/history-choice";
import { OutpatientAgent } from "../data/outpatient-agent";
import { takeSkinTests, testedLines } from "../orders/skin-tests";
import { dispenseInClinic } from "../prescription-editor/pharmacy/herbal-pharmacy";
import { isCanCheckPrescription } from "../utils/prescription-access";
import type { OutpatientHistoryPagType } from "./history-kind";
import { OutpatientHistoryDialog } from "./outpatient-history-dialog";

export interface OutpatientHistoryOptions {
  type: OutpatientHistoryPagType;
  patient: Patient;
  /** Nothing can be copied, because no sheet is open. */
  viewOnly?: boolean | undefined;
  /** Whether medical records can't be copied. */
  hideCopyHistory?: boolean | undefined;
  /** whether the current visit is a first one, as text */
  revisitStatusName?: string | undefined;
  /**
   * This and the next option are handed on to the dialog unchanged.
   */
  disableAddPrescription?: boolean | undefined;
  disableUpdateMedicalRecord?: boolean | undefined;
  /** Whether the employee may see prescriptions; absent: the clinic's rule decides for each visit. */
  isCanCheckPrescription?: boolean | undefined;
}

const pageSize = 40;

export class State {
  /**
   * Set anew with each page that is loaded, and undefined when the response has no count.
   */
  countOnService: number | undefined;
  airPharmacyConfig: ClinicAirPharmacyConfig | undefined;

  constructor(readonly list: PagedList<OutpatientInvoiceDetail>) {}

  /** The number of visits; if the service doesn't tell it, the number loaded so far. */
  get totalCount(): number {
    return this.countOnService ?? this.list.rows.length;
  }

  /**
   * Without a loaded configuration the answer is true, so copied prescriptions are left as they
   * are.
   */
  get ableUseAirPharmacy(): boolean {
    return this.airPharmacyConfig?.isOffered ?? true;
  }

  /**
   * A shallow clone: the new state holds the same `PagedList`, so loaded rows carry over.
   */
  clone(): State {
    return Object.assign(new State(this.list), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventReload extends BlocEvent {}
class _EventViewHistoryItem extends BlocEvent {
  constructor(readonly visit: OutpatientInvoiceDetail) {
    super();
  }
}

/** Loads a patient's past visits, and copies from one of them. */
export class OutpatientHistoryPageBloc extends WorkingStateBloc<State> {
  readonly innerState = new State(
    new PagedList(
      (offset, limit) => this.query(offset, limit),
      () => this.update(),
      pageSize,
    ),
  );

  /**
   * Wraps the loading of a visit; the handler stops when it yields nothing.
   */
  private readonly opening = new OneRequest(this);

  constructor(private readonly options: OutpatientHistoryOptions) {
    super();
    this.innerState.list.follow().addToDisposableBag(this);
    void this.dispatch(new _EventInit());
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventReload());
  }
  requestViewHistoryItem(visit: OutpatientInvoiceDetail): Promise<void> {
    return this.dispatch(new _EventViewHistoryItem(visit));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // The configuration matters just for copying, so a view-only page doesn't ask for it. A
    // failure is ignored and mustn't keep the list from loading.
    const [config] = await Promise.all([
      this.options.viewOnly ? undefined : ClinicAgent.getAirPharmacyConfig(true).catchIgnore(),
      this.innerState.list.reload(),
    ]);
    this.innerState.airPharmacyConfig = config;
  }

  @actionEvent(_EventReload)
  protected async _mapEventReload(): Promise<void> {
    await this.innerState.list.restart();
  }

  @actionEvent(_EventViewHistoryItem)
  protected async _mapEventRequestViewHistoryItem({ visit }: _EventViewHistoryItem): Promise<void> {
    const { type, viewOnly, hideCopyHistory, disableAddPrescription, disableUpdateMedicalRecord } = this.options;
    const opened = await this.opening.load("正在打开", async () => {
      const outpatientSheet = await this.wholeSheet(visit);
      // The caller's decision wins, even when it is false. The rule is asked for this visit only
      // if the option is absent.
      const isShown = this.options.isCanCheckPrescription ?? (await isCanCheckPrescription(outpatientSheet));
      return { outpatientSheet, isCanCheckPrescription: isShown };
    });
    if (!opened) return;
    const chosen = await OutpatientHistoryDialog.show({
      ...opened,
      barType: type,
      viewOnly,
      hideCopyHistory,
      disableAddPrescription,
      disableUpdateMedicalRecord,
    });
    // Closing the dialog without a choice leaves the list open, ready for another visit.
    if (!chosen?.outpatientData) return;
    if (chosen.action === OutpatientHistoryDialogAction.copyPrescription && !this.innerState.ableUseAirPharmacy) {
      // a copy, because the list still shows the visit
      chosen.outpatientData = JsonMapper.copy(chosen.outpatientData);
      // Read after the copy was made, so the forms changed below belong to the copy. Of two
      // Chinese forms with one marked `isAirPharmacy`, one is passed on and the other stays as it
      // was.
      const { prescriptionChineseForms = [] } = chosen.outpatientData;
      prescriptionChineseForms.filter(({ isAirPharmacy }) => isAirPharmacy).forEach(dispenseInClinic);
    }
    closePageOf(this, chosen);
  }

  /** Loads the whole sheet, because rows of the list may lack details. */
  private async wholeSheet(visit: OutpatientInvoiceDetail): Promise<OutpatientInvoiceDetail> {
    // Both names are kept from the row and written onto the loaded sheet at the end.
    const { doctorName, departmentName } = visit;
    const sheet = await OutpatientAgent.getOutpatientInvoiceDetail(visit.id!).catchIgnore();
    // When the sheet can't be loaded, the dialog still opens with what the row holds.
    if (!sheet) return visit;
    // Results are requested only if the sheet has tested lines. `tests` is then false or empty
    // when there is nothing to take over, and the sheet stays as loaded.
    const tests = testedLines(sheet).length > 0 && (await readSkinTests(sheet.patientOrderId!).catchIgnore());
    if (tests) takeSkinTests(sheet, tests);
    return Object.assign(sheet, { doctorName, departmentName });
  }

  private async query(offset: number, limit: number): Promise<ListPage<OutpatientInvoiceDetail>> {
    const rsp = await OutpatientAgent.getOutpatientHistoryList(this.options.patient.id ?? "", offset, limit);
    const { result = [], totalCount } = rsp ?? {};
    // Stored before the rows are returned, for the title of the page. With a count of 120 and 40
    // rows loaded the title says 120; without a count it says 40.
    this.innerState.countOnService = totalCount;
    return { rows: result, totalCount };
  }
}
