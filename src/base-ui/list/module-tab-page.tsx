import { type Style, View } from "@host";
import { createRef, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { BasePage } from "../pages/base-page";
import { BackButton } from "../views/app-bar";
import { Tab, type TabProps, Tabs, type TabsProps } from "./tabs";

export interface ModuleTab extends Omit<TabProps, "children"> {
  id: number;
  contentRender(tab: ModuleTab): ReactNode;
}

/** The main page of an area: lists in tabs, with the tab titles in place of a page title. */
export class KivModuleTabPage<ListView = any, P = object, S = object> extends BasePage<P, S> {
  /** set it before the first render to choose the first tab */
  currentTabIndex = 0;
  /** the lists by tab id; `listRef` registers them */
  readonly listViewRefs = new Map<number, ListView>();
  tabsViewProps: TabsProps = {};
  private readonly tabs = createRef<Tabs>();

  /** The tabs, asked for at each render. The shown tab stays when others are added or removed. */
  createModuleTabList(): ModuleTab[] {
    return [];
  }

  renderLeftSuffix(): ReactNode {
    return null;
  }

  renderRightSuffix(): ReactNode {
    return null;
  }

  handleChangeTab(index: number): void {
    this.currentTabIndex = index;
    this.requestRender();
  }

  /** The `ref` of the list in a tab. */
  protected listRef(id: number): (list: ListView | null) => void {
    return (list) => {
      if (list) this.listViewRefs.set(id, list);
      else this.listViewRefs.delete(id);
    };
  }

  /** the list of the shown tab */
  get listViewRef(): ListView | undefined {
    const tab = this.createModuleTabList()[this.currentTabIndex];
    return tab && this.listViewRefs.get(tab.id);
  }

  override componentDidUpdate(): void {
    this.currentTabIndex = this.tabs.current?.selectedIndex ?? this.currentTabIndex;
  }

  override getAppBar(): ReactNode {
    return null;
  }

  /** Keeps the tab titles in the middle as long as the buttons beside them leave enough room. */
  private readonly renderHeader = (titles: ReactNode): ReactNode => {
    const side: Style = { ...KIVStyles.rowAlignCenter, flexGrow: 1, flexBasis: 0, minWidth: "auto" };
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, backgroundColor: Colors.white }}>
        <View style={side}>
          {this.getAppBarBackIconStatus() && (
            <BackButton
              color={this.getAppBarBtnColor()}
              icon={this.getAppBarBackIcon()}
              onClick={() => this.onBackClick()}
            />
          )}
          {this.renderLeftSuffix()}
        </View>
        <View style={{ flexShrink: 1 }}>{titles}</View>
        <View style={{ ...side, justifyContent: "flex-end" }}>{this.renderRightSuffix()}</View>
      </View>
    );
  };

  override renderContent(): ReactNode {
    return (
      <Tabs
        {...this.tabsViewProps}
        tabsStyle={[{ justifyContent: "center", borderBottomWidth: 0 }, this.tabsViewProps.tabsStyle]}
        ref={this.tabs}
        initialPage={this.currentTabIndex}
        onChange={(index) => this.handleChangeTab(index)}
        renderHeader={this.renderHeader}
      >
        {this.createModuleTabList().map((tab) => (
          <Tab key={tab.id} title={tab.title} badge={tab.badge}>
            {this.safeContent(() => tab.contentRender(tab))}
          </Tab>
        ))}
      </Tabs>
    );
  }
}
