/*
 * Shows a template in a bottom panel and answers a new PrescriptionTemplateInfo with the forms
 * that were chosen. The forms are tracked by object identity: the detail, the choices and the
 * selected set all hold the same objects. With a filterType one form of that kind can be chosen,
 * otherwise any number of forms of the four kinds. Ticking a form replaces the set in the state,
 * and the button filters the detail by that set and closes the panel with the result.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { PrescriptionWesternForm } from "../data/prescription/prescription-forms";
import { type PrescriptionTemplate, PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";
import type { TemplateSearchOptions } from "../invoice/bloc/sheet-pages";
import {
  ChinesePrescriptionPreview,
  ExternalPrescriptionPreview,
  InfusionPrescriptionPreview,
  ProductsPreview,
  WesternPrescriptionPreview,
} from "../invoice/page/prescription-previews";
import { dispenseInClinic, isPreparedOutside } from "../prescription-editor/pharmacy/herbal-pharmacy";
import { linesOfForm } from "../utils/sheet-forms";

interface Props extends Pick<TemplateSearchOptions, "filterType" | "ableUseAirPharmacy"> {
  template: PrescriptionTemplate;
}

/**
 * The keys are the values of filterType, and the order is the one in which choicesOf gathers the
 * forms for a sheet.
 */
const kinds = {
  western: "prescriptionWesternForms",
  infusion: "prescriptionInfusionForms",
  chinese: "prescriptionChineseForms",
  external: "prescriptionExternalForms",
} as const;

const kindNames = { western: "中西成药处方", infusion: "输注处方", chinese: "中药处方", external: "外治处方" };

/** Shows the content of a template, and lets the doctor choose what to use. */
export class OutpatientPrescriptionTemplatePreviewDialog extends BaseComponent<
  Props,
  { selectedTemplate: ReadonlySet<PrescriptionWesternForm> }
> {
  /** Answers the chosen forms; nothing when the dialog is closed. */
  static show(props: Props): Promise<PrescriptionTemplateInfo | undefined> {
    return showBottomPanel(<OutpatientPrescriptionTemplatePreviewDialog {...props} />);
  }

  /**
   * These fields are set from top to bottom, and each needs the one before: choices read detail,
   * and the state reads choices. A template without a detail gets an empty one, so the code below
   * needs no further check.
   */
  private readonly detail = this.props.template.detail ?? new PrescriptionTemplateInfo();
  private readonly choices = this.choicesOf(this.detail);
  // an editor takes one prescription, a sheet all of them
  override state = { selectedTemplate: new Set(this.props.filterType ? this.choices.slice(0, 1) : this.choices) };

  /**
   * Gives the forms that may be chosen. For two western forms and one Chinese form, the filter
   * "western" gives the two western ones, of which the first starts chosen. Without a filter all
   * three are given, and all start chosen.
   */
  private choicesOf(detail: PrescriptionTemplateInfo): PrescriptionWesternForm[] {
    const { filterType } = this.props;
    const lists = filterType ? [kinds[filterType]] : Object.values(kinds);
    return lists.flatMap((list): PrescriptionWesternForm[] => detail[list] ?? []);
  }

  /**
   * Turns the choice of a form on or off. It works on a copy, so the set in the current state
   * stays as it was.
   */
  private readonly handleCheckPrescription = (form: PrescriptionWesternForm): void => {
    const selectedTemplate = new Set(this.state.selectedTemplate);
    const wasChosen = selectedTemplate.delete(form);
    // For an editor a tap replaces the earlier choice. With A chosen, a tap on B empties the set
    // and adds B, while a tap on A leaves nothing chosen and so switches the button off.
    if (this.props.filterType) selectedTemplate.clear();
    if (!wasChosen) selectedTemplate.add(form);
    this.setState({ selectedTemplate });
  };

  private readonly use = (): void => {
    const { selectedTemplate } = this.state;
    const chosen = new PrescriptionTemplateInfo();
    for (const list of Object.values(kinds)) {
      const forms: PrescriptionWesternForm[] = this.detail[list] ?? [];
      // Filtering the detail keeps the template's order, whatever the order of the taps. Every
      // kind gets a list, an empty one if nothing of it was chosen.
      Object.assign(chosen, { [list]: forms.filter((form) => selectedTemplate.has(form)) });
    }
    // Without the air pharmacy, chosen Chinese forms that are prepared outside are switched to the
    // clinic's own dispensing. This changes the form objects themselves, which the template
    // shares.
    if (!this.props.ableUseAirPharmacy)
      chosen.prescriptionChineseForms?.filter(isPreparedOutside).forEach(dispenseInClinic);
    // Products have no checkbox here. A sheet takes them along whenever the template has them, and
    // an editor does not take them.
    if (!this.props.filterType && this.detail.productForms) chosen.productForms = this.detail.productForms;
    KIVNavigator.pop(chosen);
  };

  override render(): ReactNode {
    const { template, filterType } = this.props;
    // Product forms count only if they have lines. A sheet can then use a template that has
    // products but no prescription, while an editor needs a chosen form.
    const hasProducts = !filterType && !!this.detail.productForms?.flatMap(linesOfForm).length;
    const isReady = this.state.selectedTemplate.size > 0 || hasProducts;
    // An editor learns from the button itself that the template has nothing of its kind. The
    // button is also off in that case, since nothing can be chosen.
    const text = filterType && this.choices.length === 0 ? `模板中没有${kindNames[filterType]}` : "使用模板";
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        {BottomSheetHelper.createTitleBar(template.name)}
        <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          {this._renderEffectAndMajorDisease()}
          {this.renderPrescriptions()}
          <ProductsPreview forms={this.detail.productForms} />
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1 text={text} onClick={isReady ? this.use : undefined} />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderPrescriptions(): ReactNode {
    const { detail, choices } = this;
    const selection = {
      isChecked: (form: PrescriptionWesternForm) => this.state.selectedTemplate.has(form),
      // The previews show forms of every kind, also when an editor takes just one kind, so the
      // others must be marked as not choosable.
      canCheck: (form: PrescriptionWesternForm) => choices.includes(form),
      onCheck: this.handleCheckPrescription,
    };
    // a single prescription needs no choice
    const count = Object.values(kinds).flatMap((list): PrescriptionWesternForm[] => detail[list] ?? []).length;
    const props = count > 1 ? { selection } : {};
    return (
      <>
        <WesternPrescriptionPreview forms={detail.prescriptionWesternForms} {...props} />
        <InfusionPrescriptionPreview forms={detail.prescriptionInfusionForms} {...props} />
        <ChinesePrescriptionPreview forms={detail.prescriptionChineseForms} {...props} />
        <ExternalPrescriptionPreview forms={detail.prescriptionExternalForms} {...props} />
      </>
    );
  }

  /** What a formula is for. Without that, its source isn't shown either. */
  private _renderEffectAndMajorDisease(): ReactNode {
    const { source, effect, majorDisease, revision } = this.props.template;
    if (!effect && !majorDisease) return null;
    return (
      <SheetCard>
        <View style={{ gap: Sizes.dp4, paddingVertical: Sizes.dp12 }}>
          {_renderPrescriptionDesc("来源", source)}
          {_renderPrescriptionDesc("功用", effect)}
          {_renderPrescriptionDesc("主治", majorDisease)}
          {_renderPrescriptionDesc("加减", revision)}
        </View>
      </SheetCard>
    );
  }
}

/**
 * Draws nothing for an empty note. The title's characters are spread over a fixed width, so that
 * the colons of all rows line up. Each character is its own key, so a title must not repeat one.
 */
function _renderPrescriptionDesc(title: string, content: string | undefined): ReactNode {
  if (!content) return null;
  return (
    <View style={{ flexDirection: "row", alignItems: "flex-start" }}>
      <View style={{ flexDirection: "row", justifyContent: "space-between", width: Sizes.dp60 }}>
        {[...title].map((character) => (
          <KivText key={character} style={TextStyles.t14NT2}>
            {character}
          </KivText>
        ))}
      </View>
      <KivText style={TextStyles.t14NT2}>：</KivText>
      <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>{StringUtils.stringBr2N(content)}</KivText>
    </View>
  );
}
