import type { ReactNode } from "react";
import type { ViewProps } from "./face";
import { View } from "./view";

/** Every view hears of the touches on its children, who keep theirs. */
export function TouchListenerView(props: ViewProps): ReactNode {
  return <View {...props} />;
}
