/*
 * Runs a host method that is given by the names of its module and itself. The table holds most
 * modules ready for use and the others as functions that import them when they are first needed.
 * `callModule` is async, so a failed lookup, a failed import and an error thrown directly by a
 * method all reach the caller as a rejection.
 */
import { alipay } from "./alipay";
import { clipboard } from "./clipboard";
import { crashReport } from "./crash-report";
import { filesModule } from "./files-module";
import { languageType } from "./language-type";
import { log } from "./log";
import { mixInvokeMethod } from "./mix-invoke-method";
import type { HostModule } from "./module";
import { permissionHandler } from "./permission-handler";
import { push } from "./push";
import { statistics } from "./statistics";
import { thirdCall } from "./third-call";
import { urlLauncher } from "./url-launcher";
import { webView } from "./web-view";
import { wxApi } from "./wx-api";

/**
 * The keys are matched exactly, including case, and may differ from the names in the code:
 * "WebViewModule" leads to `webView`.
 */
const modules = new Map<string, HostModule | (() => Promise<HostModule>)>([
  ["Alipay", alipay],
  ["Clipboard", clipboard],
  ["CrashReport", crashReport],
  ["Files", filesModule],
  ["kivLanguageType", languageType],
  ["Log", log],
  ["MixInvokeMethod", mixInvokeMethod],
  ["PermissionHandler", permissionHandler],
  ["Push", push],
  ["Statistics", statistics],
  ["ThirdCall", thirdCall],
  ["UrlLauncher", urlLauncher],
  ["WebViewModule", webView],
  ["WxApi", wxApi],
  // modules that are loaded on their first call
  ["AudioPlayer", async () => (await import("./audio-player")).audioPlayer],
  ["AudioRecorder", async () => (await import("./audio-recorder")).audioRecorder],
  ["Gallery", async () => (await import("./gallery")).gallery],
  ["ImagePicker", async () => (await import("./image-picker")).imagePicker],
  ["Scanner", async () => (await import("./scanner/scanner")).scanner],
  ["Share", async () => (await import("./share")).share],
  ["Zip", async () => (await import("./zip")).zip],
]);

export async function callModule(name: string, method: string, args: object = {}): Promise<any> {
  const found = modules.get(name);
  // Modules are objects, so a function can only be a loader. Later calls run it again, but
  // `import()` then gives the same module, with its state.
  const module = typeof found === "function" ? await found() : found;
  // Inherited names such as "toString" count as unknown. An unknown module leaves `undefined` here
  // and ends in the same error.
  const action = module && Object.hasOwn(module, method) ? module[method] : undefined;
  if (!action) throw new Error(`The host has no method "${method}" of a module "${name}".`);
  // The method is called without its module, so it can't use `this`. Arguments default to `{}`, so
  // that methods can destructure them.
  return action(args);
}
