/*
 * Shows a searchable page of doctors or consultants and resolves with the choice. One component
 * serves both: the type decides on the title, the placeholder and the list, while loading,
 * filtering and picking are left to the bloc. The page asks for the data when it mounts and
 * follows the loading state from then on; a tap goes to the bloc, which closes the page with the
 * result. Cancelling closes it without one.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { ChoiceList } from "@/base-ui/widgets/selection/searchable-list";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ConsultantList } from "@/user-center/staff-records";
import { DoctorOrConsultantType } from "../data/outpatient-codes";
import type { DentistryDoctorInfo, VisitOptions } from "./doctor-visit";
import {
  type PickerOptions,
  type ScheduledDoctor,
  SelectDoctorConsultantDialogBloc,
} from "./select-doctor-consultant-dialog-bloc";

/**
 * Ties the type that is passed to show to what it resolves with, so callers needn't cast.
 */
interface Choices {
  [DoctorOrConsultantType.doctor]: DentistryDoctorInfo;
  [DoctorOrConsultantType.consultant]: ConsultantList;
}

function workText({ departmentName, schedulePeriods }: ScheduledDoctor): string {
  // Two morning shifts and an evening one name two parts, as the Set drops repeats. Without shifts
  // the text is "今日未排班"; with an unknown schedule just the department is left.
  const parts = schedulePeriods && [...new Set(schedulePeriods.map(({ timeOfDay }) => timeOfDay))];
  return [departmentName, parts && (parts.join("、") || "今日未排班")].filter(Boolean).join("，");
}

/** Lets the employee choose a doctor, with details of the visit that the patient would get, or a consultant. */
export class SelectDoctorConsultantDialog extends BaseBlocNetworkPage<SelectDoctorConsultantDialogBloc, PickerOptions> {
  static show<Type extends DoctorOrConsultantType>(
    type: Type,
    visit?: VisitOptions,
  ): Promise<Choices[Type] | undefined> {
    // The type comes after the spread so that nothing in visit can replace it.
    return KIVNavigator.navigateToPage(<SelectDoctorConsultantDialog {...visit} type={type} />);
  }

  constructor(props: PickerOptions) {
    super(props);
    this.bloc = new SelectDoctorConsultantDialogBloc(props);
  }

  private get isForDoctor(): boolean {
    return this.props.type === DoctorOrConsultantType.doctor;
  }
  private get kind(): string {
    return this.isForDoctor ? "医生" : "咨询师";
  }

  override pageName(): string {
    return `选择${this.kind}`;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override onBackClick(): void {
    // While a doctor's visit is being looked up the page stays, because the lookup itself closes
    // it with the result. The cancel button comes through here too.
    if (!this.bloc.isPicking) KIVNavigator.pop();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Subscribed before the load is requested, so its first change isn't missed, and released with
    // the component's disposable bag.
    this.bloc.state
      .subscribe(({ loading, loadError }) => this.followLoading(loading, loadError))
      .addToDisposableBag(this);
    this.reloadData();
  }

  override reloadData(): void {
    void this.bloc.requestLoad();
  }

  override getAppBar(): ReactNode {
    return (
      <AppSearchBar
        autoFocus
        showBackIcon={false}
        bottomLine={false}
        maxLength={50}
        placeholder={`输入${this.kind}名称`}
        onChangeText={(text) => void this.bloc.requestSearch(text)}
        rightPart={
          <KivView
            airTestKey="doctor_consultant_key"
            style={{ ...KIVStyles.centerChild, height: "100%", paddingHorizontal: Sizes.dp16 }}
            onClick={() => this.onBackClick()}
          >
            <KivText style={TextStyles.t16NM}>取消</KivText>
          </KivView>
        }
      />
    );
  }

  /**
   * A doctor's key needs the department as well, because he has a row in each of his departments
   * and the id alone would repeat.
   */
  override renderContent(): ReactNode {
    const { bloc } = this;
    return (
      <View style={{ ...KIVStyles.listHorizontalMargin, flex: 1 }}>
        {this.isForDoctor ? (
          <ChoiceList
            entries={bloc.currentState.matchDoctorScheduleList}
            getKey={({ doctorId, departmentId }) => `${doctorId} ${departmentId}`}
            text={({ doctorName = "" }) => doctorName}
            detail={workText}
            onChoose={(doctor) => void bloc.requestUpdateDoctor(doctor)}
          />
        ) : (
          <ChoiceList
            entries={bloc.currentState.matchConsultantList}
            getKey={({ employeeId = "" }) => employeeId}
            text={({ employeeName = "" }) => employeeName}
            onChoose={(consultant) => void bloc.requestUpdateConsultant(consultant)}
          />
        )}
      </View>
    );
  }
}
