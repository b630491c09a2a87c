/*
 * Provides questionnaire templates and stores the sheets filled in from them. Templates are
 * completed with ids and keys once, when the module loads, while sheets live in a map by id.
 * Saving either creates a sheet or replaces one of the same chain, and lookups show a chain only
 * its own sheets.
 */
import { QuestionSheetFieldsType } from "../../../src/outpatient/data/question-sheet/question-sheet-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";

const { Divider, PatientInfo, RadioGroup, CheckboxGroup, Textarea, InputNumber, Input, DatePicker, FileUploader } =
  QuestionSheetFieldsType;

/** Options with a "!" are marked for the doctor's attention. */
const choose = (type: QuestionSheetFieldsType, label: string, options: string, required = false) => ({
  type,
  label,
  rules: { required },
  options: options.split("、").map((text) => {
    // The mark is removed from what is shown and stored: "吸烟!" becomes the value "吸烟" with unusual
    // true, while "不吸烟" has unusual false.
    const value = text.replace("!", "");
    return { label: value, value, unusual: text.endsWith("!") };
  }),
});

/**
 * The map at the end numbers the fields by position, and headings count too: the height is the
 * third field of the first form and gets the key "q3". Moving a field therefore changes its key.
 */
const forms = [
  {
    id: "questionnaire-first-visit",
    name: "初诊问诊单",
    fields: [
      { type: PatientInfo },
      { type: Divider, label: "一般情况" },
      { type: InputNumber, label: "身高（cm）", precision: 1 },
      { type: InputNumber, label: "体重（kg）", precision: 1 },
      choose(RadioGroup, "吸烟", "不吸烟、已戒烟、吸烟!", true),
      choose(RadioGroup, "饮酒", "不饮酒、偶尔饮酒、经常饮酒!", true),
      { type: Divider, label: "近期不适" },
      choose(CheckboxGroup, "近一个月的症状", "无、发热!、胸闷胸痛!、头晕、失眠、食欲差"),
      { type: DatePicker, label: "最近一次体检" },
      { type: Input, label: "正在服用的药物" },
      { type: Textarea, label: "最想解决的问题" },
      { type: FileUploader, label: "舌面照片或检查单" },
    ],
  },
  {
    id: "questionnaire-constitution",
    name: "中医体质问诊单",
    fields: [
      choose(RadioGroup, "容易疲乏", "没有、有时、经常!", true),
      choose(RadioGroup, "手脚发凉", "没有、有时、经常!", true),
      choose(RadioGroup, "口苦或口中异味", "没有、有时、经常!"),
      choose(CheckboxGroup, "睡眠", "睡眠好、入睡困难!、多梦、早醒!"),
      choose(RadioGroup, "大便", "正常、偏干、偏稀、干稀不调!"),
    ],
  },
].map(({ fields, ...form }) => ({
  ...form,
  key: form.id,
  version: 1,
  status: 1,
  type: 1,
  fields: fields.map((field, index) => ({ id: `${form.id}-${index + 1}`, key: `q${index + 1}`, ...field })),
}));

/** Questionnaires that doctors fill in with their patients. */
export class QuestionSheets {
  readonly forms = forms;
  private readonly sheets = new Map<string, Json>();

  find(chainId: string, id: string): Json | undefined {
    const sheet = this.sheets.get(id);
    return sheet?.chainId === chainId ? sheet : undefined;
  }

  /** Saves a filled-in questionnaire. An existing one keeps its id and its questions. */
  save(clinic: { chainId: string; clinicId: string }, sent: Json): Json {
    const before = sent.id && this.find(clinic.chainId, sent.id);
    // An id that this chain doesn't know is refused, so a client can't choose the id of a new
    // sheet.
    if (sent.id && !before) throw new ServiceError(404, "问诊单不存在");
    // For an existing sheet the stored form wins over the one sent, so a sheet can't switch
    // templates.
    const form = forms.find(({ id }) => id === (before?.formId ?? sent.form?.id));
    if (!form) throw new ServiceError(404, "问诊单模板不存在");
    if (!Array.isArray(sent.formData)) throw new ServiceError(400, "请填写问诊单");
    const { fields, ...header } = form;
    // An existing sheet stays with the clinic that created it, even when another clinic of the
    // chain saves it.
    const { chainId, clinicId } = before ?? clinic;
    const { patientId, outpatientSheetId, formData, status } = sent;
    const [id, formDataId] = [before?.id ?? newId(), before?.formDataId ?? newId()];
    // Changes must name the data id handed out at the first save.
    if (before && sent.formDataId !== formDataId) throw new ServiceError(400, "问诊单不完整");
    const ids = { id, chainId, clinicId, patientId, outpatientSheetId, formDataId, formId: form.id };
    // Replaces the whole sheet, so a patient, outpatient sheet or status left out of the request
    // is lost. The questions themselves aren't stored, only the form's header.
    const sheet = { ...ids, form: header, formData, status };
    this.sheets.set(id, sheet);
    return sheet;
  }

  remove(id: string): void {
    this.sheets.delete(id);
  }
}
