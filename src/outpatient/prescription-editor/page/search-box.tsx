import { View } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivOverlayDialog } from "@/base-ui/navigator/kiv-overlay";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { MedicineSearchInput, type MedicineSearchInputProps } from "@/base-ui/widgets/medicine/medicine-search-input";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface SearchBoxProps extends Pick<MedicineSearchInputProps, "placeholder" | "maskText" | "autoFocus" | "onFocus"> {
  onChange: (keyword: string) => void;
  /** Draws the results. They follow the search by themselves. */
  renderResults: () => ReactNode;
  /** Called when the results are shown or hidden. */
  onShown?: (isShown: boolean) => void;
}

/** The field at the lower end of an editor that adds goods to it. While it holds a text, the results lie over the page. */
export class SearchBox extends BaseComponent<SearchBoxProps> {
  private readonly field = createRef<MedicineSearchInput>();
  private _showSearchPage = false;

  get searchInput(): KivTextInput | null {
    return this.field.current?._textInput ?? null;
  }

  override componentWillUnmount(): void {
    if (this._showSearchPage) KivOverlayDialog.hide();
    super.componentWillUnmount();
  }

  /** Ends a search. Answers whether there was one. */
  readonly handleResetSearchStatus = (): boolean => {
    const { searchInput } = this;
    if (!searchInput?.value) return false;
    searchInput.blur();
    searchInput.clear();
    return true;
  };

  private readonly handleChangeText = (keyword: string): void => {
    this.props.onChange(keyword);
    if (keyword) this.open();
    else if (this._showSearchPage) KivOverlayDialog.hide();
  };

  private readonly handleFocus = (): void => {
    this.props.onFocus?.();
    if (this.searchInput?.value) this.open();
  };

  private open(): void {
    if (this._showSearchPage) return;
    // app bar and tools stay in sight
    const top = UiUtils.safeStatusHeight() + 2 * Sizes.dp44;
    const results = <Shown onChange={this.shown}>{this.props.renderResults()}</Shown>;
    KivOverlayDialog.show(results, { top, showTopMask: true, onClickMask: this.handleResetSearchStatus });
  }

  /** Called when the results appear or disappear, which also happens with the back button. */
  private readonly shown = (isShown: boolean): void => {
    this._showSearchPage = isShown;
    this.props.onShown?.(isShown);
  };

  override render(): ReactNode {
    const { placeholder, maskText, autoFocus } = this.props;
    return (
      <MedicineSearchInput
        ref={this.field}
        placeholder={placeholder}
        maskText={maskText}
        autoFocus={autoFocus}
        onFocus={this.handleFocus}
        onChange={this.handleChangeText}
      />
    );
  }
}

class Shown extends Component<{ onChange: (isShown: boolean) => void; children: ReactNode }> {
  override componentDidMount(): void {
    this.props.onChange(true);
  }
  override componentWillUnmount(): void {
    this.props.onChange(false);
  }
  override render(): ReactNode {
    return this.props.children;
  }
}

/** The searched text, above the results. A tap leads back to the search field, which is below them. */
export const KeywordBar = ({ keyword, onClick }: { keyword: string; onClick: () => void }): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.rowAlignCenter,
      ...KIVStyles.bottomLine,
      height: Sizes.dp52,
      backgroundColor: Colors.white,
      paddingHorizontal: Sizes.listHorizontalMargin,
    }}
    onClick={onClick}
  >
    <View
      style={{
        ...KIVStyles.rowAlignCenter,
        flex: 1,
        height: Sizes.dp36,
        gap: Sizes.dp8,
        paddingHorizontal: Sizes.dp10,
        borderRadius: Sizes.dp4,
        backgroundColor: Colors.whiteSmoke,
      }}
    >
      <IconFontView name="Search" size={Sizes.dp20} color={Colors.T4} />
      <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
        {keyword}
      </KivText>
    </View>
  </KivView>
);
