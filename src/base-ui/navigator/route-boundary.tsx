import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { RenderBoundary, renderFailure } from "../pages/content-boundary";
import { AppBar } from "../views/app-bar";
import { SafeAreaView } from "../views/safe-area-view";
import type { RouteRecord } from "./route";

interface Props {
  route: RouteRecord;
  /** undefined for the first page, which can't be left */
  onLeave: (() => void) | undefined;
}

/** When a dialog, a sheet or a page's frame can't be drawn, shows an error there. The routes below stay usable. */
export function RouteBoundary({ route, onLeave }: Props): ReactNode {
  const fallback = (error: unknown) => (
    <SafeAreaView backgroundColor={Colors.white} style={{ alignSelf: "stretch" }}>
      <AppBar showBackBtn={!!onLeave} onBackClick={onLeave} />
      {renderFailure(error)}
    </SafeAreaView>
  );
  return (
    <RenderBoundary origin={`route ${route.routeName ?? ""}`.trim()} fallback={fallback}>
      {route.page}
    </RenderBoundary>
  );
}
