/*
 * Renders a search-type empty item, a general empty view, a network error view and two loading
 * rows with fixed inputs, and takes no props and keeps no state.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { LoadingWithTextView } from "@/base-ui/list/loading-row";
import { KIVNetworkErrorView } from "@/base-ui/pages/network-view";
import { KIVEmptyView, KivEmptyItemView } from "@/base-ui/views/empty-view";
import { Sizes } from "@/theme/sizes";

export const EmptySection = (): ReactNode => (
  <>
    <KivEmptyItemView type="search" tips="没有找到药品" style={{ paddingTop: Sizes.dp24 }} />
    <KIVEmptyView tips="暂无收费数据" />
    <KIVNetworkErrorView />
    <View>
      <LoadingWithTextView showLoading />
      <LoadingWithTextView text="没有更多数据了" />
    </View>
  </>
);
