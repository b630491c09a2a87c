/*
 * Turns a holder's status, error and `isEmptyContent` into what stands below the app bar. Empty
 * always replaces the content, an error only when nothing is there to keep, and the other statuses
 * draw the content with an optional cover or end note. The error view leads back to the holder
 * through `reloadData`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { causeOf, errorSummary, errorToStr } from "@/base-business/error-text";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { KIVNetworkError } from "@/net/api-errors";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { AssetImageView } from "../views/asset-image";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { LoadingCover } from "./loading-cover";

/** A network page or a network view. */
export interface ContentStatusHolder {
  contentStatus: KIVNetworkPageContentStatus;
  /**
   * Drawn as a general failure text when undefined.
   */
  contentError: unknown;
  /** true while there is no content that could stay on the screen */
  isEmptyContent: boolean;
  setContentStatus(status: KIVNetworkPageContentStatus, error?: unknown): void;
  reloadData(): void;
  emptyContent(): ReactNode;
  errorContent(): ReactNode;
  renderContent(): ReactNode;
}

/** Whether a loading, empty or error view replaces the content. */
export function isContentHidden({ contentStatus: status, isEmptyContent }: ContentStatusHolder): boolean {
  const { empty, error, loading } = KIVNetworkPageContentStatus;
  // With an error and `isEmptyContent` false this is false, so loaded content stays; with `empty`
  // the flag doesn't matter.
  return status === empty || (isEmptyContent && (status === error || status === loading));
}

/**
 * During a first load `renderContent` still runs under the cover, so it must cope with data that
 * hasn't arrived.
 */
export function renderContentStatusBody(holder: ContentStatusHolder): ReactNode {
  const { contentStatus: status, isEmptyContent } = holder;
  if (status === KIVNetworkPageContentStatus.empty) return holder.emptyContent();
  if (status === KIVNetworkPageContentStatus.error && isEmptyContent) return holder.errorContent();
  return (
    <View style={{ flex: 1 }}>
      {status === KIVNetworkPageContentStatus.loading && isEmptyContent && <LoadingCover />}
      {holder.renderContent()}
      {status === KIVNetworkPageContentStatus.noMoreData && (
        <View style={{ alignItems: "center", paddingTop: 12, paddingBottom: 8 }}>
          <KivText style={TextStyles.t14NT4}>没有更多数据了</KivText>
        </View>
      )}
    </View>
  );
}

/**
 * Only a hint: the tap is handled by the view around it in `renderErrorContent`.
 */
const refreshHint = () => <KivText style={[TextStyles.t14NM, { marginTop: 16 }]}>点击刷新</KivText>;

export function KIVNetworkErrorView({ error, canRefresh }: { error?: unknown; canRefresh?: boolean }): ReactNode {
  let text = error ? errorToStr(error) : "网络连接不可用";
  // A text of 30 characters stays, one of 31 gives way to the summary. The default text is
  // shorter, so a missing error never gets here.
  if (text.length > 30) text = errorSummary(error);
  return (
    <View style={{ flex: 1, alignItems: "center", paddingTop: 80, backgroundColor: Colors.white }}>
      <AssetImageView
        name="widget_no_network"
        ignoreTheme={false}
        style={{ width: Sizes.dp80, height: Sizes.dp80, marginBottom: Sizes.dp16 }}
      />
      <KivText style={TextStyles.t14NT3}>{text}</KivText>
      {canRefresh && refreshHint()}
    </View>
  );
}

export function renderErrorContent(holder: ContentStatusHolder): ReactNode {
  // Unwrapped first, because a network error inside a `KIVError` would fail the `instanceof` check
  // and lose its own view.
  const error = causeOf(holder.contentError);
  return (
    <KivView style={{ flex: 1, backgroundColor: Colors.white }} onClick={() => holder.reloadData()}>
      {error instanceof KIVNetworkError ? (
        <KIVNetworkErrorView error={error} canRefresh />
      ) : (
        <View style={{ flex: 1, alignItems: "center", paddingHorizontal: Sizes.dp16 }}>
          <KivText style={[TextStyles.t14NT3, { marginTop: 80, textAlign: "center" }]}>
            {error === undefined ? "加载失败" : errorSummary(error)}
          </KivText>
          {refreshHint()}
        </View>
      )}
    </KivView>
  );
}
