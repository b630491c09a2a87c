/*
 * Keeps a working copy of a consultation sheet while its prices are bargained. A request clears
 * the earlier wishes, writes the new one on the copy and sends the copy to the service; the
 * answer's prices are then taken into that same object, which the states share. Requests run
 * through a switching stream, so the latest one counts. The permissions start from what is known
 * of the signed-in employee and are refined once the service has answered.
 */
import { catchError, from, map, of, Subject, switchMap } from "rxjs";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import {
  type Bargainer,
  canDoctorBargain,
  canDoctorBargainItems,
  canDoctorBargainRegistration,
} from "@/charge/data/bargaining";
import { currentBargainer } from "@/charge/data/current-bargainer";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { expectPrice } from "@/outpatient/data/prescription/line-bargaining";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { type EmployeesMeConfig, seesLinePrices, seesSums } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { takeGrants, takePrices } from "../../orders/calculated-prices";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { linesOfForm, type SheetForm } from "../../utils/sheet-forms";

/** The price that is bargained. */
export type BargainSubject =
  { line: PrescriptionFormItem; part: "unitPrice" | "totalPrice" } | { form: SheetForm } | "registrationFee" | "sheet";

export class State {
  calculating = false;
  calculateFailed: unknown;
  /**
   * A provisional value without chargeConfig, used until currentBargainer answers and kept if that
   * fails.
   */
  bargainer: Bargainer = {
    employeeId: userCenter.employee?.id ?? userCenter.employee?.employeeId,
    isManager: !!userCenter.clinic?.isManager,
  };
  employeesMeConfig: EmployeesMeConfig | undefined;

  /** `detailData`: the sheet that is priced, shared by all states */
  constructor(readonly detailData: OutpatientInvoiceDetail) {}

  get hasSingleBargainPermission(): boolean {
    return canDoctorBargainItems(this.bargainer);
  }
  get doctorShouldBargain(): boolean {
    return canDoctorBargain(this.bargainer);
  }
  get hasRegistrationFeeBargainPermission(): boolean {
    return canDoctorBargainRegistration(this.bargainer);
  }
  /** The employee may see what each line costs. */
  get doctorShouldSingleGoodsBargain(): boolean {
    return seesLinePrices(this.employeesMeConfig);
  }
  get doctorShouldViewPrescriptionFromTotal(): boolean {
    return seesSums(this.employeesMeConfig);
  }

  /**
   * Copies the fields shallowly: the clone has its own flags but the same detailData, so a price
   * changed in place shows in both.
   */
  clone(): State {
    return Object.assign(new State(this.detailData), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventBargain extends BlocEvent {
  constructor(
    readonly subject: BargainSubject,
    readonly price: number,
  ) {
    super();
  }
}

/** Prices a copy of a consultation sheet. After each bargain, the service calculates the other prices. */
export class OutpatientSingleBargainDialogBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  private readonly _calculatePriceTrigger = new Subject<void>();

  constructor(detailData: OutpatientInvoiceDetail) {
    super();
    // The copy keeps the caller's sheet unchanged, so bargaining can be dropped by simply not
    // handing the copy back.
    this.innerState = new State(JsonMapper.copy(detailData));
    void this.dispatch(new _EventInit());
  }

  /** Requests another price, which replaces all prices bargained before. */
  requestBargain(subject: BargainSubject, price: number): Promise<void> {
    return this.dispatch(new _EventBargain(subject, price));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // The stream must be subscribed before calculate runs, as a Subject doesn't keep a value for
    // later subscribers. catchError sits on the inner request: a failure becomes an ordinary
    // value, and the outer stream goes on for the next bargain.
    this._calculatePriceTrigger
      .pipe(
        // drops an answer if another price was requested meanwhile
        switchMap(() =>
          from(OutpatientAgent.chargeCalculate(this.innerState.detailData)).pipe(
            map((calculated) => ({ calculated, error: undefined })),
            catchError((error) => of({ calculated: undefined, error })),
          ),
        ),
      )
      .subscribe(({ calculated, error }) => this._doUpdateCalculatePrice(calculated, error))
      .addToDisposableBag(this);
    this.calculate();
    // Neither answer is needed for the prices, so the calculation is started first. A failure of
    // one doesn't stop the other.
    const [bargainer, employeesMeConfig] = await Promise.all([
      currentBargainer().catchIgnore(),
      ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
    ]);
    if (bargainer) this.innerState.bargainer = bargainer;
    this.update({ employeesMeConfig });
  }

  @actionEvent(_EventBargain)
  protected async _mapEventBargain({ subject, price }: _EventBargain): Promise<void> {
    const sheet = this.innerState.detailData;
    // The wish is compared, not the shown price: 120 for a sheet that already expects 120 changes
    // nothing, but a price that merely equals the shown one still becomes a wish.
    if (price === expectationOf(sheet, subject)) return;
    // Clearing must come before writing, or the new wish would be wiped along with the old ones.
    OutpatientUtils.clearOutpatientDetailAllExpectedPrice(sheet);
    expect(sheet, subject, price);
    this.calculate();
  }

  private calculate(): void {
    this.innerState.calculating = true;
    this.update();
    this._calculatePriceTrigger.next();
  }

  /**
   * On failure the prices stay as they were and calculateFailed tells the view; a success resets
   * it to undefined.
   */
  private _doUpdateCalculatePrice(calculated: OutpatientInvoiceDetail | undefined, error: unknown): void {
    Object.assign(this.innerState, { calculating: false, calculateFailed: error });
    if (calculated) {
      takePrices(this.innerState.detailData, calculated);
      // Needed when the service grants something else than was requested: a wish of 110 answered
      // with 115 ends as 115.
      takeGrants(this.innerState.detailData, calculated);
    }
    this.update();
  }
}

/**
 * A registration fee and a form give undefined, so a request for them is never taken for a
 * repetition.
 */
function expectationOf(sheet: OutpatientInvoiceDetail, subject: BargainSubject): number | undefined {
  if (subject === "sheet") return sheet.expectedTotalPrice;
  if (typeof subject === "string" || "form" in subject) return undefined;
  return subject.part === "unitPrice" ? subject.line.expectedUnitPrice : subject.line.expectedTotalPrice;
}

/**
 * The registration fee has no separate field for a wish here, so its own value is changed. The
 * sheet and a form get an expected price beside the shown one.
 */
function expect(sheet: OutpatientInvoiceDetail, subject: BargainSubject, price: number): void {
  if (subject === "sheet") sheet.expectedTotalPrice = price;
  else if (subject === "registrationFee") sheet.registrationFee = price;
  else if ("line" in subject) expectPrice(subject.line, { [subject.part]: price });
  else {
    subject.form.expectedTotalPrice = price;
    // an outside pharmacy's price isn't made up of its lines
    if ("isAirPharmacy" in subject.form && subject.form.isAirPharmacy) subject.form.totalPrice = price;
    const employee = userCenter.employee?.id ?? userCenter.employee?.employeeId;
    // A bargain over the form counts as an adjustment of each of its lines, so the employee is
    // noted on all of them; without a known id the earlier entries stay.
    for (const line of linesOfForm(subject.form)) {
      if (employee) line.unitAdjustmentFeeLastModifiedBy = employee;
    }
  }
}
