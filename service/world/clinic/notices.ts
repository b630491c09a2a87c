/*
 * Keeps the notices that links in system messages open by id. Each instance dates its own copies
 * of the examples by the world's clock, so withdrawing a notice in one world leaves other worlds
 * unchanged.
 */
import { set, subDays } from "date-fns";
import type { World } from "../world";

/** A notice that the makers of the system publish for all clinics. */
export interface Notice {
  id: string;
  title: string;
  source: string;
  /** a fragment of HTML */
  content: string;
  created: Date;
  readNum: number;
}

/**
 * The ids must equal those in the links of the example messages, or the link finds no notice. The
 * age in days is turned into a date in the constructor and isn't part of the notice.
 */
const examples: { id: string; daysAgo: number; title: string; content: string }[] = [
  {
    id: "weekend-update",
    daysAgo: 2,
    title: "系统更新预告",
    content: `<p>系统将于本周日 0:00 至 2:00 更新。更新期间无法收费和发药，请提前安排。</p>
<h3>更新内容</h3>
<ol>
<li>收费单支持分次付款，每次付款单独打印小票。</li>
<li>处方可以按药房拆分，发药时各药房只看到自己的药品。</li>
<li>盘点任务可以分给多位同事，系统自动合并结果。</li>
</ol>
<p>更新后请重新打开应用。</p>`,
  },
  {
    id: "narcotic-prescriptions",
    daysAgo: 9,
    title: "电子处方规范提醒",
    content: `<p>开具麻醉药品和第一类精神药品时，请如实填写代办人信息。</p>
<table border="1" cellpadding="6" style="border-collapse: collapse">
<tr><th>处方</th><th>最多用量</th></tr>
<tr><td>注射剂</td><td>1次常用量</td></tr>
<tr><td>缓释、控释制剂</td><td>7日常用量</td></tr>
<tr><td>其他剂型</td><td>3日常用量</td></tr>
</table>`,
  },
];

/** The notices that messages open. */
export class Notices {
  private readonly notices: Notice[];

  constructor(world: World) {
    this.notices = examples.map(({ daysAgo, ...notice }) => ({
      ...notice,
      source: "产品团队",
      created: set(subDays(world.now(), daysAgo), { hours: 8, minutes: 30, seconds: 0, milliseconds: 0 }),
      readNum: 0,
    }));
  }

  find(id: string): Notice | undefined {
    return this.notices.find((notice) => notice.id === id);
  }

  /** Removes a notice. Messages that refer to it stay. */
  withdraw(id: string): void {
    const position = this.notices.findIndex((notice) => notice.id === id);
    // An unknown id gives position -1, with which splice would remove the last notice.
    if (position >= 0) this.notices.splice(position, 1);
  }
}
