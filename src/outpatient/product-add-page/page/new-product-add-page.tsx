import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { ToothNosDetailInfo } from "@/base-ui/widgets/tooth/tooth-numbers";
import { delayed } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import type { MedicineUsageInput } from "../../data/medicine-usage-params";
import type { ProductEditorOptions } from "../../invoice/bloc/sheet-pages";
import {
  type PrescriptionAction,
  PrescriptionActiveGroupView,
} from "../../prescription-editor/page/prescription-active-group-view";
import { ProductAddPageBloc, ScrollToFocusItemState, type State } from "../bloc/product-add-page-bloc";
import { DiagnosisProjectSearchView } from "./diagnosis-project-search-view";
import { ProductAddCardPage } from "./product-add-card";
import { ProductSummary } from "./product-summary";

/** Adds treatments, examinations, materials and other products to a consultation sheet. */
export class NewProductAddPage extends BaseBlocPage<ProductAddPageBloc, ProductEditorOptions> {
  /** Answers the edited list; nothing when the page is left without a change. */
  static show(options: ProductEditorOptions): Promise<MedicineUsageInput | undefined> {
    return KIVNavigator.navigateToPage(<NewProductAddPage {...options} />);
  }

  private readonly list = createRef<KivScrollView>();

  constructor(props: ProductEditorOptions) {
    super(props);
    this.bloc = new ProductAddPageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    let shown: GoodsInfo[] | undefined;
    this.bloc.state
      .subscribe((state) => {
        const added = shown && state.products.length > shown.length ? state.products.at(-1) : undefined;
        if (state.medicineType !== undefined) shown = [...state.products];
        const inUse = state instanceof ScrollToFocusItemState ? state.currentFocusItem : added;
        if (inUse) void this.bringIntoView(inUse);
      })
      .addToDisposableBag(this);
  }

  private async bringIntoView({ keyId = "" }: GoodsInfo): Promise<void> {
    // its card may be a new one, and the keyboard may still be on its way
    await firstValueFrom(delayed(300));
    this.list.current?.scrollChildToVisible(keyId);
  }

  override getAppBarTitle(): string {
    return this.props.params.title;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="finish" text="完成" onClick={() => this.bloc.requestSubmit()} />];
  }
  override onBackClick(): void {
    this.bloc.requestBackPage();
  }

  private actions(): PrescriptionAction[] {
    const { bloc } = this;
    const copy: PrescriptionAction = {
      ...{ icon: "template", text: "诊疗模板", onClick: () => bloc.requestCopyTemplate() },
    };
    const save: PrescriptionAction = {
      ...{ icon: "save", text: "保存模板", onClick: () => bloc.requestSaveTemplate() },
    };
    return this.props.disableAddPrescription ? [save] : [copy, save];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { currentState: state } = bloc;
    const { disableAddPrescription, params } = this.props;
    if (state.medicineType === undefined) return null;
    return (
      <>
        <PrescriptionActiveGroupView list={this.actions()} />
        <KivScrollView ref={this.list} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {state.productCount > 0 && this._renderProjectList(state)}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {!disableAddPrescription && <DiagnosisProjectSearchView bloc={bloc} autoFocus={!params.selectMedicine} />}
      </>
    );
  }

  private _renderProjectList(state: State): ReactNode {
    const { products } = state;
    const toothWidth = Math.max(
      ...products.map((goods) => new ToothNosDetailInfo(state.usageOf(goods)?.toothNos).maxQuadrantWidth),
    );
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
