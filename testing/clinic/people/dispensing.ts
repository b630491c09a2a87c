import { at, type Steps } from "./steps";

const openSheet = "home → 药房 → row *";
const atSheet = at("发药单", openSheet);

export const dispensing: Steps = {
  /** Whatever is sold must be handed out, and may come back. */
  async "opens a sheet"(phone) {
    await phone.calm();
    await phone.home();
    if (!phone.shows("药房")) return `the way to the sheets is missing: ${phone.texts.join(" ")}`;
    return phone.follow(openSheet);
  },
  "hands out": atSheet("发药 → 发药"),
  async "hands out a part"(phone) {
    await atSheet()(phone);
    // an amount that isn't handed out is forgotten with the page
    if (phone.shows("发药")) await phone.follow("修改* → *: 1 → 确定 → 发药 → 发药");
    if (phone.said.endsWith("收齐后才能发药")) await phone.follow("home");
  },
  "takes back": at(
    "发药单",
    "home → 药房 → 姓名/手机/药品/诊号 → 姓名*: 139 → row *已发药*|*部分发药*",
  )("退药|更多 → 退药? → 全选|*片|*胶囊|*剂 → 退药 → 退药?"),
  "goes on with the next step": atSheet("审方|调配|加工|发货|重新发药 → *"),
};
