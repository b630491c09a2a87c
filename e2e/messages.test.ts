/*
 * Checks notices from both ends: the test sends or withdraws them directly in the service's world,
 * and the browser has to show the result. The unread badge is compared with the store, so the two
 * must agree before, during and after reading.
 */
import { Messages } from "@service/world/clinic/messages";
import { Notices } from "@service/world/clinic/notices";
import { examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { expect, test } from "vitest";
import { MsgCategory } from "../src/data/notifications/message-codes";
import { App } from "./app";
import { system } from "./system";

test("a notice appears over the open page, counts as new until it is read, and runs no script", async () => {
  const { world } = system.service;
  const doctor = world.store(People).members.find(({ employee }) => employee.id === examplePeople.doctor.id)!;
  const app = await App.of("doctor");
  // Polls, because the badge changes some time after the store. The non-digits on both sides keep
  // a count of 1 from matching 12.
  const unread = (count: number) =>
    expect
      .poll(() => app.page.getByLabel("消息", { exact: true }).textContent())
      .toMatch(new RegExp(`^\\D*${count}\\D*$`));
  // The example data may hold unread messages already, so the test counts from there.
  const before = world
    .store(Messages)
    .of(doctor)
    .filter(({ isRead }) => !isRead).length;
  await unread(before);

  // Aims at the title of the outermost page, so that it would show if the script got out of the
  // frame. It is tried as a script element and as the error handler of an image that can't load.
  const script = `top.document.title = "taken over"`;
  const content = `<p>今晚停电</p><script>${script}</script><img src="x:" onerror='${script}'>`;
  const { id } = world.store(Messages).send(doctor, MsgCategory.categorySystem, { title: "停电通知", content });
  await app.see("停电通知");
  await unread(before + 1);

  await app.tap("停电通知");
  await app.page.frameLocator("iframe").getByText("今晚停电").waitFor();
  await unread(before);
  expect(await app.page.title()).not.toBe("taken over");
  expect(
    world
      .store(Messages)
      .of(doctor)
      .find((message) => message.id === id)!.isRead,
  ).toBe(true);
  await app.tap("我知道了");
  await app.text("停电通知").waitFor({ state: "detached" });
});

test("a notice opens from the list of messages, and one that was withdrawn says so", async () => {
  const app = await App.of("cashier");
  await app.tap("消息");
  await app.tap("系统通知");
  await app.tap("系统更新预告");
  await app.page.frameLocator("iframe").getByText("更新内容").waitFor();
  await app.back();

  // Withdrawn while the list is open, so its row can still be tapped.
  system.service.world.store(Notices).withdraw("narcotic-prescriptions");
  await app.tap("电子处方规范提醒");
  await app.told("该通知已撤回或不存在");
});
