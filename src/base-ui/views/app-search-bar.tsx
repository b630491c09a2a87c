import { type StyleProp, View } from "@host";
import { createRef, type ReactNode } from "react";
import { Subject } from "rxjs";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { BarcodeScanner } from "../host-views/barcode-scanner";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { KivTextInput, type KivTextInputProps } from "../text-input/kiv-text-input";
import { BackButton } from "./app-bar";
import { AssetImageView } from "./asset-image";
import { IconFontView } from "./icon-font";
import { KivView } from "./kiv-view";
import { type ScanSearch, searchScans } from "./scan-search";

type InputProps = Pick<
  KivTextInputProps,
  "placeholder" | "autoFocus" | "maxLength" | "keyboardType" | "onFocus" | "onBlur"
>;

export interface AppSearchBarProps<T = any> extends InputProps {
  /** A later one replaces the text, unless it is empty. */
  defaultValue?: string | undefined;
  onChangeText?: ((text: string) => void) | undefined;
  showBackIcon?: boolean | undefined;
  /** in place of leaving the page */
  onBackClick?: (() => void) | undefined;
  rightPart?: ReactNode;
  bottomLine?: boolean | undefined;
  leftIconColor?: string | undefined;
  placeholderColor?: string | undefined;
  searchContainerStyle?: StyleProp;
  inputStyle?: StyleProp;
  style?: StyleProp;
  /** Given: codes can be scanned, and this looks them up. */
  qrScanGenerator?: ScanSearch<T> | undefined;
  qrScanRsp?: ((reply: T | undefined) => void) | undefined;
}

/** The app bar of a page that searches. */
export class AppSearchBar<T = any> extends BaseComponent<AppSearchBarProps<T>> {
  private readonly _searchText = createRef<KivTextInput>();
  private readonly _qrScanSearchTrigger = new Subject<string>();
  private readonly initialText = this.props.defaultValue ?? "";
  private text = this.initialText;

  override componentDidMount(): void {
    super.componentDidMount();
    this._qrScanSearchTrigger
      .pipe(searchScans((request) => this.props.qrScanGenerator!(request)))
      .subscribe((reply) => this.props.qrScanRsp?.(reply))
      .addToDisposableBag(this);
  }

  override componentDidUpdate(previous: AppSearchBarProps<T>): void {
    const { defaultValue } = this.props;
    if (defaultValue && defaultValue !== previous.defaultValue && defaultValue !== this.text)
      this.setSearchText(defaultValue);
  }

  /** The page already knows: `onChangeText` is not called. */
  setSearchText(text: string): void {
    this._searchText.current?.setValue(text);
  }

  private readonly followText = (text: string): void => {
    const clearChanges = !text !== !this.text;
    this.text = text;
    if (clearChanges) this.requestRender();
  };

  private readonly clear = (): void => {
    this._searchText.current?.clear();
    this._searchText.current?.focus();
  };

  private readonly scan = async (): Promise<void> => {
    const code = await BarcodeScanner.scan().catchIgnore();
    if (code) this._qrScanSearchTrigger.next(code);
  };

  private readonly back = (): void => {
    if (this.props.onBackClick) this.props.onBackClick();
    else void KIVNavigator.pop();
  };

  private renderInputIcon(): ReactNode {
    if (this.text)
      return (
        <KivView airTestKey="清空" style={iconStyle} onClick={this.clear}>
          <AssetImageView name="cross_circle" style={{ width: Sizes.dp18, height: Sizes.dp18 }} />
        </KivView>
      );
    if (!this.props.qrScanGenerator) return null;
    return (
      <KivView airTestKey="扫码" style={iconStyle} onClick={this.scan}>
        <IconFontView name="scan" size={Sizes.dp20} color={Colors.T2} />
      </KivView>
    );
  }

  override render(): ReactNode {
    const { showBackIcon = true, bottomLine = true, rightPart, leftIconColor = Colors.T4 } = this.props;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          height: Sizes.dp52,
          backgroundColor: Colors.white,
          ...(bottomLine && KIVStyles.bottomLine),
          ...flattenStyles(this.props.style),
        }}
      >
        {showBackIcon && <BackButton onClick={this.back} />}
        <View
          style={{
            ...KIVStyles.rowAlignCenter,
            flex: 1,
            height: Sizes.dp36,
            marginLeft: showBackIcon ? 0 : Sizes.listHorizontalMargin,
            marginRight: rightPart ? 0 : Sizes.listHorizontalMargin,
            borderRadius: Sizes.dp4,
            paddingLeft: Sizes.dp10,
            backgroundColor: Colors.whiteSmoke,
            ...flattenStyles(this.props.searchContainerStyle),
          }}
        >
          <IconFontView name="Search" size={Sizes.dp20} color={leftIconColor} />
          <KivTextInput
            ref={this._searchText}
            placeholder={this.props.placeholder}
            placeholderTextColor={this.props.placeholderColor}
            defaultValue={this.initialText}
            autoFocus={this.props.autoFocus}
            maxLength={this.props.maxLength}
            keyboardType={this.props.keyboardType}
            returnKeyType="search"
            style={{
              ...TextStyles.t16NT1,
              flex: 1,
              height: "100%",
              marginLeft: Sizes.dp8,
              ...flattenStyles(this.props.inputStyle),
            }}
            onFocus={this.props.onFocus}
            onBlur={this.props.onBlur}
            onChangeText={(text) => this.props.onChangeText?.(text)}
            onSyncChangeText={this.followText}
          />
          {this.renderInputIcon()}
        </View>
        {rightPart}
      </View>
    );
  }
}

const iconStyle = { ...KIVStyles.centerChild, width: Sizes.dp40, height: "100%" };
