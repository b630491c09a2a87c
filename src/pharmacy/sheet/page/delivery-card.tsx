/*
 * Shows the parcel's address, company and number, and lets the pharmacist change them. Tapping a
 * row opens either the full delivery editor or a small dialog for the number. Both end in the same
 * request, which gets the edited details together with those from before the change. The sheet's
 * own details are never written to here; edits go into copies.
 */
import type { ReactNode } from "react";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { openLate } from "@/base-ui/toast/load-to-open";
import { StatusTag } from "@/base-ui/views/status-mark";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { DispensingStatus } from "../../data/pharmacy-codes";
import type { DrugInvoicePageBloc } from "../bloc/drug-invoice-page-bloc";
import { useSheetBloc } from "./sheet-context";

const { freightCollect } = DeliveryPayType;

/**
 * The card with the address of the parcel. Before sending, everything except the kind of payment can be changed; after
 * that, only the parcel's number.
 */
export function DeliverySection(): ReactNode {
  const bloc = useSheetBloc();
  const { invoiceDetail: sheet, canEditPage } = bloc.currentState;
  // This also covers a sheet that isn't loaded, so the code below can rely on having one.
  if (sheet?.deliveryType !== 1) return null;
  // Without delivery details an empty record stands in, which gives the rows something to show and
  // the editors something to copy.
  const { waitingDelivery, deliveryInfo: info = new DeliveryInfo() } = sheet;
  // Undefined makes the address and company rows read-only. The number row further down ignores
  // waitingDelivery, so it can still be changed after sending.
  const change = canEditPage && waitingDelivery ? () => void editDelivery(bloc, info) : undefined;
  // no status if the medicines were returned or refunded
  const status = waitingDelivery ? (
    <StatusTag text="待发货" color={Colors.Y2} />
  ) : (
    sheet.status === DispensingStatus.dispensed && <StatusTag text="已发货" />
  );
  return (
    <SheetCard title="快递" tools={status}>
      <MedicalRecordItem
        title="收货地址"
        content={joinTexts([joinTexts([info.deliveryName, info.deliveryMobile], " "), info.displayAddress()], "\n")}
        onClick={change}
      />
      <MedicalRecordItem
        title="快递公司"
        // whoever hands the parcel over must say so
        content={joinTexts([info.deliveryCompany?.name, info.deliveryPayType === freightCollect && "到付"], "，")}
        onClick={change}
      />
      <MedicalRecordItem
        title="快递单号"
        content={info.deliveryOrderNo}
        onClick={canEditPage ? () => void editNumber(bloc, info) : undefined}
      />
    </SheetCard>
  );
}

async function editDelivery(bloc: DrugInvoicePageBloc, info: DeliveryInfo): Promise<void> {
  const { patient } = bloc.currentState.invoiceDetail!;
  // Taken before the editor loads, because the sheet is shared and changed in place: a change
  // meanwhile would otherwise alter what counts as the opened details. The editor gets a second
  // copy, so its edits can't reach this one.
  const opened = JsonMapper.copy(info);
  const edited = await openLate(
    () => import("@/charge/delivery/delivery-info-edit-page"),
    ({ DeliveryInfoEditPage }) =>
      DeliveryInfoEditPage.show({
        ...(patient && { patient }),
        deliveryInfo: JsonMapper.copy(info),
      }),
  );
  // Closing the editor without a result sends nothing.
  if (edited?.deliverInfo) bloc.requestUpdateDeliveryInfo(edited.deliverInfo, opened);
}

async function editNumber(bloc: DrugInvoicePageBloc, info: DeliveryInfo): Promise<void> {
  const typed = await ShowInputDialog.show({
    title: "快递单号",
    value: info.deliveryOrderNo,
    placeholder: "请输入快递单号",
    maxLength: 40,
  });
  // Only a closed dialog stops here. An emptied field goes on and clears the number.
  if (typed === undefined) return;
  // The new number is written into a copy, so the two arguments differ in the number at most.
  // Surrounding spaces are dropped: " 123 " is sent as "123".
  bloc.requestUpdateDeliveryInfo(Object.assign(JsonMapper.copy(info), { deliveryOrderNo: typed.trim() }), info);
}
