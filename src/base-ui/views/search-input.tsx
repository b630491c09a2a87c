/*
 * Joins a text field with an icon for clearing or scanning. The field reports each text to
 * `followText`, which keeps a copy in `text`; the icon, the `value` getter and the tap on a field
 * that can't be edited rely on that copy. Scanned codes take a separate path: `scan` pushes them
 * into a subject, `searchScans` looks them up, and the reply goes to `qrScanRsp` without touching
 * the text. That path is connected at mounting and ends with the component's disposable bag.
 */
import { type StyleProp, View } from "@host";
import { createRef, type ReactNode } from "react";
import { Subject } from "rxjs";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { BarcodeScanner } from "../host-views/barcode-scanner";
import { isOnTop } from "../navigator/close-page-of";
import { KivTextInput, type KivTextInputProps } from "../text-input/kiv-text-input";
import { AssetImageView } from "./asset-image";
import { IconFontView } from "./icon-font";
import { KivView } from "./kiv-view";
import { type ScanSearch, searchScans } from "./scan-search";

export interface SearchInputProps<T = any>
  extends Pick<
    KivTextInputProps,
    | "placeholder"
    | "value"
    | "defaultValue"
    | "autoFocus"
    | "maxLength"
    | "keyboardType"
    | "onFocus"
    | "onBlur"
    | "customKeyboardBuilder"
    | "customPanelBuilder"
  > {
  /** false: the text can't be edited here, and a tap reports it, so that the page can open a search page */
  editable?: boolean | undefined;
  /**
   * With `editable` false, a tap calls this with the present text, although nothing has changed.
   */
  onChange?: ((text: string) => void) | undefined;
  /** When given, codes can be scanned, and this function looks them up. */
  qrScanGenerator?: ScanSearch<T> | undefined;
  /**
   * Isn't called when the lookup fails, as `searchScans` shows the error in a toast and emits
   * nothing.
   */
  qrScanRsp?: ((reply: T | undefined) => void) | undefined;
  leftIconColor?: string | undefined;
  placeholderColor?: string | undefined;
  style?: StyleProp;
  inputStyle?: StyleProp;
}

const iconStyle = { ...KIVStyles.centerChild, width: Sizes.dp40, height: "100%" };

/** A search field. */
export class SearchInput<T = any> extends BaseComponent<SearchInputProps<T>> {
  private readonly input = createRef<KivTextInput>();
  private readonly _qrScanSearchTrigger = new Subject<string>();
  /**
   * Set before the first render, so that the right icon is there at once. An empty `value` still
   * wins over `defaultValue`, because `??` passes over null and undefined only. Afterwards
   * `followText` is the only place that writes it.
   */
  private text = this.props.value ?? this.props.defaultValue ?? "";

  get value(): string {
    return this.text;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The arrow function reads the props at each scan, so a replaced `qrScanGenerator` takes
    // effect without a new subscription. The `!` relies on `renderIcon`, which offers scanning
    // only when the function is given.
    this._qrScanSearchTrigger
      .pipe(searchScans((request) => this.props.qrScanGenerator!(request)))
      // who has gone on meanwhile wants nothing opened
      .subscribe((reply) => isOnTop(this) && this.props.qrScanRsp?.(reply))
      .addToDisposableBag(this);
  }

  /** Sets the text without calling `onChange`. */
  setTextNotUpdate(text: string): void {
    // `text` isn't written here; it follows when the field reports the change to `followText`.
    this.input.current?.setValue(text);
  }

  /**
   * Renders again only when the text becomes empty or stops being empty, since that is what swaps
   * the icon. From "" to "a" the two negations differ and it renders; from "a" to "ab" both are
   * false and it doesn't.
   */
  private readonly followText = (text: string): void => {
    const iconChanges = !text !== !this.text;
    this.text = text;
    if (iconChanges) this.requestRender();
  };

  private readonly clear = (): void => {
    this.input.current?.clear();
    this.input.current?.focus();
  };

  private readonly scan = async (): Promise<void> => {
    const code = await BarcodeScanner.scan().catchIgnore();
    // An empty code is held back here. In the subject it would make `searchScans` abandon a lookup
    // that is still running and report undefined.
    if (code) this._qrScanSearchTrigger.next(code);
  };

  private renderIcon(): ReactNode {
    // Both icons share one place, and clearing goes before scanning: the scan icon shows only
    // while the field is empty.
    if (this.text)
      return (
        <KivView airTestKey="清空" style={iconStyle} onClick={this.clear}>
          <AssetImageView name="cross_circle" ignoreTheme={false} style={{ width: Sizes.dp18, height: Sizes.dp18 }} />
        </KivView>
      );
    if (!this.props.qrScanGenerator) return null;
    return (
      <KivView airTestKey="扫码" style={iconStyle} onClick={this.scan}>
        <IconFontView name="scan" size={Sizes.dp20} color={Colors.T2} />
      </KivView>
    );
  }

  /**
   * With `editable` false, an empty layer is drawn last, over the field, and takes the taps. It
   * leaves `Sizes.dp40` free on the right only when there is no text and scanning is offered,
   * because the scan icon of that width must stay within reach. When there is text, it covers the
   * clear icon too, so the text can't be removed there.
   */
  override render(): ReactNode {
    const { editable = true, placeholder, leftIconColor = Colors.T4, onChange } = this.props;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          flex: 1,
          height: Sizes.dp36,
          borderRadius: Sizes.dp4,
          paddingLeft: Sizes.dp10,
          backgroundColor: Colors.whiteSmoke,
          ...flattenStyles(this.props.style),
        }}
      >
        <IconFontView name="Search" size={Sizes.dp18} color={leftIconColor} />
        <KivTextInput
          ref={this.input}
          placeholder={placeholder}
          placeholderTextColor={this.props.placeholderColor}
          value={this.props.value}
          defaultValue={this.props.defaultValue}
          editable={editable}
          autoFocus={this.props.autoFocus}
          maxLength={this.props.maxLength}
          keyboardType={this.props.keyboardType}
          customKeyboardBuilder={this.props.customKeyboardBuilder}
          customPanelBuilder={this.props.customPanelBuilder}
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
          onChangeText={(text) => onChange?.(text)}
          onSyncChangeText={this.followText}
        />
        {this.renderIcon()}
        {!editable && (
          <KivView
            airTestKey={this.text || placeholder}
            style={{ ...KIVStyles.absoluteFill, right: this.text || !this.props.qrScanGenerator ? 0 : Sizes.dp40 }}
            onClick={() => onChange?.(this.text)}
          />
        )}
      </View>
    );
  }
}
