/*
 * Draws the legal documents that users can read around signing in. Each page supplies its title
 * and its text, and `DocumentPage` lays them out in a scroll view with the helpers of `WordUtils`.
 * The page for digital certificates also has a button to agree, which closes the page with a
 * result.
 */
import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import {
  digitalCertificateServicesProtocolPageContent,
  privacyProtectionPageContent,
  serviceAgreementPageContent,
} from "./document-texts";

/**
 * Matches one or more Chinese digits followed by "、" at the start of a line. "十二、" begins a
 * heading, but a sentence that starts with "一般" doesn't, because the "、" is missing.
 */
const heading = /^[一二三四五六七八九十]+、/;

export class WordUtils {
  /**
   * `style` comes last in the array, so a caller can override the defaults.
   */
  static createTitleView(text: string, style?: StyleProp): ReactNode {
    return <KivText style={[TextStyles.t18MT1, { textAlign: "center" }, style]}>{text}</KivText>;
  }

  static createSubTitleView(text: string, style?: StyleProp): ReactNode {
    return <KivText style={[TextStyles.t14NT3, { textAlign: "center", marginTop: Sizes.dp4 }, style]}>{text}</KivText>;
  }

  /** Draws a text with one paragraph in each line. Lines that begin with a Chinese number are headings. */
  static createPageContentView(content: string): ReactNode {
    // The index is enough as a key, because the lines of a text keep their order. An empty line
    // becomes an empty paragraph.
    return content.split("\n").map((line, index) =>
      heading.test(line) ? (
        <KivText key={index} style={[TextStyles.t16MT1, { marginTop: Sizes.dp24 }]}>
          {line}
        </KivText>
      ) : (
        <KivText key={index} style={[TextStyles.t16NT2, { lineHeight: Sizes.dp26, marginTop: Sizes.dp8 }]}>
          {line}
        </KivText>
      ),
    );
  }
}

/**
 * The base of the pages below. A subclass must override `getAppBarTitle`, because the title is
 * used in the document as well as in the app bar.
 */
class DocumentPage extends BasePage {
  override getBackgroundColor(): string {
    return Colors.white;
  }

  /**
   * The heading is the product's name followed by the title of the page, for example the name and
   * then "用户服务协议". The subtitles are also keys, so they must differ from each other.
   */
  protected renderDocument(content: string, ...subTitles: string[]): ReactNode {
    return (
      <KivScrollView>
        <View style={{ paddingHorizontal: Sizes.dp20, paddingVertical: Sizes.dp24 }}>
          {WordUtils.createTitleView(runtimeConstants.PRODUCT_NAME + this.getAppBarTitle())}
          {subTitles.map((text) => (
            <View key={text}>{WordUtils.createSubTitleView(text)}</View>
          ))}
          {WordUtils.createPageContentView(content)}
        </View>
      </KivScrollView>
    );
  }
}

export class UserServiceAgreementPage extends DocumentPage {
  override getAppBarTitle(): string {
    return "用户服务协议";
  }

  override renderContent(): ReactNode {
    return this.renderDocument(serviceAgreementPageContent);
  }
}

export class PrivacyPolicyPage extends DocumentPage {
  override getAppBarTitle(): string {
    return "隐私保护政策";
  }

  override renderContent(): ReactNode {
    return this.renderDocument(privacyProtectionPageContent, "版本：V1.0", "发布日期：2019年11月26日");
  }
}

/** The agreement for doctors who sign prescriptions electronically. Returns true if the doctor agrees. */
export class DigitalCertificateServicesProtocolPage extends DocumentPage {
  override getAppBarTitle(): string {
    return "数字证书服务协议";
  }

  /**
   * The bar is outside the scroll view, so the button can be reached without scrolling to the end.
   * `pop(true)` passes the consent to the page that opened this one.
   */
  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1 }}>
        {this.renderDocument(digitalCertificateServicesProtocolPageContent)}
        {BottomSheetHelper.createBottomBar({ text: "同意", onClick: () => KIVNavigator.pop(true) })}
      </View>
    );
  }
}
