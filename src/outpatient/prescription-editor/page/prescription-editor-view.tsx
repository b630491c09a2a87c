/*
 * Lays out the editor of a prescription from the bloc and its state. The state picks the layout:
 * infusions by group, herbs in one or two columns, or western medicines line by line, and the row
 * of actions varies with it. Taps go to the bloc as requests, and the view itself keeps just the
 * infusion group that is to be filled. That group reaches the search panel through openGroup,
 * which is read anew in each render. The owner of the view can scroll to the focused line or close
 * the search results.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { delayed } from "@/common-base-module/async";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";
import type { State } from "../bloc/editor-state";
import { herbWidth, PrescriptionChineseFormItemCell } from "../cells/chinese-form-item-cell";
import { PrescriptionInfusionFormCell } from "../cells/infusion-form-cell";
import { PrescriptionWesternFormItemCell } from "../cells/western-form-item-cell";
import { AddDrugPanel } from "./add-drug-panel";
import { EmptyEditor } from "./empty-editor";
import { FormSummary } from "./form-summary";
import { HerbalPanel, shownOf } from "./herbal-panel";
import { type PrescriptionAction, PrescriptionActiveGroupView } from "./prescription-active-group-view";

interface Props {
  bloc: BaseMedicineAddPageBloc;
  state: State;
  /** above the herbs */
  header?: ReactNode;
}

/**
 * A prescription that is being written: what can be done with it, its medicines, what they cost, and the field that adds
 * the next one. The cells of the medicines find their editor in the context.
 */
export class PrescriptionEditorView extends BaseComponent<Props> {
  private readonly _pageContentRef = createRef<KivScrollView>();
  private readonly search = createRef<AddDrugPanel>();
  /** the infusion to which the doctor last added something; otherwise the last infusion is used */
  private groupToFill: number | undefined;

  async makeFocusItemVisible(): Promise<void> {
    // the line may be a new one, and the keyboard may still be on its way
    await firstValueFrom(delayed(300));
    // Read after the wait, so that a line that became the focused one during those 300 ms is the
    // one scrolled to.
    const { keyId = "" } = this.props.state.currentFocusItem ?? {};
    this._pageContentRef.current?.scrollChildToVisible(keyId);
  }

  /** Closes the search results. Answers whether there were any. */
  closeResults(): boolean {
    // False as well when adding is disabled, since the panel isn't drawn then.
    return !!this.search.current?.closeResults();
  }

  private readonly closeKeyboard = (): void => {
    // Dragging the content puts the keyboard away, except on OpenHarmony devices, where the field
    // keeps its focus.
    if (!DeviceUtils.isOhos()) focusedInput.current?.blur();
  };

  override render(): ReactNode {
    const { bloc, state } = this.props;
    const { disableAddPrescription } = bloc.options;
    const { chineseForm } = state;
    return (
      <>
        <PrescriptionActiveGroupView list={this.actions()} />
        <KivScrollView
          ref={this._pageContentRef}
          style={{ flex: 1 }}
          showsVerticalScrollIndicator={false}
          onScrollBeginDrag={this.closeKeyboard}
        >
          {state.isInfusionPrescription ? this.renderInfusions() : this.renderLines()}
          <FormSummary bloc={bloc} state={state} />
          {chineseForm && <HerbalPanel bloc={bloc} form={chineseForm} shown={shownOf(chineseForm)} />}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {!disableAddPrescription && (
          <AddDrugPanel ref={this.search} bloc={bloc} state={state} groupId={this.openGroup} />
        )}
      </>
    );
  }

  /**
   * Puts the buttons together by kind of prescription. If adding is allowed, western ones get 处方模板
   * and 保存模板, infusions get 加一组 as a third, and herbs get the switch of columns in front.
   */
  private actions(): PrescriptionAction[] {
    const { bloc, state } = this.props;
    const { isHideProcessInfo, disableAddPrescription } = bloc.options;
    const copy: PrescriptionAction = {
      icon: "template",
      text: "处方模板",
      onClick: () => bloc.requestCopyTemplate(),
    };
    const save: PrescriptionAction = {
      icon: "save",
      text: "保存模板",
      onClick: () => bloc.requestSaveTemplate(),
    };
    // Copying a template would add medicines, so it is left out where adding is disabled, while
    // saving stays.
    const templates = disableAddPrescription ? [save] : [copy, save];
    if (state.isWesternPrescription) return templates;
    if (state.isInfusionPrescription)
      return disableAddPrescription
        ? templates
        : [...templates, { icon: "group", text: "加一组", onClick: this.addInfusion }];
    // The button names the layout it leads to: with arrangement set, renderLines draws two columns
    // and the button offers the single one. The text differs between the two, which is what makes
    // the memoized row of actions draw again.
    const arrangement: PrescriptionAction = {
      ...(state.arrangement ? { icon: "single row", text: "单排展示" } : { icon: "double row", text: "双排展示" }),
      onClick: () => bloc.requestChangeArrangement(),
    };
    return isHideProcessInfo ? [arrangement] : [arrangement, ...templates];
  }

  private readonly addInfusion = (): void => {
    // Forgets the earlier choice before asking for a group. Otherwise openGroup would go on
    // pointing to the old group and not to a new one at the end.
    this.groupToFill = undefined;
    this.props.bloc.requestAddMedicineGroup();
  };

  // ------------------------------------------------------------ the medicines

  private renderLines(): ReactNode {
    const { items, isChinesePrescription, arrangement } = this.props.state;
    // Without lines a herbal prescription draws nothing here, not even the header, and the others
    // show the empty editor.
    if (items.length === 0) return !isChinesePrescription && <EmptyEditor />;
    // An unfinished last row is filled up with an empty view as wide as a herb. Five herbs in two
    // columns leave a remainder of 1 and get the filler; in one column the remainder is 0 and
    // there is none.
    const columnCount = arrangement ? 2 : 1;
    return (
      <KivBasePanel
        panelStyle={{ marginHorizontal: Sizes.dp8, marginTop: Sizes.dp8 }}
        contentStyle={{ paddingHorizontal: Sizes.dp12 }}
      >
        {this.props.header}
        {isChinesePrescription ? (
          <View style={{ flexDirection: "row", flexWrap: "wrap", columnGap: Sizes.dp24 }}>
            {items.map((item) => (
              <PrescriptionChineseFormItemCell key={item.keyId} formItem={item} columnCount={columnCount} />
            ))}
            {items.length % columnCount > 0 && <View style={herbWidth(columnCount)} />}
          </View>
        ) : (
          items.map((item) => <PrescriptionWesternFormItemCell key={item.keyId} formItem={item} />)
        )}
      </KivBasePanel>
    );
  }

  private renderInfusions(): ReactNode {
    const groups = [...this.props.state.infusionFormUsageGroup.keys()];
    // With a single infusion the search panel can fill only that one, so the button for each group
    // appears from two groups on.
    const isOneOfMany = groups.length > 1 && !this.props.bloc.options.disableAddPrescription;
    return groups.map((groupId) => (
      <PrescriptionInfusionFormCell key={groupId} groupId={groupId}>
        {isOneOfMany && <AddToGroup groupId={groupId} onClick={() => this.addTo(groupId)} />}
      </PrescriptionInfusionFormCell>
    ));
  }

  /**
   * The group is kept outside the state, so a render has to be requested for the search panel to
   * receive it. After that the field gets the focus.
   */
  private addTo(groupId: number): void {
    this.groupToFill = groupId;
    this.requestRender();
    this.search.current?.focus();
  }

  /** to which found medicines are added */
  private get openGroup(): number | undefined {
    // The chosen group counts only while it still exists. With the groups 1, 2 and 3 and a choice
    // of 2 the answer is 2; once 2 is deleted, it is 3. Without a choice it is the last group, and
    // without groups undefined.
    const groups = [...this.props.state.infusionFormUsageGroup.keys()];
    return groups.find((groupId) => groupId === this.groupToFill) ?? groups.at(-1);
  }
}

const AddToGroup = ({ groupId, onClick }: { groupId: number; onClick: () => void }): ReactNode => (
  <KivView
    airTestKey={`第${groupId}组添加药品`}
    style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.topLine, height: Sizes.dp44, gap: Sizes.dp4 }}
    onClick={onClick}
  >
    <IconFontView name="Plus" size={Sizes.dp16} color={Colors.mainColor} />
    <KivText style={TextStyles.t16NM}>添加药品</KivText>
  </KivView>
);
