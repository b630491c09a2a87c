import { View } from "@host";
import type { ReactNode } from "react";
import { auditTime, filter } from "rxjs";
import { environment } from "@/base-business/environment";
import { BaseComponent } from "@/base-ui/base-component";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LogUtils } from "@/common-base-module/log";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { NetworkLog, type NetworkLogEntry, searchByPath } from "./network-log";
import { NetworkLogRow } from "./network-log-row";

/** Several requests within this time only cause one update. */
const refreshInterval = 300;

/** Shows the requests in the log and adds new ones. */
export class NetworkLogView extends BaseComponent {
  private readonly log = new NetworkLog();
  private readonly opened = new Set<string>();
  private keyword = "";

  constructor(props: object) {
    super(props);
    this._Logs2NetworkLog();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    LogUtils.keptLine
      .pipe(
        filter((line) => this.log.read(line)),
        auditTime(refreshInterval),
      )
      .subscribe(() => this.requestRender())
      .addToDisposableBag(this);
  }

  private _Logs2NetworkLog(): void {
    for (const line of LogUtils.allLogs) this.log.read(line);
  }

  private readonly _filterSearchContent = (keyword: string): void => {
    this.keyword = keyword;
    this.requestRender();
  };

  private readonly showRoutes = (): void => {
    const names = KIVNavigator.getAllRoutes().map(({ routeName = "（未命名）" }) => routeName);
    void Toast.show(names.join("\n"));
  };

  private readonly clear = (): void => {
    LogUtils.clearAllLogs();
    this.log.clear();
    this.requestRender();
  };

  private toggle(entry: NetworkLogEntry): void {
    if (!this.opened.delete(entry.fullPath)) this.opened.add(entry.fullPath);
    this.requestRender();
  }

  private _renderRow(entry: NetworkLogEntry): ReactNode {
    const isOpen = this.opened.has(entry.fullPath);
    return <NetworkLogRow entry={entry} isOpen={isOpen} onClick={() => this.toggle(entry)} />;
  }

  override render(): ReactNode {
    const dataList = searchByPath(this.log.list, this.keyword, environment.serverHostName);
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        <AppSearchBar
          placeholder="输入接口搜索"
          showBackIcon={false}
          onChangeText={this._filterSearchContent}
          rightPart={
            <KivView
              style={{ ...KIVStyles.centerChild, height: Sizes.dp44, paddingHorizontal: Sizes.listHorizontalMargin }}
              onClick={this.showRoutes}
            >
              <KivText style={TextStyles.t14NM}>页面堆栈</KivText>
            </KivView>
          }
        />
        {dataList.length > 0 ? (
          <KivListView
            style={{ flex: 1 }}
            dataSource={dataList}
            getRowKey={(index) => dataList[index]!.fullPath}
            renderRow={(entry) => this._renderRow(entry)}
          />
        ) : (
          <KIVEmptyView tips={LogUtils.keepsRecentLog ? "暂无请求" : "没有保存日志，请先调整日志级别"} />
        )}
        <ToolBar>
          <ToolBarButtonStyle2 text="清空日志" onClick={this.clear} />
        </ToolBar>
      </View>
    );
  }
}
