/*
 * Asks for a doctor together with a department, either on a page with a search field or in a plain
 * options sheet. Both ways list the entries in the order made by `chosenFirst` and answer with the
 * chosen entry itself. A doctor who works in two departments has two entries, so entries are
 * compared by both ids.
 */
import type { ReactNode } from "react";
import type { ClinicDoctorInfo } from "@/data/employee";
import { Colors } from "@/theme/colors";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { BasePage } from "../../pages/base-page";
import { showBottomPanel } from "../../sheet/bottom-panel";
import { showOptionsBottomSheet } from "../../sheet/options-sheet";
import { SearchableList } from "./searchable-list";

export interface DoctorDepartmentChoice {
  allDoctorsInfo: readonly ClinicDoctorInfo[];
  /** the present choice */
  selectDoctorInfo?: ClinicDoctorInfo | undefined;
}

const isSame = (one: ClinicDoctorInfo, other: ClinicDoctorInfo | undefined) =>
  one.doctorId === other?.doctorId && one.departmentId === other?.departmentId;

/** Sorts the present choice first, then the same doctor's other departments, then all others. */
export function chosenFirst({ allDoctorsInfo, selectDoctorInfo }: DoctorDepartmentChoice): ClinicDoctorInfo[] {
  // Copies the list, so the caller gets an array of its own in this case as in the sorted one.
  if (!selectDoctorInfo) return [...allDoctorsInfo];
  // If doctor 7 in department 2 is chosen, 7 in 2 gets 0, 7 in 5 gets 1, and 8 in 2 gets 2.
  const distance = (entry: ClinicDoctorInfo) =>
    isSame(entry, selectDoctorInfo) ? 0 : entry.doctorId === selectDoctorInfo.doctorId ? 1 : 2;
  // The sort is stable, so entries with the same distance keep their given order, and `toSorted`
  // leaves the caller's list unchanged.
  return allDoctorsInfo.toSorted((one, other) => distance(one) - distance(other));
}

/** Lets the user choose a doctor in one of the doctor's departments. Answers undefined if the user leaves. */
export class DoctorDepartmentSelectDialog {
  static show(choice: DoctorDepartmentChoice): Promise<ClinicDoctorInfo | undefined> {
    return showBottomPanel<ClinicDoctorInfo>(<SearchDoctorDepartmentSelectPage {...choice} />);
  }

  /** For short lists, without a search field. */
  static async showV2(choice: DoctorDepartmentChoice): Promise<ClinicDoctorInfo | undefined> {
    // The names, the departments and the index in the answer all refer to this sorted array.
    // Looking the index up in `allDoctorsInfo` could give another doctor.
    const doctors = chosenFirst(choice);
    const chosen = await showOptionsBottomSheet({
      title: "选择医生",
      options: doctors.map(({ doctorName = "" }) => doctorName),
      optionDescs: doctors.map(({ departmentName = "" }) => departmentName),
      initialSelectIndexes: [doctors.findIndex((entry) => isSame(entry, choice.selectDoctorInfo))],
    });
    // Leaving the sheet gives undefined, which is passed on before the index is read.
    return chosen && doctors[chosen[0]!];
  }
}

/** The search page in a panel, with the search field at its top. */
export class SearchDoctorDepartmentSelectPage extends BasePage<DoctorDepartmentChoice> {
  /**
   * Sorted once, when the page is created, so the rows don't move while the user searches.
   */
  private readonly searchDoctorInfo = chosenFirst(this.props);

  override pageName(): string {
    return "选择医生";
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

  /**
   * Popping with the entry makes it the answer of the panel that `show` opened.
   */
  private readonly saveSelectedDoctorInfo = (entry: ClinicDoctorInfo): void => KIVNavigator.pop(entry);

  /**
   * The row key puts a space between the ids; without it, doctor 1 in department 23 and doctor 12
   * in department 3 would both be "123".
   */
  override renderContent(): ReactNode {
    return (
      <SearchableList
        entries={this.searchDoctorInfo}
        placeholder="搜索医生、科室"
        searchTexts={(entry) => [entry.doctorName, entry.doctorNamePy, entry.doctorNamePyFirst, entry.departmentName]}
        getKey={({ doctorId, departmentId }) => `${doctorId} ${departmentId}`}
        text={({ doctorName = "" }) => doctorName}
        detail={({ departmentName }) => departmentName}
        isChosen={(entry) => isSame(entry, this.props.selectDoctorInfo)}
        onChoose={this.saveSelectedDoctorInfo}
      />
    );
  }
}
