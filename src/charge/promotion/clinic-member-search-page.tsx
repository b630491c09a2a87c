/*
 * Draws the search for a member by phone number and hands the tapped row back to whoever opened
 * the page. Text goes from the search field to the bloc, and each state coming back is translated
 * by `follow` into the searching, failed, empty or filled view of the base page. Selecting a row
 * is left to the bloc, which closes the page with it.
 */
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { Patient } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import type { ClinicMemberRow } from "../data/payment/patient-cards";
import { MobileSearchPage } from "../view/mobile-search-page";
import { ClinicMemberSearchPageBloc, leastDigits, type State } from "./clinic-member-search-page-bloc";

/** Finds the member whose card a sheet shall use. */
export class ClinicMemberSearchPage extends MobileSearchPage<ClinicMemberSearchPageBloc> {
  /**
   * Resolves to undefined when the page is left without a selection.
   */
  static show(): Promise<ClinicMemberRow | undefined> {
    return KIVNavigator.navigateToPage<ClinicMemberRow>(<ClinicMemberSearchPage />);
  }

  override bloc = new ClinicMemberSearchPageBloc();
  protected readonly placeholder = "会员手机号或后4位";

  /**
   * Spaces at the ends are cut off, so they don't count towards the least number of digits.
   */
  protected search(text: string): void {
    this.bloc.requestSearch(text.trim());
  }

  protected follow({ searching, searchError, clinicMemberList, keyword }: State): void {
    this.isEmptyContent = clinicMemberList.length === 0;
    // "Not found" needs a keyword that was long enough to be searched for. With "138" the list is
    // empty, yet no such message is due; with "1380" it is.
    const isEmpty = this.isEmptyContent && keyword.length >= leastDigits;
    this.showSearch(searching, searchError, isEmpty);
  }

  override pageName(): string {
    return "选择会员";
  }

  override emptyContent(): ReactNode {
    return <KivEmptyItemView type="search" tips="没有找到会员" style={{ paddingTop: Sizes.dp64 }} />;
  }

  /**
   * The list item gets a patient with just id, name and sex. The number is passed as the
   * description instead, masked unless the cashier permission allows seeing it.
   */
  private readonly renderRow = (row: ClinicMemberRow): ReactNode => {
    const { id, name, sex, mobile, memberTypeName } = row;
    const canSee = PatientInfoMethod.canSeePatientMobile({ type: HistoryPermissionModuleType.cashier });
    return (
      <PatientListItemView
        patient={Object.assign(new Patient(), { id, name, sex })}
        description={canSee ? mobile : PatientInfoMethod.encryptThePhoneNumber(mobile)}
        statusView={<KivText style={TextStyles.t14NT2}>{memberTypeName}</KivText>}
        onClick={() => this.bloc.requestSelectItem(row)}
      />
    );
  };

  /**
   * Rows are keyed by member id, so each row from the service must have one.
   */
  override renderContent(): ReactNode {
    const { clinicMemberList } = this.bloc.currentState;
    return (
      <KivListView
        dataSource={clinicMemberList}
        showScrollIndicator={false}
        getRowKey={(index) => clinicMemberList[index]!.id!}
        renderRow={this.renderRow}
      />
    );
  }
}
