/*
 * Binds the shared therapy sheet to the bloc for order numbers and supplies its title and doctor
 * card. The card renders from the bloc's current state and sends taps back as requests.
 */
import type { ReactNode } from "react";
import {
  type AppointmentSheetOptions,
  TherapyAppointmentInvoicePageBloc,
} from "./therapy-appointment-invoice-page-bloc";
import { TherapyDoctorCard } from "./therapy-doctor-card";
import { TherapySheetPage } from "./therapy-sheet-page";

/** Creates or shows a therapy appointment, in clinics that use order numbers. */
export class AppointmentInvoicePage extends TherapySheetPage<
  TherapyAppointmentInvoicePageBloc,
  AppointmentSheetOptions
> {
  constructor(props: AppointmentSheetOptions) {
    super(props);
    this.bloc = new TherapyAppointmentInvoicePageBloc(props);
  }

  override getAppBarTitle(): string {
    return this.props.id ? "预约单" : "新增预约";
  }

  protected renderDoctorCard(): ReactNode {
    const { bloc } = this;
    // `isCreate` decides whether the card can be edited, so an appointment that already exists is
    // passed to it with `isEditing` false.
    const { therapyRegistration, isCreate, showErrorHint } = bloc.currentState;
    return (
      <TherapyDoctorCard
        therapyRegistration={therapyRegistration}
        isEditing={isCreate}
        showErrorHint={showErrorHint}
        onChangeTime={() => bloc.requestModifyAppointmentTime()}
        onModifyRemark={() => bloc.requestModifyRemark()}
      />
    );
  }
}
