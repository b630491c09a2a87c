import { userCenter } from "@/user-center/user-center";

/** What the clinic calls the things in its store. */
export const goodsWord = (): string => (userCenter.clinic?.isDrumelo ? "商品" : "药品/物资");

/** The title of a type of goods in a filter, as the listed goods name it. */
export const typeWord = (title: string): string =>
  title === "中药饮片" && userCenter.clinic?.isDrumelo ? "配方饮片" : title;
