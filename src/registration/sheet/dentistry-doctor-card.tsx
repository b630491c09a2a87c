/*
 * Draws the card of a registration sheet that holds the type, department, doctor, time, treatments
 * and remark. `DentistryDoctorCard` and the `TimeRows` nested in it keep no state: both take the
 * bloc from the context and read its current state while rendering. A tap calls a request method
 * of the bloc, and the new value appears when the card is rendered again. Rows that may not be
 * changed get no click handler, and several optional ones are left out when there is nothing to
 * show or choose.
 */
import { type ReactNode, useContext } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { RadioButtonGroup } from "@/base-ui/settings/radio-box";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { TimeUtils } from "@/common-base-module/time-utils";
import { isOn } from "@/data/settings/switches";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { SheetRow } from "@/views/sheet-row";
import { NO_DOCTOR_NAME, registrationCategoryName } from "../data/registration-codes";
import { movedTimeOf } from "../data/time-texts";
import { registrationStatusColor } from "../tab/registration-rows";
import { MovedTimeMark } from "./moved-time-mark";
import { RegistrationInvoicePageBloc } from "./registration-invoice-page-bloc";
import { RequiredField } from "./registration-sheet-state";

/**
 * The order matters: the first label stands for a walk-in and the second for an appointment. Both
 * the choice of `kind` and the radio buttons' callback rely on these positions.
 */
const kinds = ["现场挂号", "预约"];

/** The card with the doctor, the time and the planned treatments. */
export function DentistryDoctorCard(): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const state = bloc.currentState;
  const { detail, line, canEdit, isCreate, showErrorHint, departments } = state;
  const { isReserved, departmentId, departmentName, doctorName, registrationProductName, registrationCategory } = line;
  // Gives `undefined` instead of the handler when the sheet is locked, so the row has nothing to
  // call on a tap.
  const whenEditable = (edit: () => void) => (canEdit ? edit : undefined);
  // One category leaves nothing to choose, so the row then appears only if the registration
  // already carries a category.
  const showsCategory = state.doctorRegistrationCategoriesList.length > 1 || !!registrationCategory;
  const { regsShowVisitSource, regsHiddenReCommend } = state.regAndTherapyConfig ?? {};
  // The hiding switch wins: with both switches on, the row for the source stays away.
  const showsSource = isOn(regsShowVisitSource) && !isOn(regsHiddenReCommend);
  // For an appointment `kinds.slice(1)` is ["预约"], so `kind` becomes "预约". Otherwise the first
  // label of the full list, "现场挂号", is taken.
  const [kind] = isReserved ? kinds.slice(1) : kinds;
  // Choosing by shift is offered just for a new appointment, and not where `isAllowedRegUpgrade`
  // is on. The card has one place for tools, so a status name, if there is one, takes it instead.
  const shifts = isCreate && !!isReserved && !userCenter.isAllowedRegUpgrade && (
    <KivView style={{ paddingVertical: Sizes.dp8 }} onClick={() => bloc.requestChooseShift()}>
      <KivText style={TextStyles.t14NM}>按排班选择</KivText>
    </KivView>
  );
  // Not all rows follow `canEdit`. The revisit status and the source have permissions of their
  // own, so they can stay open to changes while the others are locked. The department also needs
  // more than one entry to choose from. The `scrollName` of a required row is the name by which
  // the page finds it when something is missing.
  return (
    <SheetCard
      title="挂号信息"
      tools={
        line.statusName ? <StatusPill text={line.statusName} color={registrationStatusColor(line.statusV2)} /> : shifts
      }
    >
      <SheetRow title="类型" content={kind}>
        {canEdit && !bloc.acceptsRequest && (
          <RadioButtonGroup
            labels={kinds}
            picked={kind}
            onChanged={(label) => bloc.requestModifyRegistrationType(label === kinds[1])}
          />
        )}
      </SheetRow>
      <SheetRow
        title="科室"
        content={departmentName}
        hint="请选择"
        hasError={showErrorHint && !departmentId}
        scrollName={RequiredField.department}
        onClick={departments.length > 1 ? whenEditable(() => bloc.requestModifyRegistrationDepartment()) : undefined}
      />
      <SheetRow
        title="医生"
        content={state.lacksDoctor ? "" : doctorName || NO_DOCTOR_NAME}
        hint="请选择"
        hasError={showErrorHint && state.lacksDoctor}
        scrollName={RequiredField.doctor}
        onClick={whenEditable(() => bloc.requestModifyRegistrationDoctor())}
      />
      {showsCategory && (
        <SheetRow
          title="号种"
          content={registrationCategoryName(registrationCategory)}
          onClick={whenEditable(() => bloc.requestModifyRegistrationCategory())}
        />
      )}
      <TimeRows />
      <SheetRow
        title="初复诊"
        content={detail.__revisitStatusName}
        onClick={state.disabledEditRevisitStatus ? undefined : () => bloc.requestModifyRevisitStatus()}
      />
      {state.hasReserveProducts && (canEdit || !!registrationProductName) && (
        <SheetRow
          title="项目"
          content={registrationProductName}
          onClick={whenEditable(() => bloc.requestSearchProduct())}
        />
      )}
      {showsSource && (state.canModifyRecommendation || !!detail.__visitSourceDisplayName) && (
        <SheetRow
          title="推荐"
          content={detail.__visitSourceDisplayName}
          onClick={state.canModifyRecommendation ? () => bloc.requestModifyRegistrationVisitSource() : undefined}
        />
      )}
      {(canEdit || !!detail.visitSourceRemark) && (
        <SheetRow
          title="备注"
          content={detail.visitSourceRemark}
          onClick={whenEditable(() => bloc.requestModifyRegistrationVisitSourceRemark())}
        />
      )}
    </SheetCard>
  );
}

/** The rows for day and time. Patients who are already here need no day, and no time if any time can be booked. */
function TimeRows(): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const state = bloc.currentState;
  const { line, canEdit, isFlexibleMode, showErrorHint, isPlaceAwaited, showsExtraTag } = state;
  // A stopped consultation blanks the time, so that the hint takes its place. The last row then
  // shows an error even before `showErrorHint` is set.
  const timeText = state.showStopDiagnose ? "" : state.timeText;
  const { reserveDate, isReserved } = line;
  // A walk-in never lacks a day, because today stands in for it below.
  const isDayMissing = !!isReserved && !reserveDate;
  // The order of the cases matters: while places are being queried, neither a missing day nor a
  // lack of places is reported.
  const noTime = isPlaceAwaited ? "正在查询号源" : isDayMissing ? "请选择" : "无可用号源";
  const moved = movedTimeOf(line);
  const choosesDay = canEdit && !!isReserved;
  // An appointment needs its day before a time can be chosen. A walk-in can go straight to the
  // time.
  const choosesTime = canEdit && (!isReserved || !!reserveDate);
  // In flexible mode the last row holds a time and the row for the part of the day is dropped.
  // Otherwise it holds a numbered place, and its hint explains why none is shown. An empty time
  // counts as an error only once the query for places is over.
  return (
    <>
      <SheetRow
        title="日期"
        content={reserveDate || !isReserved ? TimeUtils.formatDate(reserveDate ?? new Date(), "yyyy-MM-dd") : ""}
        hint="请选择"
        hasError={showErrorHint && isDayMissing}
        scrollName={RequiredField.time}
        mark={moved && <MovedTimeMark {...moved} />}
        onClick={choosesDay ? () => bloc.requestModifyReserveDate() : undefined}
      />
      {choosesDay && !isFlexibleMode && (
        <SheetRow
          title="时段"
          content={line.timeOfDay}
          hint="请选择"
          onClick={reserveDate ? () => bloc.requestModifyTimeOfDay() : undefined}
        />
      )}
      <SheetRow
        title={isFlexibleMode ? "时间" : "号源"}
        content={timeText}
        hint={isFlexibleMode ? (isReserved ? "请选择" : "现在") : noTime}
        hasError={!timeText && !isPlaceAwaited && (state.showStopDiagnose || (showErrorHint && !!isReserved))}
        mark={showsExtraTag && <AssetImageView name="plus_tag" style={{ width: Sizes.dp16, height: Sizes.dp16 }} />}
        onClick={choosesTime ? () => bloc.requestModifyReserveTime() : undefined}
      />
    </>
  );
}
