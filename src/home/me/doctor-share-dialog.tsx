/*
 * Shows a dialog with a doctor's card and two buttons, one to save the card as a picture and one
 * to share it in WeChat. The static show method builds the link once and hands it to the dialog,
 * where the QR code and the shared web page both use it. Both buttons take a picture of the same
 * mounted card through one ref, so what is saved is what the screen shows. Saving needs that
 * picture, while sharing also works without it.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { environment } from "@/base-business/environment";
import { errorToStr } from "@/base-business/error-text";
import { GallerySaver } from "@/base-business/native/gallery-saver";
import { WxApi, WxShareScene, WxShareTransactionType } from "@/base-business/native/wx-api";
import { BaseComponent } from "@/base-ui/base-component";
import { showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { QRView } from "@/base-ui/host-views/qr-view";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { CaptureView, captureToTmp } from "@/base-ui/views/capture-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { DoctorDetailInfo } from "@/user-center/staff-records";
import { userCenter } from "@/user-center/user-center";
import { Portrait } from "./portrait";

interface Props {
  doctor: DoctorDetailInfo;
  /** where patients find the doctor */
  qrcodeUrl: string;
}

/**
 * The minimum width equals the height and the radius is half of it (22 and 11), so a tag with one
 * character is a circle and a longer one becomes a pill.
 */
const _Tag = ({ text = "" }: { text?: string }): ReactNode => (
  <View
    style={{
      margin: Sizes.dp4,
      minWidth: Sizes.dp22,
      height: Sizes.dp22,
      borderRadius: Sizes.dp11,
      paddingHorizontal: Sizes.dp6,
      justifyContent: "center",
      backgroundColor: "rgba(255,255,255,0.3)",
    }}
  >
    <KivText style={TextStyles.t14NM.copyWith({ color: Colors.theme1, lineHeight: Sizes.dp16 })}>{text}</KivText>
  </View>
);

/** The service sends kind and title of a licence as "code|text". */
const titleOf = ({ chainInfo }: DoctorDetailInfo): string | undefined =>
  chainInfo?.practiceInfo?.[0]?.title?.split("|").at(-1);

/** The doctor's card, with the code through which patients write to the doctor or book a visit. */
export class DoctorShareDialog extends BaseComponent<Props> {
  /**
   * Set while the card is mounted. Both captures read it at the moment of the tap, not earlier.
   */
  private readonly card = createRef<CaptureView>();
  private readonly saving = new OneRequest();

  /**
   * Opens the dialog for the current clinic. Both ids are encoded, so that a character such as "&"
   * can't end the parameter early: "a&b" becomes "a%26b". A missing id leaves its parameter empty
   * instead of writing "undefined" into the link.
   */
  static show(doctor: DoctorDetailInfo): Promise<unknown> {
    const { serverHostScheme, serverHostName } = environment;
    const clinicId = encodeURIComponent(userCenter.clinic?.clinicId ?? "");
    const doctorId = encodeURIComponent(doctor.id ?? "");
    const qrcodeUrl = `${serverHostScheme}://${serverHostName}/quorin/doctor?id=${doctorId}&clinicId=${clinicId}`;
    return showDialog(<DoctorShareDialog doctor={doctor} qrcodeUrl={qrcodeUrl} />);
  }

  /**
   * Uses a file name of its own, so the thumbnail doesn't take the place of the picture made for
   * the album.
   */
  _createWxShareIcon(): Promise<string | undefined> {
    return captureToTmp(this.card.current, "doctor_thumb.png");
  }

  /**
   * An arrow function, because the button gets it as a bare callback and "this" must still be the
   * dialog. Everything that can fail runs inside the request, so a failed capture, a refused album
   * and any other error end in the same warning.
   */
  private readonly _onSaveToCamera = async (): Promise<void> => {
    try {
      await this.saving.run("正在保存", async () => {
        const path = await captureToTmp(this.card.current, "doctor_card.png");
        // A capture without a path isn't an exception by itself. Throwing here skips the success
        // message and lets the catch below show this text.
        if (!path) throw new Error("名片生成失败，请重试");
        await GallerySaver.saveImage(path);
        void Toast.show("已保存到相册", { success: true });
      });
    } catch (error) {
      void Toast.show(errorToStr(error), { warning: true });
    }
  };

  /**
   * Shares the link as a web page, not the card's picture, which serves only as the thumbnail. If
   * the capture gives no path, the spread adds no thumbPath member and the page is shared without
   * one.
   */
  private readonly shareInWeChat = async (): Promise<void> => {
    const { doctor, qrcodeUrl } = this.props;
    const thumbPath = await this._createWxShareIcon();
    WxApi.share({
      type: WxShareTransactionType.webpage,
      scene: WxShareScene.session,
      title: `${doctor.name ?? ""}，${userCenter.clinic?.displayName ?? ""}`,
      description: "在线咨询，或预约我的号",
      url: qrcodeUrl,
      ...(thumbPath && { thumbPath }),
    }).catchIgnore();
  };

  private _renderDoctorInfo(): ReactNode {
    const { doctor } = this.props;
    const { name = "", headImgUrl, departments = [], tags = [] } = doctor;
    // The professional title comes first, then the tags. With "1|主任医师" the first label is "主任医师",
    // and a title without a bar is kept whole. Missing titles and tags without a name are dropped
    // here, so no empty pill is drawn.
    const labels = [titleOf(doctor), ...tags.map((tag) => tag?.name)].filter(Boolean);
    // The background must stay the first child: it is positioned absolutely, and what follows is
    // drawn over it. The negative left margin of the tag row cancels the margin of 4 around a tag,
    // so the first tag lines up with the name above.
    return (
      <View
        style={{ ...KIVStyles.rowAlignCenter, height: pxToDp(140), gap: Sizes.dp16, paddingHorizontal: Sizes.dp24 }}
      >
        <AssetImageView
          name="doctor_share_card_bg"
          ignoreTheme={false}
          resizeMode="stretch"
          style={{ ...KIVStyles.absoluteFill, width: "100%", height: "100%" }}
        />
        <Portrait name={name} picture={headImgUrl} />
        <View style={{ flex: 1 }}>
          <KivText style={TextStyles.t18MT1} numberOfLines={1}>
            {name}
          </KivText>
          <KivText style={TextStyles.t14NT2} numberOfLines={2}>
            {[userCenter.clinic?.displayName, ...departments.map((department) => department.name)].join(" ")}
          </KivText>
          <View style={{ flexDirection: "row", flexWrap: "wrap", marginLeft: -Sizes.dp4 }}>
            {labels.map((label) => (
              <_Tag key={label} text={label} />
            ))}
          </View>
        </View>
      </View>
    );
  }

  private _renderQRCode(): ReactNode {
    // One value for width and height keeps the code square.
    const size = Sizes.dp138;
    return (
      <View style={{ height: pxToDp(246), alignItems: "center", backgroundColor: Colors.white }}>
        <View
          style={{
            marginTop: Sizes.dp32,
            marginBottom: Sizes.dp16,
            borderWidth: 0.5,
            borderColor: Colors.dividerLineColor,
            borderRadius: 1,
          }}
        >
          <QRView content={this.props.qrcodeUrl} color={Colors.mainColor} style={{ width: size, height: size }} />
        </View>
        <KivText style={TextStyles.t12NT2}>扫码在线咨询，或预约我的号</KivText>
        <AssetImageView
          name="home_logo"
          ignoreTheme={false}
          style={{ width: Sizes.dp59, height: Sizes.dp8, marginVertical: Sizes.dp18 }}
        />
      </View>
    );
  }

  override render(): ReactNode {
    const buttons = new DialogButtonBuilder()
      .appendButton({ text: "保存到相册", textStyle: TextStyles.t16NT6, onClick: this._onSaveToCamera })
      .appendButton({ text: "分享到微信", onClick: this.shareInWeChat });
    // The buttons stand outside CaptureView, so they don't appear in the saved or shared picture.
    // Anything that belongs on the card has to go inside it.
    return (
      <View
        style={{
          alignSelf: "center",
          width: pxToDp(295),
          borderRadius: Sizes.dp12,
          overflow: "hidden",
          backgroundColor: Colors.white,
        }}
      >
        <CaptureView ref={this.card}>
          {this._renderDoctorInfo()}
          {this._renderQRCode()}
        </CaptureView>
        {buttons.buildBar()}
      </View>
    );
  }
}
