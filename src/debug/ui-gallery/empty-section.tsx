/*
 * Shows what the user sees when there is nothing to show: loading, failed, forbidden, missing or
 * empty. The full pages open through the navigator from buttons, while the smaller views are drawn
 * in place.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { LoadingWithTextView } from "@/base-ui/list/loading-row";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { LatePage } from "@/base-ui/pages/late-page";
import { MissingPage } from "@/base-ui/pages/missing-page";
import { KIVNetworkErrorView } from "@/base-ui/pages/network-view";
import { UnPermissionPage } from "@/base-ui/pages/un-permission-page";
import { KIVEmptyView, KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KIVApiError } from "@/net/api-errors";
import { Sizes } from "@/theme/sizes";
import { Opener, Sample } from "./sample";

/**
 * Neither resolves nor rejects, so the page that waits for it stays in its loading state until it
 * is left.
 */
const neverLoaded = () => new Promise<never>(() => {});
/**
 * A function, so that the rejected promise comes into being only when the page asks for it. As a
 * constant it would reject while the module loads, with no one there to handle it.
 */
const notLoaded = () => Promise.reject(new KIVApiError(503, "服务正在维护", {}, "", "GET"));

export const EmptySection = (): ReactNode => (
  <>
    <Sample label="整页">
      <Opener text="加载中" open={() => KIVNavigator.navigateToPage(<LatePage load={neverLoaded} />)} />
      <Opener text="加载失败" open={() => KIVNavigator.navigateToPage(<LatePage load={notLoaded} />)} />
      <Opener text="没有权限" open={() => KIVNavigator.navigateToPage(<UnPermissionPage />)} />
      <Opener text="未开放" open={() => KIVNavigator.navigateToPage(<MissingPage title="商城" />)} />
    </Sample>
    <KivEmptyItemView type="search" tips="没有找到药品" style={{ paddingTop: Sizes.dp24 }} />
    <KIVEmptyView tips="暂无收费数据" />
    <KIVNetworkErrorView />
    <View>
      <LoadingWithTextView showLoading />
      <LoadingWithTextView text="没有更多数据了" />
    </View>
  </>
);
