/*
 * Draws prescriptions as cards that can only be read, and the treatments and goods as one more
 * card. The four prescription components come from a single factory that joins a title, a list of
 * lines and, for two of them, a caption. Nothing here holds state: the caller passes the forms
 * and, where they can be picked, callbacks that tell what is checked and receive the taps. Each
 * prescription gets a card and a check mark of its own, while the products of all forms share one
 * of each.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { RadioBox } from "@/base-ui/settings/radio-box";
import { ToothCross } from "@/base-ui/widgets/tooth/tooth-cross";
import { commonToothWidth } from "@/base-ui/widgets/tooth/tooth-numbers";
import type {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionProductForm,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { Sizes } from "@/theme/sizes";
import { amountOf, externalCaption, formTitle, herbalCaption, productNoteText } from "../../orders/line-texts";
import { PsychotropicNarcoticTypeView } from "../../prescription-editor/page/psychotropic-narcotic-type-view";
import { linesOfForm } from "../../utils/sheet-forms";
import {
  ExternalLines,
  HerbalLines,
  InfusionLines,
  type LineOptions,
  LineRow,
  WesternLines,
} from "./prescription-lines";

/** Lets the reader pick prescriptions, to copy them for instance. */
export interface PrescriptionSelection {
  isChecked: (form: PrescriptionWesternForm) => boolean;
  /** false: the form can't be picked */
  canCheck?: ((form: PrescriptionWesternForm) => boolean) | undefined;
  onCheck: (form: PrescriptionWesternForm) => void;
}

interface PreviewProps<Form extends PrescriptionWesternForm> {
  /**
   * Undefined counts as an empty list, so no card is drawn.
   */
  forms: Form[] | undefined;
  selection?: PrescriptionSelection | undefined;
}

interface CheckMarkProps {
  /** of the card */
  title: string;
  check: boolean;
  enable?: boolean;
  /**
   * Gets no new value: the owner works out from its own state whether the tap picks or unpicks.
   */
  onCheck: () => void;
}

/**
 * ProductsPreview passes no enable, so its mark relies on the default of true.
 */
const CheckMark = ({ title, check, enable = true, onCheck }: CheckMarkProps): ReactNode => (
  <View accessibilityLabel={`选择${title}`}>
    <RadioBox check={check} enable={enable} size={Sizes.dp20} shouldInverseCheck onChanged={onCheck} />
  </View>
);

/**
 * Returns a component, not an element, so call it once at module level. Called during a render, it
 * would yield a new component type each time, and React would unmount and rebuild the cards.
 */
function preview<Form extends PrescriptionWesternForm>(
  kind: string,
  Lines: (props: { form: Form } & LineOptions) => ReactNode,
  captionOf?: (form: Form) => string,
) {
  return function Preview({ forms = [], selection }: PreviewProps<Form>): ReactNode {
    return forms.map((form, index) => {
      const title = formTitle(kind, index, forms.length);
      // Without a selection only the type view is left beside the title. A missing canCheck means
      // that the form can be picked; a false from it survives, as ?? replaces only null and
      // undefined.
      const tools = (
        <>
          <PsychotropicNarcoticTypeView form={form} />
          {selection && (
            <CheckMark
              title={title}
              check={selection.isChecked(form)}
              enable={selection.canCheck?.(form) ?? true}
              onCheck={() => selection.onCheck(form)}
            />
          )}
        </>
      );
      return (
        <SheetCard key={index} title={title} caption={captionOf?.(form)} tools={tools}>
          <Lines form={form} isPreview />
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

interface ProductsPreviewProps {
  forms: PrescriptionProductForm[] | undefined;
  /** Lets the reader pick them, all together. */
  selection?: Pick<CheckMarkProps, "check" | "onCheck"> | undefined;
}

/** Treatments, examinations and goods: one list, whatever forms the service keeps. */
export function ProductsPreview({ forms = [], selection }: ProductsPreviewProps): ReactNode {
  const title = "诊疗项目";
  // flatMap also hands over the index and the array, so an optional second parameter added to
  // linesOfForm would receive the index.
  const lines = forms.flatMap(linesOfForm);
  // Tests the lines and not the forms, so that forms without lines leave no empty card either.
  if (lines.length === 0) return null;
  // One width for all crosses of the card, worked out before any row is drawn, so that the rows
  // line up.
  const toothWidth = commonToothWidth(lines.map(({ toothNos }) => toothNos));
  return (
    <SheetCard title={title} tools={selection && <CheckMark title={title} {...selection} />}>
      {lines.map((line, index) => (
        <LineRow key={index} line={line} isFirst={index === 0} note={productNoteText(line)} amount={amountOf(line)}>
          {line.toothNos?.length ? <ToothCross toothNos={line.toothNos} width={toothWidth} /> : null}
        </LineRow>
      ))}
    </SheetCard>
  );
}
