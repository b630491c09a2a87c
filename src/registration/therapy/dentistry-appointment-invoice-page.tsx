/*
 * Supplies the title, the finish button and the appointment card of the shared therapy sheet, all
 * driven by one bloc. The card reads the bloc's current state at each render and holds none of its
 * own. Taps go back to the bloc as requests, and rows get a handler just while the sheet is being
 * edited.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { StatusPill } from "@/base-ui/views/status-mark";
import { TimeUtils } from "@/common-base-module/time-utils";
import { isOn } from "@/data/settings/switches";
import { SheetRow } from "@/views/sheet-row";
import { registrationStatusColor } from "../tab/registration-rows";
import {
  type DentistryAppointmentOptions,
  DentistryTherapyAppointmentInvoicePageBloc,
} from "./dentistry-therapy-appointment-invoice-page-bloc";
import { RequiredField } from "./therapy-sheet-bloc";
import { TherapySheetPage } from "./therapy-sheet-page";

/** Creates or changes a therapy appointment, in clinics with the upgraded registration. */
export class DentistryAppointmentInvoicePage extends TherapySheetPage<
  DentistryTherapyAppointmentInvoicePageBloc,
  DentistryAppointmentOptions
> {
  constructor(props: DentistryAppointmentOptions) {
    super(props);
    this.bloc = new DentistryTherapyAppointmentInvoicePageBloc(props);
  }

  override getAppBarTitle(): string {
    return this.props.id ? "编辑预约" : "新增预约";
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { loading, loadError, isEditing, isRequest } = this.bloc.currentState;
    // Without a loaded sheet in editing there is nothing to finish, so the button is left out.
    if (loading || loadError || !isEditing) return [];
    const finish = () => this.bloc.requestFinishTherapyAppointment();
    // "保存" is for an existing appointment. A new one and a patient's request, which has an id too,
    // show "完成".
    return [<AppBarButton key="finish" text={this.props.id && !isRequest ? "保存" : "完成"} onClick={finish} />];
  }

  protected renderDoctorCard(): ReactNode {
    return <DentistryTherapyDoctorCard bloc={this.bloc} />;
  }
}

/**
 * The card with the treatments, the therapist and the time. The treatments come first, because the duration depends on
 * them.
 */
function DentistryTherapyDoctorCard({ bloc }: { bloc: DentistryTherapyAppointmentInvoicePageBloc }): ReactNode {
  const state = bloc.currentState;
  const { isEditing, timeText, detail } = state;
  const { statusName, statusV2, reserveDate, registrationProductName } = state.line;
  // Outside editing a row gets `undefined` instead of a handler.
  const whenEditing = (edit: () => void) => (isEditing ? edit : undefined);
  // Without a status name, as an empty or missing one, no pill is drawn. A missing `statusV2` is
  // coloured as `unknown`.
  const status = statusName && <StatusPill text={statusName} color={registrationStatusColor(statusV2)} />;
  // The treatment row needs the clinic's switch, and outside editing also a treatment to show; the
  // remark row likewise disappears when it is empty and can't be edited. The time is marked as an
  // error once hints are on and no time is set. Its `scrollName` is the bloc's name for the
  // required field, so the two must stay the same.
  return (
    <SheetCard title="预约信息" tools={status}>
      <SheetRow
        title="理疗师"
        content={state.therapistName}
        onClick={whenEditing(() => bloc.requestModifyAppointmentDoctor())}
      />
      {isOn(state.registrationConfig?.isOpenReserveProduct) && (isEditing || !!registrationProductName) && (
        <SheetRow
          title="项目"
          content={registrationProductName}
          onClick={whenEditing(() => bloc.requestSearchProduct())}
        />
      )}
      <SheetRow
        title="日期"
        content={TimeUtils.formatDate(reserveDate)}
        onClick={whenEditing(() => bloc.requestModifyDate())}
      />
      <SheetRow
        title="时间"
        content={timeText}
        hint={state.isFixedMode ? "无可用号源" : "请选择"}
        hasError={state.showErrorHint && !timeText}
        scrollName={RequiredField.time}
        onClick={whenEditing(() => bloc.requestModifyTime())}
      />
      {(isEditing || !!detail.visitSourceRemark) && (
        <SheetRow
          title="备注"
          content={detail.visitSourceRemark}
          onClick={whenEditing(() => bloc.requestModifyRegistrationVisitSourceRemark())}
        />
      )}
    </SheetCard>
  );
}
