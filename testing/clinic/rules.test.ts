/*
 * Plays short stories in a simulated clinic and checks what stands or is offered on the phone that
 * acted last. A story mixes text lines with Setting functions, applied in the order of the list,
 * so a setting has to stand before the lines it should affect. The first tests change a permission
 * or a record and look for what appears or goes. The later ones end a sign-in, let a night pass or
 * lose answers, and mostly compare the sheet with that of an undisturbed way.
 */
import { dataPermissionsOf } from "@service/areas/people/data-permissions";
import { Conversations } from "@service/world/chat/conversations";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { Registrations } from "@service/world/registration/registrations";
import { Pharmacies } from "@service/world/stock/pharmacies";
import { expect, test, vi } from "vitest";
import { OutpatientDataPermissionHistoryPrescriptionType, PermittedTo } from "@/data/settings/setting-codes";
import { RegistrationType } from "@/registration/data/registration-codes";
import type { Phone } from "./phone";
import type { Setting } from "./settings";
import { after, sameSheet } from "./story";

const { inventory, outpatient } = dataPermissionsOf(exampleClinics.riverside);

const hiddenPrescriptions: Setting = () =>
  void vi
    .spyOn(outpatient, "historyPrescription", "get")
    .mockReturnValue(OutpatientDataPermissionHistoryPrescriptionType.notAllowed);

const { id, name } = examplePeople.stockKeeper;
const pricesByStockKeeper: Setting = () => {
  const { goodsAdjustPriceConfig: config, goodsArchivesConfig } = inventory;
  // that is another right
  vi.spyOn(goodsArchivesConfig, "goodsArchives", "get").mockReturnValue(PermittedTo.isManager);
  vi.spyOn(config, "goodsAdjustPrice", "get").mockReturnValue(PermittedTo.mustReserveEmployee);
  vi.spyOn(config, "employees", "get").mockReturnValue([{ id, name }]);
};

/**
 * Marks the pharmacies of two clinics, because the manager's story switches to another clinic
 * before it opens the goods.
 */
const onlyLookedAt: Setting = ({ service: { world } }) => {
  for (const { clinicId } of [exampleClinics.riverside, exampleClinics.lakeside])
    for (const room of world.store(Pharmacies).of(clinicId)) Object.assign(room, { enableLossOutInOnlyView: 1 });
};

const therapyIsAskedFor: Setting = ({ service: { world } }) => {
  const requests = world.store(Registrations).requestsOf(exampleClinics.riverside);
  // Without such a request `find` answers undefined, and the setting throws here instead of
  // letting the test go on with unchanged data.
  requests.find(({ order }) => order.patient.name === "吴桂芳")!.type = RegistrationType.therapyAppointment;
  // the card in her chat tells it, too
  for (const { body } of world.store(Conversations).conversations.flatMap(({ messages }) => messages))
    if (body.registrationType !== undefined) body.registrationType = RegistrationType.therapyAppointment;
};

const earlier = "doctor: 门诊 → 何美玲 → 就诊历史 → row *";
const goods = "stockKeeper: 库存 → 药品/物资";
const allRooms = "manager: 我 → 切换门店 → 青禾中医湖滨诊所 → 首页 → 库存 → 药品/物资 → 布洛芬缓释胶囊(舒宁)";
const payment = "cashier: 收费 → 孙国强 → 收费";

test.each<[string, Setting | string, string, string]>([
  ["earlier prescriptions are shown as the clinic allows", hiddenPrescriptions, earlier, "中药处方"],
  ["goods leave only store rooms that let them", onlyLookedAt, `${goods} → 布洛芬缓释胶囊(舒宁)`, "出库"],
  ["goods don't leave view-only rooms where all are shown together", onlyLookedAt, allRooms, "出库"],
  ["cashiers hand out only where the pharmacy lets them", "cashiers don't hand out", payment, "同时发药"],
])("%s", async (_, setting, story, hidden) => {
  // The word 出库 counts only where it is offered. As plain text of the sheet it is dropped, so it
  // can't upset the check that the offer is gone.
  const look = ({ sheet, offers }: Phone) => [
    ...sheet.filter((text) => text !== "出库"),
    ...offers.map(({ text }) => text),
  ];
  // The plain story proves that the text can be seen at all. Otherwise a story that ends on the
  // wrong page would pass the second check.
  expect(await after([story], look)).toContain(hidden);
  expect(await after([setting, story], look)).not.toContain(hidden);
});

test("who may set prices can do so", async () => {
  const story = [pricesByStockKeeper, `${goods} → 头孢克肟分散片 → 改价`];
  expect(await after(story, ({ offers }) => offers.map(({ text }) => text))).toContain("保存");
});

test.each(["cashier: 挂号 → *待定预约* → 吴桂芳 → 快速挂号", "doctor: 门诊 → 网诊 → 吴桂芳 → 去预约"])(
  "who asks for a therapy isn't sent to a doctor: %s",
  async (story) => {
    expect(await after([therapyIsAskedFor, story])).toContain("理疗师");
  },
);

const begun = "doctor: 门诊 → 李婉清 → 添加 → 诊疗项目 → 诊疗项目: xdt → 心电图";
// The order is left before 完成. The visit is then looked up under 今天 if the sign-in ended, and
// under 昨天 if a night has passed.
test.each([
  ["his sign-in has ended", "the sign-in ends", "今天"],
  ["a night", "the night passes", "昨天"],
])("what a doctor is ordering is there again after %s", async (_, event, day) => {
  expect(await after([`${begun} → ${event}`, `doctor: 门诊 → ${day} → 李婉清`])).toContain("心电图");
});

test.each([
  ...["门诊", "挂号", "收费", "药房", "护士站"].map((desk) => ["owner", desk]),
  ["therapist", "护士站 → 理疗预约"],
  ["cashier", "挂号 → 理疗预约 → 新建 → 理疗师"],
  ["dentist", "挂号 → 理疗预约 → 新建"],
])("after a night, the %s isn't shown yesterday any more: %s", async (person, page) =>
  sameSheet([`${person}: ${page} → the night passes`], [`${person}: the night passes → ${page}`])(),
);

test(
  "a desk that is opened without a connection offers everything once it is back",
  sameSheet(
    ["cashier: the next 60 reads are lost → 收费 → the answers come → the phone is put aside → 点击重试?"],
    ["cashier: 收费"],
  ),
);

/**
 * Stops after the first 保存, so that the test can lose the change that follows. Both stories then
 * open the goods again, where a second box taken off the stock would show.
 */
const writtenOff = `${goods} → 布洛芬缓释胶囊(舒宁) → 出库 → 数量: 1 → 保存`;
test(
  "a box that is written off over a bad connection is gone once",
  sameSheet(
    [`${writtenOff} → the next 1 changes are lost → 完成 → 确认? → 完成? → 确认?`, `${goods} → 布洛芬缓释胶囊(舒宁)`],
    [`${writtenOff} → 完成 → 确认?`, `${goods} → 布洛芬缓释胶囊(舒宁)`],
  ),
);

test("a doctor follows the banners from chat to chat", async () => {
  // The doctor stands in the second chat when he taps the banner. The expected answer is about a
  // fever, which he asked about in the first chat, so the banner has to lead back there.
  const chats = "门诊 → 网诊 → 李婉清 → 输入消息: 发热吗 → 发送 → back → 吴桂芳 → 输入消息: 过敏吗 → 发送";
  expect(await after([`doctor: ${chats} → 患者发来新消息`])).toContain("刚量过，36.8℃，没有发烧");
});
