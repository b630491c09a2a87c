/*
 * Drives a real search bar through typing, new `defaultValue`s, clearing and `setSearchText`,
 * counting calls of `onChangeText` after each step. The steps build on each other, so their order
 * matters.
 */
import { draw, labelled } from "@testing/draw";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { AppSearchBar } from "./app-search-bar";

test("the page can replace the text, but is told only of the user's edits", async () => {
  const bar = createRef<AppSearchBar>();
  const onChangeText = vi.fn();
  const show = (defaultValue: string) =>
    draw(<AppSearchBar ref={bar} autoFocus defaultValue={defaultValue} onChangeText={onChangeText} />);
  show("贺");
  const input = document.querySelector("input")!;
  await vi.waitFor(() => expect(document.activeElement).toBe(input));
  await userEvent.keyboard("x1");
  expect(onChangeText.mock.calls).toEqual([["贺x"], ["贺x1"]]);

  // An empty default leaves the typed text alone, while "林淑芬" replaces it. Neither is an edit, so
  // the count stays at two.
  show("");
  expect(input.value).toBe("贺x1");
  show("林淑芬");
  expect(input.value).toBe("林淑芬");
  expect(onChangeText).toHaveBeenCalledTimes(2);

  await userEvent.click(labelled("清空"));
  expect(input.value).toBe("");
  expect(onChangeText).toHaveBeenLastCalledWith("");
  expect(document.activeElement).toBe(input);
  expect(document.querySelector("[data-label=清空]")).toBeNull();

  // The count stays at the three calls made so far, yet the clear button must come back for text
  // set this way.
  bar.current!.setSearchText("陶");
  expect(onChangeText).toHaveBeenCalledTimes(3);
  await vi.waitFor(() => labelled("清空"));
});
