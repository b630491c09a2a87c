/*
 * Shows the search bar and the patients found, as a page or in a bottom panel. Typed text goes to
 * the bloc, and each state that comes back sets the content status, which selects between loading,
 * error, empty and the list. A tap on a row and the button for a new patient both end in
 * `requestTemporaryPatient`, where the patient's id decides whether the search is answered or the
 * editor opens.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Patient, PatientAddress } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import type { PatientView } from "./patient-rights";
import { PatientSearchPageBloc, type State } from "./patient-search-page-bloc";

interface PatientSearchProps extends PatientView {
  /** Whether the page is shown in a panel. */
  newUi?: boolean;
}

/** Finds a patient, or begins a new one with what was searched for. It answers with the patient. */
export class PatientSearchPage extends BaseBlocNetworkPage<PatientSearchPageBloc, PatientSearchProps> {
  static show(view: PatientView): Promise<Patient | undefined> {
    // `newUi` comes after the spread, so a panel is shown without status bar and back icon
    // whatever the view holds.
    return showBottomPanel<Patient>(<PatientSearchPage {...view} newUi />);
  }

  constructor(props: PatientSearchProps) {
    super(props);
    // The props serve as the view. The bloc spreads them into the editor's options, so `newUi`
    // gets there too.
    this.bloc = new PatientSearchPageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
    // these rights decide whether the rows show whole mobile numbers
    void ClinicAgent.getEmployeesMeConfig(true)
      .catchIgnore()
      .then(() => this.requestRender());
  }

  /**
   * Translates a search state into the page's status. The order of the cases matters: a slow
   * search only adds `loading: true` to the former result, so an old error or an old "nobody
   * found" may still be set and must not win. If 5 patients were found for the former text, they
   * are still in `detailData` while the next search is loading, yet the content counts as empty.
   * Before the first search no flag is set, so the status is `show_data` with an empty list.
   */
  private follow({ loading, loadError, noData, detailData }: State): void {
    const status = KIVNetworkPageContentStatus;
    // hide patients found for the former text, so that they can't be chosen
    this.isEmptyContent = loading || detailData.length === 0;
    this.setContentStatus(
      loading ? status.loading : loadError ? status.error : noData ? status.empty : status.show_data,
      loadError,
    );
  }

  override pageName(): string {
    return "选择患者";
  }
  override getShowStatusBar(): boolean {
    return !this.props.newUi;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    this.bloc.requestReloadData();
  }

  override getAppBar(): ReactNode {
    return (
      <AppSearchBar
        autoFocus
        showBackIcon={!this.props.newUi}
        placeholder="姓名、手机号、档案号"
        onChangeText={(text) => this.bloc.requestQueryPatient(text)}
        rightPart={
          <AppBarButton
            text="新建患者"
            textStyle={TextStyles.t16NW}
            width={Sizes.dp80}
            height={Sizes.dp32}
            onClick={this.createPatient}
          />
        }
      />
    );
  }

  /**
   * An arrow function, since it is handed to the button without its object and needs `this`. The
   * patient gets no id, which is what makes the bloc open the editor instead of closing the page.
   * The keyword becomes the name exactly as typed, even if the typing pause isn't over yet.
   */
  private readonly createPatient = (): void => {
    const { keyword } = this.bloc.currentState;
    const details = { name: keyword, sex: "男", address: new PatientAddress() };
    this.bloc.requestTemporaryPatient(Object.assign(new Patient(), details));
  };

  override emptyContent(): ReactNode {
    return <KivEmptyItemView type="search" tips="没有找到患者" style={{ paddingTop: Sizes.dp64 }} />;
  }

  override renderContent(): ReactNode {
    // The list is read from the bloc at each rendering, so a row's index in `getRowKey` fits the
    // same array that is shown.
    const { detailData } = this.bloc.currentState;
    return (
      <View style={{ flex: 1 }}>
        {detailData.length > 0 && (
          <KivListView
            dataSource={detailData}
            showScrollIndicator={false}
            getRowKey={(index) => detailData[index]!.id!}
            renderRow={(patient) => (
              <PatientInfoItem
                patient={patient}
                view={this.props}
                onClick={() => this.bloc.requestTemporaryPatient(patient)}
              />
            )}
          />
        )}
      </View>
    );
  }
}

/** A patient who was found. The number distinguishes patients with the same name. */
function PatientInfoItem({
  patient,
  view,
  onClick,
}: {
  patient: Patient;
  view: PatientView;
  onClick: () => void;
}): ReactNode {
  const { mobile, sn } = patient;
  // Without the right to see it, the number is masked here, before it becomes part of the text.
  const shownMobile = PatientInfoMethod.canSeePatientMobile(view)
    ? mobile
    : PatientInfoMethod.encryptThePhoneNumber(mobile);
  // Missing parts are dropped before joining, so no stray comma appears: a patient with only the
  // file number 0012 gets "档案号0012".
  const description = [shownMobile, sn && `档案号${sn}`].filter(Boolean).join("，");
  return <PatientListItemView patient={patient} description={description} onClick={onClick} />;
}
