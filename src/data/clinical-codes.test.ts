/*
 * Checks which medicine types require identity cards, and that each certificate answer puts
 * exactly one of the three state getters to true.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { needsAgentIdentity, PsychotropicNarcoticTypeEnum } from "./clinical-codes";
import { SupervisionSccaDoctorCaInfoRsp } from "./doctor-certificate";

test("only controlled medicines need identity cards", () => {
  const { JING1, JING2, MAZUI, DU } = PsychotropicNarcoticTypeEnum;
  // A numeric enum also holds its reverse mapping, so its values include names such as "JING1",
  // which aren't types.
  const types = Object.values(PsychotropicNarcoticTypeEnum).filter((type) => typeof type === "number");
  expect(types.filter(needsAgentIdentity)).toEqual([JING1, JING2, MAZUI, DU]);
  expect(needsAgentIdentity(undefined)).toBe(false);
});

test.each([
  [{}, "isUnbound"],
  [{ resultCode: null }, "isUnbound"],
  [{ resultCode: 0 }, "isAlreadyBound"],
  [{ resultCode: 1 }, "isExpired"],
])("a doctor's certificate in the state %o is in that state only", (json, state) => {
  // `isUnbound` compares with undefined, so the null row passes only if the mapper doesn't keep
  // the null.
  const { isUnbound, isAlreadyBound, isExpired } = JsonMapper.deserialize(SupervisionSccaDoctorCaInfoRsp, json);
  const states = { isUnbound, isAlreadyBound, isExpired };
  expect(states).toEqual({ isUnbound: false, isAlreadyBound: false, isExpired: false, [state]: true });
});
