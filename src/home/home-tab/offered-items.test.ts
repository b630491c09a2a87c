/*
 * Checks which home page entries an employee is offered, by running the real item lists through
 * isOffered. A case builds a clinic and a partial state from plain data and compares the titles
 * that remain. The expectations therefore also depend on the lists in home-grid-items: adding,
 * renaming or moving an entry there can change an expected title, length or position.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GetClinicBasicSetting } from "@/data/settings/config-records";
import { Clinic } from "@/user-center/clinic";
import { ClinicNodeType, HisType, ModuleIds } from "@/user-center/clinic-codes";
import {
  type HomeGridItemParams,
  NAVI_MODULE_LIST,
  PHARMACY_NAV_MODULE_LIST,
  QUICK_OPERATION_LIST,
} from "./home-grid-items";
import { State } from "./home-page-state";
import { isOffered } from "./offered-items";

const clinicWith = (moduleIds: number, rest: Partial<Clinic> = {}) =>
  JsonMapper.deserialize(Clinic, { moduleIds: String(moduleIds), ...rest });
/**
 * Starts from a real State, because members such as isOpenDirectSale are derived from the clinic's
 * setting and a plain object would lack them.
 */
const titles = (items: readonly HomeGridItemParams[], clinic: Clinic | undefined, state: Partial<State> = {}) =>
  items.filter((item) => isOffered(item, clinic, Object.assign(new State(), state))).map(({ title }) => title);
const setting = (data: object) => ({ clinicBasicSetting: JsonMapper.deserialize(GetClinicBasicSetting, data) });

test("who holds every module by one id gets all that the clinic has, who has no clinic gets nothing", () => {
  const all = titles(NAVI_MODULE_LIST, clinicWith(ModuleIds.MODULE_ID_NONE));
  // The two missing entries are settlement, which needs isEnableShebaoSettle to be 1, and the
  // order cloud, which needs isShowOrderCloud. Line by line the rest needs only the module.
  expect(all).toHaveLength(NAVI_MODULE_LIST.length - 2);
  expect(titles(NAVI_MODULE_LIST, undefined)).toEqual([]);
  const more = { ...setting({ isEnableShebaoSettle: 1 }), isShowOrderCloud: true };
  expect(titles(NAVI_MODULE_LIST, clinicWith(ModuleIds.MODULE_ID_NONE), more)).toHaveLength(NAVI_MODULE_LIST.length);
});

test("a hospital's own reports open its statistics, a clinic's don't", () => {
  const id = ModuleIds.MODULE_ID_HOSPITAL_MEDICAL_STATISTICS;
  expect(titles(NAVI_MODULE_LIST, clinicWith(id, { hisType: HisType.normalHospital }))).toEqual(["统计"]);
  expect(titles(NAVI_MODULE_LIST, clinicWith(id))).toEqual([]);
});

test("sales without a consultation are offered until the clinic's settings forbid them", () => {
  const cashier = clinicWith(ModuleIds.MODULE_ID_CHARGE);
  const offered = (state: Partial<State>) => titles(QUICK_OPERATION_LIST, cashier, state);
  expect(offered({})).toEqual(["零售收费"]);
  expect(offered(setting({ charge: { directSaleEnable: 1 } }))).toEqual(["零售收费"]);
  // Here the setting is loaded but doesn't enable direct sales, unlike the first case, where no
  // setting is loaded yet and the entry stays.
  expect(offered(setting({}))).toEqual([]);
});

test("a drugstore reaches its dispensing sheets, without which nothing can be handed out or refunded", () => {
  const assistant = clinicWith(ModuleIds.MODULE_ID_PHARMACY, { hisType: HisType.drumelo });
  expect(titles(PHARMACY_NAV_MODULE_LIST, assistant)).toEqual(["药房"]);
});

test("some items are for the head office alone, which sees no patients", () => {
  // The third entry from the end must be one that is neither switched off by a default state nor
  // reserved for the counter, or the head office wouldn't get it either.
  const item: HomeGridItemParams = { ...NAVI_MODULE_LIST.at(-3)!, chainAdmin: true };
  const everything = ModuleIds.MODULE_ID_NONE;
  expect(titles([item], clinicWith(everything, { nodeType: ClinicNodeType.chainSub }))).toEqual([]);
  const headOffice = clinicWith(everything, { nodeType: ClinicNodeType.chainAdmin });
  expect(titles([item], headOffice)).toHaveLength(1);
  expect(titles(QUICK_OPERATION_LIST, headOffice)).toEqual(["扫码入库", "盘点任务"]);
});
