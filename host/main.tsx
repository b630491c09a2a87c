/*
 * Prepares the page (error watching, frame size, notices), then either loads the client into it
 * or, after an exit, shows a cover with a button to start again. Exit and restart both reload the
 * page; a flag in session storage, which outlives a reload, tells the new page that it follows an
 * exit.
 */
import { createRoot } from "react-dom/client";
import { layOutFrame } from "./frame";
import { watchErrors } from "./modules/error-handle";
import { emitHostEvent } from "./modules/events";
import { files } from "./modules/files/files";
import { notices } from "./modules/notices";
import { options } from "./modules/options";
import { page } from "./modules/page";
import "./fonts.css";

const NOTICE_TIME = 5000;
const EXITED = "host-exited";

const element = (id: string) => document.getElementById(id)!;
const cover = element("cover");

watchErrors();
layOutFrame();
showNotices();
document.addEventListener("visibilitychange", () => {
  emitHostEvent(document.hidden ? "appEnterBackground" : "appEnterForeground");
});

page.firstFrameReady = () => {
  cover.hidden = true;
};
page.restart = async () => {
  // A failing storage doesn't block the reload, because `settle` swallows its error.
  await files.settle();
  location.reload();
};
page.exit = () => {
  // Reload the page: nothing else surely ends the client's timers and connections.
  sessionStorage.setItem(EXITED, "true");
  return page.restart();
};

if (sessionStorage.getItem(EXITED)) {
  // Removed at once, so that the reload behind the cover's button starts the client.
  sessionStorage.removeItem(EXITED);
  showCover("应用已退出");
} else {
  startClient().catch((error) => {
    showCover("启动失败");
    // Thrown again so that it ends as an unhandled rejection, which `watchErrors` passes on.
    throw error;
  });
}
openPanelOnDesk();

/** Loads the client with its start-up properties. */
async function startClient(): Promise<void> {
  // Imported here and not at the top, because static imports would run before `watchErrors`.
  const { default: start } = await import("@/app/main");
  const logLevel = new URLSearchParams(location.search).get("logLevel");
  createRoot(element("app")).render(
    await start({
      appVersion: options.appVersion,
      osVersion: /(?:Chrome|Firefox|Version)\/([\d.]+)/.exec(navigator.userAgent)?.[1] ?? "",
      pwd: "asset://plugins/velmor-bundle",
      ...(logLevel && { logLevel: Number(logLevel) }),
    }),
  );
}

function showCover(text: string): void {
  const again = document.createElement("button");
  again.textContent = "重新启动";
  again.onclick = () => page.restart();
  cover.replaceChildren(text, again);
  cover.hidden = false;
}

function showNotices(): void {
  const notice = element("notice");
  let timer = 0;
  notices.subscribe(() => {
    notice.textContent = notices.entries[0]!.entry;
    notice.hidden = false;
    // Without this, the timer of the notice before would hide the new one too early.
    clearTimeout(timer);
    timer = window.setTimeout(() => {
      notice.hidden = true;
    }, NOTICE_TIME);
  });
}

function openPanelOnDesk(): void {
  const desk = matchMedia("(min-width: 900px) and (hover: hover)");
  const open = async () => {
    if (!desk.matches) return;
    // The panel is drawn once, however often the window crosses 900px afterwards.
    desk.removeEventListener("change", open);
    const { Panel } = await import("./panel/panel");
    createRoot(element("panel")).render(<Panel />);
  };
  desk.addEventListener("change", open);
  open();
}
