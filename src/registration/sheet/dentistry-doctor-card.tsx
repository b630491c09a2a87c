import { type ReactNode, useContext } from "react";
import { RadioButtonGroup } from "@/base-ui/settings/radio-box";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { TimeUtils } from "@/common-base-module/time-utils";
import { isOn } from "@/data/settings/switches";
import { SheetCard } from "@/outpatient/invoice/page/sheet-card";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { NO_DOCTOR_NAME, RegistrationRevisitStatus, registrationCategoryName } from "../data/registration-codes";
import { RegistrationInvoicePageBloc } from "./registration-invoice-page-bloc";
import { RequiredField } from "./registration-sheet-state";
import { SheetRow } from "./sheet-row";

const kinds = ["现场挂号", "预约"];
const visits = { 初诊: RegistrationRevisitStatus.first, 复诊: RegistrationRevisitStatus.again };

/** By whom the patient is seen, when, and for what. */
export function DentistryDoctorCard(): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const state = bloc.currentState;
  const { detail, line, canEdit, isCreate, showErrorHint, departments } = state;
  const { isReserved, departmentId, departmentName, doctorName, registrationProductName, registrationCategory } = line;
  const whenEditable = (edit: () => void) => (canEdit ? edit : undefined);
  const showsCategory = state.doctorRegistrationCategoriesList.length > 1 || !!registrationCategory;
  const [kind] = isReserved ? kinds.slice(1) : kinds;
  const shifts = isCreate && !!isReserved && !state.isFlexibleMode && (
    <KivView style={{ paddingVertical: Sizes.dp8 }} onClick={() => bloc.requestChooseShift()}>
      <KivText style={TextStyles.t14NM}>按排班选择</KivText>
    </KivView>
  );
  return (
    <SheetCard title="挂号信息" tools={line.statusName ? <StatusPill text={line.statusName} /> : shifts}>
      <SheetRow title="类型" content={kind}>
        {isCreate && (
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
        content={doctorName || NO_DOCTOR_NAME}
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
      <SheetRow title="初复诊" content={detail.__revisitStatusName}>
        {!state.disabledEditRevisitStatus && (
          <RadioButtonGroup
            labels={Object.keys(visits)}
            picked={detail.__revisitStatusName}
            onChanged={(label) => bloc.requestModifyRevisitStatus(visits[label as keyof typeof visits])}
          />
        )}
      </SheetRow>
      {isOn(state.registrationConfig?.isOpenReserveProduct) && (canEdit || !!registrationProductName) && (
        <SheetRow
          title="项目"
          content={registrationProductName}
          onClick={whenEditable(() => bloc.requestSearchProduct())}
        />
      )}
      {isOn(state.regAndTherapyConfig?.regsShowVisitSource) && (canEdit || !!detail.__visitSourceDisplayName) && (
        <SheetRow
          title="推荐"
          content={detail.__visitSourceDisplayName}
          onClick={whenEditable(() => bloc.requestModifyRegistrationVisitSource())}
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

/** Who is here has no day to choose, and where any time can be had no time either. */
function TimeRows(): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const { line, canEdit, isFlexibleMode, showErrorHint, showStopDiagnose, timeText } = bloc.currentState;
  const { reserveDate, isReserved } = line;
  const choosesDay = canEdit && !!isReserved;
  const choosesTime = canEdit && (!isReserved || !!reserveDate);
  return (
    <>
      <SheetRow
        title="日期"
        content={reserveDate || !isReserved ? TimeUtils.formatDate(reserveDate ?? new Date(), "yyyy-MM-dd") : ""}
        hint="请选择"
        hasError={showErrorHint && !!isReserved && !reserveDate}
        scrollName={RequiredField.time}
        onClick={choosesDay ? () => bloc.requestModifyReserveDate() : undefined}
      />
      <SheetRow
        title={isFlexibleMode ? "时间" : "号源"}
        content={showStopDiagnose ? "" : timeText}
        hint={showStopDiagnose ? "无可用号源" : isReserved ? "请选择" : "现在"}
        hasError={showStopDiagnose || (showErrorHint && !!isReserved && !timeText)}
        onClick={choosesTime ? () => bloc.requestModifyReserveTime() : undefined}
      />
    </>
  );
}
