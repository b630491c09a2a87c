/*
 * Checks how a quantity changes by its buttons and by typing, and what its owner is told. Count
 * plays the owner: it stores each reported number and passes it back as the value. The helper
 * count draws it with a number keyboard's surfaces and returns a function that reads the numbers
 * reported so far.
 */
import { View } from "@host";
import { draw, labelled } from "@testing/draw";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { TextInputSurfaces } from "../../text-input/text-input-surfaces";
import { Toast } from "../../toast/toast";
import { NumberStepperInputView, type NumberStepperInputViewProps } from "./number-stepper-input-view";

const field = () => document.querySelector("input")!;

function Count({ value: initial, onChanged, ...limits }: NumberStepperInputViewProps) {
  const [value, setValue] = useState(initial);
  return (
    <NumberStepperInputView
      {...limits}
      value={value}
      onChanged={(count) => {
        // NaN stands for an emptied field and is stored as undefined, which the view shows as
        // empty.
        setValue(Number.isNaN(count) ? undefined : count);
        onChanged?.(count);
      }}
    />
  );
}

function count(props: NumberStepperInputViewProps) {
  const onChanged = vi.fn();
  draw(
    <View style={{ flex: 1 }}>
      <Count {...props} onChanged={onChanged} />
      <TextInputSurfaces />
    </View>,
  );
  // Keeps only the first argument of each call and drops the mark that a button caused it.
  return () => onChanged.mock.calls.map(([value]) => value);
}

// In the first case 4.5 + 1 is cut to 5, the second 增加 finds nothing to change and reports
// nothing, and 减少 gives 4. In the last, 0.1 + 0.2 is 0.30000000000000004, yet 1.3 and 0.3 are
// reported.
test.each([
  ["stays within its limits", { value: 4.5, minCount: 0, maxCount: 5 }, "增加 增加 减少", [5, 4], "4"],
  ["has nothing below the least", { value: 0, minCount: 0 }, "减少", [], "0"],
  ["goes below 0 without a least", { value: 0 }, "减少", [-1], "-1"],
  ["keeps the fraction clean", { value: 0.1 + 0.2 }, "增加 减少", [1.3, 0.3], "0.3"],
])("a quantity that is stepped %s", async (_what, props, taps, reported, shown) => {
  const changes = count(props);
  for (const button of taps.split(" ")) await userEvent.click(labelled(button));
  expect([changes(), field().value]).toEqual([reported, shown]);
});

test("an emptied field reports no quantity until a button or typing sets one", async () => {
  vi.spyOn(Toast, "show").mockResolvedValue(true);
  const changes = count({ value: 3, minCount: 0, maxCount: 20 });
  await userEvent.click(field());
  const sound = getComputedStyle(field()).borderColor;
  // The focus selected the whole text, so one deletion empties the field.
  await userEvent.click(labelled("删除"));
  expect(changes()).toEqual([Number.NaN]);
  expect(getComputedStyle(field()).borderColor).not.toBe(sound);

  await userEvent.click(labelled("增加"));
  expect(field().value).toBe("1");
  await userEvent.click(field());
  await userEvent.click(labelled("9"));
  await userEvent.click(labelled("9"));
  await userEvent.click(labelled("."));
  // The first 9 replaces the selected 1, the second makes 99, which is cut to 20. The point
  // changes the text but not the number, so it adds no report.
  expect([field().value, changes()]).toEqual(["20.", [Number.NaN, 1, 9, 20]]);
  expect(getComputedStyle(field()).borderColor).toBe(sound);
});
