import { fileURLToPath } from "node:url";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { chromiumPath } from "./scripts/chromium.mjs";
import { alias as clientAlias } from "./vite.config.ts";

process.env.TZ = "Asia/Shanghai";

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url));
/** Only tests may name the service, and what stands in for host and network. */
const alias = { ...clientAlias, "@service": folder("./service"), "@testing": folder("./testing") };
const expect = { poll: { timeout: 30_000 } };
const shared = { oxc: { decorator: { legacy: true as const } } };

export default defineConfig({
  test: {
    // many tests provoke failures, which the client logs
    silent: "passed-only",
    pool: "threads",
    projects: [
      {
        ...shared,
        resolve: { alias: { ...alias, "@host": folder("./testing/toolkit.ts") } },
        test: {
          name: "unit",
          // many small files, which every test file would load anew
          deps: { optimizer: { ssr: { enabled: true, include: ["date-fns", "rxjs", "pinyin-pro"] } } },
          expect,
          environment: "node",
          include: ["src/**/*.test.{ts,tsx}", "service/**/*.test.ts", "host/**/*.test.ts"],
          exclude: ["**/*.browser.test.tsx"],
          setupFiles: [folder("./testing/setup.ts")],
          // the first test of a file, or the hook before it, may load the development service, which takes a busy machine
          // seconds
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        ...shared,
        resolve: { alias: { ...alias, "@host": folder("./testing/toolkit.ts") } },
        test: {
          name: "clinic",
          environment: "node",
          globalSetup: folder("./testing/headless/build.ts"),
          include: ["testing/clinic/**/*.test.ts"],
          testTimeout: 300_000,
        },
      },
      {
        ...shared,
        resolve: { alias },
        publicDir: folder("./host/public"),
        test: {
          name: "browser",
          expect,
          testTimeout: 60_000,
          hookTimeout: 60_000,
          // only one page at a time has the focus
          fileParallelism: false,
          include: ["src/**/*.browser.test.tsx", "host/**/*.browser.test.tsx"],
          setupFiles: [folder("./testing/browser-setup.ts")],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: chromiumPath() } }),
            instances: [{ browser: "chromium", viewport: { width: 390, height: 844 } }],
          },
        },
      },
      {
        // the built system, opened as a person would
        resolve: { alias },
        test: {
          name: "system",
          expect,
          environment: "node",
          include: ["e2e/**/*.test.ts"],
          setupFiles: [folder("./testing/afternoon.ts"), folder("./testing/patience.ts")],
          testTimeout: 300_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
