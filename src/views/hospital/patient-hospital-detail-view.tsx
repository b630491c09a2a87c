/*
 * Shows a patient's stay as a form row that opens a bottom sheet with the kind of visit, the
 * status and the days. The registration comes from the owner or is loaded by orderId, and a loaded
 * one takes precedence. Row and sheet work on the same mutable record: a choice changes its id,
 * the sheet redraws itself, and a callback then redraws the row and informs the owner.
 */
import { View } from "@host";
import { Component, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { NetworkView } from "@/base-ui/pages/network-view";
import { PickerSheet } from "@/base-ui/pickers/wheel-sheet";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingRadiosItem } from "@/base-ui/settings/list-setting-radios-item";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import type { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

const careVisit = "长护门诊";
const ordinaryVisit = "普通门诊";
/**
 * The kind of visit has no field of its own: a record with an id belongs to the care, and one with
 * an empty or missing id is an ordinary visit.
 */
const kindOf = ({ id }: HospitalRegisterDetail) => (id ? careVisit : ordinaryVisit);

interface PatientHospitalDetailViewProps {
  /** the visit that belongs to the stay, to load its registration */
  orderId?: string | undefined;
  /** the registration, when the owner has it already */
  hospitalDetail?: HospitalRegisterDetail | undefined;
  /** Whether the employee can choose if the visit belongs to the long-term care. */
  editable?: boolean | undefined;
  /** Called after each choice; if the view isn't editable, also with the loaded registration. */
  onChange?: ((registration: HospitalRegisterDetail) => void) | undefined;
  /** Called with the loaded registration. */
  onLoad?: ((registration: HospitalRegisterDetail) => void) | undefined;
}

/** A row in a form, for patients in long-term care. */
export class PatientHospitalDetailView extends NetworkView<PatientHospitalDetailViewProps> {
  /**
   * Once set, it hides hospitalDetail, even if the owner passes in a new one later.
   */
  private loaded: HospitalRegisterDetail | undefined;

  get _longProtectInfo(): HospitalRegisterDetail | undefined {
    return this.loaded ?? this.props.hospitalDetail;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  override reloadData(): void {
    // Taken when the load starts, so callbacks passed in while it runs are not used for its
    // result.
    const { orderId, editable, onChange, onLoad } = this.props;
    // Without a visit there is nothing to load, and the row relies on hospitalDetail alone.
    if (!orderId) return;
    this.setContentStatus(KIVNetworkPageContentStatus.loading);
    HospitalAgent.getHospitalRegDetail(orderId)
      .toObservable()
      .subscribe({
        next: (registration) => {
          // Stored before the callbacks run and the status changes, so that a render caused by
          // them already finds the new record.
          this.loaded = registration;
          onLoad?.(registration);
          if (!editable) onChange?.(registration);
          this.setContentStatus(KIVNetworkPageContentStatus.show_data);
        },
        // The row then shows the error, and a tap on it calls reloadData again.
        error: (error) => this.setContentStatus(KIVNetworkPageContentStatus.error, error),
      })
      .addToDisposableBag(this);
  }

  showHospitalDetail(): Promise<unknown> {
    return showBottomSheet(this.createDialogView());
  }

  createDialogView() {
    const { editable, onChange } = this.props;
    // The sheet has changed the record in place, which the row can't notice, so it needs an
    // explicit render.
    const changed = (registration: HospitalRegisterDetail) => {
      this.requestRender();
      onChange?.(registration);
    };
    // The assertion holds because renderContent offers the tap only when there is a registration.
    // Any other caller has to make sure of that first.
    return <RegistrationSheet registration={this._longProtectInfo!} editable={!!editable} onChange={changed} />;
  }

  override errorContent(): ReactNode {
    return (
      <ListSettingItem
        title="住院信息"
        contentHint={`${errorSummary(this.contentError)}，点击刷新`}
        onClick={() => this.reloadData()}
      />
    );
  }

  override renderContent(): ReactNode {
    const registration = this._longProtectInfo;
    if (!registration) return null;
    // With the status 在院, a care visit reads 长护门诊(在院). Without a status, the brackets are left out
    // too.
    const { statusDisplayName } = registration;
    return (
      <ListSettingItem
        title="住院信息"
        content={kindOf(registration) + (statusDisplayName ? `(${statusDisplayName})` : "")}
        itemStyle={ListSettingItemStyle.expandIcon}
        onClick={() => void this.showHospitalDetail()}
      />
    );
  }

  /** Shows nothing while loading, because the usual loading view is too large for a row. */
  override render(): ReactNode {
    // Only the error state is treated apart, so a registration that is already known stays visible
    // during a load. After a failure, the row to try again replaces it.
    return this.contentStatus === KIVNetworkPageContentStatus.error ? this.errorContent() : this.renderContent();
  }
}

interface RegistrationSheetProps {
  /** The choice is stored in this record. */
  registration: HospitalRegisterDetail;
  editable: boolean;
  onChange: (registration: HospitalRegisterDetail) => void;
}

class RegistrationSheet extends Component<RegistrationSheetProps> {
  /**
   * An arrow function, because it is handed over as a callback and must keep its this.
   */
  private readonly choose = (kind: string) => {
    const { registration, onChange } = this.props;
    // Relies on __id still holding the original id after id is emptied. With care-1, an ordinary
    // visit gives an empty id, and choosing the care again brings care-1 back.
    registration.id = kind === careVisit ? registration.__id : "";
    // The record is the same object as before, so React has no changed prop or state that would
    // cause a redraw.
    this.forceUpdate();
    onChange(registration);
  };

  override render(): ReactNode {
    const { registration, editable } = this.props;
    return (
      <PickerSheet>
        {BottomSheetHelper.createTitleBar("住院信息")}
        <ListSettingRadiosItem
          title="就诊类型"
          options={[careVisit, ordinaryVisit]}
          check={kindOf(registration)}
          enable={editable}
          onChanged={this.choose}
          bottomLine
        />
        <Fact title="住院状态" value={registration.statusDisplayName} note={registration.dischargeReason} bottomLine />
        <Fact title="住院天数" value={registration.inpatientDays} note={periodOf(registration)} />
      </PickerSheet>
    );
  }
}

/**
 * Only a missing value becomes an empty text, so 0 days still appears as 0. An empty note is not
 * drawn.
 */
const Fact = ({
  title,
  value = "",
  note,
  bottomLine,
}: {
  title: string;
  value?: string | number | undefined;
  note?: string | undefined;
  bottomLine?: boolean;
}): ReactNode => (
  <ListSettingItem
    title={title}
    contentBuilder={() => (
      <View style={{ ...KIVStyles.rowAlignCenter, flexWrap: "wrap", columnGap: Sizes.dp4 }}>
        <KivText style={TextStyles.t16NT1}>{value}</KivText>
        {!!note && <KivText style={TextStyles.t14NT2}>{note}</KivText>}
      </View>
    )}
    bottomLine={bottomLine}
  />
);

/**
 * A stay that began on 2024-03-01 and goes on gives (2024-03-01入院). A discharge is added within
 * the brackets, after a ~.
 */
function periodOf({ registerTime, dischargeTime }: HospitalRegisterDetail): string {
  // Without an admission time, a discharge time isn't shown either, and the empty text makes Fact
  // drop the note.
  if (!registerTime) return "";
  const end = dischargeTime ? `~${dischargeTime.format("yyyy-MM-dd")}出院` : "";
  return `(${registerTime.format("yyyy-MM-dd")}入院${end})`;
}
