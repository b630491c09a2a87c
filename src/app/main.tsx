import { host, Text, View } from "@host";

export interface StartProps {
  appVersion?: string;
  osVersion?: string;
  /** root directory of the running build */
  pwd?: string;
  logLevel?: number;
  launchGrayFlag?: unknown;
  androidFullScreen?: boolean;
}

export default function start(_props: StartProps) {
  return (
    <View onLayout={() => host.call("MixInvokeMethod", "bundleFirstFrameReady")}>
      <Text>诊所</Text>
    </View>
  );
}
