/*
 * Checks in the browser that overflowing buttons work from the menu as they do in the bar, and
 * that disabled or busy ones ignore taps. One shared mock records the actions, and the route count
 * tells whether the menu has closed.
 */
import { View } from "@host";
import { draw, labelled } from "@testing/draw";
import { goBack, quiet, tap } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { KivToolBar, KivToolBarButtonStyle1, KivToolBarButtonStyle2 } from "./kiv-tool-bar";
import { ToolBarButtonStyle1 } from "./tool-bar";

/**
 * Shared by both tests, so its calls are cleared before each one; `toHaveBeenCalledOnce` relies on
 * that.
 */
const act = vi.fn();
beforeEach(() => act.mockClear());

const button = (text: string, disable = false) => (
  <KivToolBarButtonStyle2 key={text} text={text} disable={disable} onClick={() => act(text)} />
);

test("buttons that don't fit are in the menu, and do the same there as in the bar", async () => {
  // Seven buttons and a null for the default 5 cells: four stay in the bar, and 议价, 作废 and 收费 go
  // into the menu.
  const bar = (
    <View style={{ flex: 1, justifyContent: "flex-end" }}>
      <KivToolBar showMoreBtn>
        {["打印", "退费", "挂单", "添加", "议价"].map((text) => button(text))}
        {null}
        {button("作废", true)}
        {button("收费")}
      </KivToolBar>
    </View>
  );
  const screen = draw(<KIVNavigator initialRoute={{ page: bar }} />);
  // The single character at the end is the icon of the "more" button.
  expect(screen.textContent).toMatch(/^打印退费挂单添加.$/u);

  const openMenu = async () => {
    await quiet();
    await page.elementLocator(labelled("更多")).click();
    await expect.poll(() => screen.textContent).toMatch(/议价作废收费$/);
  };
  await openMenu();
  await tap("议价");
  await expect.poll(() => act.mock.calls).toEqual([["议价"]]);

  await openMenu();
  // A disabled item closes the menu like any other, but must not act.
  await tap("作废");
  await expect.poll(() => KIVNavigator.getAllRoutes()).toHaveLength(1);

  await openMenu();
  await goBack();
  await expect.poll(() => KIVNavigator.getAllRoutes()).toHaveLength(1);
  // Covers all three rounds: only 议价 acted, neither the disabled item nor going back.
  expect(act).toHaveBeenCalledOnce();
});

test("busy and disabled buttons take no taps", async () => {
  const show = (props: object) => draw(<KivToolBarButtonStyle1 text="收费" onClick={act} {...props} />);
  show({ disable: true });
  await tap("收费");
  draw(<ToolBarButtonStyle1 text="退费" onClick={act} showIndicator />);
  // Clicked through its label, since a busy button shows no text to tap.
  labelled("退费").click();
  expect(act).not.toHaveBeenCalled();
  // The same button without `disable` does take the tap, so the silence before came from its
  // state.
  show({});
  await tap("收费");
  expect(act).toHaveBeenCalledOnce();
});
