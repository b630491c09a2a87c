import { errorSummary, failedChange } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { assignPresent } from "@/common-base-module/merge";
import { subtract } from "@/data/goods/quantities";
import { isRefused } from "@/net/refusal";
import type { DispensingForm } from "../data/dispensing-form";
import { DispensingFormItem } from "../data/dispensing-form-item";
import type { DispensingSheet } from "../data/dispensing-sheet";
import { DispensingStatus } from "../data/pharmacy-codes";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import { partsOf } from "../sheet/bloc/dispensing-choice";
import { faultOf, formsOf, type Portion, portionsOf } from "./portions";
import { PortionsBloc, State } from "./portions-bloc";

export interface DrugRefundOptions {
  invoiceDetail: DispensingSheet;
  isWholeSheetOperateEnabled?: boolean | undefined;
  /** Whether herbs can only be returned in whole doses, with all herbs of the prescription. */
  isDoseRefundType?: boolean | undefined;
}

type LineRecord = Partial<Pick<DispensingFormItem, "id" | "status" | "unitCount" | "doseCount">>;

/**
 * How much of a line can still be returned, in units or for herbs in doses. `items` are the records of what was handed
 * out and returned.
 */
export function getCanRefundCount(
  items: readonly LineRecord[],
  item: Pick<DispensingFormItem, "id">,
  formType: ChargeSourceFormType | undefined,
): number {
  const countIn = (status: DispensingStatus) => {
    const record = items.find((one) => one.id === item.id && one.status === status);
    return formType === ChargeSourceFormType.chinesePrescription ? record?.doseCount : record?.unitCount;
  };
  return subtract(countIn(DispensingStatus.dispensed), countIn(DispensingStatus.unDispensed));
}

/** What was handed out and returned of a line: from its log, or else from the lines themselves. */
function recordsOf(item: DispensingFormItem, { dispensingFormItems = [] }: DispensingForm): LineRecord[] {
  const { id, unitCount, remainingUnitCount, operationLogs = [], canRefundDoseCount: doseCount } = item;
  const { dispensed, unDispensed } = DispensingStatus;
  const handed = item.isSectional ? subtract(unitCount, remainingUnitCount) : unitCount;
  const returned = dispensingFormItems
    .flatMap(partsOf)
    .filter((one) => one.isUnDispensed && one.associateFormItemId === id)
    .map((one) => ({ id, status: unDispensed, unitCount: one.unitCount, doseCount: one.doseCount }));
  return [...operationLogs, { id, status: dispensed, unitCount: handed, doseCount }, ...returned];
}

/** Limits a partly dispensed line to the part that its log names. */
function initInvoiceDetail(sheet: DispensingSheet): void {
  for (const form of sheet.dispensingForms ?? []) {
    for (const item of form.dispensingFormItems?.flatMap(partsOf) ?? []) {
      const entry = item.isSectional && item.operationLogs?.find(({ id }) => id === item.id);
      if (!entry) {
        if (!item.isSectional) item.remainingDoseCount = item.doseCount;
        continue;
      }
      assignPresent(item, JsonMapper.deserialize(DispensingFormItem, entry));
      assignPresent(form, { remainingDoseCount: entry.remainingDoseCount, doseCount: entry.doseCount });
    }
  }
}

function firstState({ invoiceDetail, isWholeSheetOperateEnabled: isWhole = false }: DrugRefundOptions): State {
  const sheet = JsonMapper.copy(invoiceDetail);
  const forms = sheet.dispensingForms ?? [];
  const most = new Map(
    forms.flatMap((form) =>
      (form.dispensingFormItems?.flatMap(partsOf) ?? []).map((item) => [
        item,
        // the pharmacy doesn't take back what the patient has provided
        item.canRefund && !item.isSelfProvided
          ? getCanRefundCount(recordsOf(item, form), item, form.sourceFormType)
          : 0,
      ]),
    ),
  );
  initInvoiceDetail(sheet);
  const portions = portionsOf(sheet, (item) => {
    const count = most.get(item) ?? 0;
    return { most: count, count, isChosen: isWhole };
  });
  return new State(sheet, portions, isWhole);
}

/** Returns medicines to the pharmacy. */
export class DrugRefundBloc extends PortionsBloc {
  private readonly slowStep = new OneRequest(this);

  constructor(private readonly options: DrugRefundOptions) {
    super(firstState(options));
  }

  override requestSelect(items: readonly DispensingFormItem[], status: boolean): void {
    const { portions } = this.currentState;
    const forms = new Set(
      portions.flatMap(({ item, form }) => (items.includes(item) && form.isChinesePrescription ? form : [])),
    );
    const others = portions.filter(({ form }) => forms.has(form)).map(({ item }) => item);
    super.requestSelect(this.options.isDoseRefundType ? [...new Set([...items, ...others])] : items, status);
  }

  protected override async confirm(): Promise<void> {
    const { invoiceDetail, chosen } = this.currentState;
    const fault = faultOf(chosen, "退药");
    if (fault) {
      void Toast.show(fault, { warning: true });
      return;
    }
    if (this.slowStep.isRunning) return;
    try {
      const notes = [await this.handleMedicareItemSelection(chosen), withdrawnNote(chosen)].filter(Boolean);
      if (!this.slowStep.isAwaited) return;
      const answer = await showQueryDialog("确定退药吗？", notes.join("\n"), "退药");
      if (answer !== DialogIndex.positive) return;
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      return;
    }
    await this.refund(invoiceDetail.id!, formsOf(invoiceDetail, chosen, "count__"));
  }

  /** Lists what must be returned too because of the social insurance. */
  private async handleMedicareItemSelection(chosen: readonly Portion[]): Promise<string> {
    const list = chosen.map(({ item, form, count }) => ({
      dispensingFormItemId: item.id!,
      doseCount: form.isChinesePrescription ? count : (item.doseCount ?? 1),
      // for herbs this is the number of doses
      unitCount: count,
    }));
    const { id } = this.currentState.invoiceDetail;
    const check = await this.slowStep.run("正在检查", () =>
      PharmacyDataAgent.checkRefund(id!, list).catch((error: unknown) => {
        // without the hint the return can go on, because the service checks it again
        if (!isRefused(error)) throw error;
        return undefined;
      }),
    );
    const names = check?.preCheckItems?.map(({ name }) => name).join("、");
    return names ? `医保结算的项目需要全部退回，还有${names}未退` : "";
  }

  /** Returns the medicines. The sheet is loaded again even after a failure, because the return may have worked. */
  private async refund(id: string, forms: readonly DispensingForm[]): Promise<void> {
    const error = await this.slowStep.run("正在退药", () =>
      PharmacyDataAgent.refundMedicine(id, forms).then(
        () => undefined,
        (reason: unknown) => reason ?? new Error("退药失败"),
      ),
    );
    void Toast.show(error ? failedChange("", error)[1] : "退药成功", error ? { warning: true } : { success: true });
    closePageOf(this, !error);
  }
}

function withdrawnNote(chosen: readonly Portion[]): string {
  const names = chosen.filter(({ item }) => item.productInfo?.status !== 1).map(({ item }) => item.displayName);
  return names.length > 0 ? `${names.join("、")}已停用` : "";
}
