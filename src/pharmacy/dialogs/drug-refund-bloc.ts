import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { subtract } from "@/data/goods/quantities";
import type { DispensingForm } from "../data/dispensing-form";
import type { DispensingFormItem } from "../data/dispensing-form-item";
import type { DispensingSheet } from "../data/dispensing-sheet";
import { DispensingStatus } from "../data/pharmacy-codes";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import { partsOf } from "../sheet/bloc/dispensing-choice";
import { faultOf, formsOf, type Portion, portionsOf } from "./portions";
import { PortionsBloc, State } from "./portions-bloc";

export interface DrugRefundOptions {
  invoiceDetail: DispensingSheet;
  isWholeSheetOperateEnabled?: boolean | undefined;
}

const logOf = ({ id, operationLogs = [] }: DispensingFormItem, status: DispensingStatus) =>
  operationLogs.find((log) => log.id === id && log.status === status);

/** What the patient still has of a line: units, of herbs doses. */
export function getCanRefundCount(item: DispensingFormItem, isHerb: boolean): number {
  const key = isHerb ? "doseCount" : "unitCount";
  return subtract(logOf(item, DispensingStatus.dispensed)?.[key], logOf(item, DispensingStatus.unDispensed)?.[key]);
}

/** A copy in which a line that was handed over in part stands for that part. */
function initInvoiceDetail(invoiceDetail: DispensingSheet): DispensingSheet {
  const sheet = JsonMapper.copy(invoiceDetail);
  const items = sheet.dispensingForms?.flatMap((form) => form.dispensingFormItems ?? []) ?? [];
  for (const item of items.flatMap(partsOf)) {
    const handed = item.isSectional && logOf(item, DispensingStatus.dispensed);
    if (handed)
      Object.assign(item, { status: handed.status, unitCount: handed.unitCount, doseCount: handed.doseCount });
  }
  return sheet;
}

function firstState({ invoiceDetail, isWholeSheetOperateEnabled: isWhole = false }: DrugRefundOptions): State {
  const sheet = initInvoiceDetail(invoiceDetail);
  const portions = portionsOf(sheet, (item, { isChinesePrescription }) => {
    const most = item.canRefund ? getCanRefundCount(item, isChinesePrescription) : 0;
    return { most, count: most, isChosen: isWhole };
  });
  return new State(sheet, portions, isWhole);
}

/** What a patient brings back to the pharmacy. */
export class DrugRefundBloc extends PortionsBloc {
  private readonly slowStep = new OneRequest();

  constructor(
    options: DrugRefundOptions,
    /** of the panel's route */
    private readonly routeKey: string,
  ) {
    super(firstState(options));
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
      if (this.isDisposed) return;
      const answer = await showQueryDialog("确定退药吗？", notes.join("\n"), "退药");
      if (answer !== DialogIndex.positive) return;
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      return;
    }
    await this.refund(invoiceDetail.id!, formsOf(invoiceDetail, chosen, "count__"));
  }

  /** What the social insurance wants to come back as well, in words. */
  private async handleMedicareItemSelection(chosen: readonly Portion[]): Promise<string> {
    const list = chosen.map(({ item, form, count }) => ({
      dispensingFormItemId: item.id!,
      doseCount: form.isChinesePrescription ? count : (item.doseCount ?? 1),
      unitCount: form.isChinesePrescription ? (item.unitCount ?? 0) : count,
    }));
    const { id } = this.currentState.invoiceDetail;
    const check = await this.slowStep.run("正在检查", () => PharmacyDataAgent.checkRefund(id!, list));
    const names = check?.preCheckItems?.map(({ name }) => name).join("、");
    return names ? `医保结算的项目需要全部退回，还有${names}未退` : "";
  }

  /** The sheet is read again also after a failure: the service may have got further than its answer. */
  private async refund(id: string, forms: readonly DispensingForm[]): Promise<void> {
    const error = await this.slowStep.run("正在退药", () =>
      PharmacyDataAgent.refundMedicine(id, forms).then(
        () => undefined,
        (reason: unknown) => reason ?? new Error("退药失败"),
      ),
    );
    void Toast.show(error ? errorSummary(error) : "退药成功", error ? { warning: true } : { success: true });
    void KIVNavigator.removeRoute(this.routeKey, !error);
  }
}

function withdrawnNote(chosen: readonly Portion[]): string {
  const names = chosen.filter(({ item }) => item.productInfo?.status !== 1).map(({ item }) => item.name);
  return names.length > 0 ? `${names.join("、")}已停用` : "";
}
