/*
 * Lets the user change what a report covers and hands each choice to the report's bloc, which then
 * loads again. The period and the rules go through requestUpdateFilter, the clinic through
 * requestUpdateSelectClinic. Users outside a head office see the clinic's name as plain text.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { ClinicFilterView } from "../filter/clinic-filter-view";
import type { EmployeeChoices } from "../filter/stat-filter";
import { StatFilterView } from "../filter/stat-filter-view";
import type { ReportBloc } from "./report-bloc";

/**
 * The bar above a report, with the period on the left and the clinic on the right. Only a head office can choose the
 * clinic.
 */
export const ReportFilterBar = <R,>({
  bloc,
  employees,
}: {
  /**
   * The bar reads currentState while drawing and doesn't subscribe to the bloc. Its parent has to
   * redraw it on new states, or the clinic shown would be out of date.
   */
  bloc: ReportBloc<R>;
  employees?: EmployeeChoices | undefined;
}): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, ...KIVStyles.bottomLine, backgroundColor: Colors.white }}>
    <StatFilterView
      filters={bloc.filters}
      employees={employees}
      onChange={(selection) => bloc.requestUpdateFilter(selection)}
    />
    <View style={{ maxWidth: Sizes.dp120, paddingRight: Sizes.listHorizontalMargin }}>
      {userCenter.clinic?.isChainAdminClinic ? (
        <ClinicFilterView
          chosen={bloc.currentState.currentClinic}
          load={bloc.loadClinics}
          onChange={(clinic) => bloc.requestUpdateSelectClinic(clinic)}
        />
      ) : (
        <KivText style={TextStyles.t14NT2} numberOfLines={1}>
          {bloc.currentState.currentClinic.name}
        </KivText>
      )}
    </View>
  </View>
);
