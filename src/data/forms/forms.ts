import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { type FormKind, formKinds } from "./form-kinds";

/** One field of a form. */
export class Component {
  /** under which the answer is kept */
  _id?: string;
  kind?: FormKind;
  key?: string;
  required?: boolean;
  isPop?: boolean;
  /** the question */
  label?: string;

  get labelWithType(): string {
    const name = this.kind && formKinds[this.kind];
    return (this.label ?? "") + (name ? `(${name})` : "");
  }
}

/** Its answer lists the chosen options separated by "|". */
export class FormCheckBox extends Component {
  options?: { label?: string; value?: string }[];
}

export class FormDetail {
  _id?: string;
  /** 1: a simple form; 2 and 3: main and sub table of a nested one */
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
  /** by the field's `_id`; `formatValue` is the answer as people read it */
  values?: Record<string, { formatValue?: string }>;
  pops?: unknown;
}

/** Fields of a kind that this client doesn't know are left out. */
export function parseComponentsFromJson(json: readonly Component[] | undefined): Component[] {
  return (json ?? []).flatMap((field) => {
    if (field.kind && Object.hasOwn(formKinds, field.kind)) {
      return [JsonMapper.deserialize(field.kind === "FormCheckBox" ? FormCheckBox : Component, field)];
    }
    LogUtils.e(`parseComponentsFromJson unknown form type ${field.kind}`);
    return [];
  });
}
