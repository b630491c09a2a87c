import { host, View } from "@host";
import type { ReactNode } from "react";
import { PermissionEvent, PermissionPurposeType } from "@/base-business/native/permission";
import { uploadFile } from "@/base-business/oss/oss-upload";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { OneRequest } from "@/base-ui/toast/one-request";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export enum ImagePickerSource {
  camera = "camera",
  gallery = "gallery",
}

export interface PickOptions {
  source: ImagePickerSource;
  /** in pixels; larger pictures are reduced */
  maxWidth?: number | undefined;
  maxHeight?: number | undefined;
  /** 0 to 100 */
  imageQuality?: number | undefined;
}

export interface PickedImage {
  path: string;
  width: number;
  height: number;
}

export interface UploadResult {
  /** the address of the uploaded picture */
  url: string;
  /** the picture on this device */
  filePath: string;
  size: { width: number; height: number };
}

/** Large enough to read a photographed prescription, in pixels. */
const LARGEST_SIDE = 1920;

/** Lets the employee take photos or choose pictures, and uploads them. */
export class ImagePicker {
  /** Returns undefined if the employee cancels. */
  static async pickImage({ source, imageQuality, ...limits }: PickOptions): Promise<PickedImage | undefined> {
    const { cameraPermissions, mediaPermissions } = PermissionPurposeType;
    PermissionEvent.PermissionObservable.next(
      source === ImagePickerSource.camera ? cameraPermissions : mediaPermissions,
    );
    try {
      const { maxWidth = LARGEST_SIDE, maxHeight = LARGEST_SIDE } = limits;
      return await host.call("ImagePicker", "pickImage", { source, maxWidth, maxHeight, imageQuality });
    } finally {
      PermissionEvent.PermissionCloseObservable.next();
    }
  }

  /**
   * Returns undefined if the employee cancels. Without `source` he can choose it. `folder`: the clinic's id, "/" and a
   * value of `OssUpdateModules`. A dialog covers the page during the upload, since who leaves the page loses the
   * picture. With `onPicked`, which is called before the upload, the page shows it itself.
   */
  static async pickImageAndUpload(
    source: ImagePickerSource | undefined,
    folder: string,
    onPicked?: () => void,
  ): Promise<UploadResult | undefined> {
    const chosen = source ?? (await chooseSource());
    const picture = chosen && (await ImagePicker.pickImage({ source: chosen }));
    if (!picture) return undefined;
    const { path, width, height } = picture;
    const upload = () => uploadFile(path, folder);
    onPicked?.();
    const url = await (onPicked ? upload() : new OneRequest().run("正在上传", upload));
    return url ? { url, filePath: path, size: { width, height } } : undefined;
  }
}

export { ImagePicker as KivImagePicker };

function chooseSource(): Promise<ImagePickerSource | undefined> {
  return showBottomSheet<ImagePickerSource>(
    <View style={{ ...KIVStyles.panelTopStyle, overflow: "hidden" }}>
      {BottomSheetHelper.createTitleBar("添加图片")}
      <View style={{ flexDirection: "row", paddingBottom: Sizes.dp24 }}>
        <SourceItem source={ImagePickerSource.camera} picture="picker_camera" name="拍照" />
        <SourceItem source={ImagePickerSource.gallery} picture="picker_gallery" name="从相册选择" />
      </View>
      <SafeAreaBottomView />
    </View>,
  );
}

function SourceItem(props: { source: ImagePickerSource; picture: PictureName; name: string }): ReactNode {
  return (
    <KivView
      style={{ flex: 1, alignItems: "center", marginTop: Sizes.dp16 }}
      onClick={() => KIVNavigator.pop(props.source)}
    >
      <View
        style={{
          width: Sizes.dp56,
          height: Sizes.dp56,
          marginBottom: Sizes.dp12,
          borderRadius: Sizes.dp6,
          backgroundColor: Colors.bg1,
          overflow: "hidden",
        }}
      >
        <AssetImageView name={props.picture} ignoreTheme={false} style={{ width: Sizes.dp56, height: Sizes.dp56 }} />
      </View>
      <KivText style={[TextStyles.t16NT1, { textAlign: "center" }]}>{props.name}</KivText>
    </KivView>
  );
}
