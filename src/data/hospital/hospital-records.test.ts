/*
 * Checks that the original id of a registration survives being stored and read again after `id`
 * was emptied.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { HospitalRegisterDetail } from "./hospital-records";

test("a registration keeps its id in `__id` while the visit counts as an ordinary one", () => {
  const { id, __id } = JsonMapper.deserialize(HospitalRegisterDetail, { id: "care-1" });
  expect([id, __id]).toEqual(["care-1", "care-1"]);
  // as stored in a draft, with the members in either order
  for (const stored of [
    { id: "", __id },
    { __id, id: "" },
  ]) {
    // If `id` comes first, its "" must not keep the stored `__id` from taking effect.
    expect(JsonMapper.deserialize(HospitalRegisterDetail, stored)).toMatchObject({ id: "", __id: "care-1" });
  }
});
