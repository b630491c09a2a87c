/*
 * Shows an existing goods in the archive form, with hints above it for a pending approval or price
 * adjustment. The page keeps no data of its own: loading, leaving and saving are passed to the
 * bloc as requests, and whatever is drawn comes from its current state.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { HintBar } from "@/base-ui/views/hint-bar";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ArchiveForm } from "../archive/form/archive-form";
import { type BaseInfoOptions, InventoryMedicineBaseInfoPageBloc } from "./inventory-medicine-base-info-page-bloc";

/** The page of an existing goods. */
export class InventoryMedicineBaseInfoPage extends BaseBlocNetworkPage<
  InventoryMedicineBaseInfoPageBloc,
  BaseInfoOptions
> {
  /**
   * Creating the bloc already starts the loading, so the page needn't ask for the goods itself.
   */
  override bloc = new InventoryMedicineBaseInfoPageBloc(this.props);

  /** Returns the goods if it was changed. */
  static show(options: BaseInfoOptions): Promise<GoodsInfo | undefined> {
    return KIVNavigator.navigateToPage<GoodsInfo>(<InventoryMedicineBaseInfoPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override getAppBarTitle(): string {
    return "基本信息";
  }
  override onBackClick(): void {
    // The bloc knows of unsaved edits, so leaving is requested there instead of popping the page
    // here.
    void this.bloc.requestLeave();
  }
  override reloadData(): void {
    void this.bloc.requestReload();
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { canEdit, hasChanged } = this.bloc.currentState;
    const save = () => void this.bloc.requestSaveMedicineInfo();
    // A read-only page has no button at all; an editable one shows it without an action until
    // something has changed.
    return canEdit ? [<AppBarButton key="save" text="保存" onClick={hasChanged ? save : undefined} />] : [];
  }

  override renderContent(): ReactNode {
    const { _detail, isGspWaitVerifyStatus, canAdjustPrice } = this.bloc.currentState;
    // Nothing is drawn before the first load succeeds, since the form needs a goods to edit.
    if (!_detail) return null;
    return (
      <>
        <HintBar text={isGspWaitVerifyStatus ? "修改档案审批中" : ""} />
        <HintBar text={canAdjustPrice ? "" : "有未完成的调价单，暂不能改价"} />
        <ArchiveForm bloc={this.bloc} />
      </>
    );
  }
}
