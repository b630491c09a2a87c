/*
 * Searches the national catalogue and hands the chosen entry back to whoever called show. The bloc
 * turns a keyword into a request narrowed by the goods' type and subtype, and the page draws each
 * hit as a card whose press pops the page with that entry. The rest of the lookup comes from the
 * two base classes.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Sizes } from "@/theme/sizes";
import { InventoryGoodsAgent } from "../data/inventory-goods-agent";
import { SheBaoCodeTypeEnum } from "../data/inventory-goods-bean";
import type { SheBaoCodeScope, SheBaoCodeSearchGoodsListItem } from "../data/shebao-codes";
import { LookupBloc } from "./lookup-bloc";
import { LookupPage } from "./lookup-page";
import { SheBaoCodeCardView } from "./shebao-code-card-view";

interface Props extends Pick<SheBaoCodeScope, "goodsType" | "goodsSubType"> {
  /** the goods' name, which is searched for first */
  name?: string | undefined;
  /** the code that the goods has now */
  shebaoCode?: string | undefined;
}

export class InventoryShebaoNationalCodeSearchPageBloc extends LookupBloc<SheBaoCodeSearchGoodsListItem> {
  constructor(private readonly options: Props) {
    // The options field is assigned only after super returns, so a search started synchronously in
    // the base constructor would find it undefined.
    super(options.name);
  }

  protected search(keyword: string | undefined): Promise<SheBaoCodeSearchGoodsListItem[]> {
    const { goodsType, goodsSubType } = this.options;
    const shebaoCodeType = SheBaoCodeTypeEnum.nationalCode;
    // The code type is fixed here, while type and subtype come from the goods, so hits stay within
    // the goods' own kind.
    return InventoryGoodsAgent.searchSheBaoCodes(keyword, { goodsType, goodsSubType, shebaoCodeType });
  }
}

/** Lets the user choose the entry of the national insurance's catalogue that belongs to a goods. */
export class SheBaoSearchNationalCodeSearchPage extends LookupPage<
  SheBaoCodeSearchGoodsListItem,
  InventoryShebaoNationalCodeSearchPageBloc,
  Props
> {
  /**
   * Built once from the first props; later props don't reach the search.
   */
  override bloc = new InventoryShebaoNationalCodeSearchPageBloc(this.props);
  protected readonly emptyText = "医保目录中没有找到";

  static show(options: Props): Promise<SheBaoCodeSearchGoodsListItem | undefined> {
    return KIVNavigator.navigateToPage<SheBaoCodeSearchGoodsListItem>(
      <SheBaoSearchNationalCodeSearchPage {...options} />,
    );
  }

  override pageName(): string {
    return "医保对码";
  }

  override getAppBar(): ReactNode {
    // Starts with the same name that the bloc searches for first, so the text in the bar fits the
    // first hits.
    return this.renderSearchBar("输入通用名/医保编码", this.props.name);
  }

  /**
   * The highlight compares codes, whereas the list key is the entry's id.
   */
  protected renderHit(entry: SheBaoCodeSearchGoodsListItem): ReactNode {
    return (
      <SheBaoCodeCardView
        key={entry.shebaoCodeId}
        sheBaoCardInfo={entry}
        selected={entry.shebaoCode === this.props.shebaoCode}
        style={{ marginHorizontal: Sizes.listHorizontalMargin, marginTop: Sizes.dp12 }}
        onClick={() => KIVNavigator.pop(entry)}
      />
    );
  }
}
