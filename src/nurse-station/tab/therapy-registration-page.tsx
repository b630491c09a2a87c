/*
 * Shows a therapist's appointments for a chosen day and leads from a patient to the execution
 * sheets. The title bar chooses the therapist and the tags above the list choose the day; both
 * pass the choice to the bloc, which loads the list again. A tap on a row first makes sure that
 * its sign-in status is current and fetches the clinic's setting, then offers what the nurse may
 * do.
 */
import { View } from "@host";
import { addDays, isSameDay } from "date-fns";
import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { DropdownArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { shortDate } from "@/base-ui/widgets/filter/time-filters";
import { KivCalendar } from "@/base-ui/widgets/time/kiv-calendar";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { openCreatePage } from "../create/open-create-page";
import { PatientOrderSearchPage } from "./patient-order-search-page";
import { namedDays, TherapyRegistrationPageBloc } from "./therapy-registration-page-bloc";
import type { TherapyRow } from "./therapy-rows";

async function openPatient(
  { id, isSignedIn, patient, registrationDetail }: TherapyRow,
  mayWrite: boolean,
): Promise<void> {
  if (!isSignedIn) return void showConfirmDialog("", "请患者签到后再进行开单/查单执行");
  // Writing a sheet is offered only if the clinic allows it, so the position of the second option
  // varies.
  const options = [...(mayWrite ? ["开单"] : []), "查看已有执行单"];
  const [chosen] = (await showOptionsBottomSheet({ title: patient?.name, options })) ?? [];
  // Compared with undefined because 0 is a valid choice. A sheet closed without a choice ends
  // here.
  if (chosen === undefined) return;
  // The label decides, not the index: without the right to write, index 0 is the option to look at
  // existing sheets.
  if (options[chosen] === "开单") void openCreatePage({ patient, registrationId: id, registrationDetail });
  else void KIVNavigator.navigateToPage(<PatientOrderSearchPage searchContent={patient?.name} />);
}

/** A therapist's appointments. For patients who have arrived, nurses can open or write the sheet here. */
export class TherapyRegistrationPage extends BaseBlocPage<TherapyRegistrationPageBloc> {
  constructor(props: object) {
    super(props);
    this.bloc = new TherapyRegistrationPageBloc();
  }

  override pageName(): string {
    return "理疗预约";
  }
  override getAppBarTitle(): string {
    return "理疗预约";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { doctors, doctor } = this.bloc.currentState;
    // Until therapists are loaded, or if there are none, there is nothing to choose from and the
    // title bar stays empty.
    if (doctors.length === 0) return [];
    return [
      <KivView
        key="therapist"
        style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp4, paddingRight: Sizes.dp8 }}
        onClick={() => void this.chooseDoctor()}
      >
        <KivText style={TextStyles.t14NT1}>{doctor?.doctorName}</KivText>
        <DropdownArrowView />
      </KivView>,
    ];
  }

  private async chooseDoctor(): Promise<void> {
    const { doctors, doctor } = this.bloc.currentState;
    // The options run parallel to the therapists. One without a name becomes an empty label
    // instead of being left out, so that the chosen index still fits the array.
    const [chosen] =
      (await showOptionsBottomSheet({
        title: "选择理疗师",
        options: doctors.map(({ doctorName = "" }) => doctorName),
        initialSelectIndexes: [doctor ? doctors.indexOf(doctor) : -1],
      })) ?? [];
    // The array was taken before the sheet opened, so the index fits it even if the state has
    // changed meanwhile.
    if (chosen !== undefined) await this.bloc.requestSwitchDoctor(doctors[chosen]!);
  }

  private async chooseDay(): Promise<void> {
    const day = await KivCalendar.show({ initialDate: this.bloc.currentState.date });
    if (day) await this.bloc.requestUpdateSearchDate(day);
  }

  /** The service pushes no message when a patient signs in, so the list may be behind. */
  private async open(row: TherapyRow): Promise<void> {
    const { list } = this.bloc.currentState;
    const loaded = await loadToOpen(async () => {
      // Only a row that isn't signed in needs the reload, since it would otherwise be turned away
      // on an old status.
      if (!row.isSignedIn) await list.reload();
      const config = await OnlinePropertyConfigProvider.instance.getNurseStationConfig();
      // Without a configuration writing is allowed. With one, it needs enableOpenSheet to be set.
      return { mayWrite: !config || !!config.enableOpenSheet };
    });
    // The tapped row is the old object, so its successor is looked up by id. If loading gave
    // nothing, or the appointment has left the list, nothing opens.
    const current = loaded && list.rows.find(({ id }) => id === row.id);
    if (current) await openPatient(current, loaded.mayWrite);
  }

  private readonly renderRow = (row: TherapyRow): ReactNode => (
    <PatientListItemView
      patient={row.patient}
      patientHeadImgUrl={row.patient?.wxHeadImgUrl}
      anonymousName=" "
      description={row.description}
      time={row.time}
      statusView={<StatusPill text={row.statusName} color={row.color} />}
      onClick={() => this.open(row)}
    />
  );

  private renderDays(): ReactNode {
    const { date, counts } = this.bloc.currentState;
    // Worked out at each render, so the tags move on with the date just as the stored day number
    // does.
    const days = namedDays.map((name, index) => ({ name, day: addDays(new Date(), index) }));
    // True for a day outside the three named ones. The last tag is then checked and shows that
    // date. A count of 0 or one not yet loaded leaves a named tag without a number: counts 5, 0
    // and undefined give "今天 5", "明天" and "后天".
    const isOther = !days.some(({ day }) => isSameDay(day, date));
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.bottomLine,
          gap: Sizes.dp8,
          paddingHorizontal: Sizes.listHorizontalMargin,
          paddingVertical: Sizes.dp10,
        }}
      >
        {days.map(({ name, day }, index) => (
          <KivTag
            key={name}
            text={counts[index] ? `${name} ${counts[index]}` : name}
            checked={isSameDay(day, date)}
            onClick={() => void this.bloc.requestUpdateSearchDate(day)}
          />
        ))}
        <KivTag text={isOther ? shortDate(date) : "指定日期"} checked={isOther} onClick={() => void this.chooseDay()}>
          <DropdownArrowView />
        </KivTag>
      </View>
    );
  }

  /**
   * The days stay outside the list, so they can be changed even while it is empty.
   */
  override renderContent(): ReactNode {
    return (
      <>
        {this.renderDays()}
        <PagedListView
          list={this.bloc.currentState.list}
          renderRow={this.renderRow}
          keyOf={({ id }) => id!}
          emptyText="暂无理疗预约记录"
        />
      </>
    );
  }
}
