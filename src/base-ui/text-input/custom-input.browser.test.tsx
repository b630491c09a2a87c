/*
 * Checks how a number input with a unit behaves when it is clicked, typed into and given another
 * unit. The input is drawn together with the surfaces for keyboards and bars, so that units can be
 * clicked there while it has the focus. Drawing again within a test changes the props of the input
 * that is already there.
 */
import { View } from "@host";
import { draw, labelled } from "@testing/draw";
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { NumberKeyboardBuilder } from "../keyboards/number-keyboard";
import { CustomInput, type CustomInputProps } from "./custom-input";
import { KivTextInput } from "./kiv-text-input";
import { TextInputSurfaces } from "./text-input-surfaces";

const box = (props: CustomInputProps) =>
  draw(
    <View style={{ flex: 1 }}>
      <CustomInput style={{ width: 112 }} {...props} />
      <TextInputSurfaces />
    </View>,
  );
const field = () => document.querySelector("input")!;

test('a tap beside the text starts editing, and "-" for no value is cleared', async () => {
  const onBlur = vi.fn();
  const screen = box({ value: "-", onBlur });
  // This click lands near the corner of the box, so the focus has to come from the outer view's
  // `onClick`.
  await userEvent.click(field().parentElement!, { position: { x: 3, y: 3 } });
  expect([KivTextInput.focusInput?.focused, field().value]).toEqual([true, ""]);
  KivTextInput.focusInput!.blur();
  expect(onBlur).toHaveBeenCalledExactlyOnceWith("");

  box({ value: "-", disable: true });
  await userEvent.click(screen.firstElementChild!, { position: { x: 50, y: 18 } });
  expect([KivTextInput.focusInput, field().value]).toEqual([undefined, "-"]);
});

test("the unit is reported with the number only when it has changed", async () => {
  const onChange = vi.fn();
  box({ value: "3", unit: "天", unitList: ["天", "周"], onChange });
  await userEvent.click(field());
  // 天 is the current unit, so clicking it reports nothing; 周 is reported together with the
  // unchanged text.
  await userEvent.click(labelled("天"));
  await userEvent.click(labelled("周"));
  expect(onChange).toHaveBeenCalledExactlyOnceWith("3", "周");

  const onChangeUnit = vi.fn();
  const customKeyboardBuilder = new NumberKeyboardBuilder({ selectUnit: "g", unitList: ["g", "片"], onChangeUnit });
  // The input still has the focus, and a focused input announces its keyboard after an update, so
  // no click on the field is needed first.
  box({ value: "3", customKeyboardBuilder });
  await userEvent.click(labelled("g"));
  await userEvent.click(labelled("片"));
  expect(onChangeUnit).toHaveBeenCalledExactlyOnceWith("片");
});

test("a narrow box grows with a long number, while it is typed, too", async () => {
  box({ style: { width: 48 }, value: "10000.00", unit: "盒" });
  // The part of the text that doesn't fit into the field; 0 means that all digits can be seen.
  const hidden = () => field().scrollWidth - field().clientWidth;
  expect(hidden()).toBe(0);
  // The owner's value stays the same here, so the input itself must ask for a render: the digits'
  // share grows from 7 × dp10 + dp5 to 9 × dp10 + dp5.
  await userEvent.fill(field(), "1234567.89");
  expect(hidden()).toBe(0);
});
