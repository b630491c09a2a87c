import { type PagerHandle, type StyleProp, View, ViewPager } from "@host";
import {
  Children,
  Component,
  createRef,
  isValidElement,
  type Key,
  PureComponent,
  type ReactElement,
  type ReactNode,
} from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { focusedInput } from "../text-input/focused-input";
import { KivScrollView } from "../views/scroll-view";
import { TabTitle, type TabTitleStyles } from "./tab-title";

export interface TabProps {
  title: string;
  /** true shows a dot, a number shows itself, 0 shows nothing */
  badge?: boolean | number | undefined;
  children?: ReactNode;
}

/** A page of `Tabs`. Where tabs are added or removed, give each a `key`, so that the shown one can be recognised. */
export class Tab extends PureComponent<TabProps> {
  override render(): ReactNode {
    return <View style={{ flex: 1 }}>{this.props.children}</View>;
  }
}

export interface TabsProps extends TabTitleStyles {
  children?: ReactNode;
  initialPage?: number | undefined;
  /** called when another tab is shown */
  onChange?: ((position: number) => void) | undefined;
  onPageScroll?: (() => void) | undefined;
  /** false: the pages can't be swiped */
  scrollEnabled?: boolean | undefined;
  /** whether a swipe takes the focus from the text input */
  scrollBeginDragInputBlur?: boolean | undefined;
  /** false builds all pages at once; by default each is built when it is first shown */
  lazy?: boolean | undefined;
  /** style of the header; its `justifyContent` spreads the titles */
  tabsStyle?: StyleProp;
  /** Draws the header with the titles and whatever else belongs in it. */
  renderHeader?: ((titles: ReactNode) => ReactNode) | undefined;
}

/** Scroll names of the titles, by position. Markers stand before the first and after the last title. */
const scrollName = (position: number) => `tab ${position}`;

/** Pages side by side under their titles. */
export class Tabs extends Component<TabsProps> {
  selectedIndex = this.props.initialPage ?? 0;
  private shownKey: Key | null | undefined;
  /** the tabs that have been shown; their pages are kept */
  private readonly _tabRef = new Set<Key | null | undefined>();
  private readonly _viewPager = createRef<PagerHandle>();
  private readonly _tabHeader = createRef<KivScrollView>();

  get sheets(): ReactElement<TabProps>[] {
    return Children.toArray(this.props.children).filter((child): child is ReactElement<TabProps> =>
      isValidElement(child),
    );
  }

  isSelected(index: number): boolean {
    return index === this.selectedIndex;
  }

  setPage(index: number): void {
    this.scrollTo(index, true);
  }

  scrollTo(index: number, animated: boolean): void {
    if (index === this.selectedIndex || !this.sheets[index]) return;
    if (animated) this._viewPager.current?.setPage(index);
    else this._viewPager.current?.setPageWithoutAnimation(index);
  }

  override componentDidMount(): void {
    this.followShownTab();
    this.showTitle(this.selectedIndex, false);
  }

  override componentDidUpdate(): void {
    this.followShownTab();
  }

  /** Keeps the shown tab when others are added or removed. If it was removed itself, shows a neighbour. */
  private followShownTab(): void {
    const tabs = this.sheets;
    const index = this.positionIn(tabs);
    const tab = tabs[index];
    if (!tab || (index === this.selectedIndex && tab.key === this.shownKey)) return;
    const went = this.shownKey !== undefined && tab.key !== this.shownKey;
    this.selectedIndex = index;
    this.shownKey = tab.key;
    this._viewPager.current?.setPageWithoutAnimation(index);
    if (went) this.props.onChange?.(index);
  }

  private positionIn(tabs: ReactElement[]): number {
    const position = tabs.findIndex(({ key }) => key === this.shownKey);
    return position >= 0 ? position : Math.min(this.selectedIndex, tabs.length - 1);
  }

  private showTitle(position: number, animated = true): void {
    const [first, last] = [scrollName(-1), scrollName(this.sheets.length)];
    this._tabHeader.current?.scrollChildToVisible(scrollName(position), first, last, animated);
  }

  readonly handlePageSelected = ({ position }: { position: number }): void => {
    // the pager also calls this when the shown page only has a new position
    if (position === this.selectedIndex) return;
    // scroll to the title after the chosen one too, so that the user sees that there are more
    const beyond = position > this.selectedIndex ? position + 1 : position - 1;
    this.selectedIndex = position;
    this.shownKey = this.sheets[position]?.key;
    this.forceUpdate(() => this.showTitle(beyond));
    this.props.onChange?.(position);
  };

  readonly handlePageScroll = (): void => this.props.onPageScroll?.();

  private readonly blurInput = (): void => {
    if (this.props.scrollBeginDragInputBlur) focusedInput.current?.blur();
  };

  private renderTitles(tabs: ReactElement<TabProps>[], selected: number): ReactNode {
    const { tabsStyle, tabStyle, currentStyle, badgeDotSize } = this.props;
    const { justifyContent, ...style } = flattenStyles(tabsStyle) ?? {};
    return (
      <KivScrollView
        ref={this._tabHeader}
        horizontal
        showsHorizontalScrollIndicator={false}
        style={{ flex: 0, height: Sizes.dp44, backgroundColor: Colors.white, ...KIVStyles.bottomLine, ...style }}
        contentContainerStyle={{ justifyContent }}
      >
        <View scrollName={scrollName(-1)} style={{ width: Sizes.dp4 }} />
        {tabs.map(({ key, props: { title, badge } }, index) => (
          <TabTitle
            key={key}
            scrollName={scrollName(index)}
            title={title}
            badge={badge}
            selected={index === selected}
            alone={tabs.length === 1}
            onClick={() => this.scrollTo(index, false)}
            tabStyle={tabStyle}
            currentStyle={currentStyle}
            badgeDotSize={badgeDotSize}
          />
        ))}
        <View scrollName={scrollName(tabs.length)} style={{ width: Sizes.dp4 }} />
      </KivScrollView>
    );
  }

  override render(): ReactNode {
    const { lazy = true, scrollEnabled, initialPage, renderHeader = (titles) => titles } = this.props;
    const tabs = this.sheets;
    const selected = this.positionIn(tabs);
    this._tabRef.add(tabs[selected]?.key);
    return (
      <View style={{ flex: 1 }}>
        {renderHeader(this.renderTitles(tabs, selected))}
        <ViewPager
          ref={this._viewPager}
          style={{ flex: 1 }}
          initialPage={initialPage}
          scrollEnabled={scrollEnabled}
          onPageSelected={this.handlePageSelected}
          onPageScroll={this.handlePageScroll}
          onScrollBeginDrag={this.blurInput}
        >
          {tabs.map((tab) => (lazy && !this._tabRef.has(tab.key) ? <View key={tab.key} /> : tab))}
        </ViewPager>
      </View>
    );
  }
}
