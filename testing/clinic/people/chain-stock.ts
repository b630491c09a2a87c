import type { Steps } from "./steps";
import { answered, counts, found } from "./stock";

const room = "*库房|*药房|*中心|*药库|*物资库|*门店";

/** For who looks after the whole chain: its head office and its clinics, some of which have several store rooms. */
export const chainStock: Steps = {
  "goes to another clinic": "home → 我 → 切换门店 → 青禾中医总部|青禾中医滨江诊所|青禾中医湖滨诊所 → 首页",
  "asks another store room for goods": `home → 库存 → 领用 → 新建 → 领用入库 → *药房 → 确定 → ${found} → 数量: ${counts} → 保存 → 提交 → ${answered}`,
  "looks at another store room": `home → 库存 → ${room} → ${room}`,
};
