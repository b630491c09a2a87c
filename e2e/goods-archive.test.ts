/*
 * Walks through the life of one medicine's archive in the browser: created with pack size and
 * retail price, searched by name, then given a manufacturer. The steps share one signed-in client,
 * and the later ones depend on the archive that the earlier ones saved.
 */
import { test } from "vitest";
import { App } from "./app";

test("a head office adds a medicine, finds it, and changes its archive", async () => {
  const app = await App.open();
  const fill = (row: string, text: string) =>
    app.page.getByLabel(row, { exact: true }).last().locator("input").fill(text);
  await app.signIn("manager");
  await app.switchClinic("青禾中医总部", "青禾总部");
  await app.tap("库存");
  await app.tap("药品/物资");
  await app.tapIcon("新建档案");
  await app.tap("新建药品");
  await app.tap("通用名");
  await app.type("输入通用名", "奥司他韦");
  await app.tap("磷酸奥司他韦胶囊");
  await fill("制剂数量", "10");
  await app.tapIcon("制剂数量单位");
  await app.tap("粒");
  await app.tap("包装单位");
  await app.tap("盒");
  await app.tap("完成");
  await app.see("输入零售价");
  await app.tapIcon("零售价");
  await app.page.keyboard.type("58");
  await app.tap("完成");

  await app.type("名称/条形码", "奥司他韦");
  await app.tap("¥58/盒");
  await app.tap("基本信息");
  await app.tap("厂家");
  await app.tap("柳荫药业有限公司");
  await app.tap("保存");
  await app.told("保存成功");
  // The pack size entered at creation must still stand beside the new manufacturer.
  await app.see(/10粒.*柳荫药业有限公司/);
});
