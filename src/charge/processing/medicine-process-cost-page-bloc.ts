/*
 * Keeps the choices for processing the herbs of a charge sheet, prices them and hands them back on
 * saving. The request methods dispatch events whose handlers change one private copy of the sheet
 * in place, then publish a state or start a calculation. Calculations pass through one subject, so
 * that the latest choice decides the fee shown. Loading comes first, because it creates the
 * processing records that later changes are written to.
 */
import { catchError, from, of, Subject, switchMap } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { userCenter } from "@/user-center/user-center";
import { ChargeAgent, type ProcessFees } from "../data/charge-agent";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import type { ProcessInfo, ProcessRule } from "../data/charge-settings";
import { chooseProcessType } from "../data/process-rules";
import { processingOf, updateChargeChineseFormPharmacyWithProcess } from "../utils/processing";
import {
  chosenForms,
  forgetFeeBargain,
  missingForProcessing,
  nameProcessing,
  prepareProcessing,
  processInfoOf,
} from "./processing-choices";

/**
 * What the page is closed with after saving; the caller has to take it over into its own sheet.
 */
export interface MedicineProcessResult {
  contactMobile?: string | undefined;
  /** all forms of the sheet */
  chargeForms?: ChargeForm[];
}

export class State {
  processRules: ProcessRule[] = [];
  initting = true;
  initError: unknown;
  calculating = false;
  calculateError: unknown;
  fees: ProcessFees = {};

  /** `chargeData`: shared by all states, and changed in place */
  constructor(readonly chargeData: ChargeInvoiceDetailData) {}

  /**
   * Fees are listed under the key of the processing form, not that of the herbs, so the processing
   * form is looked up first. Without a match, as before the first answer, the fee is 0.
   */
  feeOf(herbs: ChargeForm): number {
    const keyId = processingOf(this.chargeData, herbs)?.keyId;
    return this.fees.forms?.find((form) => form.keyId === keyId)?.processFee ?? 0;
  }

  clone(): State {
    // The copy is shallow: old and new states hold the same sheet, so comparing them doesn't
    // reveal a change inside it.
    return Object.assign(new State(this.chargeData), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventSave extends BlocEvent {}
class _EventUpdateProcessType extends BlocEvent {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly type: number,
  ) {
    super();
  }
}
/** Changes how a formula is processed. Only members on which no other choice depends are changed this way. */
class _EventUpdateProcess extends BlocEvent {
  constructor(
    readonly chargeForm: ChargeForm,
    readonly change: { [field in keyof ProcessInfo]?: ProcessInfo[field] | undefined },
  ) {
    super();
  }
}
class _EventUpdateMobile extends BlocEvent {
  constructor(readonly mobile: string) {
    super();
  }
}

/** The members on which the fee depends. */
const priced: (keyof ProcessInfo)[] = ["checked", "subType", "processBagUnitCount", "totalProcessCount"];

export class MedicineProcessCostPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  private readonly _calculateTrigger = new Subject<void>();
  /**
   * Set by the user's requests, not by the defaults that loading fills in, so merely opening the
   * page doesn't count as unsaved work.
   */
  private hasChanged = false;

  /** Works on a copy: whoever leaves without saving has changed nothing. */
  constructor(
    chargeData: ChargeInvoiceDetailData,
    private readonly mutable = true,
  ) {
    super();
    this.innerState = new State(JsonMapper.copy(chargeData));
    // The error is caught inside `switchMap`, which turns it into an ordinary value. Caught
    // further out, the first failure would end this subscription, and later choices would no
    // longer be priced.
    this._calculateTrigger
      .pipe(
        // drops an answer if another choice was made meanwhile
        switchMap(() =>
          from(ChargeAgent.calculateProcess(this.innerState.chargeData)).pipe(
            catchError((calculateError: unknown) => of({ calculateError })),
          ),
        ),
      )
      .subscribe((answer) => {
        // A failure leaves the former fees in the state and adds the error; a success replaces the
        // fees and clears the error.
        const change = "calculateError" in answer ? answer : { fees: answer as ProcessFees, calculateError: undefined };
        this.update({ calculating: false, ...change });
      })
      .addToDisposableBag(this);
    // This comes last because the handler needs `innerState`, and the subject doesn't keep a
    // trigger for those who subscribe later.
    this.requestInit();
  }

  override get hasUnsavedWork(): boolean {
    return this.hasChanged;
  }

  requestInit(): void {
    void this.dispatch(new _EventInit());
  }
  requestUpdateProcessType(chargeForm: ChargeForm, type: number): void {
    this.hasChanged = true;
    void this.dispatch(new _EventUpdateProcessType(chargeForm, type));
  }
  requestUpdateProcess(chargeForm: ChargeForm, change: _EventUpdateProcess["change"]): void {
    this.hasChanged = true;
    void this.dispatch(new _EventUpdateProcess(chargeForm, change));
  }
  requestUpdateMobile(mobile: string): void {
    this.hasChanged = true;
    void this.dispatch(new _EventUpdateMobile(mobile));
  }
  requestSave(): Promise<void> {
    return this.dispatch(new _EventSave());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { chargeData } = this.innerState;
    // what is already paid is shown without the clinic's current rules and prices
    if (!this.mutable) return this.update({ initting: false });
    this.update({ initting: true, initError: undefined });
    try {
      const processRules = await ChargeAgent.getProcessRules();
      // The records are prepared before the rules are published, so the page finds a filled record
      // for each formula when loading ends.
      prepareProcessing(chargeData, processRules);
      // `||=` replaces an empty number as well, but keeps one that is already on the sheet.
      chargeData.contactMobile ||= chargeData.patient?.mobile;
      this.update({ processRules, initting: false });
      this.calculate();
    } catch (initError) {
      this.update({ initting: false, initError });
    }
  }

  @actionEvent(_EventUpdateProcessType)
  protected async _mapEventUpdateProcessType({ chargeForm, type }: _EventUpdateProcessType): Promise<void> {
    const { chargeData, processRules } = this.innerState;
    const info = processInfoOf(chargeData, chargeForm);
    // If the type isn't taken over, the bargained fee and the last calculation stay as they are.
    if (!chooseProcessType(info, type, processRules)) return;
    nameProcessing(info, processRules);
    forgetFeeBargain(chargeData, chargeForm);
    this.calculate();
  }

  @actionEvent(_EventUpdateProcess)
  protected async _mapEventUpdateProcess({ chargeForm, change }: _EventUpdateProcess): Promise<void> {
    const { chargeData, processRules } = this.innerState;
    const info = processInfoOf(chargeData, chargeForm);
    // This must be compared before the assignment below, or nothing would differ. The `in` test
    // keeps absent members from counting as cleared: `{ processRemark }` gives false, while `{
    // checked: false }` on a ticked formula gives true.
    const hasOtherPrice = priced.some((field) => field in change && change[field] !== info[field]);
    // Undefined values are copied too, which is how an emptied count gets cleared.
    Object.assign(info, change);
    if (!hasOtherPrice) return this.update();
    nameProcessing(info, processRules);
    forgetFeeBargain(chargeData, chargeForm);
    // no calculation while a number is being typed
    if ("processBagUnitCount" in change && !info.processBagUnitCount) return this.update();
    this.calculate();
  }

  @actionEvent(_EventUpdateMobile)
  protected async _mapEventUpdateMobile({ mobile }: _EventUpdateMobile): Promise<void> {
    // Nothing is published here, and the number plays no part in the fee.
    this.innerState.chargeData.contactMobile = mobile;
  }

  @actionEvent(_EventSave)
  protected async _mapEventSave(): Promise<void> {
    const { chargeData } = this.innerState;
    // Only ticked formulas are checked, so empty counts on an unticked one don't block saving.
    const missing = missingForProcessing(chargeData);
    if (missing) {
      void Toast.show(missing, { warning: true });
      return;
    }
    const { contactMobile } = chargeData;
    closePageOf(this, { contactMobile, chargeForms: chosenForms(chargeData) } satisfies MedicineProcessResult);
  }

  /** Calculates the fee. Before that, updates the pharmacy, which may depend on the processing. */
  private calculate(): void {
    // The order matters: the pharmacy must be settled before the sheet is sent, and `calculating`
    // must be set before the trigger, so that the answer is what resets it.
    updateChargeChineseFormPharmacyWithProcess(this.innerState.chargeData, userCenter.inventoryClinicConfig);
    this.update({ calculating: true });
    this._calculateTrigger.next();
  }
}
