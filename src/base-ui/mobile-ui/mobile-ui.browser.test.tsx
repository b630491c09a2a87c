/*
 * Tests the package's views in a real browser: the demo pages through the navigator, the shared
 * click gate, and how components react to language, errors and theme. The settings given to `init`
 * and the current theme are global, so they outlive the test that sets them.
 */
import { Text } from "@host";
import { flushSync } from "react-dom";
import { Subject } from "rxjs";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import "@/app/routes/demo-routes";
import { draw, labelled } from "@testing/draw";
import { goBack, tap } from "@testing/user";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ThemeManager, ThemeType } from "@/theme/theme-manager";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { KivBaseComponent } from "./base-component";
import { KivAssetImage } from "./images";
import { KivMobileView } from "./kiv-mobile-view";
import { init } from "./settings";

const shows = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

test("each demonstration opens by its URL", async () => {
  draw(<KIVNavigator initialRoute={{ page: <Text>first page</Text> }} />);
  // Each text appears only once the page is open. The last address is in capitals and carries a
  // query, so the lookup has to cope with both.
  const demos: [url: string, text: string][] = [
    [URLProtocols.DEMO_ASSET_IMAGE, "基础用法"],
    [URLProtocols.DEMO_CONTENT_EMPTY, "暂无记录"],
    [URLProtocols.DEMO_QR_CODE, "基础用法"],
    [URLProtocols.DEMO_ICONFONT, "基础用法"],
    [URLProtocols.DEMO_FLEX, "flex1"],
    [URLProtocols.DEMO_GRID, "grid4"],
    [URLProtocols.DEMO_DIVIDER, "基础用法"],
    [URLProtocols.DEMO_RADIO, "RadioButtonGroup基础用法"],
    [URLProtocols.DEMO_COLLAPSE, "标题5"],
    [URLProtocols.DEMO_BADGE, "99+"],
    [`${URLProtocols.DEMO_STEPPER.toUpperCase()}?from=test`, "0"],
  ];
  for (const [url, text] of demos) {
    KIVNavigator.navigateToPage(url);
    await shows(text);
    // The stepper comes last and stays open, because the clicks below need it.
    if (text === "0") break;
    await goBack();
    await shows("first page");
  }
  // Two steps up and one down: 0 + 1 + 1 - 1 = 1.
  for (const label of ["增加", "增加", "减少"]) labelled(label).click();
  await shows("1");
});

test("a fast second tap is ignored among the package's own views", async () => {
  const taps: string[] = [];
  draw(
    ["a", "b"].map((name) => (
      <KivMobileView key={name} onClick={() => taps.push(name)}>
        {name}
      </KivMobileView>
    )),
  );
  // Both clicks happen in the same instant. The views share one gate, so the click on b is refused
  // although b itself hasn't been touched before.
  labelled("a").click();
  labelled("b").click();
  expect(taps).toEqual(["a"]);
  await tap("b");
  expect(taps).toEqual(["a", "b"]);
});

/**
 * A plain variable, so changing it renders nothing. New words can reach the screen only through
 * the language observer.
 */
let greeting = "";
class Greeting extends KivBaseComponent {
  override render() {
    if (!greeting) throw new Error("nothing to say");
    return <Text>{greeting}</Text>;
  }
}
/**
 * React never hands an error to the component that threw it, only to one above. `Frame` is there
 * to catch what `Greeting` throws.
 */
class Frame extends KivBaseComponent {
  override render() {
    return <Greeting />;
  }
}

test("components follow the language and report render errors as `init` has set up", () => {
  const language = new Subject<void>();
  const report = vi.fn();
  init({ languageObserver: language });
  // The second call must leave the observer from the first in place.
  init({ getComponentErrorHandler: () => report });
  const speak = (words: string) => {
    greeting = words;
    // Forces the render to finish here, so that the next line can already read the result.
    flushSync(() => language.next());
  };
  greeting = "你好";
  const screen = draw(<Frame />);
  speak("hello");
  expect(screen.textContent).toBe("hello");

  // React also logs the error to the console; this keeps the test output quiet.
  vi.spyOn(console, "error").mockImplementation(() => {});
  speak("");
  expect(report).toHaveBeenCalledOnce();
  // Unmounts the tree, after which no component may still be subscribed.
  draw(null);
  expect(language.observed).toBe(false);
});

test("a themed picture changes with the theme", () => {
  const screen = draw(<KivAssetImage name="self_user_bg" ignoreTheme={false} />);
  const folderIn = (theme: ThemeType) => {
    flushSync(() => ThemeManager.setTheme(theme));
    // The folder is the last part but one of the path: `a/default-theme/b.png` gives
    // `default-theme`.
    return screen.querySelector("img")!.getAttribute("src")!.split("/").at(-2);
  };
  expect(folderIn(ThemeType.chineseMedicine)).toBe("chinese-medicine-theme");
  expect(folderIn(ThemeType.normal)).toBe("default-theme");
});
