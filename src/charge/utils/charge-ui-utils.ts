import { errorSummary, failedChange } from "@/base-business/error-text";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { type PageMember, returnToList } from "@/base-ui/navigator/close-page-of";
import { loadToOpen, openLate } from "@/base-ui/toast/load-to-open";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { Patient } from "@/data/patient/patient";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOnWeChat } from "@/patients/data/patient-reach";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { userCenter } from "@/user-center/user-center";
import { ChargeAgent } from "../data/charge-agent";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { sheetToPreview, sheetToPush } from "../data/charge-requests";
import { ChargeSendDialog } from "../view/charge-send-dialog";
import { hasPaidParcel, setDeliveryInfo } from "./delivery";
import { expectDeliveryFee } from "./delivery-fee";
import { setDecoctionInfo, updateChargeChineseFormPharmacyWithProcess } from "./processing";
import { calculatingPrice, syncChargeInvoiceDetail } from "./sheet-calculation";

export class ChargeUiUtils {
  /** `isNetworkDraft`: a sale on hold */
  static showCloseChargeSheetQueryDlg(isNetworkDraft: boolean): Promise<DialogIndex | undefined> {
    return showQueryDialog("", isNetworkDraft ? "关闭收费单，将同时取消挂单" : "确定关闭收费单？");
  }
}

/**
 * Asks for confirmation, closes the sheet and then leaves its page. `isCurrent`: whether it is still the one that the
 * cashier has seen when he was asked.
 */
export async function closeChargeSheetWithUIAsk(
  page: PageMember,
  chargeId: string,
  isNetworkDraft: boolean,
  isCurrent = () => true,
): Promise<void> {
  if ((await ChargeUiUtils.showCloseChargeSheetQueryDlg(isNetworkDraft)) !== DialogIndex.positive) return;
  if (!isCurrent()) {
    void Toast.show("收费单刚刚有变化，请核对", { warning: true });
    return;
  }
  const loading = new LoadingDialog("正在关闭...");
  loading.show();
  try {
    await ChargeAgent.closeChargeSheet(chargeId);
  } catch (error) {
    await loading.fail(`关闭失败：${errorSummary(error)}`);
    return;
  }
  await loading.success("关闭成功");
  await returnToList(page, URLProtocols.CHARGE_TAB);
}

/**
 * Asks where and how medicines are sent, for the whole sheet or for one outside pharmacy's order. A fee that is typed
 * there is written to the sheet.
 */
export async function chooseDelivery(
  chargeData: ChargeInvoiceDetailData,
  chargeForm?: ChargeForm,
): Promise<DeliveryInfo | undefined> {
  const current = chargeForm ? chargeForm.getDeliveryInfo() : chargeData.deliveryInfo;
  const result = await openLate(
    () => import("../delivery/delivery-info-edit-page"),
    ({ DeliveryInfoEditPage }) =>
      DeliveryInfoEditPage.show({
        patient: chargeData.patient ?? new Patient(),
        deliveryInfo: current ?? new DeliveryInfo(),
        // or the patient would pay the courier, too
        payTypeMutable: !!chargeForm || !hasPaidParcel(chargeData),
        chargeData,
        ...(chargeForm && { chargeForm }),
      }),
  );
  const info = result?.deliverInfo;
  if (!info) return undefined;
  expectDeliveryFee(chargeData, info.expectDeliverFee__, chargeForm);
  delete info.expectDeliverFee__;
  return info;
}

/** Answers false when the cashier has gone back. */
export async function setDeliverySwitch(chargeData: ChargeInvoiceDetailData, delivery: boolean): Promise<boolean> {
  if (delivery && chargeData.deliveryType__ !== 1) {
    const info = await chooseDelivery(chargeData);
    if (!info) return false;
    chargeData.deliveryInfo = info;
  }
  setDeliveryInfo(chargeData, delivery, chargeData.deliveryInfo);
  return true;
}

/** Answers false when the cashier has gone back. */
export async function setDecoctionSwitch(chargeData: ChargeInvoiceDetailData, decoction: boolean): Promise<boolean> {
  if (!decoction) {
    setDecoctionInfo(chargeData, chargeData.contactMobile);
  } else {
    const options = await loadToOpen(async () => {
      const config = await OnlinePropertyConfigProvider.instance.getClinicDispensingConfig().catchIgnore();
      return { chargeData, isOpenTakeMedicine: !!config?.isOpenTakeMedicationTime };
    });
    if (!options) return false;
    const result = await openLate(
      () => import("../processing/medicine-process-cost-page"),
      ({ MedicineProcessCostPage }) => MedicineProcessCostPage.show(options),
    );
    if (!result) return false;
    const forms = result.chargeForms?.filter((form) => form.isDecoction);
    setDecoctionInfo(chargeData, result.contactMobile, forms);
  }
  updateChargeChineseFormPharmacyWithProcess(chargeData, userCenter.inventoryClinicConfig);
  return true;
}

/**
 * Whether the patient can receive a bill on the phone. If that is unknown, the answer is no, so that the cashier is
 * warned.
 */
export const isPatientBound = async ({ patient }: ChargeInvoiceDetailData): Promise<boolean> =>
  (await isOnWeChat(patient?.id)) ?? false;

const pushing = new OneRequest();

/**
 * Sends the bill to the patient's phone, after the cashier has confirmed the amount. Answers with the sheet's id;
 * undefined if it wasn't sent, and then tells the cashier why.
 */
export async function pushChargeOrder(
  detailData: ChargeInvoiceDetailData,
  wxStatus: boolean,
): Promise<string | undefined> {
  let tellsFailure = (error: unknown): string => `推送失败：${errorSummary(error)}`;
  try {
    if (pushing.isRunning) return undefined;
    const preview = await pushing.run("正在获取账单", async () => {
      // the total that was agreed on holds, whatever its parts cost by now
      if (detailData.chargeSheetSummary?.expectedTotalPrice__ !== undefined)
        syncChargeInvoiceDetail(detailData, await calculatingPrice(detailData));
      return ChargeAgent.getPushOrder(sheetToPreview(detailData));
    });
    if (!pushing.isAwaited) return undefined;
    const needPay = Number(preview?.needPay ?? detailData.chargeSheetSummary?.needPayFee ?? 0);
    const amount = await ChargeSendDialog.show({ ...preview, needPay: String(needPay) }, detailData, wxStatus);
    if (amount === undefined) return undefined;
    const order = sheetToPush(detailData, needPay, amount);
    let { id } = detailData;
    tellsFailure = (error) => failedChange("推送失败", error).join("：");
    const isSent = await pushing.complete("正在推送", async () => {
      id = (await ChargeAgent.createPushOrder(order)) ?? id;
    });
    if (!isSent) return undefined;
    Toast.show("推送成功", { success: true });
    return id;
  } catch (error) {
    Toast.show(tellsFailure(error), { warning: true });
    return undefined;
  }
}
