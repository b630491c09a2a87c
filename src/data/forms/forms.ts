import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { type FormKind, formKinds } from "./form-kinds";

/** One field of a form. */
export class Component {
  /** the key of its answer */
  _id?: string;
  kind?: FormKind;
  key?: string;
  required?: boolean;
  isPop?: boolean;
  /** the text of the question */
  label?: string;

  get labelWithType(): string {
    const name = this.kind && formKinds[this.kind];
    return (this.label ?? "") + (name ? `(${name})` : "");
  }
}

/** Several options can be chosen; the answer separates them by "|". */
export class FormCheckBox extends Component {
  options?: { label?: string; value?: string }[];
}

export class FormDetail {
  _id?: string;
  /** 1: a simple form; 2 and 3: main table and sub-table of a nested one */
  formType?: number;
  version?: number;
  name?: string;
  formId?: string;
  @JsonProperty({ fromJson: parseComponentsFromJson })
  components: Component[] = [];
}

/** A form as a patient filled it in. */
export class FormDataDetail {
  _id?: string;
  patientId?: string;
  formId?: string;
  version?: number;
  /** the answers by the field's `_id`; `formatValue` is the text to show */
  values?: Record<string, { formatValue?: string }>;
  pops?: unknown;
}

/** Leaves out fields of a kind that this client doesn't know. */
export function parseComponentsFromJson(json: readonly Component[] | undefined): Component[] {
  return (json ?? []).flatMap((field) => {
    if (field.kind && Object.hasOwn(formKinds, field.kind)) {
      return [JsonMapper.deserialize(field.kind === "FormCheckBox" ? FormCheckBox : Component, field)];
    }
    LogUtils.e(`parseComponentsFromJson unknown form type ${field.kind}`);
    return [];
  });
}
