/*
 * Loads the clinic's doctors and lets the user pick one in a searchable bottom panel. Loading
 * starts on mounting and again on a reload, and moves the page from loading to either the list or
 * an error. The user's own entries are put first before the list is stored. A choice is turned
 * into a `ChosenEmployee` and closes the panel; the optional entry for nobody takes the same way.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { SearchableList } from "@/base-ui/widgets/selection/searchable-list";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import type { ClinicDoctorInfo } from "@/data/employee";
import { Colors } from "@/theme/colors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";

/** An employee named on a sheet, with the department. All members are empty for nobody. */
export interface ChosenEmployee {
  id: string;
  name: string;
  departmentId: string;
  departmentName: string;
}

export interface EmployeeSearchOptions {
  searchHint?: string | undefined;
  /** the employee chosen before */
  employeeId?: string | undefined;
  departmentId?: string | undefined;
  /** If given, there is a choice for nobody, with this text. */
  cancelSelectText?: string | undefined;
}

/**
 * Recognised by identity, not by content, when its text is chosen. It must remain this one object:
 * a copy would be shown as a doctor without a name.
 */
const kNotSelectClinicDoctorInfo: ClinicDoctorInfo = {};

/** The employee's own entries come first. */
export function ownFirst(doctors: readonly ClinicDoctorInfo[], employeeId: string | undefined): ClinicDoctorInfo[] {
  // A doctor can have several entries, one per department, so this may match more than one. Both
  // groups keep their order: with own entries A and B, the list x, A, y, B becomes A, B, x, y.
  const isOwn = ({ doctorId }: ClinicDoctorInfo) => doctorId === employeeId;
  return [...doctors.filter(isOwn), ...doctors.filter((doctor) => !isOwn(doctor))];
}

/** Lets the user choose the doctor who ordered something, in one of the doctor's departments. */
export class EmployeeSearchPage extends BaseNetworkPage<EmployeeSearchOptions> {
  override contentStatus = KIVNetworkPageContentStatus.loading;
  private doctors: readonly ClinicDoctorInfo[] = [];

  /** Nothing when the user leaves. */
  static show(options: EmployeeSearchOptions = {}): Promise<ChosenEmployee | undefined> {
    return showBottomPanel<ChosenEmployee>(<EmployeeSearchPage {...options} />);
  }

  override pageName(): string {
    return "开单人";
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getAppBar(): ReactNode {
    return null;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    void this.load();
  }
  override reloadData(): void {
    void this.load();
  }

  private async load(): Promise<void> {
    // `error` gets another name here because the `catch` below uses that name for what was thrown.
    const { loading, show_data, error: failed } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    try {
      // The list is set before the status changes, so the content is never drawn as loaded with
      // the former doctors.
      this.doctors = ownFirst(await ClinicAgent.getClinicAllDoctorsRegfee(), userCenter.employee?.id);
      this.setContentStatus(show_data);
    } catch (error) {
      this.setContentStatus(failed, error);
    }
  }

  private readonly select = (entry: ClinicDoctorInfo): void => {
    // The defaults turn missing members into empty texts. For the entry for nobody, which is an
    // empty object, all four apply, and so it needs no case of its own.
    const { doctorId: id = "", doctorName: name = "", departmentId = "", departmentName = "" } = entry;
    const chosen: ChosenEmployee = { id, name, departmentId, departmentName };
    KIVNavigator.pop(chosen);
  };

  /**
   * Department and doctor together make the key and the chosen mark, since the doctor's id alone
   * would fit the entries of all their departments. Without an `employeeId`, or with an empty one,
   * no entry is marked.
   */
  override renderContent(): ReactNode {
    const { searchHint = "输入开单人姓名或姓名字母搜索", employeeId, departmentId, cancelSelectText } = this.props;
    return (
      <SearchableList
        entries={this.doctors}
        pinned={cancelSelectText === undefined ? undefined : kNotSelectClinicDoctorInfo}
        placeholder={searchHint}
        searchTexts={(entry) => [entry.doctorName, entry.doctorNamePy, entry.doctorNamePyFirst]}
        getKey={(entry) => `${entry.doctorId} ${entry.departmentId}`}
        text={(entry) => (entry === kNotSelectClinicDoctorInfo ? cancelSelectText! : (entry.doctorName ?? ""))}
        detail={(entry) => entry.departmentName}
        isChosen={(entry) => !!employeeId && entry.doctorId === employeeId && entry.departmentId === departmentId}
        onChoose={this.select}
      />
    );
  }
}
