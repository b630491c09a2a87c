/*
 * Collects a doctor with department and a diagnosis on one page. The constructor takes the sheet's
 * present values into the component's state, the two rows open further pages that replace parts of
 * this state, and the save button closes the page with the whole state as its result. Leaving in
 * another way therefore loses the edits.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { recordPages } from "@/outpatient/invoice/bloc/record-pages";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { EmployeeSearchPage } from "../employee-search/employee-search-page";
import type { DoctorAndDiagnosis } from "../sheet/bloc/sheet-pages";

interface Props {
  chargeData: ChargeInvoiceDetailData;
}

/** Asks for the doctor and the diagnosis of a sale. The sheet itself isn't changed. */
export class NewDoctorAndDiagnosisView extends BasePage<Props, DoctorAndDiagnosis> {
  /** Nothing when the cashier leaves without saving. */
  static show(options: Props): Promise<DoctorAndDiagnosis | undefined> {
    return KIVNavigator.navigateToPage(<NewDoctorAndDiagnosisView {...options} />);
  }

  /**
   * Starts from the sheet's values because saving hands over everything: a part that the cashier
   * doesn't touch comes back as it was.
   */
  constructor(props: Props) {
    super(props);
    const { doctorId, doctorName, departmentId, departmentName, diagnosis } = props.chargeData;
    this.state = { diagnosis, doctorInfo: { doctorId, doctorName }, departmentInfo: { departmentId, departmentName } };
  }

  override getAppBarTitle(): string {
    return "医生诊断";
  }
  override getRightAppBarIcons(): ReactNode[] {
    // Reads the state at the time of the click, so it hands over the latest choices.
    return [<AppBarButton key="save" text="保存" onClick={() => KIVNavigator.pop(this.state)} />];
  }

  private readonly _onClickDoctor = async (): Promise<void> => {
    const { doctorInfo, departmentInfo } = this.state;
    const chosen = await EmployeeSearchPage.show({
      searchHint: "输入医生姓名或姓名字母搜索",
      employeeId: doctorInfo.doctorId,
      departmentId: departmentInfo.departmentId,
      cancelSelectText: "不指定医生",
    });
    // Nothing means that the search was left, and the former doctor stays. The entry 不指定医生 is
    // different: it answers an object with empty members, which passes this check and clears
    // doctor and department.
    if (!chosen) return;
    const { id: doctorId, name: doctorName, departmentId, departmentName } = chosen;
    // The department is replaced along with the doctor, since the chosen entry stands for the
    // doctor in that department. Keeping the old one could pair a doctor with a department that
    // isn't theirs.
    this.setState({ doctorInfo: { doctorId, doctorName }, departmentInfo: { departmentId, departmentName } });
  };

  private readonly _onClickDiagnosis = async (): Promise<void> => {
    const diagnosis = await recordPages.diagnosis(this.state.diagnosis);
    // Compares with `undefined` and not for truth, because an empty text is a valid answer that
    // removes the diagnosis.
    if (diagnosis !== undefined) this.setState({ diagnosis });
  };

  override renderContent(): ReactNode {
    const { diagnosis, doctorInfo, departmentInfo } = this.state;
    // Leaves out what is missing, so that no stray comma appears: 沈知行 with 内科 gives "沈知行，内科",
    // without a department just "沈知行".
    const doctor = [doctorInfo.doctorName, departmentInfo.departmentName].filter(Boolean).join("，");
    const row = { itemStyle: ListSettingItemStyle.expandIcon };
    return (
      <View>
        <ListSettingItem
          {...row}
          title="医生"
          content={doctor}
          contentHint="选择医生"
          bottomLine
          onClick={() => void this._onClickDoctor()}
        />
        <ListSettingItem
          {...row}
          title="诊断"
          content={diagnosis}
          contentHint="输入诊断"
          onClick={() => void this._onClickDiagnosis()}
        />
      </View>
    );
  }
}
