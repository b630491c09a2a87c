import { View } from "@host";
import type { ReactNode } from "react";
import { RadioBox } from "@/base-ui/settings/radio-box";
import { Sizes } from "@/theme/sizes";
import type {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionWesternForm,
} from "../../data/prescription-forms";
import { PsychotropicNarcoticTypeView } from "../../prescription-editor/page/psychotropic-narcotic-type-view";
import { externalCaption, formTitle, herbalCaption } from "./line-texts";
import { ExternalLines, HerbalLines, InfusionLines, WesternLines } from "./prescription-lines";
import { SheetCard } from "./sheet-card";

/** Lets the reader pick prescriptions, to copy them for instance. */
export interface PrescriptionSelection {
  isChecked: (form: PrescriptionWesternForm) => boolean;
  /** false: the form can't be picked */
  canCheck?: ((form: PrescriptionWesternForm) => boolean) | undefined;
  onCheck: (form: PrescriptionWesternForm) => void;
}

interface PreviewProps<Form extends PrescriptionWesternForm> {
  forms: Form[] | undefined;
  selection?: PrescriptionSelection | undefined;
}

interface CheckMarkProps {
  form: PrescriptionWesternForm;
  title: string;
  selection: PrescriptionSelection;
}

function CheckMark({ form, title, selection }: CheckMarkProps): ReactNode {
  const enable = selection.canCheck?.(form) ?? true;
  return (
    <View accessibilityLabel={`选择${title}`}>
      <RadioBox
        check={selection.isChecked(form)}
        enable={enable}
        size={Sizes.dp20}
        shouldInverseCheck
        onChanged={() => selection.onCheck(form)}
      />
    </View>
  );
}

function preview<Form extends PrescriptionWesternForm>(
  kind: string,
  Lines: (props: { form: Form }) => ReactNode,
  captionOf?: (form: Form) => string,
) {
  return function Preview({ forms = [], selection }: PreviewProps<Form>): ReactNode {
    return forms.map((form, index) => {
      const title = formTitle(kind, index, forms.length);
      const tools = (
        <>
          <PsychotropicNarcoticTypeView form={form} />
          {selection && <CheckMark form={form} title={title} selection={selection} />}
        </>
      );
      return (
        <SheetCard key={index} title={title} caption={captionOf?.(form)} tools={tools}>
          <Lines form={form} />
        </SheetCard>
      );
    });
  };
}

// Prescriptions that are only read: a past visit, a template.

export const WesternPrescriptionPreview = preview<PrescriptionWesternForm>("西药处方", WesternLines);
export const InfusionPrescriptionPreview = preview<PrescriptionWesternForm>("输注处方", InfusionLines);
export const ChinesePrescriptionPreview = preview<PrescriptionChineseForm>("中药处方", HerbalLines, herbalCaption);
export const ExternalPrescriptionPreview = preview<PrescriptionExternalForm>(
  "外治处方",
  ExternalLines,
  externalCaption,
);
