import { View } from "@host";
import type { ComponentType, ReactNode } from "react";
import { AppInfo } from "@/base-business/app-info";
import { environment } from "@/base-business/environment";
import { errorSummary } from "@/base-business/error-text";
import { bugly } from "@/base-business/native/bugly";
import { Clipboard } from "@/base-business/native/clipboard";
import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import type { InstalledPluginInfo } from "@/base-business/plugin/plugin-info";
import { pluginManager } from "@/base-business/plugin/plugin-manager";
import {
  chainSharedPreferences,
  clinicSharedPreferences,
  employeeSharedPreferences,
  sharedPreferences,
} from "@/base-business/preferences";
import { pushManager } from "@/base-business/push/push-manager";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { AppLogPage } from "./app-log-page";
import { leakedNames, watchForLeaks } from "./bloc-leaks";
import { ChoiceItem, SwitchItem } from "./choice-items";
import { kDebugPreferenceKey, kLiveLogPreferenceKey, kUiPreferenceKey } from "./developer-tools";
import { DebugRenderExceptionPage, TestLeakBloc } from "./fault-samples";

interface ViewItem<P = any> {
  viewType: ComponentType<P>;
  props: P;
}

const item = <P extends { title?: string | undefined }>(viewType: ComponentType<P>, props: P): ViewItem<P> => ({
  viewType,
  props,
});

const action = (title: string, onClick: () => unknown, content?: string) =>
  item(ListSettingItem, { title, content, onClick, titleStyle: TextStyles.t16NM });

const removal = (title: string, onClick: () => unknown) =>
  item(ListSettingItem, { title, onClick, titleStyle: TextStyles.t16NR2 });

/** Settings and tools for developers and support staff. Can be opened without signing in. */
export class DebugPage extends BasePage {
  private pluginInfo: InstalledPluginInfo | undefined;
  private _token = "";
  private _regionHost = "";

  override getAppBarTitle(): string {
    return "开发者调试";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    watchForLeaks();
    void this.loadPluginInfo().catchIgnore();
  }

  private async loadPluginInfo(): Promise<void> {
    this.pluginInfo = await pluginManager.loadPluginInfoFromRootDir(AppInfo.pwd);
    this.requestRender();
  }

  // ------------------------------------------------------------ log

  /** the index of the current log level */
  private get logLevel(): number {
    if (!LogUtils.isLogged(LogLevel.DEBUG)) return 0;
    return LogUtils.keepsRecentLog ? 2 : 1;
  }

  private readonly _onClickLogLevel = (index: number): void => {
    const level = index === 0 ? LogLevel.WARNING : LogLevel.DEBUG;
    LogUtils.setLogLevel(level, index === 2);
    sharedPreferences.setInt("logLevel", level);
    KivPlatformMix.setLogDebugLevel(level).catchIgnore();
    this.requestRender();
  };

  private readonly _onClickExportLog = async (): Promise<void> => {
    const dialog = new LoadingDialog("正生成日志...");
    dialog.show();
    try {
      const file = `${await FileUtils.getTmpDir()}/velmor_log.txt`;
      await FileUtils.writeAsString(file, LogUtils.dumpLogs());
      await KivPlatformMix.share(file, "file");
      await dialog.hide();
    } catch (error) {
      await dialog.fail(`导出失败：${errorSummary(error)}`);
    }
  };

  private readonly _liveLogSwitch = async (index: number): Promise<void> => {
    const on = index === 1;
    sharedPreferences.setObject(kLiveLogPreferenceKey, on);
    if (on) AppLogPage.show();
    else AppLogPage.hide();
    await sharedPreferences.commit();
    this.requestRender();
  };

  // ------------------------------------------------------------ sign-in

  private readonly signInWithToken = (): void => {
    if (this._token) void userCenter.loginWithToken(this._token, this._regionHost || undefined);
    else void Toast.show("请输入token", { warning: true });
  };

  private readonly _onCopyPushToken = async (): Promise<void> => {
    const token = await pushManager.getDeviceToken();
    if (!token) {
      void Toast.show("push token为空", { warning: true });
      return;
    }
    await Clipboard.setText(token);
    void Toast.show("已复制到剪切板", { success: true });
  };

  // ------------------------------------------------------------ development

  private readonly _onSwitchUIComponent = async (index: number): Promise<void> => {
    const on = index === 1;
    sharedPreferences.setObject(kUiPreferenceKey, on);
    this.requestRender();
    // only loaded on request, because the gallery contains all components
    const { AppUIPage } = await import("@/debug/app-ui-page");
    if (on) AppUIPage.show();
    else AppUIPage.hide();
    await sharedPreferences.commit();
  };

  private readonly _onSwitchBundleDebug = async (index: number): Promise<void> => {
    const on = index === 1;
    sharedPreferences.setObject(kDebugPreferenceKey, on);
    KivPlatformMix.setBundleDebug(on).catchIgnore();
    await sharedPreferences.commit();
    await KivPlatformMix.reload();
    this.requestRender();
  };

  // ------------------------------------------------------------ faults on purpose

  private readonly _onBuglyTest = (): void => {
    const extra = { userId: userCenter.employee?.id ?? "" };
    bugly.postCatchedException("BuglyTest", "忽略此异常，用于测试", new Error().stack ?? "", extra);
    void Toast.show("已上传");
  };

  private readonly _onPageRenderException = (): void => {
    void KIVNavigator.navigateToPage(<DebugRenderExceptionPage />);
  };

  private readonly _emitUncaughtException = (): void => {
    setTimeout(() => {
      throw new Error("test error string");
    }, 3000);
    void Promise.reject("Test unhandlePromiseRejection");
  };

  private readonly _blocLeakTest = (): void => {
    new TestLeakBloc();
    void Toast.show("回到首页将，显示 TestLeakBloc泄漏");
    this.requestRender();
  };

  // ------------------------------------------------------------ cleaning up

  private readonly _onClearSharePreference = async (): Promise<void> => {
    const stores = [sharedPreferences, clinicSharedPreferences, chainSharedPreferences, employeeSharedPreferences];
    for (const store of stores) {
      store.clear();
      await store.commit();
    }
    void Toast.show("清理成功");
    this.requestRender();
  };

  private readonly _onClearRegionHost = async (): Promise<void> => {
    await environment.clearReginApiObjForce();
    kivNetDelegate.init();
    void Toast.show("清理成功");
  };

  private readonly _onResetPlugins = async (): Promise<void> => {
    const dialog = new LoadingDialog("正在重置...");
    dialog.show();
    try {
      await FileUtils.deleteFile(await FileUtils.getPluginDir());
      await dialog.success("重置完成");
    } catch (error) {
      await dialog.fail(`重置失败：${errorSummary(error)}`);
    }
    // the running client may need the deleted files, so it has to be started again
    await KivPlatformMix.exitApp();
  };

  // ------------------------------------------------------------ drawing

  /** in groups */
  createViewList(): ViewItem[][] {
    const { version = "", timestamp = "" } = this.pluginInfo ?? {};
    const isOn = (key: string) => Number(!!sharedPreferences.getBool(key));
    return [
      [
        item(ChoiceItem, {
          title: "日志级别",
          options: ["警告", "调试", "调试，保存最后日志"],
          current: this.logLevel,
          onChoose: this._onClickLogLevel,
        }),
        item(SwitchItem, {
          title: "实时网络日志",
          current: isOn(kLiveLogPreferenceKey),
          onChoose: this._liveLogSwitch,
        }),
        action("导出日志", this._onClickExportLog, `${LogUtils.allLogs.length}行`),
      ],
      [
        item(ListSettingEditItem, {
          title: "token",
          content: this._token,
          contentHint: "登录凭证",
          onChanged: (text) => {
            this._token = text.trim();
          },
        }),
        item(ListSettingEditItem, {
          title: "区域域名",
          content: this._regionHost,
          contentHint: "选填",
          onChanged: (text) => {
            this._regionHost = text.trim();
          },
        }),
        action("用token登录", this.signInWithToken),
        action("复制push token", this._onCopyPushToken),
      ],
      [
        item(ListSettingItem, { title: "插件版本", content: `${version} ${timestamp}` }),
        item(SwitchItem, {
          title: "脚本调试",
          current: isOn(kDebugPreferenceKey),
          onChoose: this._onSwitchBundleDebug,
        }),
        item(SwitchItem, {
          title: "UI组件",
          current: isOn(kUiPreferenceKey),
          onChoose: this._onSwitchUIComponent,
        }),
      ],
      [
        item(ListSettingItem, { title: "未释放的BLoC", content: leakedNames() || "无" }),
        action("BLoC泄漏测试", this._blocLeakTest),
        action("异常上报测试", this._onBuglyTest),
        action("页面渲染异常测试", this._onPageRenderException),
        action("未捕获异常测试", this._emitUncaughtException),
      ],
      [
        removal("清除本地设置", this._onClearSharePreference),
        removal("清除区域域名", this._onClearRegionHost),
        removal("重置插件", this._onResetPlugins),
      ],
    ];
  }

  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1 }}>
        <KivScrollView style={{ flex: 1 }}>
          {this.createViewList().map((group, index) => (
            <View key={index} style={{ marginTop: index > 0 ? Sizes.dp8 : 0 }}>
              {group.map(({ viewType: Item, props }, row) => (
                <Item key={props.title} {...props} bottomLine={row < group.length - 1} />
              ))}
            </View>
          ))}
        </KivScrollView>
        <KivText style={[TextStyles.t12NT3, { textAlign: "center", paddingVertical: Sizes.dp8 }]}>
          {`grayFlag:${kivNetDelegate.grayFlag ?? ""}`}
        </KivText>
      </View>
    );
  }
}
