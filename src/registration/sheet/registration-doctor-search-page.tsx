/*
 * A page loads the doctors or therapists of all departments once, flattens them into one list and
 * lets the user search it on the device. Mounting starts the load, and the content status leads
 * from loading to the list or to the error. Choosing an entry pops the page with it, department
 * included.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { SearchableList } from "@/base-ui/widgets/selection/searchable-list";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { type Doctor, RegistrationDataProvider } from "../data/doctor-list";
import { DEFAULT_DOCTOR_ID, RegistrationType } from "../data/registration-codes";

/**
 * A doctor together with one department. Somebody who works in two departments has two entries,
 * and the choice settles both the person and the department.
 */
export interface DoctorEntry extends Pick<Doctor, "doctorId" | "doctorName" | "namePy" | "namePyFirst"> {
  departmentId?: string | undefined;
  departmentName?: string | undefined;
}

interface DoctorSearchProps {
  /** whether to search for doctors or therapists */
  registrationType?: RegistrationType | undefined;
}

const { loading, error: failed, show_data } = KIVNetworkPageContentStatus;

/** Finds a doctor or therapist in all departments. */
export class RegistrationDoctorSearchPage extends BaseNetworkPage<DoctorSearchProps> {
  static show(options: DoctorSearchProps = {}): Promise<DoctorEntry | undefined> {
    return KIVNavigator.navigateToPage<DoctorEntry>(<RegistrationDoctorSearchPage {...options} />);
  }

  private allDoctors: DoctorEntry[] = [];

  /**
   * Affects the texts only. Without a type the page speaks of doctors, which agrees with the
   * default in reloadData.
   */
  private get isTherapy(): boolean {
    return this.props.registrationType === RegistrationType.therapyAppointment;
  }

  override getAppBarTitle(): string {
    return this.isTherapy ? "选择理疗师" : "选择医生";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  /**
   * Can run again after a failure: it sets the status back to loading and replaces the whole list
   * on success. The subscription is in the page's disposable bag, which ties it to the life of the
   * page.
   */
  override reloadData(): void {
    this.setContentStatus(loading);
    const { registrationType = RegistrationType.outpatientRegistration } = this.props;
    RegistrationDataProvider.getDoctorList({ registrationType })
      .toObservable()
      .subscribe({
        next: (departments) => {
          // The department is copied onto each of its doctors, because the flat list no longer
          // shows where they came from. The default id is left out: isStoredAs treats it as the
          // same thing as having no doctor, so there is nobody to find.
          this.allDoctors = departments.flatMap(({ doctors = [], departmentId, departmentName }) =>
            doctors
              .filter(({ doctorId }) => doctorId !== DEFAULT_DOCTOR_ID)
              .map((doctor) => ({ ...doctor, departmentId, departmentName })),
          );
          // Has to follow the assignment, since renderContent reads allDoctors when the content is
          // shown.
          this.setContentStatus(show_data);
        },
        error: (error) => this.setContentStatus(failed, error),
      })
      .addToDisposableBag(this);
  }

  /**
   * The key joins doctor and department, as the doctor's id alone would occur twice for somebody
   * in two departments. Names, both pinyin forms and the department are searched.
   */
  override renderContent(): ReactNode {
    return (
      <SearchableList
        entries={this.allDoctors}
        placeholder={this.isTherapy ? "搜索理疗师、科室" : "搜索医生、科室"}
        searchTexts={({ doctorName, namePy, namePyFirst, departmentName }) => [
          ...[doctorName, namePy, namePyFirst, departmentName],
        ]}
        getKey={({ doctorId, departmentId }) => `${doctorId} ${departmentId}`}
        text={({ doctorName = "" }) => doctorName}
        detail={({ departmentName }) => departmentName}
        isChosen={() => false}
        onChoose={(entry) => KIVNavigator.pop(entry)}
      />
    );
  }
}
