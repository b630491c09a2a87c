/*
 * Draws one question of a questionnaire and lets the user answer it. The type of the question
 * selects an editor from a table, and that editor turns input into a stored value and passes it to
 * `onAnswer`. There the value is put into a copy of the question, which goes to the owner through
 * `onChanged`. The editors keep no answer themselves, so a new one only appears when the owner
 * passes the changed question back in.
 */
import { View } from "@host";
import { memo, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { RadioBox } from "@/base-ui/settings/radio-box";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { Toast } from "@/base-ui/toast/toast";
import { FileType } from "@/base-ui/utils/file-types";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import { ImagePicker } from "@/shared/image-picking/image-picker";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { QuestionSheetFieldsType } from "../data/question-sheet/question-sheet-codes";
import type {
  AddQuestionnaireSheetField,
  OptionValue,
  QuestionSheetAnswer,
  QuestionSheetFile,
} from "../data/question-sheet/question-sheet-records";
import { FileUpdateView } from "./file-update-view";

interface Props {
  /**
   * To show a change, pass a new object: `memo` compares props by identity and would miss a change
   * made inside the old one.
   */
  inInfo: AddQuestionnaireSheetField;
  isEdit: boolean;
  /** for a question that shows details of the patient */
  patient?: Patient | undefined;
  /** called with the question and its new answer */
  onChanged: (question: AddQuestionnaireSheetField) => void;
}

interface EditorProps {
  question: AddQuestionnaireSheetField;
  isEdit: boolean;
  /**
   * Undefined removes the answer.
   */
  onAnswer: (value: QuestionSheetAnswer | undefined) => void;
}

/** A question with its answer. */
export const OutpatientQuestionListItem = memo(function OutpatientQuestionListItem(props: Props): ReactNode {
  const { inInfo: question, isEdit, patient, onChanged } = props;
  const onAnswer = (value: QuestionSheetAnswer | undefined) => {
    // The old value is taken out, and so are `unusualValues`, which belonged to that answer and
    // say nothing about the new one.
    const { unusualValues, value: before, ...asked } = question;
    // For undefined the key `value` is left out altogether. Other empty values, such as an empty
    // array, are kept.
    onChanged({ ...asked, ...(value !== undefined && { value }) });
  };
  const { type } = question;
  // Comes before the editor is looked up, since this type has neither a label nor an answer to
  // edit.
  if (type === QuestionSheetFieldsType.PatientInfo) return <PatientLine patient={patient} />;
  // Number and long text questions aren't in the table and use `TextAnswer`, as does a question
  // with an unknown or missing type.
  const Editor = editors[type!] ?? TextAnswer;
  return (
    <View style={{ gap: Sizes.dp8, paddingVertical: Sizes.dp12 }}>
      <KivText style={TextStyles.t16NT1}>
        {question.label}
        {isEdit && question.rules?.required && <KivText style={TextStyles.t16NR2}> *</KivText>}
      </KivText>
      <Editor question={question} isEdit={isEdit} onAnswer={onAnswer} />
    </View>
  );
});

/**
 * Details that are missing are filtered out, so no stray separators appear. Without a patient the
 * line is empty.
 */
const PatientLine = ({ patient }: { patient: Patient | undefined }): ReactNode => (
  <KivText style={[TextStyles.t16NT1, { paddingVertical: Sizes.dp12 }]}>
    {[patient?.name, patient?.sex, patient?.age?.displayAge].filter(Boolean).join("\u2002")}
  </KivText>
);

const box = () => ({
  minHeight: Sizes.dp44,
  paddingHorizontal: Sizes.dp12,
  paddingVertical: Sizes.dp11,
  borderWidth: Sizes.dpHalf,
  borderRadius: Sizes.dp4,
  borderColor: Colors.P1,
});

/**
 * Line breaks are stored as “<br/>” and turned back for display: typing a, a break and b stores
 * “a<br/>b”. Emptying the field removes the answer. A number is also handed on as text, and
 * without a `precision` the formatter gets 0.
 */
function TextAnswer({ question, isEdit, onAnswer }: EditorProps): ReactNode {
  const isNumber = question.type === QuestionSheetFieldsType.InputNumber;
  const isLong = question.type === QuestionSheetFieldsType.Textarea;
  // Only plain values can be shown here. An array or object, as choices and files have, is
  // displayed as an empty field.
  const { value = "" } = question;
  return (
    <KivTextInput
      editable={isEdit}
      multiline={isLong}
      value={typeof value === "object" ? "" : StringUtils.stringBr2N(String(value))}
      placeholder={isEdit ? "输入你的答案" : "未填写"}
      maxLength={isLong ? 500 : 50}
      formatter={isNumber ? PrecisionLimitFormatter(question.precision ?? 0) : undefined}
      customKeyboardBuilder={isNumber ? new NumberKeyboardBuilder({}) : undefined}
      enableDefaultToolBar={!isNumber}
      style={box()}
      onChangeText={(text) => onAnswer(text.replaceAll("\n", "<br/>") || undefined)}
    />
  );
}

function DayAnswer({ question, isEdit, onAnswer }: EditorProps): ReactNode {
  const day = typeof question.value === "string" ? question.value : undefined;
  const choose = async () => {
    const chosen = await TimePicker.show(TimeUtils.formatTimeForDateParse(day));
    // Closing the picker without a date leaves the former answer as it is.
    if (chosen) onAnswer(TimeUtils.formatDate(chosen));
  };
  return (
    <KivView style={{ ...box(), justifyContent: "center" }} onClick={isEdit ? () => void choose() : undefined}>
      <KivText style={day ? TextStyles.t16NT1 : TextStyles.t16NT4}>{day ?? (isEdit ? "请选择日期" : "未填写")}</KivText>
    </KivView>
  );
}

const choices = () =>
  ({ ...KIVStyles.rowAlignCenter, flexWrap: "wrap", columnGap: Sizes.dp24, rowGap: Sizes.dp12 }) as const;

/**
 * A box that reports being unchecked removes the answer, so the question can become unanswered
 * again.
 */
const OneChoice = ({ question: { options = [], value: chosen }, isEdit, onAnswer }: EditorProps): ReactNode => (
  <View style={choices()}>
    {options.map(({ label, value }) => (
      <RadioBox
        key={value}
        text={label}
        check={chosen === value}
        enable={isEdit}
        shouldInverseCheck
        onChanged={(checked) => onAnswer(checked ? value : undefined)}
      />
    ))}
  </View>
);

function SeveralChoices({ question, isEdit, onAnswer }: EditorProps): ReactNode {
  const { options = [] } = question;
  const chosen: readonly unknown[] = Array.isArray(question.value) ? question.value : [];
  const toggle = (changed: OptionValue) => {
    // Keeps each value as it was, except the changed one, which is flipped. With options 1, 2, 3
    // and 3 chosen, a tap on 1 gives [1, 3]; a further tap on 3 gives [1].
    const isChosen = (value: OptionValue) => chosen.includes(value) !== (value === changed);
    // Filtering the options keeps their order, whatever the order of the taps, and drops chosen
    // values that are no longer offered. Unticking the last one answers with an empty array, not
    // undefined.
    onAnswer(options.map(({ value }) => value).filter(isChosen));
  };
  return (
    <View style={choices()}>
      {options.map(({ label, value }) => (
        <KivCheckbox
          key={value}
          text={label}
          check={chosen.includes(value)}
          enable={isEdit}
          onChange={() => toggle(value)}
        />
      ))}
    </View>
  );
}

function Pictures({ question, isEdit, onAnswer }: EditorProps): ReactNode {
  // The cast relies on the question type, as nothing checks the value. Deletion goes by `url`, so
  // entries with the same one are removed together.
  const files = (question.value ?? []) as QuestionSheetFile[];
  const add = async () => {
    try {
      const folder = `${userCenter.clinic?.clinicId ?? ""}/${OssUpdateModules.MEDICAL_RECORD}`;
      const picture = await ImagePicker.pickImageAndUpload(undefined, folder);
      // Without an uploaded picture the answer stays unchanged and no message is shown.
      if (!picture?.url) return;
      const { url, size } = picture;
      // The part after the last slash: “/x/a.png” gives “a.png”. Without a slash `lastIndexOf` is
      // -1, so the whole url is used.
      const fileName = url.slice(url.lastIndexOf("/") + 1);
      // 0 stands for a size that the picker didn't report.
      const pixels = { imageHeight: size?.height ?? 0, imageWidth: size?.width ?? 0 };
      onAnswer([...files, { fileName, url, fileType: FileType.image, ...pixels }]);
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  };
  // While editing, the view is drawn even without files, so that a first picture can be added.
  if (files.length === 0 && !isEdit) return <KivText style={TextStyles.t16NT4}>未上传</KivText>;
  return (
    <FileUpdateView
      fileList={files}
      ableUpdate={isEdit}
      previewSize={Sizes.dp64}
      onUpdate={() => void add()}
      onDelete={({ url }) => onAnswer(files.filter((file) => file.url !== url))}
    />
  );
}

/**
 * Must stay below `OneChoice`, a constant that is read as soon as this object is built. The
 * component above reads the table only when drawing.
 */
const editors: Partial<Record<QuestionSheetFieldsType, (props: EditorProps) => ReactNode>> = {
  [QuestionSheetFieldsType.RadioGroup]: OneChoice,
  [QuestionSheetFieldsType.CheckboxGroup]: SeveralChoices,
  [QuestionSheetFieldsType.DatePicker]: DayAnswer,
  [QuestionSheetFieldsType.FileUploader]: Pictures,
};
