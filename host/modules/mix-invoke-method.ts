/*
 * Answers a mixed set of client calls: leaving or restarting the page, opening addresses, setting
 * the log level, reading assets and computing a file's digest.
 */
import { md5 } from "@noble/hashes/legacy.js";
import { bytesToHex } from "@noble/hashes/utils.js";
import { files } from "./files/files";
import { setLogLevel } from "./log";
import type { HostModule } from "./module";
import { network } from "./network";
import { unavailable } from "./notices";
import { page } from "./page";
import { openAddress } from "./url-launcher";

export const mixInvokeMethod: HostModule = {
  // `page.exit` is looked up at the call, not when this module loads, because the start-up code
  // assigns the page's functions later.
  exitApp: () => page.exit(),
  reload: () => page.restart(),
  bundleFirstFrameReady: () => page.firstFrameReady(),
  launch: ({ url }: { url: string }) => openAddress(url, ["http:", "https:"]),
  install: () => unavailable("浏览器中无法安装应用"),
  setLogDebugLevel: ({ level }: { level: number }) => setLogLevel(level),
  // nothing to do: the host sends no requests of its own, and the browser's developer tools are always available
  setRegionHost() {},
  setBundleDebug() {},

  async getAssetAsString({ path }: { path: string }): Promise<string> {
    // A relative path is resolved against the document's base address, and an absolute one stays
    // as it is.
    const reply = await network.fetch(new Request(new URL(path, document.baseURI)));
    // some servers answer unknown paths with the start page
    const isPage = reply.headers.get("content-type")?.startsWith("text/html") && !path.endsWith(".html");
    if (!reply.ok || isPage) throw new Error(`资源不存在：${path}`);
    return reply.text();
  },

  async md5({ path }: { path: string }): Promise<string> {
    const digest = md5.create();
    const chunks = (await files.read(path)).stream().getReader();
    // Fed in chunk by chunk, so that a large file needn't be in memory as a whole.
    for (let chunk = await chunks.read(); !chunk.done; chunk = await chunks.read()) digest.update(chunk.value);
    return bytesToHex(digest.digest());
  },
};
