/*
 * Loads a visit by its number, shows the patient and offers one line for each kind of sheet in
 * `receipts`. A tap goes through `open`, which checks the employee's modules, and then
 * `checkRelativeReceipt`, which finds the sheets, drops those that may not be seen and navigates.
 * Both the content and the lookup depend on the order stored by `reloadData`. When the service
 * rejects the number, the page can close with `scanAgain`, which its opener compares with the
 * result of the navigation.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorToStr } from "@/base-business/error-text";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { DataHolderHelper } from "@/base-ui/list/data-holder";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { LogUtils } from "@/common-base-module/log";
import { Patient } from "@/data/patient/patient";
import { PatientOrderAgent } from "@/data/patient-order/patient-order-agent";
import type { PatientOrdersInfo } from "@/data/patient-order/patient-orders-info";
import { KIVApiError } from "@/net/api-errors";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import { PatientInfoView } from "@/views/patient/patient-info-view";
import { HomeScanRelativeTypeList, ReceiptHolder } from "./home-scan-relative-type-list";
import { type ReceiptType, receipts } from "./receipts";

/** Shows the visit with the scanned number, and links to its sheets. */
export class HomeScanSelectTypePage extends BaseNetworkPage<{ orderNo: string }> {
  /** the page's result if the employee wants to scan again */
  static readonly scanAgain = "scanAgain";

  /**
   * Undefined until a load succeeds; until then the content is empty and a lookup ends without
   * doing anything.
   */
  private _patientOrderInfo: PatientOrdersInfo | undefined;
  private readonly lookup = new OneRequest();

  override getAppBarTitle(): string {
    return "就诊单";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Needs no catch here, as `reloadData` turns a failed request into the error state itself.
    void this.reloadData();
  }

  override async reloadData(): Promise<void> {
    // `error` is renamed because the catch clause below uses that name for the exception.
    const { loading, show_data, error: failed } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    try {
      const clinicId = userCenter.clinic?.clinicId ?? "";
      this._patientOrderInfo = await PatientOrderAgent.getPatientOrdersByPatientOrderNo({
        no: this.props.orderNo,
        clinicId,
      });
      // Comes after the order is stored, since the content is drawn from it.
      this.setContentStatus(show_data);
    } catch (error) {
      // The error goes along with the state, because `errorContent` chooses its view by the
      // error's class.
      this.setContentStatus(failed, error);
    }
  }

  /**
   * Used twice: to grey the title of a kind and to stop a tap on it. Both must follow the same
   * rule, or a line would look open and then refuse.
   */
  _checkPatientModulePermission(type: ReceiptType): boolean {
    return mayEnter(userCenter.clinic, receipts[type]?.modules ?? []);
  }

  /** Opens the sheet of a kind, or a list if there are several. */
  async checkRelativeReceipt(type: ReceiptType): Promise<void> {
    // The functions are taken out of their entry and called without it, so an entry in `receipts`
    // can't rely on `this`.
    const { title, find, openerOf, mayOpen, rowView } = receipts[type];
    const orderId = this._patientOrderInfo?.id;
    if (!orderId) return;
    // Finding, permission checks and the import of the row view all run inside the one `load`, so
    // a failure in any of them ends the lookup. If it yields nothing, no page opens.
    const found = await this.lookup.load("正在查找", async () => {
      const rows = await find(orderId);
      LogUtils.d(`${type}--->${JSON.stringify(rows)}`);
      // Results stay in the order of the rows, which lets the filter below match them by index. If
      // the second of two sheets is refused, this is [true, false]: one row is left, `isForbidden`
      // is true, and the remaining sheet opens directly. A kind without `mayOpen` permits every
      // row.
      const permitted = await Promise.all(rows.map((row) => mayOpen?.(row) ?? true));
      return {
        rows: rows.filter((_, index) => permitted[index]),
        isForbidden: permitted.includes(false),
        draw: rows.length > 1 ? await rowView?.() : undefined,
      };
    });
    if (!found) return;
    const { rows, isForbidden, draw } = found;
    // Counts the rows after filtering. A single sheet without an opener falls through to the list,
    // so the employee at least sees that it exists.
    const open = rows.length === 1 ? openerOf(rows[0]!) : undefined;
    // Returning the result matters: an opener may be async, and its rejection then reaches the
    // catch in `open`.
    if (open) return open();
    // Also reached with no rows. The permission text is requested only if sheets were refused and
    // none is left; when some remain, they are listed without mentioning the others.
    void KIVNavigator.navigateToPage(
      <HomeScanRelativeTypeList
        title={title}
        permissionTips={isForbidden && rows.length === 0}
        dataHolders={DataHolderHelper.buildDataHolderList(
          undefined,
          rows,
          (row) => new ReceiptHolder(row, title, openerOf(row), draw),
        )}
      />,
    );
  }

  /**
   * Builds the click handler for a kind. A greyed line can still be tapped and then explains why
   * it doesn't open. Failures of the lookup end here as a warning, because nothing awaits the
   * handler's promise.
   */
  private readonly open = (type: ReceiptType) => async (): Promise<void> => {
    const { title } = receipts[type];
    if (!this._checkPatientModulePermission(type)) void Toast.show(`您没有查看${title}的权限`, { warning: true });
    else await this.checkRelativeReceipt(type).catch((error) => void Toast.show(errorToStr(error), { warning: true }));
  };

  /** If the number is unknown, explains what the employee can do. */
  override errorContent(): ReactNode {
    const error = this.contentError;
    // Other errors, which say nothing about the number, keep the base page's view. Only a
    // `KIVApiError` gets the service's message, the scanned text and the button to scan again.
    if (!(error instanceof KIVApiError)) return super.errorContent();
    return (
      <View
        style={{
          flex: 1,
          alignItems: "center",
          paddingTop: Sizes.dp80,
          paddingHorizontal: Sizes.dp32,
          backgroundColor: Colors.white,
        }}
      >
        <AssetImageView name="search_empty_v2" ignoreTheme={false} style={{ width: Sizes.dp72, height: Sizes.dp72 }} />
        <KivText style={[TextStyles.t16NT1, { marginTop: Sizes.dp12, textAlign: "center" }]}>{error.msg}</KivText>
        <KivText style={[TextStyles.t14NT3, { marginTop: Sizes.dp4, textAlign: "center" }]} numberOfLines={2}>
          {`扫描内容：${this.props.orderNo}`}
        </KivText>
        <KivButton
          text="重新扫码"
          textStyle={TextStyles.t16NW}
          pressColor={Colors.mainColorPress}
          onClick={() => KIVNavigator.pop(HomeScanSelectTypePage.scanAgain)}
          style={{
            width: Sizes.dp160,
            height: Sizes.dp44,
            marginTop: Sizes.dp24,
            borderRadius: Sizes.dp4,
            backgroundColor: Colors.mainColor,
          }}
        />
      </View>
    );
  }

  override renderContent(): ReactNode {
    if (!this._patientOrderInfo) return null;
    // String keys such as these come in insertion order, so the lines follow the order of the
    // entries in `receipts`. The last one is drawn without a bottom line.
    const types = Object.keys(receipts) as ReceiptType[];
    return (
      <View style={{ flex: 1 }}>
        <PatientHead order={this._patientOrderInfo} />
        {types.map((type, index) => (
          <ListSettingItem
            key={type}
            title={receipts[type].title}
            titleStyle={this._checkPatientModulePermission(type) ? TextStyles.t16NT1 : TextStyles.t16NT4}
            itemStyle={ListSettingItemStyle.expandIcon}
            bottomLine={index < types.length - 1}
            onClick={this.open(type)}
          />
        ))}
      </View>
    );
  }
}

/**
 * Copies the order's `patient…` fields onto a real `Patient`, so that the view gets an instance of
 * the class and not a plain object. If the order has no creation date, the second text on the
 * right is empty.
 */
const PatientHead = ({ order }: { order: PatientOrdersInfo }): ReactNode => {
  const { patientId: id, patientName: name, patientSex: sex, patientAge: age, patientMobile: mobile } = order;
  return (
    <PatientInfoView
      patient={Object.assign(new Patient(), { id, name, sex, age, mobile })}
      bottomLine
      rightSuffix={() => (
        <View style={{ alignItems: "flex-end", gap: Sizes.dp6 }}>
          <KivText style={TextStyles.t14NT2}>{order.no}</KivText>
          <KivText style={TextStyles.t14NT3}>{order.created?.format("yyyy-MM-dd HH:mm")}</KivText>
        </View>
      )}
    />
  );
};
