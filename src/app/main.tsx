import "@/common-base-module/extensions";
import "@/base-business/app-state";
import type { ReactElement } from "react";
import { App, type StartProps } from "./app";

/** Called by the host once, with its start-up properties. */
export default function start(props: StartProps): ReactElement {
  return <App {...props} />;
}
