import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { ExaminationsAgent } from "@/data/examination/examinations-agent";
import type { ExamItems } from "@/data/medical-record/record-parts";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";

interface Props {
  patientOrderId: string | undefined;
  onOpen: (examinationSheetId: string | undefined, type: number | undefined) => void;
}

/** The examinations that were ordered on this visit, each with its report. */
export class InspectionReports extends BaseComponent<Props, { examinations: ExamItems[] }> {
  override state: { examinations: ExamItems[] } = { examinations: [] };

  override componentDidMount(): void {
    super.componentDidMount();
    this.load();
  }

  override componentDidUpdate({ patientOrderId }: Props): void {
    if (patientOrderId !== this.props.patientOrderId) this.load();
  }

  private load(): void {
    const { patientOrderId } = this.props;
    if (!patientOrderId) return;
    ExaminationsAgent.getOutpatientExaminationsListByPatientOrderId(patientOrderId)
      // the record can be written without them
      .catchIgnore()
      .toObservable()
      .subscribe((reply) => this.setState({ examinations: reply?.examItems ?? [] }))
      .addToDisposableBag(this);
  }

  override render(): ReactNode {
    const { examinations } = this.state;
    if (examinations.length === 0) return null;
    const reports = (
      <View style={{ marginVertical: -Sizes.dp7 }}>
        {examinations.map(({ examinationSheetId, examinationName, type }) => (
          <KivView
            key={examinationSheetId}
            style={{ ...KIVStyles.rowAlignCenterSpaceBetween, minHeight: Sizes.dp36 }}
            onClick={() => this.props.onOpen(examinationSheetId, type)}
          >
            <KivText style={TextStyles.t16NM}>{examinationName}</KivText>
            <RightArrowView />
          </KivView>
        ))}
      </View>
    );
    return <MedicalRecordItem title="检查报告" contentView={reports} />;
  }
}
