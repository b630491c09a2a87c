/*
 * Edits a list of products on a full page: template actions at the top, the product cards in a
 * scrolling middle, the search field at the bottom. The bloc's state decides what is drawn, and
 * actions go back to the bloc as requests. The search view is reached through a ref, because the
 * back button has to ask it first whether a search is still open.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { CancelText } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import { Sizes } from "@/theme/sizes";
import type { ProductEditorOptions } from "../../invoice/bloc/sheet-pages";
import { EmptyEditor } from "../../prescription-editor/page/empty-editor";
import {
  type PrescriptionAction,
  PrescriptionActiveGroupView,
} from "../../prescription-editor/page/prescription-active-group-view";
import type { State } from "../bloc/product-add-page-bloc";
import { DiagnosisProjectSearchView } from "./diagnosis-project-search-view";
import { ProductAddCardPage } from "./product-add-card";
import { ProductListPage } from "./product-list-page";
import { ProductSummary } from "./product-summary";

/** Adds treatments, examinations, materials and other products to a consultation sheet. */
export class NewProductAddPage extends ProductListPage {
  /** Answers the edited list; nothing when the page is left without a change. */
  static show(options: ProductEditorOptions): Promise<MedicineUsageInput | undefined> {
    return KIVNavigator.navigateToPage(<NewProductAddPage {...options} />);
  }

  private readonly search = createRef<DiagnosisProjectSearchView>();

  override getAppBarBackIcon(): ReactNode {
    return <CancelText />;
  }
  override onBackClick(): void {
    // The first press during a search only ends that search; the next one gets the inherited
    // handling. When adding is disabled no search view exists, the optional call gives undefined,
    // and the inherited handling runs at once.
    if (!this.search.current?.handleResetSearchStatus()) super.onBackClick();
  }

  private actions(): PrescriptionAction[] {
    const { bloc } = this;
    const copy: PrescriptionAction = {
      icon: "template",
      text: "诊疗模板",
      onClick: () => bloc.requestCopyTemplate(),
    };
    const save: PrescriptionAction = {
      icon: "save",
      text: "保存模板",
      onClick: () => bloc.requestSaveTemplate(),
    };
    // With adding disabled the copy action is dropped along with the search field in
    // renderContent, while the present list can still be saved.
    return this.props.disableAddPrescription ? [save] : [copy, save];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { currentState: state } = bloc;
    const { disableAddPrescription, params } = this.props;
    // Nothing is drawn until the state has a medicineType, so the search field is mounted, and can
    // take the focus, only after that.
    if (state.medicineType === undefined) return null;
    return (
      <>
        <PrescriptionActiveGroupView list={this.actions()} />
        <KivScrollView ref={this.list} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {state.productCount > 0 ? this._renderProjectList(state) : <EmptyEditor />}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {!disableAddPrescription && (
          <DiagnosisProjectSearchView ref={this.search} bloc={bloc} autoFocus={!params.selectMedicine} />
        )}
      </>
    );
  }

  private _renderProjectList(state: State): ReactNode {
    const { products } = state;
    // Worked out once from the whole state and given to every card, so that the teeth of all
    // products take up the same width.
    const toothWidth = this.toothWidth(state);
    return (
      <>
        <KivBasePanel
          panelStyle={{ marginHorizontal: Sizes.dp8, marginTop: Sizes.dp8 }}
          contentStyle={{ paddingHorizontal: Sizes.dp12 }}
        >
          {products.map((goods) => (
            <ProductAddCardPage key={goods.keyId} medicine={goods} toothWidth={toothWidth} />
          ))}
        </KivBasePanel>
        <ProductSummary bloc={this.bloc} state={state} />
        {state.carriedOut.length > 0 && this.renderExecutors(state)}
      </>
    );
  }

  private renderExecutors({ doctorDisplayStr, nurseDisplayStr }: State): ReactNode {
    // Both rows send the same request, so a tap on either leads to the same choice of people. Only
    // the first row draws a line below it, which separates the two.
    const row = (title: string, people: string, bottomLine = false) => (
      <ListSettingItem
        title={title}
        content={people}
        contentHint="不指定"
        itemStyle={ListSettingItemStyle.expandIcon}
        bottomLine={bottomLine}
        style={{ minHeight: Sizes.dp44, paddingHorizontal: Sizes.dp12 }}
        onClick={() => this.bloc.requestChangeProductDoctorInfo()}
      />
    );
    return (
      <KivBasePanel panelStyle={{ marginHorizontal: Sizes.dp8 }}>
        {row("执行医生", doctorDisplayStr, true)}
        {row("执行护士", nurseDisplayStr)}
      </KivBasePanel>
    );
  }
}
