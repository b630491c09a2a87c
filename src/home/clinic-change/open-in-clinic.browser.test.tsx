/*
 * Follows links through the real navigator in a browser, and compares the stack of pages before
 * and after. The pages know their own URL and answer the dispatcher when a link names them, so
 * `openInClinic` can return to one instead of opening another. The cases differ in what is open
 * already: the same page, unsaved work above it, a sheet, home or a running request. Pages are
 * opened without waiting, so each test polls until they show before it follows a link.
 */
import { drawNavigator } from "@testing/draw-navigator";
import { tap } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { OneRequest } from "@/base-ui/toast/one-request";
import { KivText } from "@/base-ui/views/kiv-text";
import { Completer } from "@/common-base-module/async";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { UrlRouter } from "@/url-dispatcher/url-router";
import { openInClinic } from "./open-in-clinic";

/** Shows the conversation or sheet that its URL names. */
class Page extends BasePage<{ url: string; isEdited?: boolean }> {
  override componentDidMount(): void {
    super.componentDidMount();
    // Answers false for another page's URL, so the dispatcher can go on looking. For its own, the
    // answer is whether it could come back.
    this.addDisposable(urlDispatcher.addUrlHandler(async (url) => url === this.props.url && this.comeBack()));
  }
  override hasUnsavedWork(): boolean {
    return !!this.props.isEdited;
  }
  override renderContent() {
    return <KivText>{this.props.url}</KivText>;
  }
}

/** Has a draft, which two pages would write. */
class Sheet extends BaseSheetPage<any, { url: string }> {
  protected override isNamedBy(url: string): boolean {
    return url === this.props.url;
  }
}

const open = (url: string, isEdited = false) => KIVNavigator.navigateToPage(<Page url={url} isEdited={isEdited} />);
/**
 * The navigator lists the top route first; reversing gives the stack from bottom to top, as the
 * expectations are written. Routes whose page has no `url` are left out.
 */
const pages = () =>
  KIVNavigator.getAllRoutes()
    .map(({ page }) => (page.props as { url?: string }).url)
    .filter(Boolean)
    .reverse();

beforeEach(() => {
  // The router is shared, so routes that an earlier test registered would otherwise remain.
  UrlRouter.ROUTER.clear();
  UrlRouter.registerRoute("kiv://chat", (url) => <Page url={url} />);
  drawNavigator();
});

const home = "kiv://home";
const [li, wu] = ["kiv://chat?id=li", "kiv://chat?id=wu"];
// Each row gives the pages opened from bottom to top, where `true` marks unsaved work, and the
// stack after following the link to li. With li below wu, wu is closed and li remains; if wu has
// unsaved work, both stay and a second li goes on top.
test.each([
  ["a page on top stays as it is", [[wu], [li]], [wu, li]],
  ["a covered page comes back", [[li], [wu]], [li]],
  ["a page under unsaved work stays there, and is opened once more", [[li], [wu, true]], [li, wu, li]],
  ["what isn't open is opened", [[wu]], [wu, li]],
] as [string, [string, boolean?][], string[]][])("%s", async (_name, opened, expected) => {
  for (const [url, isEdited] of opened) void open(url, isEdited);
  await expect.poll(pages).toHaveLength(opened.length);
  await expect.poll(() => document.body.textContent).toContain(opened.at(-1)![0]);
  await openInClinic(li);
  await expect.poll(pages).toEqual(expected);
});

test("a notification that is tapped twice opens one page, even before that shows anything", async () => {
  // This page is plain text without a URL handler, so it can't say that it is shown. Only the
  // route name of the top page keeps the later taps from opening it again.
  UrlRouter.registerRoute("kiv://slow", (url) => <KivText>{url}</KivText>);
  await Promise.all([openInClinic("kiv://slow"), openInClinic("kiv://slow")]);
  await openInClinic("kiv://slow");
  await expect.poll(() => KIVNavigator.getAllRoutes().map(({ routeName }) => routeName)).toContain("kiv://slow");
  // The route that was there from the start, and one for the link.
  expect(KIVNavigator.getAllRoutes()).toHaveLength(2);
});

test("a sheet that is open under another page isn't opened twice", async () => {
  void KIVNavigator.navigateToPage(<Sheet url={li} />);
  void open(wu);
  await expect.poll(() => document.body.textContent).toContain(wu);
  await openInClinic(li);
  await expect.poll(() => document.body.textContent).toContain("该单据已打开");
  // The sheet isn't brought to the front either: the user is only told that it is open, and the
  // stack stays as it was.
  expect(pages()).toEqual([li, wu]);
});

test("home isn't opened above the pages that it leads to, where nobody would find them again", async () => {
  void KIVNavigator.navigateToPage(<Page url={home} />, { routeName: home });
  void open(li);
  await expect.poll(() => document.body.textContent).toContain(li);
  await openInClinic(home);
  await expect.poll(pages).toEqual([home]);
});

test("who is led home twice is asked once what to do with unsaved work", async () => {
  void KIVNavigator.navigateToPage(<Page url={home} />, { routeName: home });
  void open(li, true);
  await expect.poll(() => document.body.textContent).toContain(li);
  // Both calls start before the question is answered, and a single tap must settle both. Going
  // back keeps the unsaved page, so home stays below it.
  const led = Promise.all([openInClinic(home), openInClinic(home)]);
  await tap("返回");
  await led;
  await expect.poll(() => document.body.textContent).not.toContain("放弃未保存的内容");
  expect(pages()).toEqual([home, li]);
});

test("a page that is busy closes itself, not the one that a link opens", async () => {
  void open(wu);
  await expect.poll(() => document.body.textContent).toContain(wu);
  // Remembers the busy page by its route while it is still on top, because the link will soon
  // cover it.
  const page = { routeKey: KIVNavigator.getAllRoutes()[0]!._innerKey };
  const answer = new Completer();
  const saved = new OneRequest().run("正在保存", () => answer.promise);
  await openInClinic(li);
  await expect.poll(pages).toEqual([wu, li]);
  answer.resolve(undefined);
  await saved;
  // Closing goes by the remembered route: wu disappears from below, and li, opened during the
  // request, stays.
  await closePageOf(page);
  await expect.poll(pages).toEqual([li]);
});
