import { userCenter } from "@/user-center/user-center";

/** What the clinic calls the things in its store. */
export const goodsWord = (): string => (userCenter.clinic?.isDrumelo ? "商品" : "药品/物资");
