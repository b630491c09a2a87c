/*
 * Turns the widget demonstrations into pages that a route can open. `pageOf` wraps the demos it is
 * given in one shared frame, white and scrollable, and returns a component without props. The
 * exports are its results, one per page, made when the module loads.
 */
import type { ComponentType, ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { BasePage } from "../../pages/base-page";
import { KivScrollView } from "../../views/scroll-view";
import * as demos from "./demos";

export class DemoView extends BasePage<{ children: ReactNode }> {
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    return <KivScrollView style={{ flex: 1 }}>{this.props.children}</KivScrollView>;
  }
}

/**
 * Positions can serve as keys, because the list of demos is fixed when `pageOf` is called and
 * isn't reordered later.
 */
const pageOf =
  (...shown: ComponentType[]) =>
  (): ReactNode => (
    <DemoView>
      {shown.map((Demo, index) => (
        <Demo key={index} />
      ))}
    </DemoView>
  );

export const AssetImagePage = pageOf(demos.KivAssetImageDemo);
export const ContentEmptyPage = pageOf(demos.KivContentEmptyDemo);
export const QrCodePage = pageOf(demos.KivQrCodeDemo);
export const IconfontPage = pageOf(demos.KivIconfontDemo);
export const FlexPage = pageOf(demos.KivFlexDemo);
export const GridPage = pageOf(demos.KivGridDemo);
export const DividerPage = pageOf(demos.KivDividerDemo);
export const RadioPage = pageOf(demos.KivRadioBoxDemo, demos.KivRadioButtonGroupDemo);
export const CollapsePage = pageOf(demos.KivCollapseDemo);
export const BadgePage = pageOf(demos.KivBadgeDemo);
export const StepperPage = pageOf(demos.KivStepperDemo);
