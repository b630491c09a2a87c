import { frameElement } from "../../frame";
import { BackRoute, leadBackTo } from "../../toolkit/back";
import type { HostModule } from "../module";
import { watchForCode } from "./camera";
import "./scanner.css";

export const scanner: HostModule = { scan };

/**
 * Opens a page on which a code can be typed, or read by the camera if there is one. Answers "" when the user leaves.
 */
function scan({ title = "扫描条形码/二维码" }: { title?: string }): Promise<string> {
  const page = document.createElement("form");
  page.className = "host-scanner";
  page.innerHTML = `
    <header><button type="button">取消</button><h1></h1></header>
    <div class="view"><video muted playsinline></video><p role="status">正在打开相机…</p></div>
    <footer><input aria-label="编码" placeholder="输入编码" autocomplete="off" enterkeyhint="done" /><button>确定</button></footer>`;
  page.querySelector("h1")!.textContent = title;
  const input = page.querySelector("input")!;
  const status = page.querySelector("p")!;
  const camera = new AbortController();

  return new Promise((resolve) => {
    const finish = (code: string) => {
      camera.abort();
      releaseBack();
      page.remove();
      resolve(code);
    };
    const back = new BackRoute();
    back.onBack = () => finish("");
    const releaseBack = leadBackTo(back);
    page.querySelector("button")!.onclick = () => finish("");
    page.onsubmit = (event) => {
      event.preventDefault();
      if (input.value.trim()) finish(input.value.trim());
    };
    frameElement().append(page);
    // not on a phone, where the keyboard would cover the camera's picture
    if (matchMedia("(hover: hover)").matches) input.focus();

    watchForCode(page.querySelector("video")!, camera.signal, () => {
      status.textContent = "对准条形码或二维码";
    }).then(finish, () => {
      status.textContent = "无法使用相机，请输入编码";
    });
  });
}
