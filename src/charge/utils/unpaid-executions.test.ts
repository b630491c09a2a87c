/*
 * Runs a table of quantities through `unpaidExecutions` and compares the tips, which name a part
 * with its executed, charged and unpaid counts.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { ChargeFormItem } from "../data/charge-records";
import { unpaidExecutions } from "./unpaid-executions";

const treatment = {
  name: "针刺",
  productType: GoodsType.treatment,
  needExecutive: 1,
  unitCount: 5,
  executedUnitCount: 5,
};
const injection = {
  ...treatment,
  name: "头孢曲松",
  productType: GoodsType.medicine,
  unitCount: 1,
  executedUnitCount: 4,
};
/**
 * With 3 packages the parts count 3 and 6, so 1 package covers 1 and 2 of them, and 2 packages
 * cover 2 and 4. Against 2 and 3 carried out, 2 packages are enough and 1 is not.
 */
const course = {
  name: "理疗套餐",
  productType: GoodsType.package,
  unitCount: 3,
  composeChildren: [
    { ...treatment, unitCount: 3, executedUnitCount: 2 },
    { ...treatment, name: "艾灸", unitCount: 6, executedUnitCount: 3 },
  ],
};

test.each([
  ["fewer than carried out", treatment, 3, ["【针刺】已执行5次， 收费3次，将导致2次已执行不收费"]],
  ["as many as carried out", treatment, 5, []],
  ["nothing that the nurse station does", { ...treatment, needExecutive: 0 }, 0, []],
  ["a medicine in fewer boxes than doses", injection, 1, []],
  ["a medicine taken out", injection, 0, ["【头孢曲松】已执行4次， 收费0次，将导致4次已执行不收费"]],
  ["a package with enough for each part", course, 2, []],
  [
    "a package with too little for its parts",
    course,
    1,
    ["【针刺】已执行2次， 收费1次，将导致1次已执行不收费", "【艾灸】已执行3次， 收费2次，将导致1次已执行不收费"],
  ],
])("%s", (_, json, unitCount, tips) => {
  // Deserializing is needed because the function reads `isPackage` and `displayName`, which the
  // plain objects don't have.
  expect(unpaidExecutions(JsonMapper.deserialize(ChargeFormItem, json), unitCount)).toEqual(tips);
});
