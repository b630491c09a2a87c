/*
 * Extends the medical record card by an item with pictures that can be added and removed. Both
 * handlers write straight to the record received in the props and then call `changed()` to
 * announce it. `renderItems` puts the pictures after the items of the base class.
 */
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { Toast } from "@/base-ui/toast/toast";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { AttachmentItem } from "@/data/attachment-item";
import { ImagePicker } from "@/shared/image-picking/image-picker";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { MedicalRecordCard } from "../summary/medical-record-card";

/** The card for the pre-diagnosis and its pictures. */
export class DentistryPreDiagnosisDialog extends MedicalRecordCard {
  /**
   * Both handlers are arrow functions, so they keep `this` when the image view calls them.
   */
  private readonly _modifyImageUpload = async (): Promise<void> => {
    const { medicalRecord } = this.props;
    const folder = `${userCenter.clinic?.clinicId}/${OssUpdateModules.MEDICAL_RECORD}`;
    try {
      const picture = await ImagePicker.pickImageAndUpload(undefined, folder);
      // Without a picture the record stays as it is, and no message appears.
      if (!picture) return;
      const { url, size } = picture;
      const item = Object.assign(new AttachmentItem(), { url, imageWidth: size.width, imageHeight: size.height });
      // A new array replaces the old one, which also covers a record that has no pictures yet.
      medicalRecord.preDiagnosisAttachments = [...(medicalRecord.preDiagnosisAttachments ?? []), item];
      this.changed();
    } catch (error) {
      void Toast.show(`上传失败：${errorSummary(error)}`, { warning: true });
    }
  };

  private readonly _modifyImageRemove = (index: number): void => {
    // The index counts in the copy that `renderItems` hands to the view, which has the same order
    // as this list.
    this.props.medicalRecord.preDiagnosisAttachments?.splice(index, 1);
    this.changed();
  };

  protected override renderItems(): ReactNode[] {
    const { medicalRecord, editable } = this.props;
    const { preDiagnosisAttachments: images = [] } = medicalRecord;
    const pictures = (
      <ImageUpdateView
        imageList={[...images]}
        ableUpdate={editable}
        imageSize={Sizes.dp48}
        onUpdate={this._modifyImageUpload}
        onDelete={this._modifyImageRemove}
      />
    );
    // An editable card shows the item even when it is empty, since the first picture is added
    // there.
    const hasPictures = editable || images.length > 0;
    return [
      ...super.renderItems(),
      hasPictures && <MedicalRecordItem key="图片" title="图片" contentView={pictures} />,
    ];
  }
}
