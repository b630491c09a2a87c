// Starts the system with `npm start`, signs in as a newcomer on a desktop would, and stops it again.
import { spawn } from "node:child_process";
import { fileURLToPath } from "node:url";
import { chromium } from "playwright";
import { chromiumPath } from "./chromium.mjs";

const root = fileURLToPath(new URL("..", import.meta.url));
const password = "smoke-test";
const timeout = 60_000;

/**
 * Port 0 lets the operating system choose a free port, so the address has to be read from the
 * output. `detached` gives the script a process group of its own, which the service it starts
 * joins.
 */
const system = spawn(process.execPath, ["scripts/start.mjs", "--port", "0"], {
  cwd: root,
  env: { ...process.env, EXAMPLE_PASSWORD: password },
  stdio: ["ignore", "pipe", "inherit"],
  detached: true,
});

const address = await new Promise((found, failed) => {
  let output = "";
  // Five minutes, since a first start may also install packages and build.
  const giveUp = setTimeout(() => failed(new Error(`npm start printed no address:\n${output}`)), 5 * timeout);
  system.on("exit", (code) => failed(new Error(`npm start ended with ${code}:\n${output}`)));
  system.stdout.on("data", (data) => {
    // Output comes in pieces that may end within the address. The pattern therefore runs on all of
    // it so far and asks for the slash after the port, which keeps a half-printed number from
    // matching.
    output += data;
    const url = /http:\/\/localhost:\d+\//.exec(output)?.[0];
    if (!url) return;
    clearTimeout(giveUp);
    found(url);
  });
});

const browser = await chromium.launch({ executablePath: chromiumPath() });
try {
  const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
  page.setDefaultTimeout(timeout);
  await page.goto(address);
  const tap = async (text) => {
    await page.getByText(text, { exact: true }).last().waitFor();
    // the client ignores a second tap that follows too quickly
    await page.waitForTimeout(400);
    await page.getByText(text, { exact: true }).last().click();
  };
  for (const text of ["同意", "手机号登录", "同意", "密码登录"]) await tap(text);
  await page.getByPlaceholder("手机号").fill("13800000001");
  await page.getByPlaceholder("密码").fill(password);
  await tap("登录");
  // the work areas of the home page
  const tile = page.getByText("门诊", { exact: true });
  await tile.waitFor();
  const textSize = await tile.evaluate((element) => Number.parseFloat(getComputedStyle(element).fontSize));
  // Written as a negation so that NaN, from a size that can't be parsed, fails too.
  if (!(textSize >= 12 && textSize <= 24)) throw new Error(`The home page has texts of ${textSize} px.`);
  console.log("The built system starts and lets an employee in.");
} finally {
  await browser.close();
  system.removeAllListeners("exit");
  // A negative id signals the whole process group: the script and the service below it.
  process.kill(-system.pid);
}
