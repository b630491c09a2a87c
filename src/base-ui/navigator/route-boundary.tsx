import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { RenderBoundary, renderFailure } from "../pages/content-boundary";
import { AppBar } from "../views/app-bar";
import { SafeAreaView } from "../views/safe-area-view";
import type { RouteRecord } from "./route";

interface Props {
  route: RouteRecord;
  /** none for the first page, which can't be left */
  onLeave: (() => void) | undefined;
}

/** A dialog, a sheet or the frame of a page that fails to draw says so in its place, and leaves the routes below alone. */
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
