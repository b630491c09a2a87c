import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { SearchableList } from "@/base-ui/widgets/selection/searchable-list";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import type { ClinicDoctorInfo } from "@/data/employee";
import { Colors } from "@/theme/colors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ModuleRolesId } from "@/user-center/clinic-codes";
import type { ConsultantList } from "@/user-center/staff-records";
import { DoctorOrConsultantType } from "../data/outpatient-codes";

interface Choices {
  [DoctorOrConsultantType.doctor]: ClinicDoctorInfo;
  [DoctorOrConsultantType.consultant]: ConsultantList;
}

/** One row, whomever it stands for. */
interface Person {
  key: string;
  name: string;
  texts: (string | undefined)[];
  department?: string | undefined;
  choice: ClinicDoctorInfo | ConsultantList;
}

const doctorRow = (doctor: ClinicDoctorInfo): Person => ({
  key: `${doctor.doctorId} ${doctor.departmentId}`,
  name: doctor.doctorName ?? "",
  texts: [doctor.doctorName, doctor.doctorNamePy, doctor.doctorNamePyFirst],
  department: doctor.departmentName,
  choice: doctor,
});

const consultantRow = (consultant: ConsultantList): Person => ({
  key: consultant.employeeId ?? "",
  name: consultant.employeeName ?? "",
  texts: [consultant.employeeName, consultant.employeeNamePy, consultant.employeeNamePyFirst],
  choice: consultant,
});

async function peopleOf(type: DoctorOrConsultantType): Promise<Person[]> {
  if (type === DoctorOrConsultantType.doctor) return (await ClinicAgent.getClinicAllDoctorsRegfee()).map(doctorRow);
  return (await ClinicAgent.updateEmployeesConsultant([ModuleRolesId.ROLE_CONSULTANT_ID])).map(consultantRow);
}

interface Props {
  type: DoctorOrConsultantType;
}

/** Finds a doctor, with the department of the visit, or a consultant. */
export class SelectDoctorConsultantDialog extends BaseNetworkPage<Props> {
  private people: Person[] = [];

  static show<Type extends DoctorOrConsultantType>(type: Type): Promise<Choices[Type] | undefined> {
    return KIVNavigator.navigateToPage(<SelectDoctorConsultantDialog type={type} />);
  }

  private get kind(): string {
    return this.props.type === DoctorOrConsultantType.doctor ? "医生" : "咨询师";
  }

  override getAppBarTitle(): string {
    return `选择${this.kind}`;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    void this.reloadData();
  }

  override async reloadData(): Promise<void> {
    const { loading, show_data, error: failed } = KIVNetworkPageContentStatus;
    this.setContentStatus(loading);
    try {
      this.people = await peopleOf(this.props.type);
      this.setContentStatus(show_data);
    } catch (error) {
      this.setContentStatus(failed, error);
    }
  }

  override renderContent(): ReactNode {
    return (
      <SearchableList
        entries={this.people}
        placeholder={`输入${this.kind}名称`}
        searchTexts={({ texts }) => texts}
        getKey={({ key }) => key}
        text={({ name }) => name}
        detail={({ department }) => department}
        isChosen={() => false}
        onChoose={({ choice }) => KIVNavigator.pop(choice)}
      />
    );
  }
}
