/*
 * Shows the photographed prescriptions in a grid with a delete action, or a hint while there are
 * none, above two buttons that add photos. The page holds no data itself: it draws the bloc's
 * current state and turns taps into requests. Uploading, storing and closing the page are done in
 * the bloc.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { ImagePickerSource } from "@/shared/image-picking/image-picker";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { OutpatientCamera2outpatientPageBloc } from "./outpatient-camera2outpatient-page-bloc";
import { PhotoGrid } from "./photo-grid";

/** A prescription on paper, photographed. The page answers true once the sheet has the photos. */
export class OutpatientCamera2outpatientPage extends BaseBlocPage<
  OutpatientCamera2outpatientPageBloc,
  { detailData: OutpatientInvoiceDetail }
> {
  /**
   * The bloc takes the sheet once, when the page is created, and works on its own copy of the
   * photos from then on.
   */
  override bloc = new OutpatientCamera2outpatientPageBloc(this.props.detailData);

  override getAppBarTitle(): string {
    return "拍照开方";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  /**
   * Goes through the bloc, which may first ask about photos that aren't submitted yet.
   */
  override onBackClick(): void {
    void this.bloc.requestBack();
  }
  override getRightAppBarIcons(): ReactNode[] {
    // Without an edit the button gets no handler, which matches the bloc, where such a submit
    // returns at once.
    const submit = this.bloc.currentState.hasChanged ? () => void this.bloc.requestSubmit() : undefined;
    return [<AppBarButton key="submit" text="提交" onClick={submit} />];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const photos = bloc.currentState.prescriptionAttachments;
    return (
      <>
        {photos.length === 0 ? (
          <KIVEmptyView tips="请拍下手写的处方" />
        ) : (
          <KivScrollView style={KIVStyles.flex1} contentContainerStyle={{ padding: Sizes.listHorizontalMargin }}>
            <PhotoGrid
              photos={photos}
              action={{ text: "删除", onClick: (photo) => void bloc.requestDeletePrescriptionAttachment(photo) }}
            />
          </KivScrollView>
        )}
        <ToolBar>
          <ToolBarButtonStyle2 text="从相册选择" onClick={() => void bloc.requestTakePic(ImagePickerSource.gallery)} />
          <ToolBarButtonStyle1 text="拍照" onClick={() => void bloc.requestTakePic(ImagePickerSource.camera)} />
        </ToolBar>
      </>
    );
  }
}
