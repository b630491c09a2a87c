/*
 * Checks in a real browser how `Tabs` and `KivModuleTabPage` keep track of the shown tab while
 * tabs are added, removed and chosen. Pages are found by labels beginning with "page", and their
 * position on the screen tells which one is shown. Drawing again with other tabs stands for an
 * update, so the steps within a test build on each other.
 */
import { View } from "@host";
import { draw, labelled, pause } from "@testing/draw";
import { quiet } from "@testing/user";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { KivModuleTabPage, type ModuleTab } from "./module-tab-page";
import { Tab, Tabs } from "./tabs";

/** the page that is shown */
const shownPage = () =>
  [...document.querySelectorAll("[data-label^=page]")].find((page) => {
    // The pages lie side by side, so only the shown one starts at the left edge. The 1 px
    // tolerance allows for rounding, and the check on `right` rules out a page without its full
    // width.
    const { left, right } = page.getBoundingClientRect();
    return Math.abs(left) < 1 && right > 380;
  })?.textContent;

const tabs = createRef<Tabs>();
const onChange = vi.fn();
const show = (...names: string[]) =>
  draw(
    <Tabs ref={tabs} onChange={onChange}>
      {names.map((name) => (
        <Tab key={name} title={name}>
          <View accessibilityLabel={`page ${name}`} style={{ flex: 1 }}>
            {`content ${name}`}
          </View>
        </Tab>
      ))}
    </Tabs>,
  );

test("the shown tab stays when others come and go; when it is removed itself, the next one is shown", async () => {
  show("门诊", "网诊", "转诊");
  await pause(50);
  labelled("网诊").click();
  await vi.waitFor(() => expect(shownPage()).toBe("content 网诊"));
  expect(onChange.mock.calls).toEqual([[1]]);

  // Each stage starts from the tabs of the one before: 网诊 moves from position 1 to 2, then to 0,
  // then to 1.
  const stages: [string[], string, number][] = [
    [["预约", "门诊", "网诊", "转诊"], "网诊", 2],
    [["网诊", "转诊"], "网诊", 0],
    [["预约", "网诊"], "网诊", 1],
  ];
  for (const [names, shown, position] of stages) {
    show(...names);
    await pause(200);
    await vi.waitFor(() => expect(shownPage()).toBe(`content ${shown}`));
    expect(tabs.current!.selectedIndex).toBe(position);
  }
  // Still only the click: a new position of the same tab is no change for the caller.
  expect(onChange).toHaveBeenCalledOnce();

  // The key of 网诊 is gone, so its old position 1 is cut down to the last one left, 0, and this
  // time the caller is told.
  show("预约");
  await vi.waitFor(() => expect(shownPage()).toBe("content 预约"));
  expect(onChange).toHaveBeenLastCalledWith(0);
});

test("a page is built when it is first shown, and kept", async () => {
  show("a", "b", "c");
  const built = () => [...document.querySelectorAll("[data-label^=page]")].map((page) => page.textContent);
  // Tabs not shown yet are empty views without a label, so they don't turn up here.
  expect(built()).toEqual(["content a"]);
  await pause(50);
  tabs.current!.scrollTo(2, false);
  await vi.waitFor(() => expect(built()).toEqual(["content a", "content c"]));
});

test("the header scrolls so that the title next to the chosen one can be seen", async () => {
  show(...Array.from({ length: 12 }, (_, index) => `第${index}类`));
  await pause(50);
  const isInView = (label: string) => {
    const { left, right } = labelled(label).getBoundingClientRect();
    return left > -1 && right < 391;
  };
  expect(isInView("第6类")).toBe(false);
  // Going from 0 to 5 scrolls to title 6, one further in the same direction. From 5 to 11 that
  // would be 12, the marker after the last title, and back at 0 it is the marker at -1.
  tabs.current!.scrollTo(5, false);
  await vi.waitFor(() => expect(isInView("第6类")).toBe(true));
  tabs.current!.scrollTo(11, false);
  await vi.waitFor(() => expect(isInView("第11类")).toBe(true));
  tabs.current!.scrollTo(0, false);
  await vi.waitFor(() => expect(isInView("第0类")).toBe(true));
});

/**
 * The tab with id 2 can't be drawn, and the others register a string in place of a list.
 * `withDebts` puts a tab in front, which moves id 1 from index 1 to 2.
 */
class StationPage extends KivModuleTabPage<string> {
  override currentTabIndex = 1;
  withDebts = false;

  override createModuleTabList(): ModuleTab[] {
    const contentRender = ({ id }: ModuleTab) => {
      if (id === 2) throw new Error("broken");
      this.listViewRefs.set(id, `list ${id}`);
      return <View accessibilityLabel={`page ${id}`} style={{ flex: 1 }}>{`content ${id}`}</View>;
    };
    const tab = (id: number, title: string): ModuleTab => ({ id, title, contentRender });
    return [...(this.withDebts ? [tab(3, "欠费")] : []), tab(0, "待收"), tab(1, "挂单"), tab(2, "已收")];
  }
}

test("a module's page opens on its first tab, knows its list, and still works when one tab can't be drawn", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const page = createRef<StationPage>();
  draw(<StationPage ref={page} />);
  await vi.waitFor(() => expect(shownPage()).toBe("content 1"));
  expect(page.current!.listViewRef).toBe("list 1");

  // A plain field causes no render, so the page must be drawn again.
  page.current!.withDebts = true;
  draw(<StationPage ref={page} />);
  await pause(100);
  await vi.waitFor(() => expect(shownPage()).toBe("content 1"));
  // Index 1 now belongs to 待收, so this holds only if the page has taken over the new index from
  // its `Tabs`.
  expect(page.current!.listViewRef).toBe("list 1");

  labelled("已收").click();
  await vi.waitFor(() => expect(document.body.textContent).toContain("显示出错"));
  await quiet();
  labelled("待收").click();
  await vi.waitFor(() => expect(shownPage()).toBe("content 0"));
});
