import { add } from "@/data/goods/quantities";
import type { Phone } from "./phone";
import type { Law } from "./walk";

/** Asks the law of each phone's screen. */
const onEachScreen =
  (check: (phone: Phone) => string | undefined): Law =>
  ({ openPhones }) =>
    openPhones.map(check).find(Boolean);

const amountIn = (text: string | undefined) => Number(text?.replaceAll(/[¥,]/g, "").replace("−", "-"));

/** What must always be so. Each is asked after every step. To add one, write it here. */
export const laws: Record<string, Law> = {
  "the service answers every call": ({ failures }) => failures[0],

  "every page can be drawn": onEachScreen((phone) => phone.texts.find((text) => text.startsWith("错误详情"))),

  /** of a bill: from 合计 to 应收 or 实收 */
  "the rows of a bill add up to the amount in its bar": onEachScreen(({ texts }) => {
    if (!texts.some((text) => text.endsWith("收费单"))) return undefined;
    const [first, last] = [
      texts.lastIndexOf("合计"),
      texts.findLastIndex((text) => text === "应收" || text === "实收"),
    ];
    if (first < 0 || last < first) return undefined;
    const rows = texts.slice(first, last);
    const amounts = rows.map(amountIn).filter((amount) => !Number.isNaN(amount));
    const bar = amountIn(texts[last + 2]);
    return add(...amounts) === bar ? undefined : `${rows.join(" ")} isn't ${texts[last]} ${bar}`;
  }),
};
