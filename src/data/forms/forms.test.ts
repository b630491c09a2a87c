/*
 * Reads a form from JSON and checks which fields remain, as which class, and what is logged about
 * the others.
 */
import { expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { FormCheckBox, FormDetail } from "./forms";

test("a form keeps the fields whose kind the client knows, in their order", () => {
  const log = vi.spyOn(LogUtils, "e");
  const form = JsonMapper.deserialize(FormDetail, {
    components: [
      { _id: "1", kind: "FormCheckBox", label: "过敏的药物", options: [{ label: "青霉素" }] },
      { _id: "2", kind: "FormHologram", label: "？" },
      { _id: "3", kind: "FormImage", label: "舌头照片" },
    ],
  });
  // `FormImage` has an empty name in `formKinds`, so its label gets no brackets.
  expect(form.components.map(({ labelWithType }) => labelWithType)).toEqual(["过敏的药物(多选)", "舌头照片"]);
  expect(form.components[0]).toBeInstanceOf(FormCheckBox);
  // Index 1 is the picture, because the unknown field before it was dropped.
  expect(form.components[1]).not.toBeInstanceOf(FormCheckBox);
  expect(log.mock.calls).toEqual([["parseComponentsFromJson unknown form type FormHologram"]]);
  // Missing components become an empty list.
  expect(JsonMapper.deserialize(FormDetail, {}).components).toEqual([]);
});
