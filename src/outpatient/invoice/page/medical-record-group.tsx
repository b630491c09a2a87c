/*
 * Draws the medical record of a visit as one card: the written rows first, then pictures,
 * questionnaires and examination reports. The components read the current state from the sheet
 * bloc in context and keep no state of their own; taps go back as bloc requests or through the
 * edit functions that the rows carry. The main component builds the rows, passes them through
 * shownRows, and gives each one a special view, a warning mark and an edit handler where these
 * apply. The diagnosis row also pulls in two lists of suggestions, which vanish when there is
 * nothing to suggest.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { CardTool, CardTools, SheetCard } from "@/base-ui/panel/sheet-card";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { KivIntelligenceChip } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { suggestedPrescriptions } from "../bloc/diagnosis-suggestions";
import type { OutPatientInvoicePageBloc } from "../bloc/invoice-bloc";
import { shownRows } from "../bloc/record-texts";
import { isRequired } from "../bloc/sheet-check";
import { canAddTo } from "./add-sheet";
import { InspectionReports } from "./inspection-reports";
import { OralExamination } from "./oral-examination";
import { DentistryMedicalRecordItem } from "./record-cells";
import { type RecordRow, recordRows } from "./record-rows";
import { useSheetBloc } from "./sheet-context";

function BloodPressureMark(): ReactNode {
  // The dialog's promise is dropped with void because nothing waits for the answer; the tap only
  // explains the mark.
  const explain = () => void showConfirmDialog("数据异常", "收缩压不能小于舒张压（收缩压/舒张压）");
  return (
    <KivView airTestKey="数据异常" style={{ paddingHorizontal: Sizes.dp8 }} onClick={explain}>
      <IconFontView name="Attention" size={Sizes.dp20} color={Colors.Y2} />
    </KivView>
  );
}

const InfectiousDiseaseMark = ({ onClick }: { onClick: () => void }): ReactNode => (
  <KivView airTestKey="传染病" style={{ paddingLeft: Sizes.dp8, paddingVertical: Sizes.dp2 }} onClick={onClick}>
    <AssetImageView name="infectious_diseases" style={{ width: Sizes.dp57, height: Sizes.dp18 }} />
  </KivView>
);

/**
 * Picks the warning behind a row. Only two fields can have one: the physical examination, when the
 * state finds the systolic value below the diastolic (80/120, for instance), and the diagnosis.
 * The result may be false or null, and React draws neither.
 */
function markOf({ field }: RecordRow, bloc: OutPatientInvoicePageBloc): ReactNode {
  const { currentState } = bloc;
  if (field === "physicalExamination") return currentState.isSystolicLowerThanDiastolic() && <BloodPressureMark />;
  // The mark needs both the status in the state and, two lines below, a record whose list says it
  // has such diseases. One without the other shows nothing.
  if (field !== "diagnosis" || !currentState.infectiousDiseasesStatus) return null;
  const diseases = currentState.detailData?.medicalRecord?.includeInfectiousDiseasesList;
  if (!diseases?.hasInfectiousDiseases) return null;
  return <InfectiousDiseaseMark onClick={() => bloc.requestShowInfectiousDiseasesDetail()} />;
}

/** Rows about teeth, whose texts begin on one line in the whole record. */
function ToothRows({ row, width, canEdit }: { row: RecordRow; width: number; canEdit: boolean }): ReactNode {
  // The filter below depends on this: a tooth entry with an empty text is drawn while editing and
  // disappears once the sheet is only read.
  const { isEditing } = useSheetBloc().currentState;
  // rows with copied teeth but no text yet are only shown while editing
  const teeth = row.teeth!.filter(({ text }) => isEditing || text);
  // Index and length both refer to the filtered list, so the add button sits on the last entry
  // that is really drawn. A dentistry clinic gets an array of teeth even when none are chosen;
  // elsewhere an entry without teeth gets undefined instead of an empty array.
  return teeth.map(({ toothNos, text, edit }, index) => (
    <DentistryMedicalRecordItem
      key={index}
      toothNos={userCenter.clinic?.isDentistryClinic || toothNos?.length ? (toothNos ?? []) : undefined}
      content={text}
      width={width}
      onClick={canEdit ? edit : undefined}
      onAddMOre={canEdit && index === teeth.length - 1 ? row.addRow : undefined}
    />
  ));
}

/**
 * Returns a view only for rows that plain text can't show. Tooth entries win over the text, and an
 * oral examination is drawn from its text if it has one. For other rows the result is undefined,
 * and the row is left with the text passed as its content.
 */
function contentOf(row: RecordRow, width: number, canEdit: boolean): ReactNode {
  if (row.teeth?.length) return <ToothRows row={row} width={width} canEdit={canEdit} />;
  return row.field === "oralExamination" && row.text ? <OralExamination text={row.text} /> : undefined;
}

/** The medical record of the visit. */
export function MedicalRecordGroup(): ReactNode {
  // Hooks have to run before the early return below, so that their order stays the same in each
  // drawing.
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { detailData, outpatientConfig: config } = state;
  if (!detailData || !config) return null;
  // The base condition for changing the record. disableUpdateMedicalRecord is kept out of it,
  // because canEditRow must let the auxiliary examinations through although that flag closes the
  // other rows.
  const canEdit = state.notLockingIsEditing && state.allowEditMedicalRecord;
  // results come in after the visit: they can be added when the rest is closed
  const canEditRow = ({ field }: RecordRow) =>
    canEdit && (!state.disableUpdateMedicalRecord || field === "auxiliaryExaminations");
  // Unlike canEditRow this has no exception, so the tools are gone as soon as the record is closed
  // for updates. The template tool also needs an order that isn't locking and leave to add
  // prescriptions. When the condition fails, tools is false and the card gets no buttons.
  const tools = canEdit && !state.disableUpdateMedicalRecord && (
    <CardTools>
      <CardTool icon="add file" label="添加附件" onClick={() => bloc.requestAddAttachment()} />
      {!state.orderIsLocking && !state.disableAddPrescription && (
        <CardTool icon="template" label="诊疗模板" onClick={() => bloc.requestAddMedicalRecordTemplate()} />
      )}
    </CardTools>
  );
  // Rows are built anew from the current record in each drawing, so their texts and edit functions
  // belong to the state that is being drawn.
  const rows = shownRows(recordRows(bloc, config, detailData.medicalRecord), config);
  return (
    <SheetCard title="病历" tools={tools}>
      {rows.map((row) => {
        // Only the allergy row is tested, and its own text decides whether it is coloured as a
        // warning.
        const isAlarming = row.field === "allergicHistory" && OutpatientUtils.allergicHistoryWaring(row.text);
        // Text and special view are both handed over; the view is undefined for ordinary rows. The
        // error mark needs three things at once: hints are switched on, the row has no text, and
        // the field is required for this sheet. The field name doubles as scrollName, by which the
        // page's scroll view can find the row.
        const item = (
          <MedicalRecordItem
            key={row.field}
            title={row.title}
            scrollName={row.field}
            content={row.text}
            contentColor={isAlarming ? Colors.R2 : undefined}
            contentView={contentOf(row, state.toothNosMaxWidth, canEditRow(row))}
            afterContent={markOf(row, bloc)}
            error={state.showErrorHint && !row.text && isRequired(row.field, config, detailData)}
            onClick={canEditRow(row) ? row.edit : undefined}
          />
        );
        // The diagnosis row brings its suggestions along, so an array is returned, and React needs
        // a key on each element in it. Suggested diagnoses depend on the row being editable, while
        // suggested prescriptions check for themselves whether one can be added.
        if (row.field !== "diagnosis") return item;
        return [
          item,
          canEditRow(row) && <SuggestedDiagnoses key="suggested" />,
          <SuggestedPrescriptions key="prescriptions" />,
        ];
      })}
      <View scrollName={OutpatientContentRefKey.attachment}>
        <PreDiagnosisPictures />
        <Attachments />
        <QuestionSheets />
      </View>
      <InspectionReports
        sheetId={detailData.id}
        patientOrderId={detailData.patientOrderId}
        onOpen={(examinationSheetId, type) => bloc.requestViewReportDetail(examinationSheetId, type)}
      />
    </SheetCard>
  );
}

function Attachments(): ReactNode {
  const bloc = useSheetBloc();
  const { detailData, notLockingIsEditing, allowEditMedicalRecord } = bloc.currentState;
  // A sheet without a record counts as having no attachments. The row is drawn even then, because
  // it is also the place to tap for adding one.
  const attachments = detailData?.medicalRecord?.attachments ?? [];
  const ableUpdate = notLockingIsEditing && allowEditMedicalRecord;
  // Deleting goes by position in this same list, so the pictures must be shown in the order in
  // which the record holds them. The add icon is off because a tap on the row adds a picture.
  const pictures = (
    <ImageUpdateView
      imageList={attachments}
      ableUpdate={ableUpdate}
      imageSize={Sizes.dp46}
      showAddIcon={false}
      onDelete={(index) => bloc.requestRemoveImage(index)}
    />
  );
  return (
    <MedicalRecordItem
      title="附件"
      contentView={attachments.length > 0 ? pictures : undefined}
      onClick={ableUpdate ? () => bloc.requestAddImage() : undefined}
    />
  );
}

/** Pictures that the front desk took before the doctor saw the patient. */
function PreDiagnosisPictures(): ReactNode {
  const pictures = useSheetBloc().currentState.detailData?.medicalRecord?.preDiagnosisAttachments ?? [];
  // These pictures can only be looked at, so without any of them the row would have no use and is
  // left out.
  if (pictures.length === 0) return null;
  return (
    <MedicalRecordItem
      title="预诊图片"
      contentView={<ImageUpdateView imageList={pictures} imageSize={Sizes.dp46} showAddIcon={false} />}
    />
  );
}

/** Chips are higher than a line of text. The margin keeps their texts level with the label. */
const chipRow: Style = { flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, marginVertical: -pxToDp(5) };

/** Diagnoses that match the complaint. A tap adds one to the record. */
function SuggestedDiagnoses(): ReactNode {
  const bloc = useSheetBloc();
  const { suggestedDiagnoses, detailData } = bloc.currentState;
  // Names already in the record, against which the suggestions are compared. If the record has A
  // and the suggestions are A and B, only B is offered.
  const written = detailData?.medicalRecord?.diagnosisInfos.map(({ name }) => name) ?? [];
  // flatMap filters and maps in one pass: an empty array drops the suggestion, a string keeps its
  // name.
  const names = suggestedDiagnoses.flatMap(({ diseaseName = "" }) =>
    written.includes(diseaseName) ? [] : diseaseName,
  );
  if (names.length === 0) return null;
  const chips = (
    <View style={chipRow}>
      {names.map((name) => (
        <KivIntelligenceChip key={name} text={name} type="diagnosis" onClick={() => bloc.requestTakeDiagnosis(name)} />
      ))}
    </View>
  );
  return <MedicalRecordItem title="参考诊断" contentView={chips} />;
}

/** Herbal prescriptions that suit the diagnoses. A tap adds one to the sheet. */
function SuggestedPrescriptions(): ReactNode {
  const bloc = useSheetBloc();
  const { suggestedDiagnoses, detailData, outpatientConfig } = bloc.currentState;
  // A clinic whose settings say nothing about the switch is offered the prescriptions; only an
  // explicit false turns them off.
  const isOffered = outpatientConfig?.prescription?.showChineseSwitch ?? true;
  if (!detailData || !isOffered || !canAddTo(bloc.currentState)) return null;
  // Calculated from the suggested diagnoses and the sheet together, after the checks above have
  // made sure that there is a sheet.
  const prescriptions = suggestedPrescriptions(suggestedDiagnoses, detailData);
  if (prescriptions.length === 0) return null;
  const chips = (
    <View style={chipRow}>
      {prescriptions.map((one) => (
        <KivIntelligenceChip
          key={one.symptomName}
          text={one.symptomName!}
          type="prescription"
          onClick={() => bloc.requestInvoiceTemplate(one.tansExam2TemplateDetail())}
        />
      ))}
    </View>
  );
  return <MedicalRecordItem title="参考处方" contentView={chips} />;
}

function QuestionSheets(): ReactNode {
  const bloc = useSheetBloc();
  const { detailData, notLockingIsEditing, allowEditMedicalRecord } = bloc.currentState;
  const sheets = detailData?.questionSheets ?? [];
  // The row appears only once a questionnaire exists, so the tap on it adds a further one, never
  // the first.
  if (sheets.length === 0) return null;
  const chips = (
    <View style={chipRow}>
      {sheets.map(({ id, name }) => (
        <QuestionSheetChip key={id} name={name} onClick={() => bloc.requestModifyQuestionSheet(id!)} />
      ))}
    </View>
  );
  // Editing rights decide only about adding. The chips above keep their tap in either case, so
  // that a questionnaire can be opened from a sheet that is being read.
  const add = notLockingIsEditing && allowEditMedicalRecord ? () => bloc.requestAddQuestionSheet() : undefined;
  return <MedicalRecordItem title="问诊单" contentView={chips} onClick={add} />;
}

/** A questionnaire that was filled in for a visit. */
export const QuestionSheetChip = ({
  name,
  onClick,
}: {
  name: string | undefined;
  /**
   * Left out where the chip is only shown.
   */
  onClick?: (() => void) | undefined;
}): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.rowAlignCenter,
      gap: Sizes.dp6,
      height: Sizes.dp32,
      paddingHorizontal: Sizes.dp10,
      borderRadius: Sizes.dp4,
      backgroundColor: Colors.bg1,
    }}
    onClick={onClick}
  >
    <IconFontView name="inquiry_file" size={Sizes.dp16} color={Colors.T6} />
    <KivText style={[TextStyles.t14NT1, { flexShrink: 1 }]} numberOfLines={1}>
      {name}
    </KivText>
  </KivView>
);
