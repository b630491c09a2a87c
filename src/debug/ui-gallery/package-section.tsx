/*
 * Lists demo pages as buttons, each of which navigates to its URL. The buttons are drawn from one
 * table, so a further page needs a further pair and no new markup.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { Opener, Sample } from "./sample";

/**
 * The URL serves as the React key too, so it may stand here only once.
 */
const demos: [name: string, url: string][] = [
  ["图片", URLProtocols.DEMO_ASSET_IMAGE],
  ["图标", URLProtocols.DEMO_ICONFONT],
  ["二维码", URLProtocols.DEMO_QR_CODE],
  ["空内容", URLProtocols.DEMO_CONTENT_EMPTY],
  ["弹性布局", URLProtocols.DEMO_FLEX],
  ["网格", URLProtocols.DEMO_GRID],
  ["分割线", URLProtocols.DEMO_DIVIDER],
  ["单选", URLProtocols.DEMO_RADIO],
  ["折叠", URLProtocols.DEMO_COLLAPSE],
  ["角标", URLProtocols.DEMO_BADGE],
  ["步进器", URLProtocols.DEMO_STEPPER],
];

/** The pages on which the mobile UI package shows itself. */
export const PackageSection = (): ReactNode => (
  <Sample label="演示页">
    {demos.map(([name, url]) => (
      <Opener key={url} text={name} open={() => KIVNavigator.navigateToPage(url)} />
    ))}
  </Sample>
);
