/*
 * Lays out a row of an optional back icon, a search field and an optional right part. The field
 * keeps its own text: it gets a starting value once, and later values from the page are pushed in
 * through its ref. The user's edits travel the other way, to `onChangeText`.
 */
import { type StyleProp, View } from "@host";
import { createRef, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../base-component";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { BackButton } from "./app-bar";
import { SearchInput, type SearchInputProps } from "./search-input";

export interface AppSearchBarProps<T = any>
  extends Omit<SearchInputProps<T>, "value" | "defaultValue" | "editable" | "onChange" | "style"> {
  /** A later value replaces the text, unless it is empty. */
  defaultValue?: string | undefined;
  onChangeText?: ((text: string) => void) | undefined;
  showBackIcon?: boolean | undefined;
  /** called instead of leaving the page */
  onBackClick?: (() => void) | undefined;
  rightPart?: ReactNode;
  bottomLine?: boolean | undefined;
  searchContainerStyle?: StyleProp;
  style?: StyleProp;
}

/** An app bar with a search field. */
export class AppSearchBar<T = any> extends BaseComponent<AppSearchBarProps<T>> {
  private readonly _searchText = createRef<SearchInput<T>>();
  /**
   * Kept from the first props, so that the field's own default never changes and
   * `componentDidUpdate` alone decides whether a later value replaces the text.
   */
  private readonly initialText = this.props.defaultValue;

  override componentDidUpdate(previous: AppSearchBarProps<T>): void {
    const { defaultValue } = this.props;
    // Comparing with the previous default keeps a mere redraw from undoing what was typed: with
    // default "a" and typed text "ab", another "a" changes nothing, but "abc" replaces it.
    // Comparing with the field skips a page that hands back the text it was just told.
    if (defaultValue && defaultValue !== previous.defaultValue && defaultValue !== this._searchText.current?.value)
      this.setSearchText(defaultValue);
  }

  /** Sets the text without calling `onChangeText`. */
  setSearchText(text: string): void {
    // Does nothing while the field isn't mounted, since the ref is null then.
    this._searchText.current?.setTextNotUpdate(text);
  }

  private readonly back = (): void => {
    if (this.props.onBackClick) this.props.onBackClick();
    else void KIVNavigator.pop();
  };

  override render(): ReactNode {
    // `input` still contains the page's current `defaultValue`, so it must be spread before the
    // fixed props below, which then win.
    const { showBackIcon = true, bottomLine = true, rightPart, searchContainerStyle, style, ...input } = this.props;
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          height: Sizes.dp52,
          backgroundColor: Colors.white,
          ...(bottomLine && KIVStyles.bottomLine),
          ...flattenStyles(style),
        }}
      >
        {showBackIcon && <BackButton onClick={this.back} />}
        <SearchInput
          {...input}
          ref={this._searchText}
          defaultValue={this.initialText}
          onChange={(text) => this.props.onChangeText?.(text)}
          style={{
            marginLeft: showBackIcon ? 0 : Sizes.listHorizontalMargin,
            marginRight: rightPart ? 0 : Sizes.listHorizontalMargin,
            ...flattenStyles(searchContainerStyle),
          }}
        />
        {rightPart}
      </View>
    );
  }
}
