import { userCenter } from "@/user-center/user-center";

/** The clinic's word for goods. */
export const goodsWord = (): string => (userCenter.clinic?.isDrumelo ? "商品" : "药品/物资");

/** The name of a type in filters. Drugstores call some types differently. */
export const typeWord = (title: string): string =>
  title === "中药饮片" && userCenter.clinic?.isDrumelo ? "配方饮片" : title;
