/*
 * Renders a two-line banner below the status bar whose title and text are looked up by permission
 * type, and which reports a tap through onCancel.
 */
import type { ReactNode } from "react";
import { PermissionPurposeType } from "@/base-business/native/permission";
import { KivMotion } from "@/base-ui/motion/kiv-motion";
import { UIUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { Banner, bannerMotion, bannerPlace } from "./banner";

interface Props {
  type: PermissionPurposeType;
  /**
   * A tap calls this without a key. The arrow function around the call keeps the click's own
   * arguments from arriving as the key.
   */
  onCancel: (key?: string) => void;
}

/**
 * The Record type demands an entry for each permission type, so a newly added type doesn't compile
 * until its explanation is written here.
 */
const purposes: Record<PermissionPurposeType, { title: string; text: string }> = {
  [PermissionPurposeType.cameraPermissions]: {
    title: "使用相机",
    text: "用于扫码，以及拍摄病历附件、检查报告和头像",
  },
  [PermissionPurposeType.mediaPermissions]: {
    title: "使用相册",
    text: "用于选择病历附件、检查报告和头像，以及保存图片",
  },
  [PermissionPurposeType.audioPermissions]: {
    title: "使用麦克风",
    text: "用于给患者发送语音消息",
  },
};

/** Explains why the client needs a permission while the system asks for it. */
export const PermissionPurposeNotification = ({ type, onCancel }: Props): ReactNode => (
  <KivMotion animation={bannerMotion} style={bannerPlace(UIUtils.safeStatusHeight() + Sizes.dp8)}>
    <Banner
      {...purposes[type]}
      lines={2}
      picture={<IconFontView name="info" size={Sizes.dp24} color={Colors.mainColor} />}
      onClick={() => onCancel()}
    />
  </KivMotion>
);
