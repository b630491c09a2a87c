/*
 * Draws the page that adds goods to a stock-in order by bar code, following the bloc's state. It
 * is blank before a code is scanned and during the search, shows a message if there is no form to
 * fill in, and otherwise shows one of two forms. Which one depends on createMedicineBloc: if it is
 * set, the goods is new and is described together with its first delivery. Both save buttons send
 * the same request, whose flag says whether the next scan follows.
 */
import type { ReactNode } from "react";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { RowGroup } from "@/base-ui/settings/form-rows";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { HintBar } from "@/base-ui/views/hint-bar";
import { InventoryGoodsMedicineCreateView } from "@/inventory/inventory-goods/archive/create/inventory-goods-medicine-create-view";
import type { InventoryInMedicineCreateViewBloc } from "@/inventory/inventory-goods/archive/create/inventory-in-medicine-create-view-bloc";
import { deliveryRows } from "../line-editor/delivery-rows";
import { InventoryInMedicineAddEditView } from "../line-editor/inventory-in-medicine-add-edit-view";
import { InventoryInQrcodeScanPageBloc, type ScanOptions } from "./inventory-in-qrcode-scan-page-bloc";

export class InventoryInQrcodeScanPage extends BaseBlocNetworkPage<InventoryInQrcodeScanPageBloc, ScanOptions> {
  override bloc = new InventoryInQrcodeScanPageBloc(this.props);

  /**
   * Resolves without a result when the page closes. The lines have gone to onOneItemAdded by then,
   * possibly several from one visit.
   */
  static async show(options: ScanOptions): Promise<void> {
    await KIVNavigator.navigateToPage(<InventoryInQrcodeScanPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe(({ searching, searchError }) => this.followLoading(searching, searchError))
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return "扫码入库";
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [
      <AppBarIcon key="scan" name="scan" label="重新扫码" onClick={() => void this.bloc.requestContinueScan()} />,
    ];
  }
  override reloadData(): void {
    // Searches for the last code again without opening the scanner. Before the first code, or
    // during a search, the bloc ignores it.
    void this.bloc.requestRetry();
  }
  override onBackClick(): void {
    // The form for a new goods may hold a lot of typing, so its own bloc handles the leaving. A
    // known goods is quickly scanned again, so the page just closes.
    const archive = this.bloc.createMedicineBloc;
    if (archive) void archive.requestLeave();
    else KIVNavigator.pop();
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { hasForm, firstScan, searching, qrcode, showErrorHint } = bloc.currentState;
    // Saving with a further scan sets firstScan again, so the saved form disappears while the
    // scanner is open.
    if (firstScan || searching) return null;
    if (!hasForm) {
      return (
        <>
          <KivEmptyItemView type="search" tips={`没有条形码为${qrcode}的药品\n请联系管理员建档`} style={centered} />
          <ToolBar>
            <ToolBarButtonStyle1 text="继续扫码" onClick={() => void bloc.requestContinueScan()} />
          </ToolBar>
        </>
      );
    }
    // The code is the key of the form for new goods, so a second unknown code mounts a new form
    // and keeps nothing of the first one's view state.
    return (
      <>
        {bloc.createMedicineBloc ? (
          <InventoryInMedicineCreateView key={qrcode} bloc={bloc.createMedicineBloc} showErrorHint={showErrorHint} />
        ) : (
          <InventoryInMedicineAddEditView bloc={bloc.editBloc} />
        )}
        <ToolBar>
          <ToolBarButtonStyle2 text="保存并继续扫码" onClick={() => void bloc.requestSave(true)} />
          <ToolBarButtonStyle1 text="保存" onClick={() => void bloc.requestSave()} />
        </ToolBar>
      </>
    );
  }
}

const centered = { textAlign: "center" } as const;

/** The form for a new goods and its first delivery. */
function InventoryInMedicineCreateView(props: {
  bloc: InventoryInMedicineCreateViewBloc;
  showErrorHint: boolean;
}): ReactNode {
  const { bloc, showErrorHint } = props;
  // A function, so that the rows are built from the state at the time of the call, not from the
  // one at this render. The same bloc holds the goods and the delivery, and it also takes the
  // edits.
  const renderDelivery = () => {
    const state = bloc.currentState;
    const rows = deliveryRows(state, { goods: state.goodsInfo, showErrorHint, editor: bloc });
    return <RowGroup title="入库信息" rows={rows} />;
  };
  return (
    <>
      <HintBar text="还没有这个条形码的药品，保存时将为其建档" />
      <InventoryGoodsMedicineCreateView bloc={bloc} renderMore={renderDelivery} />
    </>
  );
}
