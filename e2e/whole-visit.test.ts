/*
 * Follows one new patient through seven clients that are open at once, from registration through
 * treatment, payment and dispensing to return and refund. Each client stays on its page and has to
 * learn of the others' work from the service. The order of the steps is that of the house: what
 * one does is what the next one waits for. At the end, stock and income are compared with the
 * values from the beginning.
 */
import type { PersonKey } from "@service/world/people/example-people";
import { test } from "vitest";
import { App } from "./app";

const patient = "欧阳明月";

/**
 * Opens a client of its own for the person and leaves it in the area.
 */
async function atWork(person: PersonKey, area: string): Promise<App> {
  const app = await App.of(person);
  await app.tap(area);
  return app;
}

/**
 * One after another, because a tap often opens what the next one needs.
 */
async function tapAll(app: App, ...texts: string[]): Promise<void> {
  for (const text of texts) await app.tap(text);
}

// All pages are opened at the beginning, to test that they update themselves.
test("a new patient goes from the front desk through the whole house, and stock and income add up", async () => {
  const [desk, doctor, cashier, pharmacist, nurse, stockKeeper, manager] = await Promise.all([
    atWork("cashier", "挂号"),
    atWork("doctor", "门诊"),
    atWork("cashier", "收费"),
    atWork("pharmacist", "药房"),
    atWork("nurse", "护士站"),
    atWork("stockKeeper", "库存"),
    atWork("manager", "统计"),
  ]);
  // These don't depend on each other, but all must be done before the treatment: the patient has
  // to be in the queue, and the old stock and income must have been seen.
  await Promise.all([register(desk), watchStock(stockKeeper), manager.see("304.02")]);
  await treat(doctor);

  await Promise.all([nurse.tap(patient), cashier.tap(patient)]);
  // The nurse's sheet waits for the cashier and changes later without being reloaded.
  await nurse.see("待收费");
  // there is a discount on the herbs
  await cashier.see("−0.18");
  await cashier.tap("收费");
  await cashier.press(cashier.page.getByPlaceholder("0.00"));
  await cashier.type("0.00", "50");
  await tapAll(cashier, "确认", "现金", "确认收款");
  // 115.70 less the discount of 0.18 is 115.52; after 50.00 in cash, 65.52 are left.
  await cashier.told("已收50.00元，还需收65.52元");
  await tapAll(cashier, "微信", "确认收款");
  await nurse.see("已收费");

  await Promise.all([
    tapAll(pharmacist, patient, "发药"),
    tapAll(nurse, "执行", "确认执行").then(() => nurse.see("已执行1/1次")),
  ]);
  // 2 capsules 3 times a day for 5 days are 30. From 72 boxes of 24 that leaves 70 boxes and 18
  // capsules.
  await stockKeeper.see("70盒18粒");

  await tapAll(pharmacist, "退药", "阿莫西林胶囊", "退药");
  await pharmacist.see("确定退药吗？");
  await pharmacist.tap("退药");
  // The 30 capsules are back, so the stock is whole again.
  await stockKeeper.see("72盒");

  await cashier.tap("退费");
  await cashier.see("已执行1次");
  await tapAll(cashier, "阿莫西林胶囊", "退费");
  await cashier.see("已收现金50.00，微信65.52");
  await cashier.tap("确认退费");
  // 115.52 less 15.90 for the returned medicine.
  await cashier.see("99.62");

  // including 15.00 for the registration
  await manager.tap("门店概况");
  // 304.02 from before, 99.62 and 15.00 make 418.64.
  await manager.see("418.64");
  await manager.text("98.00").waitFor();
  await manager.back();
  // The first page of the report must have replaced the old total too.
  await manager.page.getByText("304.02").first().waitFor({ state: "detached" });
});

/**
 * Expects the client in the registration area. The name finds nobody, so the patient is created
 * from the search.
 */
async function register(desk: App): Promise<void> {
  await desk.tapIcon("新建");
  await desk.tap("请选择患者");
  await desk.type("姓名、手机号、档案号", patient);
  await tapAll(desk, "新建患者", "年龄", "确定", "保存", "不指定医生", "中医科", "林知远");
  await desk.see("普通门诊");
  await tapAll(desk, "完成", "现金", "确认收款");
  await desk.told("挂号成功");
}

/**
 * Leaves the medicine's stock on the screen, where the later checks read it.
 */
async function watchStock(stockKeeper: App): Promise<void> {
  await stockKeeper.tap("药品/物资");
  await stockKeeper.type("名称/条形码", "阿莫西林");
  await stockKeeper.see(/^共 1 种/);
  await stockKeeper.see("72盒");
}

async function treat(doctor: App): Promise<void> {
  await doctor.tap(patient);
  await doctor.writeRecord("主诉", "咳嗽3天");
  await doctor.writeRecord("诊断", "急性支气管炎");

  await tapAll(doctor, "添加", "西药处方");
  await doctor.addMedicine("amxl", "阿莫西林胶囊");
  await tapAll(doctor, "口服", "每天3次");
  await doctor.fillBox("每次用量", "2");
  await doctor.fillBox("天数", "5");

  await tapAll(doctor, "完成", "添加", "中药处方");
  await doctor.addMedicine("hq", "黄芪");
  await doctor.fillBox("", "15");

  await tapAll(doctor, "完成", "添加", "诊疗项目");
  await doctor.type("添加项目", "tn");
  await tapAll(doctor, "推拿治疗", "完成");
  // The sum before the discount on the herbs.
  await doctor.see("115.70");
  await doctor.tap("完成接诊");
}
