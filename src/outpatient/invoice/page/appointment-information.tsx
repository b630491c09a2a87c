import { View } from "@host";
import { type ReactNode, useEffect, useState } from "react";
import { filter } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { showModel } from "@/base-ui/sheet/bottom-sheet";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { IconFontView, type IconFontViewProps } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { readWithNews } from "@/bloc/page-news";
import { TimeUtils } from "@/common-base-module/time-utils";
import { add, subtract } from "@/data/goods/quantities";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { PayStatusV2, RegistrationType } from "@/registration/data/registration-codes";
import type { RegistrationDetail } from "@/registration/data/registration-records";
import { payOf } from "@/registration/data/sheet-fee";
import { timePeriodText } from "@/registration/data/time-texts";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";

type IconName = NonNullable<IconFontViewProps["name"]>;

interface InformationLine {
  icon: IconName;
  text: string;
}

const payStatusNames: Partial<Record<PayStatusV2, string>> = {
  [PayStatusV2.notPaid]: "未收费",
  [PayStatusV2.partedPaid]: "部分收费",
  [PayStatusV2.paid]: "已收费",
  [PayStatusV2.partedRefunded]: "部分退费",
  [PayStatusV2.refunded]: "已退费",
};

/** What became of the fee. One that the cashier has left out was never paid. */
function payStatusText({ registrationFormItem: line, chargeSheet }: RegistrationDetail): string | undefined {
  const status = line?.payStatusV2 ?? PayStatusV2.notPaid;
  const isLeftOut = status === PayStatusV2.refunded && !!chargeSheet && payOf(chargeSheet).fee === 0;
  return isLeftOut ? "已退单" : payStatusNames[status];
}

/** What the front desk has booked for the visit. */
export function appointmentLines(registration: RegistrationDetail): InformationLine[] {
  const { registrationFormItem: line, chargeSheet, visitSourceRemark = "" } = registration;
  if (!line) return [];
  const day = TimeUtils.formatDate(line.reserveDate) ?? "";
  const category = line.registrationCategoryDisplay;
  const fee = chargeSheet?.chargeForms?.[0]?.totalPrice;
  const texts: [IconName, (string | false | undefined)[]][] = [
    ["clock", [timePeriodText(line), line.displayOrderNumber]],
    ["calendar", [day]],
    ["patient", [line.displayDoctorDepartName, line.consultingRoomName]],
    ["template", [line.registrationProductName]],
    ["information", [category, fee !== undefined && KIVUtils.formatAmount(fee), payStatusText(registration)]],
    ["inquiry_file", [registration.__visitSourceDisplayName, visitSourceRemark]],
  ];
  return texts.flatMap(([icon, parts]) => {
    const text = parts.filter(Boolean).join("，");
    return text ? [{ icon, text }] : [];
  });
}

const renderARInformationItemView = ({ icon, text }: InformationLine): ReactNode => (
  <View
    key={icon}
    style={{ flexDirection: "row", gap: Sizes.dp12, paddingVertical: Sizes.dp11, paddingHorizontal: Sizes.dp16 }}
  >
    <IconFontView name={icon} size={Sizes.dp20} color={Colors.T6} />
    <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{text}</KivText>
  </View>
);

const AppointmentRegistrationInformationView = ({ lines }: { lines: readonly InformationLine[] }): ReactNode => (
  <View style={{ paddingVertical: Sizes.dp4 }}>{lines.map(renderARInformationItemView)}</View>
);

/** The registration of a visit, if it has one. Read again when its fee or a bill of the visit has changed. */
export function useRegistration(
  registrationSheetId: string | undefined,
  { patientOrderId, registrationFee }: OutpatientInvoiceDetail = new OutpatientInvoiceDetail(),
): RegistrationDetail | undefined {
  const [registration, setRegistration] = useState<RegistrationDetail>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the fee changes when it is paid
  useEffect(() => {
    const findId = async (order: string) => {
      const type = RegistrationType.outpatientRegistration;
      const [found] = await RegistrationAgent.queryRegistrationListByPatientOrderId(order, type);
      return found?.registrationSheetId;
    };
    const load = async () => {
      // a visit that was withdrawn while the sheet was open has lost its registration
      const id = patientOrderId && (registrationSheetId ?? (await findId(patientOrderId)));
      return id ? RegistrationAgent.getRegistrationDetail(id) : undefined;
    };
    const bills = onlineMessageManager.chargeMsgObserver.pipe(filter((bill) => bill.patientOrderId === patientOrderId));
    const subscription = readWithNews(load, bills).subscribe(setRegistration);
    return () => subscription.unsubscribe();
  }, [registrationSheetId, patientOrderId, registrationFee]);
  return registration;
}

/** Whether the fee was paid back or left out, as a text. */
export function refundOfFee(registration: RegistrationDetail): string | undefined {
  const status = registration.registrationFormItem?.payStatusV2;
  const isRefund = status === PayStatusV2.refunded || status === PayStatusV2.partedRefunded;
  return isRefund ? payStatusText(registration) : undefined;
}

/**
 * What the front desk has taken for the registration, or given back; undefined if the fee is still open. Of a finished
 * visit, a fee that its own bill contains isn't named as taken before.
 */
export function paidFee(
  registration: RegistrationDetail | undefined,
  sheet: OutpatientInvoiceDetail,
): string | undefined {
  if (!registration || (sheet.isVisited && sheet.registrationFee)) return undefined;
  const { registrationFormItem: line, chargeSheet } = registration;
  const refund = refundOfFee(registration);
  if (refund) return refund;
  const status = line?.payStatusV2;
  if (!chargeSheet || (status !== PayStatusV2.paid && status !== PayStatusV2.partedPaid)) return undefined;
  const { chargeForms = [], chargeSheetSummary = {} } = chargeSheet;
  // a patient who returns to the doctor may have paid the fee with all that was ordered before
  if (chargeForms.length > 1) return `${KIVUtils.formatAmount(payOf(chargeSheet).receivable)} 已收费`;
  const { receivedFee = 0, oweFee = 0, needPayFee = 0 } = chargeSheetSummary;
  const open = add(needPayFee, oweFee);
  const paid = `${KIVUtils.formatAmount(subtract(receivedFee, oweFee))} 已收费`;
  return open > 0 ? `${paid}，${KIVUtils.formatAmount(open)} 待收` : paid;
}

/** The booked time and number; a tap shows the rest. */
export function AppointmentRow({ registration }: { registration: RegistrationDetail }): ReactNode {
  const lines = appointmentLines(registration);
  if (lines.length === 0) return null;
  const view = <AppointmentRegistrationInformationView lines={lines} />;
  return (
    <MedicalRecordItem
      title="挂号"
      content={lines[0]!.text}
      onClick={() => void showModel({ title: "挂号信息", showRadius: true, view })}
    />
  );
}
